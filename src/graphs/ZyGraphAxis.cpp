#include "graphs/ZyGraphAxis.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyTextLayouter.h"

#include <iterator>

ZyGraphAxisPainter::ZyGraphAxisPainter(ZyDrawer& drawer, const ZyRect& plot, ZyAxis direction, const ZyRect& strip)
    : m_drawer(drawer),
      m_plot(plot),
      m_strip(strip),
      m_cell(drawer.ScaleX(leastCell.x), drawer.ScaleY(leastCell.y)),
      m_direction(direction)
{
    const ZyColor shape = drawer.GetStdColor(ZyStdColor::Shape);
    m_labelColor = shape.Faded(150);
    m_majorColor = shape.Inverted().Faded(179);
    m_minorColor = shape.Inverted().Faded(50);
}

std::vector<double> ZyGraphAxisPainter::Paint(const ZyGraphAxis& axis, ZyGraphRange view) const
{
    ZyAxisLayout layout;
    if (axis.renderer && view.GetSpan() > 0.1)
        layout = axis.renderer->Render(m_drawer.GetStdFont(ZyStdFont::Small), m_strip, m_direction, view);
    const std::vector<GridLine> lines = ListGrid(layout, axis.subdivisions);
    std::vector<ZyAxisLayout::Label> labels = ListVisibleLabels(layout);
    const auto areTooFew = [&] { return labels.size() < 2 && view != ZyGraphRange{}; };
    if (areTooFew())
        labels = ListVisibleLabels(LabelGrid(axis, layout, lines, view));
    if (!axis.renderer || areTooFew())
    {
        PaintEvenSteps(axis, axis.range.GetPart(view));
        return {};
    }
    if (axis.hasLabels)
        PaintLabels(labels);
    if (!axis.hasGrid)
        return {};
    PaintGrid(lines);
    std::vector<double> positions(lines.size());
    std::ranges::transform(lines, positions.begin(), &GridLine::position);
    return positions;
}

void ZyGraphAxisPainter::PaintAxisLine() const
{
    const ZyRect line = m_direction == ZyAxis::X ? ZyRect{m_plot.x1, m_plot.y2, m_plot.x2, m_plot.y2}
                                                 : ZyRect{m_plot.x1, m_plot.y1, m_plot.x1, m_plot.y2};
    m_drawer.FillRectangle(line, m_labelColor, ZyColorOp::Alphablend);
}

/// One that the view cuts would read as another number.
std::vector<ZyAxisLayout::Label> ZyGraphAxisPainter::ListVisibleLabels(const ZyAxisLayout& layout) const
{
    std::vector<ZyAxisLayout::Label> visible;
    std::ranges::copy_if(layout.labels, std::back_inserter(visible), [this](const ZyAxisLayout::Label& label) {
        return ZyIntersect(label.rect, m_strip) == label.rect;
    });
    return visible;
}

void ZyGraphAxisPainter::PaintLabels(const std::vector<ZyAxisLayout::Label>& labels) const
{
    for (const ZyAxisLayout::Label& label : labels)
        PaintText(label.rect, label.text, m_direction == ZyAxis::X ? 0 : GetSide() | ZyTextMiddle);
}

auto ZyGraphAxisPainter::ListGrid(const ZyAxisLayout& layout, int subdivisions) -> std::vector<GridLine>
{
    std::vector<GridLine> lines;
    const auto add = [&](double position, double pixel, bool isMajor) {
        if (position > 0 && position < 1)
            lines.push_back({position, ZyTruncatePixel(pixel), isMajor});
    };
    for (const ZyAxisLayout::Label& label : layout.labels)
        add(label.position, label.pixel, true);
    for (const ZyAxisLayout::Line& line : layout.minorLines)
        lines.push_back({line.position, ZyTruncatePixel(line.pixel), false});
    if (layout.hasOwnMinorLines || layout.labels.size() < 2)
        return lines;

    // Where the label at the end had no room, the steps go on to there.
    std::vector<ZyAxisLayout::Line> steps(layout.labels.begin(), layout.labels.end());
    const ZyAxisLayout::Line before = steps.end()[-2], last = steps.back();
    steps.push_back({2 * last.position - before.position, 2 * last.pixel - before.pixel});
    for (std::size_t i = 1; i < steps.size(); ++i)
    {
        const ZyAxisLayout::Line &from = steps[i - 1], &to = steps[i];
        const int first = ZyTruncatePixel(from.pixel), distance = ZyTruncatePixel(to.pixel) - first;
        for (int part = 1; part < subdivisions; ++part)
            add(from.position + part * (to.position - from.position) / subdivisions,
                first + part * distance / subdivisions, false);
    }
    return lines;
}

