#include "graphs/ZyLineGraphVertical.h"

#include "drawing/ZyDrawer.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyStyle.h"

void ZyLineGraphVertical::Draw(ZyGraphEditor& editor, ZyDrawer& drawer)
{
    if (!m_value)
        return;
    const ZyRect& plot = editor.GetPlotRect();
    const ZyClipScope clip(drawer, editor.GetFrameRect());
    const auto drawLine = [&](int x, ZyColor lineColor) {
        drawer.FillRectangle({x, plot.y1, x, plot.y2}, lineColor, ZyColorOp::Alphablend);
    };
    const int x = ZyRoundPixel(GetPixel(editor));
    const ZyColor lineColor = GetColor(drawer).Faded(120);
    drawLine(x, lineColor);
    if (isEmphasized)
        for (const int beside : {x - 1, x + 1})
            drawLine(beside, lineColor.Faded(128));
    if (m_isDragged)
        editor.SetMessage(editor.GetXText(*m_value));
}

bool ZyLineGraphVertical::OnPress(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    if (!event.IsLeft() || !IsNear(editor, event.position))
        return false;
    m_isDragged = true;
    editor.Invalidate();
    return true;
}

bool ZyLineGraphVertical::OnMouseMove(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    if (!m_isDragged || !m_value)
        return false;
    *m_value = PositionToValue(GetRanges().x.Clamp(GetMapping(editor).x.ToValue(event.position.x)));
    editor.Invalidate();
    OnChange.Post({this});
    return true;
}

bool ZyLineGraphVertical::OnRelease(ZyGraphEditor& editor, const ZyMouseEvent& event)
{
    if (!event.IsLeft() || !m_isDragged)
        return false;
    m_isDragged = false;
    editor.Invalidate();
    return true;
}

std::optional<ZyStdCursor> ZyLineGraphVertical::GetCursor(const ZyGraphEditor& editor, ZyPoint point) const
{
    return m_isDragged || IsNear(editor, point) ? std::optional(ZyStdCursor::ArrowLR) : std::nullopt;
}

double ZyLineGraphVertical::GetPixel(const ZyGraphEditor& editor) const
{
    return GetMapping(editor).x.ToPixel(ValueToPosition(*m_value));
}

bool ZyLineGraphVertical::IsNear(const ZyGraphEditor& editor, ZyPoint point) const
{
    return m_value && std::abs(point.x - ZyTruncatePixel(GetPixel(editor))) < editor.GetStyle().ScaleX(4);
}
