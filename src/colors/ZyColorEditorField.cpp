#include "colors/ZyColorEditorField.h"

#include "drawing/ZyDrawer.h"

#include <utility>

namespace
{
constexpr int steps = 256, largest = steps - 1;
constexpr int stripWidth = 24, markLength = 8;
constexpr int stripLeft = steps + 2 * markLength;

/// Which component lies where.
struct Axes
{
    std::uint8_t ZyHsv::*strip, ZyHsv::*x, ZyHsv::*y;
};

const Axes& GetAxes(ZyColorEditorField::Mode mode)
{
    static constexpr Axes axes[] = {{&ZyHsv::hue, &ZyHsv::saturation, &ZyHsv::value},
                                    {&ZyHsv::saturation, &ZyHsv::hue, &ZyHsv::value},
                                    {&ZyHsv::value, &ZyHsv::hue, &ZyHsv::saturation}};
    return axes[static_cast<std::size_t>(mode)];
}

std::uint8_t ToComponent(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, largest)); }

ZyColor ToColor(ZyHsv hsv)
{
    ZyColor color = ZyColor::FromRGB(0);
    ZyHsvToRgb(color, hsv);
    return color;
}

ZyColor GetMarkerColor(ZyColor ground) { return ZyColor::FromRGB(ZyGetLuminance(ground) >= 128 ? 0x000000 : 0xFFFFFF); }
} // namespace

ZyColorEditorField::ZyColorEditorField(ZyString name)
    : ZyControl(std::move(name)), m_plane({steps, steps}), m_strip({stripWidth, steps})
{
    SetControlType(ZyControlType::NoBackground);
    SetTabStop(false);
    GetPlacement().ratio = {0, 0};
    RenderPlane();
    RenderStrip();
}

void ZyColorEditorField::SetHsv(ZyHsv hsv)
{
    const ZyHsv before = std::exchange(m_hsv, hsv);
    if (hsv == before)
        return;
    if (const auto strip = GetAxes(m_mode).strip; hsv.*strip != before.*strip)
        RenderPlane();
    RenderStrip();
    Invalidate();
}

void ZyColorEditorField::SetColor(ZyColor color)
{
    ZyHsv hsv = ZyRgbToHsv(color);
    if (hsv.saturation == 0)
        hsv.hue = m_hsv.hue;
    if (hsv.value == 0)
        hsv.saturation = m_hsv.saturation;
    SetHsv(hsv);
}

void ZyColorEditorField::SetMode(Mode mode)
{
    m_mode = mode;
    RenderPlane();
    RenderStrip();
    Invalidate();
}

void ZyColorEditorField::RenderPlane()
{
    const Axes& axes = GetAxes(m_mode);
    ZyHsv hsv = m_hsv;
    for (int y = 0; y < steps; ++y)
        for (int x = 0; x < steps; ++x)
        {
            hsv.*axes.x = ToComponent(x);
            hsv.*axes.y = ToComponent(largest - y);
            m_plane.GetRow(y)[x] = ToColor(hsv);
        }
}

void ZyColorEditorField::RenderStrip()
{
    ZyHsv hsv = m_mode == Mode::Hue ? ZyHsv{0, largest, largest} : m_hsv;
    for (int y = 0; y < steps; ++y)
    {
        hsv.*GetAxes(m_mode).strip = ToComponent(largest - y);
        std::fill_n(m_strip.GetRow(y), stripWidth, ToColor(hsv));
    }
}

ZySize ZyColorEditorField::ComputeMinimalSize() { return {stripLeft + stripWidth + 2 * markLength, steps}; }

void ZyColorEditorField::Paint(ZyDrawer& drawer)
{
    const ZyRect& area = GetClientRect();
    PaintPlane(drawer, {area.x1, area.y1});
    PaintStrip(drawer, {area.x1 + stripLeft, area.y1});
}

void ZyColorEditorField::PaintPlane(ZyDrawer& drawer, ZyPoint corner) const
{
    const Axes& axes = GetAxes(m_mode);
    const ZyPoint marker{m_hsv.*axes.x, largest - m_hsv.*axes.y};
    drawer.BitBlt(Move(m_plane.GetBounds(), corner), m_plane, {0, 0}, 255, ZyColorOp::Copy);
    drawer.Circle(corner + marker, 4, GetMarkerColor(ToColor(m_hsv)), ZyColorOp::Alphablend);
}

void ZyColorEditorField::PaintStrip(ZyDrawer& drawer, ZyPoint corner) const
{
    drawer.BitBlt(Move(m_strip.GetBounds(), corner), m_strip, {0, 0}, 255, ZyColorOp::Copy);
    const int y = corner.y + largest - m_hsv.*GetAxes(m_mode).strip;
    for (const int x : {corner.x - markLength, corner.x + stripWidth})
        drawer.FillRectangle(ZyRect::FromSize(x, y, markLength, 1), drawer.GetStdColor(ZyStdColor::Shape),
                             ZyColorOp::Alphablend);
}

bool ZyColorEditorField::OnPress(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        m_isStripPressed = event.position.x - GetClientRect().x1 >= stripLeft - markLength;
    return OnDrag(event);
}

bool ZyColorEditorField::OnDrag(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    const Axes& axes = GetAxes(m_mode);
    const ZyPoint point = event.position - ZyPoint{GetClientRect().x1, GetClientRect().y1};
    ZyHsv hsv = m_hsv;
    hsv.*(m_isStripPressed ? axes.strip : axes.y) = ToComponent(largest - point.y);
    if (!m_isStripPressed)
        hsv.*axes.x = ToComponent(point.x);
    SetHsv(hsv);
    PostNotify();
    return true;
}
