#pragma once

#include "gui/base/ZyAttributeTable.h"

/// Of every field to type into, beside those of every control.
struct ZyEditAttributes : ZyAttributeTable
{
    Attribute text = Text("text");
    Attribute wrapsLines = Flag("wraplines");
    Attribute isReadOnly = Flag("readonly");
    Attribute isMultiLine = Flag("multiline");
    Attribute isCentered = Flag("centertext");
    Attribute maximalLength = Integer("maxlength");
    Attribute shownCharacter = Text("showchar");
    Attribute filter = Text("filter");
    Attribute caretPosition = Integer("cursorpos");
    Attribute selectionStart = Integer("selectionstart");
    Attribute selectionEnd = Integer("selectionend");
};

/// All that an entry of a ZyComboEdit has, and needs.
struct ZyComboItemAttributes : ZyAttributeTable
{
    Attribute text = Text("text");
};
