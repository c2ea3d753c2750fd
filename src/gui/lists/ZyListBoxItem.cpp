#include "gui/lists/ZyListBoxItem.h"

#include <algorithm>

void ZyListBoxItem::SetContent(ZyContentData content)
{
    ZyViewItem::SetContent(std::move(content));
    ForgetHeight();
}

int ZyListBoxItem::GetHeight(const ZyDrawStyle& style, int width) const
{
    if (m_measuredWidth != width)
    {
        const ZyContentData& content = GetContent();
        m_measuredHeight =
            std::max(1, width > 0 ? content.ComputeHeight(style, width) : content.ComputeUnwrappedHeight(style));
        m_measuredWidth = width;
    }
    return m_measuredHeight;
}
