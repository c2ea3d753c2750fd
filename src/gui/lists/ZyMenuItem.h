#pragma once

#include "core/threads/ZyEvent.h"
#include "gui/lists/ZyListBoxItem.h"

class ZyMenu;

/// One row of a menu. Texts beside an icon are markup: names from outside go through ZyFormatMarkup.
class ZyMenuItem : public ZyListBoxItem
{
public:
    /// Just the content, without a column for icons.
    ZyMenuItem(ZyContentData content, std::int64_t id);
    /// An icon, a picture or a blank in the icons' column, then the text.
    ZyMenuItem(const ZyString& text, ZyImageSource icon, std::int64_t id);
    /// The same with a bold title above a description.
    ZyMenuItem(const ZyString& title, const ZyString& description, ZyImageSource icon, std::int64_t id);
    ~ZyMenuItem() override;

    ZyMenu* GetSubmenu() const { return m_submenu.get(); }
    /// An empty menu that opens beside the item, in place of any former one. The item itself can't be chosen then.
    ZyMenu& MakeSubmenu();

    bool isSeparator = false; ///< Half as high as the others.

    ZyEvent<ZyEventParams> OnNotify; ///< The item was chosen, and its menu has closed.

private:
    std::unique_ptr<ZyMenu> m_submenu;
};
