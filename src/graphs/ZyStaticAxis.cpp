#include "graphs/ZyStaticAxis.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"

ZyStaticAxis::ZyStaticAxis(ZyString name, const ZyAxisRenderer& renderer, Ticks ticks)
    : ZyControl(std::move(name)), m_renderer(renderer), m_ticks(ticks)
{
    SetControlType(ZyControlType::Static);
    SetPassive(true);
    SetTabStop(false);
    SetFont(ZyStdFont::Small);
    SetMinimalClientSize({12, 12});
}

void ZyStaticAxis::Paint(ZyDrawer& drawer)
{
    const ZyRect& client = GetClientRect();
    const ZyAxis axis = client.GetWidth() > client.GetHeight() ? ZyAxis::X : ZyAxis::Y;
    const ZyFont& font = drawer.GetStdFont(ZyStdFont::Own);
    const bool hasTicks = m_ticks == Ticks::AtEnd || m_ticks == Ticks::AtStart;
    const bool standsAtRight = axis == ZyAxis::Y && (m_ticks == Ticks::AtEnd || m_ticks == Ticks::None);
    const std::uint8_t placement = standsAtRight ? ZyTextSingleLine | ZyTextRight | ZyTextMiddle : ZyTextSingleLine;
    const ZyColor tickColor = drawer.GetStdColor(ZyStdColor::Shape).Faded(128);
    for (const ZyAxisLayout::Label& label : m_renderer.Render(font, client, axis).labels)
    {
        if (hasTicks)
            drawer.FillRectangle(GetTick(axis, ZyTruncatePixel(label.pixel)), tickColor, ZyColorOp::Alphablend);
        drawer.AlignedTextOut(font, label.rect, label.text, placement, drawer.GetStdColor(ZyStdColor::Text),
                              ZyColorOp::Alphablend);
    }
}

ZyRect ZyStaticAxis::GetTick(ZyAxis axis, int pixel) const
{
    const int length = GetStyle().ScaleY(2);
    const ZyAxis across = ZyOtherAxis(axis);
    ZyRect tick = GetClientRect();
    ZyStart(tick, axis) = ZyEnd(tick, axis) = pixel;
    if (m_ticks == Ticks::AtStart)
        ZyEnd(tick, across) = ZyStart(tick, across) + length - 1;
    else
        ZyStart(tick, across) = ZyEnd(tick, across) - length + 1;
    return tick;
}