/// For a view into which less than two of the renderer's own labels fall. Where there is no room for all lines, every
/// second one loses its label, but never that which the renderer labels.
ZyAxisLayout ZyGraphAxisPainter::LabelGrid(const ZyGraphAxis& axis, const ZyAxisLayout& own,
                                           std::vector<GridLine> lines, ZyGraphRange view) const
{
    for (const ZyAxisLayout::Label& label : own.labels)
        if (label.position == 0 || label.position == 1) // The ends of the axis have no lines.
            lines.push_back({label.position, ZyTruncatePixel(label.pixel), true});
    std::erase_if(lines, [this](const GridLine& line) {
        return line.pixel < ZyStart(m_plot, m_direction) || line.pixel > ZyEnd(m_plot, m_direction);
    });
    std::ranges::sort(lines, {}, &GridLine::position);
    const auto major = std::ranges::find(lines, true, &GridLine::isMajor);
    const std::size_t kept = major == lines.end() ? 0 : static_cast<std::size_t>(major - lines.begin());
    const bool hasUnits = MeasureWidest(axis, axis.range.GetPart(view)) <= m_strip.GetWidth();
    for (std::size_t step = 1;; step *= 2)
    {
        ZyAxisRenderer labels;
        std::size_t count = 0;
        for (std::size_t i = kept % step; i < lines.size(); i += step, ++count)
            labels.AddLabel(Format(axis, axis.range.GetValueAt(lines[i].position), 0, hasUnits), lines[i].position);
        ZyAxisLayout layout = labels.Render(m_drawer.GetStdFont(ZyStdFont::Small), m_strip, m_direction, view);
        if (layout.labels.size() == count)
            return layout;
    }
}

void ZyGraphAxisPainter::PaintGrid(const std::vector<GridLine>& lines) const
{
    for (const GridLine& line : lines)
        PaintLine(line.pixel, line.isMajor ? m_majorColor : m_minorColor);
}

void ZyGraphAxisPainter::PaintEvenSteps(const ZyGraphAxis& axis, ZyGraphRange values) const
{
    std::vector<ZyString> labels = ListEvenLabels(axis, values, 0);
    constexpr int mostDecimals = 9;
    for (int more = 1; more <= mostDecimals && axis.getLabel && std::ranges::adjacent_find(labels) != labels.end();
         ++more)
    {
        std::vector<ZyString> finer = ListEvenLabels(axis, values, more);
        if (!HaveRoom(finer))
            break;
        labels = std::move(finer);
    }
    if (axis.hasLabels)
        PaintEvenLabels(labels);
    if (axis.hasGrid)
        PaintEvenGrid(static_cast<int>(labels.size()) - 1, axis.subdivisions);
}

/// As many as have room, from one end of the plot to the other.
std::vector<ZyString> ZyGraphAxisPainter::ListEvenLabels(const ZyGraphAxis& axis, ZyGraphRange values,
                                                         int moreDecimals) const
{
    const int widest = MeasureWidest(axis, values, moreDecimals);
    int cell = ZyAt(m_cell, m_direction);
    if (axis.hasLabels && m_direction == ZyAxis::X) // Those at the ends reach into the plot with all of their width.
        cell = std::max(cell, widest * 3 / 2 + m_cell.x / 10);
    const int stepCount = std::max(1, ZyLength(m_plot, m_direction) / cell);
    std::vector<ZyString> labels;
    for (int step = 0; step <= stepCount; ++step)
        labels.push_back(Format(axis, values.GetValueAt(static_cast<double>(step) / stepCount), moreDecimals,
                                widest <= m_strip.GetWidth()));
    return labels;
}

