// How an envelope graph looks.

#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyFormatter.h"
#include "graphs/ZyGraphEditor.h"
#include "graphs/ZyGraphMarks.h"
#include "modulation/editor/ZyCurvePictures.h"
#include "modulation/editor/ZyEnvelopeGraph.h"
#include "raster/ZyHsv.h"

namespace
{
constexpr ZyColorOp blend = ZyColorOp::Alphablend;

ZyPoint Round(ZyPointF pixel) { return {ZyRoundPixel(pixel.x), ZyRoundPixel(pixel.y)}; }

void DrawSmoothingBar(ZyDrawer& drawer, ZyGraphRange ends, int row, int reach, ZyColor color)
{
    const int left = ZyRoundPixel(ends.from), right = ZyRoundPixel(ends.to);
    drawer.FillRectangle({left + 1, row, right - 1, row}, color, blend);
    for (const int column : {left, right})
        drawer.FillRectangle({column, row - reach, column, row + reach}, color, blend);
}

ZyString GetCurveText(const ZyEnvelope::Point& point)
{
    const int percent = ZyRoundHalfUp(point.c * 100), count = ZyRoundHalfUp(point.c * point.c * 64);
    const auto counted = [count](const char* one, const char* many) {
        return count < 2 ? ZyString(one) : ZyFormat(many, count);
    };
    switch (point.type)
    {
        using enum ZyEnvelope::PointType;
    case Free1:
        return ZyFormat("{0}% x {1}%", ZyRoundHalfUp(point.cx * 100), percent);
    case Smooth1:
    case Smooth2:
        return {};
    case Stairs:
        return counted("1 stair", "{0} stairs");
    case Pulses:
        return counted("1 pulse", "{0} pulses");
    case Saw:
        return counted("1 tooth", "{0} teeth");
    case Triangles:
        return counted("1 triangle", "{0} triangles");
    case Sines:
        return counted("1 wave", "{0} waves");
    default:
        return ZyFormat("{0}%", percent);
    }
}
} // namespace

void ZyEnvelopeGraph::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    if (GetPoints().empty())
        return;
    const ZyEnvelopeHandles handles = GetHandles();
    DrawCurve(drawer, handles);
    if (!isEditable || m_envelope->isDrawingMode)
        return;
    const ZyClipScope clip(drawer, editor.GetOverlayRect());
    DrawPointMarks(drawer, handles);
    DrawCurvatureCircles(drawer, handles);
    if (!IsDragging())
        return;
    if (m_drag->part == Part::Space)
        DrawBand(drawer, handles.GetMapping());
    editor.SetMessage(GetDragText(editor));
}

