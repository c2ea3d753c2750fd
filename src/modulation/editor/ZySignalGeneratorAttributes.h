#pragma once

#include "core/text/ZyUnitTexts.h"
#include "gui/base/ZyAttributeTable.h"

/// Of a ZySignalGeneratorEditor, beside those of every control.
struct ZySignalGeneratorAttributes : ZyAttributeTable
{
    Attribute shape = Choice("type", zySignalGeneratorShapeNames);
};
