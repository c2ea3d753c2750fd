#include "richtext/ZySTMLContainer.h"

namespace
{
ZySize Stack(ZySize above, ZySize below) { return {std::max(above.x, below.x), ZySTMLBounded(above.y + below.y)}; }
} // namespace

ZySize ZySTMLContainer::ComputeLeastSize(const ZySTMLContext& context)
{
    ZySize size{0, 0};
    for (const auto& item : m_items)
    {
        item->Prepare(context);
        size = Stack(size, item->GetLeastSize());
    }
    return size;
}

ZySize ZySTMLContainer::Measure(int width) const
{
    ZySize size{0, 0};
    for (const auto& item : m_items)
        size = Stack(size, item->Measure(width));
    return size;
}

bool ZySTMLContainer::StartsNewLine() const { return std::ranges::any_of(m_items, &ZySTMLItem::StartsNewLine); }

int ZySTMLContainer::ComputeLayoutSize(ZySize room)
{
    int height = 0;
    for (const auto& item : m_items)
        height = ZySTMLBounded(height + item->LayOut({room.x, ZySTMLBounded(room.y - height)}));
    return std::min(room.y, height);
}

void ZySTMLContainer::Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const
{
    const int bottom = canvas.drawer.GetClipRect().y2;
    int top = rect.y1;
    for (const auto& item : m_items)
    {
        if (top > bottom)
            break;
        item->Draw(canvas, {rect.x1, top, rect.x2, top + item->GetLayoutHeight() - 1}, isInverted);
        top += item->GetLayoutHeight();
    }
}
