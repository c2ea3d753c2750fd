#pragma once

#include "core/text/ZyEnumNames.h"

/// The answer with which a window closes. A window with answers of its own numbers them itself, from 10 on.
enum class ZyModalValue : int
{
    None = 0, ///< Still open, or taken away without an answer.
    Ok = 1,
    Cancel = 2,
    Yes = 3,
    No = 4,
};
inline constexpr auto zyModalValueNames = ZyEnumNames::UpTo<ZyModalValue::No>(u"none|ok|cancel|yes|no");