ZyString ZyGraphAxisPainter::Format(const ZyGraphAxis& axis, double value, int moreDecimals, bool hasUnit)
{
    return axis.getLabel ? axis.getLabel(value, moreDecimals, hasUnit) : axis.getText(value);
}

/// Of the labels at both ends, with their units.
int ZyGraphAxisPainter::MeasureWidest(const ZyGraphAxis& axis, ZyGraphRange values, int moreDecimals) const
{
    return std::max(Measure(Format(axis, values.from, moreDecimals, true)),
                    Measure(Format(axis, values.to, moreDecimals, true)));
}

bool ZyGraphAxisPainter::HaveRoom(const std::vector<ZyString>& evenLabels) const
{
    const int first = Measure(evenLabels.front()), last = Measure(evenLabels.back());
    return (m_direction == ZyAxis::X ? first + last : std::max(first, last)) <= m_strip.GetWidth();
}

/// Of those that read the same only the first one is true, and it stays where there is no room for two.
void ZyGraphAxisPainter::PaintEvenLabels(const std::vector<ZyString>& labels) const
{
    const bool isAcross = m_direction == ZyAxis::X;
    PaintText(m_strip, labels.front(), isAcross ? +ZyTextMiddle : GetSide() | ZyTextBottom);
    if (labels.back() != labels.front() && !(isAcross && !HaveRoom(labels)))
        PaintText(m_strip, labels.back(), isAcross ? ZyTextRight | ZyTextMiddle : GetSide());

    const int reach = isAcross ? m_cell.x : m_cell.y / 3, stepCount = static_cast<int>(labels.size()) - 1;
    for (int step = 1; step < stepCount; ++step)
    {
        const ZyString& label = labels[static_cast<std::size_t>(step)];
        if (label == labels[static_cast<std::size_t>(step) - 1] || label == labels.back())
            continue;
        ZyRect rect = m_strip;
        ZyStart(rect, m_direction) = GetEvenPixel(step, stepCount) - reach;
        ZyEnd(rect, m_direction) = GetEvenPixel(step, stepCount) + reach;
        PaintText(rect, label, (isAcross ? +ZyTextCenter : GetSide()) | ZyTextMiddle);
    }
}

/// The longer side of a cell is divided further, so that the grid is about square.
void ZyGraphAxisPainter::PaintEvenGrid(int stepCount, int subdivisions) const
{
    const int squaresPerCell = std::max(1, ZyAt(m_cell, m_direction) / ZyAt(m_cell, ZyOtherAxis(m_direction)));
    const int lineCount = stepCount * squaresPerCell * subdivisions;
    for (int step = 1; step < lineCount; ++step)
        PaintLine(GetEvenPixel(step, lineCount), step % subdivisions == 0 ? m_majorColor : m_minorColor);
}

int ZyGraphAxisPainter::GetEvenPixel(int step, int stepCount) const
{
    const int distance = ZyLength(m_plot, m_direction) * step / stepCount;
    return m_direction == ZyAxis::X ? m_plot.x1 + distance : m_plot.y2 - distance;
}

/// Labels beside the plot stand against it.
std::uint8_t ZyGraphAxisPainter::GetSide() const { return m_strip.x1 < m_plot.x1 ? +ZyTextRight : 0; }

int ZyGraphAxisPainter::Measure(const ZyString& text) const
{
    return ZyTextLayouter::MeasureText(m_drawer.GetStdFont(ZyStdFont::Small), text).x;
}

void ZyGraphAxisPainter::PaintText(const ZyRect& rect, const ZyString& text, std::uint8_t placement) const
{
    if (Measure(text) > rect.GetWidth())
        placement &= static_cast<std::uint8_t>(~ZyTextRight); // It may reach into the plot, but must keep its sign.
    m_drawer.AlignedTextOut(m_drawer.GetStdFont(ZyStdFont::Small), rect, text, placement | ZyTextSingleLine,
                            m_labelColor, ZyColorOp::Alphablend);
}

void ZyGraphAxisPainter::PaintLine(int pixel, ZyColor color) const
{
    ZyRect line = m_plot;
    ZyStart(line, m_direction) = ZyEnd(line, m_direction) = pixel;
    m_drawer.FillRectangle(ZyIntersect(line, m_plot), color, ZyColorOp::Alphablend);
}
