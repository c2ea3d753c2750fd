// What all styles work out in the same way.

#include "gui/base/ZyStyle.h"

#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyWindowSystem.h"

#include <algorithm>

ZyStyle::ZyStyle() = default;
ZyStyle::~ZyStyle() = default;

ZyStyle& ZyStyle::GetDefault() { return ZyWindowSystem::Get().GetDefaultStyle(); }

ZySize ZyStyle::GetBorders(const ZyControl& control) const
{
    const ZyControlType type = control.GetControlType();
    // A window without a background has none: a menu, which its list fills.
    const ZySize border =
        control.IsWindow() && type != ZyControlType::NoBackground
            ? ZySize{GetMetric(ZyStyleMetric::WindowBorderSizeX), GetMetric(ZyStyleMetric::WindowBorderSizeY)}
            : GetBorderSize(type);
    return border + border;
}

ZyRect ZyStyle::GetClientRect(const ZyControl& control) const
{
    const ZySize borders = GetBorders(control), size = control.GetCurrentSize();
    ZyRect client{borders.x / 2, borders.y / 2, size.x - 1 - borders.x / 2, size.y - 1 - borders.y / 2};
    if (const int caption = GetCaptionHeight(control); caption > 0)
        client.y1 = caption;
    return client;
}

ZySize ZyStyle::ClientToControlSize(const ZyControl& control, ZySize client) const
{
    const ZySize borders = GetBorders(control);
    const int caption = GetCaptionHeight(control);
    return {client.x + borders.x, client.y + (caption > 0 ? caption + borders.y / 2 : borders.y)};
}

bool ZyStyle::IsInCaption(const ZyControl& control, ZyPoint point) const
{
    const int caption = GetCaptionHeight(control);
    return point.y < (caption > 0 ? caption : GetBorders(control).y / 2);
}

ZySize ZyStyle::GetHeaderSize(const ZyControl& control) const
{
    const int caption = GetCaptionHeight(control);
    return {0, caption > 0 ? caption : GetBorders(control).y};
}

ZyAlphaMask ZyStyle::CreateWindowShape(const ZyControl&) const { return {}; }

ZyRect ZyStyle::GetValueButtonRect(const ZyControl& tracker) const
{
    const ZyTrackerMeasures measures = GetTrackerMeasures();
    const ZySize size = tracker.GetCurrentSize();
    if (!measures.FitsButton(size.x) || !tracker.GetValueSpan().wantsValueButton)
        return {};
    return {size.x - measures.valueButtonWidth, 0, size.x - 1, size.y - 1};
}

double ZyStyle::PositionToValue(const ZyControl& tracker, int x) const
{
    const ZyRect button = GetValueButtonRect(tracker);
    const int length = button.IsEmpty() ? tracker.GetCurrentSize().x : button.x1 - 1;
    const int border = GetTrackerMeasures().border;
    return static_cast<double>(x - border) / std::max(1, length - 2 * border);
}

void ZyStyle::DrawTreeExpander(ZyDrawer& drawer, const ZyRect& rect, ZyPoint cross, bool isOpen) const
{
    constexpr ZyColorOp blend = ZyColorOp::Alphablend;
    const auto [line, fill, inset] = GetTreeLook(drawer.GetState());
    const ZyPoint center{(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2};
    const int radius = rect.GetWidth() / 2 - 2;
    drawer.FillCircle(center, radius, fill, blend);
    drawer.Circle(center, radius, line, blend);
    drawer.FillRectangle({rect.x1 + inset, cross.y, rect.x2 - inset - 1, cross.y}, line, blend);
    if (!isOpen)
        drawer.FillRectangle({cross.x, rect.y1 + inset, cross.x, rect.y2 - inset - 1}, line, blend);
}

void ZyStyle::DrawTreeLine(ZyDrawer& drawer, ZyPoint from, ZyPoint to) const
{
    const ZyColor strong = GetTreeLook(drawer.GetState()).line;
    ZyColor faint = strong;
    faint.alpha = static_cast<std::uint8_t>((strong.alpha + 1) / 2);

    const ZyAxis along = from.x == to.x ? ZyAxis::Y : ZyAxis::X;
    const int step = ZyAt(to, along) < ZyAt(from, along) ? -1 : 1;
    const ZyRect clip = drawer.GetClipRect();
    for (ZyPoint dot = from; ZyAt(dot, along) != ZyAt(to, along); ZyAt(dot, along) += step)
        if (clip.Contains(dot))
            drawer.FillRectangle({dot.x, dot.y, dot.x, dot.y}, (dot.x + dot.y) % 2 == 0 ? strong : faint,
                                 ZyColorOp::Alphablend);
}
