#include "gui/xml/ZyXmlControlChecks.h"

#include "colors/ZyColorAttributes.h"
#include "gui/base/ZyControlAttributes.h"
#include "gui/controls/ZyStandardAttributes.h"
#include "gui/edits/ZyEditAttributes.h"
#include "gui/lists/ZyListAttributes.h"
#include "gui/xml/ZyXmlValues.h"

namespace
{
void CheckComboItem(ZyXmlCheck& check) { check.Require(ZyComboItemAttributes().text); }

void CheckTab(ZyXmlCheck& check)
{
    check.Allow(ZyContentAttributes());
    check.Allow(ZyTabAttributes());
}

void CheckViewItem(ZyXmlCheck& check)
{
    check.Allow(ZyContentAttributes());
    check.Allow(ZyViewItemAttributes());
}

void CheckTreeItem(ZyXmlCheck& check)
{
    CheckViewItem(check);
    check.Allow(ZyTreeItemAttributes());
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
    check.Allow(ZyMenuItemAttributes());
    CheckMenu(check);
}

void CheckMenuBarEntry(ZyXmlCheck& check)
{
    check.Allow(ZyContentAttributes());
    CheckMenu(check);
}
} // namespace

void ZyCheckControl(ZyXmlCheck& check)
{
    constexpr ZyControlAttributes attributes;
    check.Allow(attributes);
    for (const auto& attribute : {attributes.isPlastic, attributes.fitsScreenAspect})
        if (check.GetElement().GetAttributeBool(attribute))
            check.FailAt(attribute, "possible without a content that wraps");
}

void ZyCheckControlWithContent(ZyXmlCheck& check)
{
    check.Allow(ZyControlAttributes());
    check.Allow(ZyContentAttributes());
}

void ZyCheckButton(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.Allow(ZyButtonAttributes());
}

void ZyCheckCheckBox(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.Allow(ZyCheckBoxAttributes());
}

void ZyCheckComboEdit(ZyXmlCheck& check)
{
    ZyCheckControlWith<ZyEditAttributes>(check);
    check.AtMostOne("items", [](ZyXmlCheck& items) { items.Each("item", CheckComboItem); });
}

void ZyCheckTabSet(ZyXmlCheck& check)
{
    ZyCheckControlWith<ZyTabSetAttributes>(check);
    check.AtMostOne("items", [](ZyXmlCheck& items) { items.Each("item", CheckTab); });
}

void ZyCheckListWithoutItems(ZyXmlCheck& check)
{
    ZyCheckControlWith<ZyItemViewAttributes>(check);
    check.Allow(ZyListBoxAttributes());
}

void ZyCheckListBox(ZyXmlCheck& check)
{
    ZyCheckListWithoutItems(check);
    check.Each("item", CheckViewItem);
}

void ZyCheckTreeWithoutItems(ZyXmlCheck& check)
{
    ZyCheckControlWith<ZyItemViewAttributes>(check);
    check.Allow(ZyTreeAttributes());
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

void ZyCheckValueControl(ZyXmlCheck& check)
{
    ZyCheckControlWithContent(check);
    check.AtMostOne("value", ZyCheckValue);
    check.AtMostOne("maxvalue", ZyCheckValue);
}

void ZyCheckColorButton(ZyXmlCheck& check)
{
    ZyCheckButton(check);
    check.Allow(ZyColorAttributes());
}
