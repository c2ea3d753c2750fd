#pragma once

#include "gui/xml/ZyXmlCheck.h"

// What the element of each kind of control may hold.

void ZyCheckControl(ZyXmlCheck& check);
/// For a kind that adds only a table of attributes.
template <typename Table>
void ZyCheckControlWith(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Allow(Table());
}
void ZyCheckControlWithContent(ZyXmlCheck& check);
void ZyCheckButton(ZyXmlCheck& check);
void ZyCheckCheckBox(ZyXmlCheck& check);
void ZyCheckComboEdit(ZyXmlCheck& check);
void ZyCheckTabSet(ZyXmlCheck& check);
void ZyCheckListWithoutItems(ZyXmlCheck& check);
void ZyCheckListBox(ZyXmlCheck& check);
void ZyCheckTreeWithoutItems(ZyXmlCheck& check);
void ZyCheckTree(ZyXmlCheck& check);
void ZyCheckMenuBar(ZyXmlCheck& check);
void ZyCheckValueControl(ZyXmlCheck& check);
void ZyCheckColorButton(ZyXmlCheck& check);
