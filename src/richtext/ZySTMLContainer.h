#pragma once

#include "richtext/ZySTMLItem.h"

#include <vector>

/// Items one below the other: a document, or what is in a table's cell.
class ZySTMLContainer : public ZySTMLItem
{
public:
    template <typename Item>
    Item& Add(std::unique_ptr<Item> item)
    {
        Item& added = *item;
        m_items.push_back(std::move(item));
        return added;
    }

    ZySize Measure(int width) const override;
    bool StartsNewLine() const override;
    void Draw(const ZySTMLCanvas& canvas, const ZyRect& rect, bool isInverted) const override;

protected:
    ZySize ComputeLeastSize(const ZySTMLContext& context) override;
    int ComputeLayoutSize(ZySize room) override;

private:
    std::vector<std::unique_ptr<ZySTMLItem>> m_items;
};
