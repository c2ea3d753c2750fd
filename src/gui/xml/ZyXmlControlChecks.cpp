#include "gui/xml/ZyXmlControlChecks.h"

#include "core/text/ZyUnitTexts.h"
#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyAlignment.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/windows/ZyModalValue.h"
#include "gui/xml/ZyXmlCheck.h"
#include "gui/xml/ZyXmlValues.h"

#include <limits>

namespace
{
void CheckCommonAttributes(ZyXmlCheck& check)
{
    check.Texts({"id", "caption", "help"});
    check.Flags({"visible", "enabled", "tabstop", "autodetectminimalsize", "overlaycontrol", "adaptsize", "plastic",
                 "plasticadaptsize", "collapsable", "collapsed", "clientlayout", "showhelp", "useparenthelp",
                 "enablesavestate", "savesubcontrolstate", "layoutsaveratio"});
    check.Offsets({"posx", "posy", "layoutborderx", "layoutbordery"});
    check.Lengths({"sizex", "sizey", "minclientsizex", "minclientsizey", "layoutratiox", "layoutratioy"});
    check.Choice("controltype", zyControlTypeNames);
    check.Choice("font", zyStdFontNames);
    check.Choice("layoutplacement", zyAlignmentNames);
    check.Choice("captiontype", zyCaptionTypeNames);
}

void CheckContent(ZyXmlCheck& check)
{
    check.Texts({"text", "stml"});
    check.Choice("icon", zyStdIconNames);
    check.Choice("bitmap", zyStdBitmapNames);
    check.Choice("font", zyStdFontNames);
    check.Choice("alignment", zyAlignmentNames);
    check.Offsets({"borderx", "bordery", "spacebetweentextandbitmap"});
}

void CheckComboItem(ZyXmlCheck& check) { check.Required("text"); }

void CheckTab(ZyXmlCheck& check)
{
    CheckContent(check);
    check.Lengths({"size"});
}

void CheckItemView(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"itemchecks"});
    check.Lengths({"itemheight", "minvisiblerows"});
}

void CheckListItem(ZyXmlCheck& check)
{
    CheckContent(check);
    check.Integers({"check"}, 0, 2);
    check.Flags({"hascheckbox", "enabled", "selected"});
}

void CheckTreeItem(ZyXmlCheck& check)
{
    CheckListItem(check);
    check.Flags({"open"});
    check.Each("item", CheckTreeItem);
}

void CheckMenuItem(ZyXmlCheck& check);

/// An item with items inside also stands for the menu that it opens.
void CheckMenu(ZyXmlCheck& check)
{
    if (check.GetElement().FindSubItem("item"))
        ZyCheckListWithoutItems(check);
    check.Each("item", CheckMenuItem);
}

void CheckMenuItem(ZyXmlCheck& check)
{
    check.Texts({"text"});
    check.Choice("icon", zyStdIconNames);
    check.Integers({"id"}, std::numeric_limits<std::int64_t>::min(), std::numeric_limits<std::int64_t>::max());
    CheckMenu(check);
}

void CheckMenuBarEntry(ZyXmlCheck& check)
{
    CheckContent(check);
    CheckMenu(check);
}
} // namespace

void ZyCheckControl(ZyXmlCheck& check)
{
    CheckCommonAttributes(check);
    for (const char* attribute : {"plastic", "plasticadaptsize"})
        if (check.GetElement().GetAttributeBool(attribute))
            check.FailAt(attribute, "possible without a content that wraps");
}

void ZyCheckWindow(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"closeonescape", "movetoscreencenter", "autosavestate", "savewindowpos", "savewindowsize"});
}

void ZyCheckControlWithContent(ZyXmlCheck& check)
{
    CheckCommonAttributes(check);
    CheckContent(check);
}

void ZyCheckButton(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.Flags({"default", "switchable", "unswitchable", "switched", "showbackground"});
    check.Integers({"switchedvalue", "unswitchedvalue"});
    check.Choice("modalvalue", zyModalValueNames);
}

void ZyCheckCheckBox(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.Flags({"threestate"});
    check.Integers({"default", "check"}, 0, 2);
}

void ZyCheckEdit(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Texts({"text", "showchar", "filter"});
    check.Flags({"wraplines", "readonly", "multiline", "centertext"});
    check.Integers({"maxlength", "cursorpos", "selectionstart", "selectionend"});
}

void ZyCheckComboEdit(ZyXmlCheck& check)
{
    ZyCheckEdit(check);
    check.AtMostOne("items", [](ZyXmlCheck& items) { items.Each("item", CheckComboItem); });
}

void ZyCheckTabSet(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"fitallbuttons"});
    check.AtMostOne("items", [](ZyXmlCheck& items) { items.Each("item", CheckTab); });
}

void ZyCheckListWithoutItems(ZyXmlCheck& check)
{
    CheckItemView(check);
    check.Flags({"multiselect", "selectonmove", "itemmovable", "computecolumncount"});
    check.Lengths({"columncount", "columnwidth"});
    check.Integers({"selected"});
}

void ZyCheckListBox(ZyXmlCheck& check)
{
    ZyCheckListWithoutItems(check);
    check.Each("item", CheckListItem);
}

void ZyCheckTreeWithoutItems(ZyXmlCheck& check)
{
    CheckItemView(check);
    check.Flags({"showroot"});
}

void ZyCheckTree(ZyXmlCheck& check)
{
    ZyCheckTreeWithoutItems(check);
    check.AtMostOne("item", CheckTreeItem);
}

void ZyCheckMenuBar(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Each("item", CheckMenuBarEntry);
}

void ZyCheckProgressBar(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Numbers({"mmin", "mmax", "value"});
}

void ZyCheckScrollBar(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"vertical"});
    check.Integers({"mmin", "mmax", "pagesize", "increase", "position"});
}

void ZyCheckZoomer(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"vertical"});
    check.Numbers({"mmin", "mmax", "minpagesize", "pagesize", "position"});
}

void ZyCheckSplitter(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Flags({"background"});
    check.Integers({"columns", "rows"}, 1, 256);
}

void ZyCheckValueControl(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.AtMostOne("value", ZyCheckValue);
    check.AtMostOne("maxvalue", ZyCheckValue);
}

void ZyCheckColorButton(ZyXmlCheck& check)
{
    ZyCheckButton(check);
    check.Color("color");
}

void ZyCheckColorEditor(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Color("color");
}

void ZyCheckGeneratorEditor(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Choice("type", zySignalGeneratorShapeNames);
}

void ZyCheckVectorEditor(ZyXmlCheck& check)
{
    ZyCheckControl(check);
    check.Vector("value");
}
