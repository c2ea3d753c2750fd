#pragma once

#include "gui/base/ZyAttributeTable.h"

/// Of a ZyVector2DEditor, beside those of every control.
struct ZyVector2DAttributes : ZyAttributeTable
{
    Attribute value = Vector("value");
};
