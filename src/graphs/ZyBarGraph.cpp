#include "graphs/ZyBarGraph.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"

#include <utility>

void ZyBarGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    const std::span<const float> values = GetValues();
    const ZyRect& plot = editor.GetPlotRect();
    const ZyGraphMapping mapping = MapBars(editor, values.size());
    const auto getColumn = [&](std::size_t bar) {
        return plot.x1 + ZyTruncatePixel(mapping.x.ToPixel(static_cast<double>(bar)));
    };
    const auto getRow = [&](double value) {
        return std::clamp(plot.y2 - ZyTruncatePixel(mapping.y.ToPixel(value)), plot.y1, plot.y2);
    };

    const ZyClipScope clip(drawer, plot);
    const ZyColor barColor = GetColor(drawer);
    for (std::size_t i = 0; i < values.size(); ++i)
    {
        const auto [top, bottom] = std::minmax({getRow(base), getRow(values[i])});
        const ZyRect bar{getColumn(i), top, std::max(getColumn(i), getColumn(i + 1) - 1), bottom};
        drawer.FillRectangle(bar, barColor.Faded(i % 2 == 0 ? 100 : 80), ZyColorOp::Alphablend);
        if (isEditable)
            drawer.Rectangle(bar, barColor, ZyColorOp::Alphablend);
    }
}

bool ZyBarGraph::OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    m_reached.reset();
    return !event.IsMiddle() && Edit(editor, event.position, event.IsRight());
}

bool ZyBarGraph::OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    const bool sets = editor.IsPressed(ZyMouseButton::Left);
    if (sets || editor.IsPressed(ZyMouseButton::Right))
        return Edit(editor, event.position, !sets);
    m_reached.reset();
    return false;
}

/// A quick hand is heard of only here and there: the bars that it crossed in between get what lies on its way.
bool ZyBarGraph::Edit(ZyGraphEditor& editor, ZyPoint pixel, bool resets)
{
    const std::size_t count = GetValues().size();
    if (count == 0)
        return false;
    const ZyRect& plot = editor.GetPlotRect();
    const ZyGraphMapping mapping = MapBars(editor, count);
    const ZyPointF to = mapping.ToValue({pixel.x - plot.x1, plot.y2 - pixel.y});
    const ZyPointF from = std::exchange(m_reached, to).value_or(to);
    const ZyGraphRange& view = mapping.x.values; // Beside it, no bar is set.
    const int first = static_cast<int>(view.from);
    const int end = std::min(static_cast<int>(std::ceil(view.to)), static_cast<int>(count));
    const auto findBar = [&](double x) { return x < view.from ? first - 1 : x < view.to ? static_cast<int>(x) : end; };
    int bar = findBar(from.x);
    const int last = findBar(to.x), step = (last > bar) - (last < bar);
    do
    {
        bar += step;
        const double share = bar == last ? 1 : ZyGraphRange{from.x, to.x}.GetShareOf(view.Clamp(bar + 0.5));
        const double value = resets ? base : range.Clamp(ZyGraphRange{from.y, to.y}.GetValueAt(share));
        if (bar < first || bar == end)
            continue;
        SetBar(static_cast<std::size_t>(bar), static_cast<float>(value));
        OnChange.Post({{this}, bar});
    } while (bar != last);
    editor.Invalidate();
    return true;
}

ZyGraphMapping ZyBarGraph::MapBars(const ZyGraphEditor& editor, std::size_t count) const
{
    const ZyRect& plot = editor.GetPlotRect();
    const ZyGraphRanges view = editor.GetView();
    const ZyGraphRange bars{0, static_cast<double>(count)};
    return {{bars.GetPart(view.x), {0, static_cast<double>(plot.GetWidth())}},
            {range.GetPart(view.y), {0, static_cast<double>(plot.GetHeight())}}};
}