void ZyEnvelopeGraph::DrawCurve(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const
{
    const ZyRect& plot = GetEditor()->GetPlotRect();
    const ZyGraphMapping& mapping = handles.GetMapping();
    const ZyGraphRange range = GetRanges().y;
    std::vector<double> values(static_cast<std::size_t>(plot.GetWidth())), rows(values.size());
    const double step = mapping.x.values.GetSpan() / std::max(plot.GetWidth() - 1, 1);
    handles.GetComputer().ComputeBlock(values, mapping.x.values.from, step);

    const ZyClipScope clip(drawer, GetEditor()->GetFrameRect());
    // A deep zoom puts rows further away than can be drawn.
    const ZyGraphRange nearPlot{plot.y1 - 1e4, plot.y2 + 1e4};
    const auto toRow = [&](double value) { return nearPlot.Clamp(mapping.y.ToPixel(value)); };
    if (isFilled)
    {
        const auto toRowInRange = [&](double value) { return toRow(range.Clamp(value)); };
        std::ranges::transform(values, rows.begin(), toRowInRange);
        ZyFillBelowCurve(drawer, plot.x1, rows, toRowInRange(fillReference), GetColor(drawer));
    }

    // The line runs only from the first point to the last.
    const double start = GetPoints().front().x, end = GetPoints().back().x;
    const int startColumn = ZyRoundPixel(mapping.x.ToPixel(start)), endColumn = ZyRoundPixel(mapping.x.ToPixel(end));
    const int first = std::max(startColumn, plot.x1), last = std::min(endColumn, plot.x2);
    if (first >= last)
        return;
    std::ranges::transform(values, rows.begin(), toRow);
    const auto between =
        std::span(rows).subspan(static_cast<std::size_t>(first - plot.x1), static_cast<std::size_t>(last - first + 1));
    // The steps at its ends would fall between two columns, or beside the plot.
    constexpr double endless = std::numeric_limits<double>::infinity();
    if (first == startColumn)
        between.front() = toRow(handles.GetComputer().GetValueAt(std::nextafter(start, -endless)));
    if (last == endColumn)
        between.back() = toRow(handles.GetComputer().GetValueAt(end));
    drawer.Curve(first, between, ZyGetLineColor(GetColor(drawer)), std::max(1, drawer.ScaleY(1)));
}

void ZyEnvelopeGraph::DrawPointMarks(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const
{
    const ZyColor plain = GetColor(drawer);
    const bool isSelecting = m_drag && m_drag->part == Part::Space;
    for (std::size_t index = 0; const ZyEnvelope::Point& point : GetPoints())
    {
        const ZyPoint centre = Round(handles.GetPoint(index));
        if (GetPoints().size() > 1)
            DrawSmoothingBar(drawer, handles.GetSmoothingEnds(index), centre.y, handles.GetBarReach(),
                             ZyGetLineColor(plain));
        ZyColor mark = point.Has(ZyEnvelope::Locked) ? drawer.GetStdColor(ZyStdColor::Red) : plain;
        if (point.Has(ZyEnvelope::Selected) || (isSelecting && IsInBand(point)))
            mark = drawer.GetStdColor(ZyStdColor::Green);
        drawer.FillCircle(centre, handles.GetRadius(), mark, blend);
        ++index;
    }
}

void ZyEnvelopeGraph::DrawCurvatureCircles(ZyDrawer& drawer, const ZyEnvelopeHandles& handles) const
{
    const ZyColor line = ZyGetLineColor(GetColor(drawer));
    for (std::size_t segment = 0; segment < GetPoints().size(); ++segment)
        if (const std::optional<ZyPoint> centre = handles.GetCurvatureCircle(segment))
        {
            drawer.FillCircle(*centre, handles.GetRadius(), ZyInvertBrightness(line), blend);
            drawer.Circle(*centre, handles.GetRadius(), line, blend);
        }
}

void ZyEnvelopeGraph::DrawBand(ZyDrawer& drawer, const ZyGraphMapping& mapping) const
{
    ZyDrawSelectionRectangle(drawer, Round(mapping.ToPixel(m_bandStart)), Round(mapping.ToPixel(m_bandEnd)),
                             drawer.GetStdColor(ZyStdColor::Green));
}

ZyString ZyEnvelopeGraph::GetDragText(const ZyGraphEditor& editor) const
{
    if (m_drag->part == Part::Space)
        return ZyFormat("{0}, {1}\n{2}, {3}", editor.GetXText(m_bandStart.x), editor.GetYText(m_bandStart.y),
                        editor.GetXText(m_bandEnd.x), editor.GetYText(m_bandEnd.y));
    const auto describe = [&](const ZyEnvelope::Point& point) {
        const ZyPointF value{point.x, point.y};
        return getPointText ? getPointText(value) : editor.GetPointText(value);
    };
    const ZyEnvelope::Point& point = GetPoints()[m_drag->index];
    switch (m_drag->part)
    {
    case Part::Curvature:
        return GetCurveText(point);
    case Part::Line:
        return ZyFormat("A = {0}\nB = {1}", describe(point), describe(GetPoints()[m_drag->index + 1]));
    case Part::SmoothingLeft:
        return ZyFormatPercent(point.smoothX1);
    case Part::SmoothingRight:
        return ZyFormatPercent(point.smoothX2);
    default:
        return describe(point);
    }
}
