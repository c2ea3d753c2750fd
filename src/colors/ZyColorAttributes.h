#pragma once

#include "gui/base/ZyAttributeTable.h"

/// Of every control that chooses a colour, beside those of its kind.
struct ZyColorAttributes : ZyAttributeTable
{
    Attribute color = Color("color");
};
