#include "colors/ZyColorEditorField.h"

#include "drawing/ZyDrawer.h"
#include "gui/base/ZyStyle.h"

#include <utility>

namespace
{
constexpr int largest = 255;
constexpr int stripWidth = 24, markLength = 8;
constexpr int stripLeft = largest + 1 + 2 * markLength;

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

ZyColorEditorField::ZyColorEditorField(ZyString name) : ZyControl(std::move(name))
{
    SetControlType(ZyControlType::NoBackground);
    SetTabStop(false);
    GetPlacement().ratio = {0, 0};
    OnStyleChanged();
}

void ZyColorEditorField::OnStyleChanged()
{
    const int side = std::max(GetStyle().ScaleY(steps), steps);
    m_plane.Create({side, side});
    m_strip.Create({ToPixels(stripWidth), side});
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
    for (int y = 0; y < m_plane.GetHeight(); ++y)
        for (int x = 0; x < m_plane.GetWidth(); ++x)
        {
            hsv.*axes.x = ToComponent(ToSteps(x));
            hsv.*axes.y = ToComponent(largest - ToSteps(y));
            m_plane.GetRow(y)[x] = ToColor(hsv);
        }
}

void ZyColorEditorField::RenderStrip()
{
    ZyHsv hsv = m_mode == Mode::Hue ? ZyHsv{0, largest, largest} : m_hsv;
    for (int y = 0; y < m_strip.GetHeight(); ++y)
    {
        hsv.*GetAxes(m_mode).strip = ToComponent(largest - ToSteps(y));
        std::fill_n(m_strip.GetRow(y), m_strip.GetWidth(), ToColor(hsv));
    }
}

ZySize ZyColorEditorField::ComputeMinimalSize()
{
    return {ToPixels(stripLeft + stripWidth + 2 * markLength), m_plane.GetHeight()};
}

void ZyColorEditorField::Paint(ZyDrawer& drawer)
{
    const ZyRect& area = GetClientRect();
    PaintPlane(drawer, {area.x1, area.y1});
    PaintStrip(drawer, {area.x1 + ToPixels(stripLeft), area.y1});
}

void ZyColorEditorField::PaintPlane(ZyDrawer& drawer, ZyPoint corner) const
{
    const Axes& axes = GetAxes(m_mode);
    const ZyPoint marker{ToPixels(m_hsv.*axes.x), ToPixels(largest - m_hsv.*axes.y)};
    drawer.BitBlt(ZyMove(m_plane.GetBounds(), corner), m_plane, {0, 0}, 255, ZyColorOp::Copy);
    drawer.Circle(corner + marker, ToPixels(4), GetMarkerColor(ToColor(m_hsv)), ZyColorOp::Alphablend);
}

void ZyColorEditorField::PaintStrip(ZyDrawer& drawer, ZyPoint corner) const
{
    drawer.BitBlt(ZyMove(m_strip.GetBounds(), corner), m_strip, {0, 0}, 255, ZyColorOp::Copy);
    const int y = corner.y + ToPixels(largest - m_hsv.*GetAxes(m_mode).strip), length = ToPixels(markLength);
    for (const int x : {corner.x - length, corner.x + m_strip.GetWidth()})
        drawer.FillRectangle(ZyRect::FromSize(x, y, length, ToPixels(1)), drawer.GetStdColor(ZyStdColor::Shape),
                             ZyColorOp::Alphablend);
}

bool ZyColorEditorField::OnPress(const ZyMouseEvent& event)
{
    if (event.IsLeft())
        m_isStripPressed = event.position.x - GetClientRect().x1 >= ToPixels(stripLeft - markLength);
    return OnDrag(event);
}

bool ZyColorEditorField::OnDrag(const ZyMouseEvent& event)
{
    if (!event.IsLeft())
        return false;
    const Axes& axes = GetAxes(m_mode);
    const ZyPoint point{ToSteps(event.position.x - GetClientRect().x1), ToSteps(event.position.y - GetClientRect().y1)};
    ZyHsv hsv = m_hsv;
    hsv.*(m_isStripPressed ? axes.strip : axes.y) = ToComponent(largest - point.y);
    if (!m_isStripPressed)
        hsv.*axes.x = ToComponent(point.x);
    SetHsv(hsv);
    PostNotify();
    return true;
}
