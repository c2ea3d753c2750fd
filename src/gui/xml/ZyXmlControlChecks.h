#pragma once

class ZyXmlCheck;

// What the element of each kind of control may hold.

void ZyCheckControl(ZyXmlCheck& check);
void ZyCheckWindow(ZyXmlCheck& check);
void ZyCheckControlWithContent(ZyXmlCheck& check);
void ZyCheckButton(ZyXmlCheck& check);
void ZyCheckCheckBox(ZyXmlCheck& check);
void ZyCheckEdit(ZyXmlCheck& check);
void ZyCheckComboEdit(ZyXmlCheck& check);
void ZyCheckTabSet(ZyXmlCheck& check);
void ZyCheckListWithoutItems(ZyXmlCheck& check);
void ZyCheckListBox(ZyXmlCheck& check);
void ZyCheckTreeWithoutItems(ZyXmlCheck& check);
void ZyCheckTree(ZyXmlCheck& check);
void ZyCheckMenuBar(ZyXmlCheck& check);
void ZyCheckProgressBar(ZyXmlCheck& check);
void ZyCheckScrollBar(ZyXmlCheck& check);
void ZyCheckZoomer(ZyXmlCheck& check);
void ZyCheckSplitter(ZyXmlCheck& check);
void ZyCheckValueControl(ZyXmlCheck& check);
void ZyCheckColorButton(ZyXmlCheck& check);
void ZyCheckColorEditor(ZyXmlCheck& check);
void ZyCheckGeneratorEditor(ZyXmlCheck& check);
void ZyCheckVectorEditor(ZyXmlCheck& check);
