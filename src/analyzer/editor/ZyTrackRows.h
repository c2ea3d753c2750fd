#pragma once

#include "analyzer/editor/ZyWatchedTracks.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyPanel.h"

#include <ranges>

/// One control for each track, from the top down. A Row has FollowLook, which shows the track's present look.
template <typename Row>
class ZyTrackRows final : public ZyContainer
{
public:
    ZyTrackRows() : ZyContainer("Tracks") { SetUsesParentHelp(true); }

    /// Before the style scales it. Rows grow with their container up to that; without it they keep their height.
    void SetLargestRow(int height) { m_largestRow = height; }

    /// Rows of tracks that stay are kept. A new one is made of its track and the further arguments.
    template <typename... Arguments>
    void FollowTracks(const ZyWatchedTracks& tracks, Arguments&... arguments)
    {
        m_keptHeight = 0;
        const std::vector<Item> before = m_items;
        tracks.Match(m_items, [&](const ZyWatchedTracks::Entry& watched) {
            Row& row = AddChild<Row>(watched, arguments...);
            row.SetUsesParentHelp(true);
            for (const auto& child : row.GetChildren())
                child->SetUsesParentHelp(true);
            return Item{watched, &row};
        });
        for (const Item& item : before)
            if (item.watched->isRemoved)
                RemoveChild(*item.row);
        for (const Item& item : m_items)
            item.row->FollowLook();
        if (m_items != before)
            Stack();
    }

    /// Keeps the height: what scrolls the rows stays where it is until they are back.
    void Clear()
    {
        if (m_items.empty())
            return;
        m_keptHeight = GetMinimalSize().y;
        m_items.clear();
        DeleteChildren();
        Stack();
    }

    ZySize ComputeMinimalSize() override { return {0, m_keptHeight}; }
    auto GetRows() const { return m_items | std::views::transform(&Item::row); }

private:
    struct Item
    {
        ZyWatchedTracks::Entry watched;
        Row* row;

        friend bool operator==(const Item&, const Item&) = default;
    };

    void Stack()
    {
        DeleteLayouts();
        if (m_largestRow)
            AddLayout<ZyLayoutClient>(ZyAxis::Y).SetLargestShare(*m_largestRow);
        for (const Item& item : m_items)
        {
            if (!m_largestRow)
                AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top);
            GetLastLayout()->AddControl(*item.row);
        }
        InvalidateMinimalSize();
    }

    std::vector<Item> m_items;
    std::optional<int> m_largestRow;
    int m_keptHeight = 0; ///< While there are no rows.
};
