#include "gui/edits/ZyComboEdit.h"

#include "gui/controls/ZyButton.h"
#include "gui/edits/ZyEditAttributes.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
bool OpensMenu(const ZyKeyEvent& event) { return event.key == ZyKeyUp || event.key == ZyKeyDown; }
} // namespace

ZyComboEdit::ZyComboEdit(ZyString name, ZyString text, bool hasKeyboardButton)
    : ZyEdit(std::move(name), std::move(text), hasKeyboardButton)
{
    ZyButton& button = AddButton(std::make_unique<ZyButton>("Menu", ZyStdIcon::Down));
    button.OnClick.Connect(*this, [this] { ShowMenu(); });
}

ZyComboEdit::~ZyComboEdit() = default;

void ZyComboEdit::ShowMenu()
{
    m_menu = std::make_unique<ZyMenu>();
    for (const ZyString& text : m_items)
        m_menu->AddItem(ZyContentData(text), 0).OnNotify.Connect(*this, [this, text] {
            SetText(text);
            PostNotify();
        });
    const auto present = std::ranges::find(m_items, GetText());
    // For a text of the user's own, the keys begin at the first item.
    m_menu->GetList().SetCurrentIndex(static_cast<int>(present - m_items.begin()));
    m_menu->ShowModeless(this);
}

bool ZyComboEdit::OnKeyDown(const ZyKeyEvent& event)
{
    if (!OpensMenu(event))
        return ZyEdit::OnKeyDown(event);
    ShowMenu();
    return true;
}

void ZyComboEdit::LoadFromXml(const ZyXMLItem& item)
{
    ZyEdit::LoadFromXml(item);
    ZyStringList texts;
    if (const ZyXMLItem* items = item.FindSubItem("items"))
        for (const ZyXMLItem& entry : items->GetSubItems("item"))
            texts.push_back(entry.GetRequiredAttribute(ZyComboItemAttributes().text));
    SetItems(std::move(texts));
}

void ZyComboEdit::GetHelpText(ZyHelpDescription& help) const
{
    ZyEdit::GetHelpText(help);
    help.SetControl("Combo-edit", "Combo-edit control is editable like normal editor, however you can use button "
                                  "located on the right side to show a menu containing predefined values ");
    help.AddItems({"<control>Up or Down key</control> or a click on the button shows the menu."});
}
