#pragma once

/// Whether a change posts the control's OnNotify, as the user's own changes do.
enum class ZyNotify
{
    No,
    Yes
};
