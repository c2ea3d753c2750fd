#pragma once

#include "core/text/ZyString.h"

class ZyControl;

/// What the help window shows for a control: its help text, those of what is inside it, and how its kind is used.
struct ZyHelpPage
{
    ZyControl& control; ///< The one that was asked for, or the ancestor whose help it uses.
    ZyString markup;    ///< Empty when there is nothing to tell.

    static ZyHelpPage Compose(ZyControl& target);
};
