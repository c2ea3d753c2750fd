#include "graphs/ZyGraphAxis.h"

#include "drawing/ZyDrawer.h"
#include "drawing/ZyTextLayouter.h"

ZyGraphAxisPainter::ZyGraphAxisPainter(ZyDrawer& drawer, const ZyRect& plot, ZyAxis direction, const ZyRect& strip)
    : m_drawer(drawer), m_plot(plot), m_strip(strip), m_direction(direction)
{
    const ZyColor shape = drawer.GetStdColor(ZyStdColor::Shape);
    m_labelColor = shape.Faded(150);
    m_majorColor = shape.Inverted().Faded(120);
    m_minorColor = shape.Inverted().Faded(50);
}

std::vector<double> ZyGraphAxisPainter::Paint(const ZyGraphAxis& axis, ZyGraphRange view) const
{
    if (axis.renderer && view.GetSpan() > 0.1)
    {
        const ZyFont& font = m_drawer.GetStdFont(ZyStdFont::Small);
        const ZyAxisLayout layout = axis.renderer->Render(font, m_strip, m_direction, view);
        if (axis.hasLabels)
            PaintLabels(layout);
        return axis.hasGrid ? PaintGrid(layout, axis.subdivisions) : std::vector<double>();
    }
    if (axis.hasLabels)
        PaintEvenLabels(axis, axis.range.GetPart(view));
    if (axis.hasGrid)
        PaintEvenGrid(axis.subdivisions);
    return {};
}

void ZyGraphAxisPainter::PaintAxisLine() const
{
    const ZyRect line = m_direction == ZyAxis::X ? ZyRect{m_plot.x1, m_plot.y2, m_plot.x2, m_plot.y2}
                                                 : ZyRect{m_plot.x1, m_plot.y1, m_plot.x1, m_plot.y2};
    m_drawer.FillRectangle(line, m_labelColor, ZyColorOp::Alphablend);
}

/// A label that the view cuts would read as another number.
void ZyGraphAxisPainter::PaintLabels(const ZyAxisLayout& layout) const
{
    for (const ZyAxisLayout::Label& label : layout.labels)
        if (Intersect(label.rect, m_strip) == label.rect)
            PaintText(label.rect, label.text, m_direction == ZyAxis::X ? 0 : GetSide() | ZyTextMiddle);
}

std::vector<double> ZyGraphAxisPainter::PaintGrid(const ZyAxisLayout& layout, int subdivisions) const
{
    std::vector<double> positions;
    const auto paint = [&](const ZyAxisLayout::Line& line, ZyColor color) {
        PaintLine(ZyTruncatePixel(line.pixel), color);
        positions.push_back(line.position);
    };
    for (const ZyAxisLayout::Label& label : layout.labels)
        if (label.position > 0 && label.position < 1)
            paint(label, m_majorColor);
    for (const ZyAxisLayout::Line& line : layout.minorLines)
        paint(line, m_minorColor);
    for (std::size_t i = 1; i < layout.labels.size() && !layout.hasOwnMinorLines; ++i)
    {
        const ZyAxisLayout::Line &from = layout.labels[i - 1], &to = layout.labels[i];
        const int first = ZyTruncatePixel(from.pixel), distance = ZyTruncatePixel(to.pixel) - first;
        for (int step = 1; step < subdivisions; ++step)
            paint({from.position + step * (to.position - from.position) / subdivisions,
                   static_cast<double>(first + step * distance / subdivisions)},
                  m_minorColor);
    }
    return positions;
}

void ZyGraphAxisPainter::PaintEvenLabels(const ZyGraphAxis& axis, ZyGraphRange values) const
{
    const bool isAcross = m_direction == ZyAxis::X;
    PaintText(m_strip, axis.getText(values.from), isAcross ? +ZyTextMiddle : GetSide() | ZyTextBottom);
    PaintText(m_strip, axis.getText(values.to), isAcross ? ZyTextRight | ZyTextMiddle : GetSide());

    const int stepCount = Length(m_plot, m_direction) / At(cell, m_direction);
    const int reach = isAcross ? cell.x : 10;
    for (int step = 1; step < stepCount; ++step)
    {
        ZyRect rect = m_strip;
        Start(rect, m_direction) = GetEvenPixel(step, stepCount) - reach;
        End(rect, m_direction) = GetEvenPixel(step, stepCount) + reach;
        PaintText(rect, axis.getText(values.from + step * values.GetSpan() / stepCount),
                  (isAcross ? +ZyTextCenter : GetSide()) | ZyTextMiddle);
    }
}

/// The longer side of a cell is divided further, so that the grid is about square.
void ZyGraphAxisPainter::PaintEvenGrid(int subdivisions) const
{
    const int squaresPerCell = std::max(1, At(cell, m_direction) / At(cell, Other(m_direction)));
    const int stepCount = Length(m_plot, m_direction) / At(cell, m_direction) * squaresPerCell * subdivisions;
    for (int step = 1; step < stepCount; ++step)
        PaintLine(GetEvenPixel(step, stepCount), step % subdivisions == 0 ? m_majorColor : m_minorColor);
}

int ZyGraphAxisPainter::GetEvenPixel(int step, int stepCount) const
{
    const int distance = Length(m_plot, m_direction) * step / stepCount;
    return m_direction == ZyAxis::X ? m_plot.x1 + distance : m_plot.y2 - distance;
}

/// Labels beside the plot stand against it.
std::uint8_t ZyGraphAxisPainter::GetSide() const { return m_strip.x1 < m_plot.x1 ? +ZyTextRight : 0; }

void ZyGraphAxisPainter::PaintText(const ZyRect& rect, const ZyString& text, std::uint8_t placement) const
{
    const ZyFont& font = m_drawer.GetStdFont(ZyStdFont::Small);
    if (ZyTextLayouter::MeasureText(font, text).x > rect.GetWidth())
        placement &= static_cast<std::uint8_t>(~ZyTextRight); // It may reach into the plot, but must keep its sign.
    m_drawer.AlignedTextOut(font, rect, text, placement | ZyTextSingleLine, m_labelColor, ZyColorOp::Alphablend);
}

void ZyGraphAxisPainter::PaintLine(int pixel, ZyColor color) const
{
    ZyRect line = m_plot;
    Start(line, m_direction) = End(line, m_direction) = pixel;
    m_drawer.FillRectangle(Intersect(line, m_plot), color, ZyColorOp::Alphablend);
}
