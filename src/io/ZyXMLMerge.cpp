#include "core/ZyRandom.h"
#include "io/ZyXMLItem.h"

static bool IsHeads() { return ZyRandomSeed::Draw() % 2 != 0; }

/// Its lists are as long as it says: they and the count only fit together.
static bool CountsLists(const ZyXMLItem& item)
{
    return item.HasAttribute("Count") || item.HasAttribute("StepItemCount");
}

void ZyXMLItem::Merge(ZyXMLItem& other, bool isRecursive)
{
    if (IsHeads())
        m_text = other.m_text;
    for (const auto& item : m_subItems)
        if (ZyXMLItem* match = other.FindSubItem(item->m_name))
        {
            const auto draw = ZyRandomSeed::Draw() % 8;
            const bool staysWhole = CountsLists(*item) || CountsLists(*match);
            if (draw == 1 || (staysWhole && draw % 2 != 0))
                *item = std::move(*match);
            else if (draw > 1 && !staysWhole && isRecursive)
                item->Merge(*match);
            other.RemoveSubItem(*match);
        }
    for (const auto& item : other.m_subItems)
        if (IsHeads())
        {
            ZyXMLItem& added = AddSubItem({});
            added.CopyFrom(*item);
            if (!CountsLists(added))
                added.ClearChildren();
        }
    for (const auto& [name, value] : other.m_attributes)
        if (IsHeads())
            SetAttribute(name, value);
}
