#include "gui/controls/ZyBarMeter.h"

#include "core/ZyRoundHalfUp.h"
#include "drawing/ZyContrastColor.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"

void ZyBarMeter::Range3Colors::Draw(const ZyBarMeter& meter, ZyDrawer& drawer) const
{
    const auto paintZone = [&](std::size_t zone, double low, double high) {
        const ZyColor own = ownColors[zone];
        meter.PaintBar(drawer, low, high, own.alpha != 0 ? own : drawer.GetStdColor(colors[zone]));
    };
    const double low = from.Get(), high = to.Get();
    paintZone(0, low, std::min(high, thresholds[0]));
    if (high > thresholds[0])
        paintZone(1, std::max(low, thresholds[0]), std::min(high, thresholds[1]));
    if (high > thresholds[0] && high > thresholds[1])
        paintZone(2, std::max(low, thresholds[1]), high);
}

ZyBarMeter::ZyBarMeter(ZyString name) : ZyControl(std::move(name))
{
    SetControlType(ZyControlType::NoBackground);
    SetTabStop(false);
}

ZyButton& ZyBarMeter::AddButton(ButtonPlace place, int extent, ZyStdFont font)
{
    const bool isRight = place == ButtonPlace::Right;
    m_button = &AddChild<ZyButton>("text");
    m_button->SetControlType(ZyControlType::NoBackground);
    m_button->SetFont(font);
    m_button->SetMinimalClientSize(isRight ? ZySize{extent, 0} : ZySize{0, extent});
    m_button->GetPlacement().ratio = {0, 0};
    m_button->OnClick.Connect(*this, [this] { Notify(); });
    AddLayout<ZyLayoutSide>(isRight ? ZyLayoutSide::Side::Right : ZyLayoutSide::Side::Bottom).AddControl(*m_button);
    return *m_button;
}

void ZyBarMeter::SetScale(double minimum, double maximum)
{
    m_minimum = minimum;
    m_maximum = maximum;
    Invalidate();
}

void ZyBarMeter::SetSegmentPitch(int pixels)
{
    m_unscaledPitch = pixels;
    OnStyleChanged();
    Invalidate();
}

void ZyBarMeter::OnStyleChanged()
{
    const int least = std::min(m_unscaledPitch, 2); // Segments keep their gap.
    m_pitch = ZyMax(GetStyle().Scale({m_unscaledPitch, m_unscaledPitch}), {least, least});
}

void ZyBarMeter::Paint(ZyDrawer& drawer)
{
    constexpr std::uint8_t oneEighth = 32;
    PaintBar(drawer, m_minimum, m_maximum, drawer.GetStdColor(ZyStdColor::Shape).Faded(oneEighth));
    for (const auto& range : m_ranges)
        if (range->isEnabled)
            range->Draw(*this, drawer);
}

void ZyBarMeter::PaintBar(ZyDrawer& drawer, double from, double to, ZyColor color) const
{
    if (GetPitch() < 1 || m_maximum == m_minimum)
        return;
    const double low = (from - m_minimum) / (m_maximum - m_minimum), high = (to - m_minimum) / (m_maximum - m_minimum);
    const bool isOnScale = from <= to && low <= 1 && high > 1e-50;
    if (!isOnScale)
        return;

    const auto paint = GetDirection() == ZyAxis::X ? &ZyBarMeter::PaintSegmentOfRow : &ZyBarMeter::PaintSegmentOfColumn;
    const ZyColor contrast = ZyMakeContrastColor(color, 64);
    const ZyRect clip = drawer.GetClipRect();
    for (int index = GetSegment(from), last = GetSegment(to); index <= last; ++index)
        if (!ZyIntersect(GetSegmentRect(index), clip).IsEmpty())
            (this->*paint)(drawer, index, color, contrast);
}

void ZyBarMeter::InvalidateBetween(double level, double otherLevel)
{
    if (level != otherLevel && GetPitch() >= 1)
        InvalidateRect(ZyUnite(GetSegmentRect(GetSegment(level)), GetSegmentRect(GetSegment(otherLevel))));
}

ZyAxis ZyBarMeter::GetDirection() const
{
    return GetClientRect().GetWidth() > GetClientRect().GetHeight() ? ZyAxis::X : ZyAxis::Y;
}

int ZyBarMeter::GetSegment(double level) const
{
    const int count = (ZyLength(GetClientRect(), GetDirection()) - 1) / GetPitch();
    return ZyRoundHalfUp(count * std::clamp((level - m_minimum) / (m_maximum - m_minimum), 0.0, 1.0));
}

ZyRect ZyBarMeter::GetSegmentRect(int index) const
{
    const ZyRect& area = GetClientRect();
    const int pitch = GetPitch(), start = index * pitch, end = start + pitch - 1;
    return GetDirection() == ZyAxis::X ? ZyRect{area.x1 + start, area.y1, area.x1 + end, area.y2}
                                       : ZyRect{area.x1, area.y2 - end, area.x2, area.y2 - start};
}

void ZyBarMeter::PaintSegmentOfRow(ZyDrawer& drawer, int index, ZyColor color, ZyColor contrast) const
{
    const ZyRect& area = GetClientRect();
    const int pitch = GetPitch(), left = area.x1 + index * pitch;
    if (pitch <= 2)
        drawer.FillRectangle({left, area.y1, left, area.y2}, color, ZyColorOp::Alphablend);
    else
        drawer.FillRectangleGradient({left, area.y1, left + pitch - 2, area.y2}, color, contrast, true,
                                     ZyColorOp::Alphablend);
}

void ZyBarMeter::PaintSegmentOfColumn(ZyDrawer& drawer, int index, ZyColor color, ZyColor contrast) const
{
    const ZyRect& area = GetClientRect();
    const int pitch = GetPitch(), bottom = area.y2 - index * pitch;
    const auto paintLine = [&](int y, ZyColor lineColor) {
        drawer.FillRectangle({area.x1, y, area.x2, y}, lineColor, ZyColorOp::Alphablend);
    };
    if (pitch <= 2)
        paintLine(bottom, color);
    else if (pitch == 4)
    {
        paintLine(bottom - 2, contrast);
        paintLine(bottom - 1, color);
        paintLine(bottom, contrast);
    }
    else
        drawer.FillRectangleGradient({area.x1, bottom - pitch + 2, area.x2, bottom}, color, contrast, false,
                                     ZyColorOp::Alphablend);
}
