#pragma once

#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyAttributeTable.h"

// Of lists, trees, menus and tab sets, beside those of every control, and of their items, beside those of a content.

struct ZyItemViewAttributes : ZyAttributeTable
{
    Attribute hasItemChecks = Flag("itemchecks");
    Attribute itemHeight = Length("itemheight");
    Attribute minimalVisibleRows = Length("minvisiblerows");
};

struct ZyListBoxAttributes : ZyAttributeTable
{
    Attribute current = Integer("selected");
    Attribute isMultiSelect = Flag("multiselect");
    Attribute selectsOnMove = Flag("selectonmove");
    Attribute areItemsMovable = Flag("itemmovable");
    Attribute columnCount = Length("columncount");
    Attribute columnWidth = Length("columnwidth");
    Attribute computesColumnCount = Flag("computecolumncount");
};

struct ZyTreeAttributes : ZyAttributeTable
{
    Attribute showsRoot = Flag("showroot");
};

/// Of an item in a list or a tree.
struct ZyViewItemAttributes : ZyAttributeTable
{
    Attribute check = Integer("check", 0, 2);
    Attribute hasCheckBox = Flag("hascheckbox");
    Attribute isEnabled = Flag("enabled");
    Attribute isSelected = Flag("selected");
};

struct ZyTreeItemAttributes : ZyAttributeTable
{
    Attribute isOpen = Flag("open");
};

/// All that a menu's row has.
struct ZyMenuItemAttributes : ZyAttributeTable
{
    Attribute text = Text("text");
    Attribute icon = Choice("icon", zyStdIconNames);
    Attribute id = Integer("id", std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());
};

struct ZyTabSetAttributes : ZyAttributeTable
{
    Attribute fitsAll = Flag("fitallbuttons");
};

struct ZyTabAttributes : ZyAttributeTable
{
    Attribute size = Length("size");
};
