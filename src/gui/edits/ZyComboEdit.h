#pragma once

#include "core/text/ZyStringList.h"
#include "gui/edits/ZyEdit.h"

/// An edit with a menu of texts to choose from, which its button and the keys Up and Down open. Any other text can be
/// typed all the same.
class ZyComboEdit final : public ZyEdit
{
public:
    explicit ZyComboEdit(ZyString name = {}, ZyString text = {}, bool hasKeyboardButton = false);
    ~ZyComboEdit() override;

    const ZyStringList& GetItems() const { return m_items; }
    void SetItems(ZyStringList items) { m_items = std::move(items); }
    void ShowMenu();

    void LoadFromXml(const ZyXMLItem& item) override;
    void GetHelpText(ZyHelpDescription& help) const override;

protected:
    bool OnKeyDown(const ZyKeyEvent& event) override;

private:
    ZyStringList m_items;
    std::unique_ptr<ZyMenu> m_menu;
};
