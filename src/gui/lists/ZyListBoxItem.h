#pragma once

#include "gui/lists/ZyViewItem.h"

class ZyDrawStyle;

/// One row of a list or a menu.
class ZyListBoxItem : public ZyViewItem
{
public:
    explicit ZyListBoxItem(ZyContentData content = ZyString(), std::int64_t id = 0)
        : ZyViewItem(std::move(content)), m_id(id)
    {}

    /// The number by which its maker knows the item.
    std::int64_t GetId() const { return m_id; }
    void SetContent(ZyContentData content) override;

private:
    friend class ZyListBox;

    int GetHeight(const ZyDrawStyle& style, int width) const;
    void ForgetHeight() { m_measuredWidth.reset(); }

    std::int64_t m_id;
    mutable std::optional<int> m_measuredWidth;
    mutable int m_measuredHeight = 0;
};
