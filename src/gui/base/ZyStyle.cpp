#include "gui/base/ZyStyle.h"

#include "core/ZyException.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "drawing/ZySystemFonts.h"
#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"

#include <algorithm>
#include <array>

namespace
{
constexpr std::array<ZyColor, 8> colors{ZyColor::FromRGB(0xE9E6E1, 0xE6), ZyColor::FromRGB(0xCAC6BF),
                                        ZyColor::FromRGB(0x5FB4E6),       ZyColor::FromRGB(0xFFFDF8),
                                        ZyColor::FromRGB(0x0B0D0F),       ZyColor::FromRGB(0xFF6B5E),
                                        ZyColor::FromRGB(0x6FD08C),       ZyColor::FromRGB(0x6FA8FF)};

constexpr ZyColor windowGround = ZyColor::FromRGB(0x15181A), panelGround = ZyColor::FromRGB(0x1B1F22),
                  buttonGround = ZyColor::FromRGB(0x2B3135), pressedGround = ZyColor::FromRGB(0x1F2427),
                  hoveredGround = ZyColor::FromRGB(0x343B40), valueGround = ZyColor::FromRGB(0x0E1011),
                  captionGround = ZyColor::FromRGB(0x282E32), litLine = ZyColor::FromRGB(0x57BAF0),
                  outline = ZyColor::FromRGB(0x3C4449);

constexpr int captionGap = 4, captionSpace = 8, cornerRadius = 3;

struct TypeMeasures
{
    ZySize border;
    ZySize size;
};

TypeMeasures GetMeasures(ZyControlType type)
{
    switch (type)
    {
    case ZyControlType::Window:
    case ZyControlType::Panel:
        return {{6, 6}, {0, 0}};
    case ZyControlType::Button:
    case ZyControlType::CaptionButton:
    case ZyControlType::Switcher:
        return {{6, 2}, {80, 22}};
    case ZyControlType::Edit:
        return {{6, 2}, {120, 22}};
    case ZyControlType::Static:
    case ZyControlType::CheckBox:
        return {{0, 0}, {80, 22}};
    case ZyControlType::Tracker:
    case ZyControlType::ProgressBar:
        return {{1, 1}, {120, 20}};
    case ZyControlType::Rotator:
    case ZyControlType::Knob:
        return {{0, 0}, {96, 30}};
    case ZyControlType::HScrollBar:
        return {{0, 0}, {60, 14}};
    case ZyControlType::VScrollBar:
        return {{0, 0}, {14, 60}};
    case ZyControlType::ListBox:
    case ZyControlType::TreeControl:
        return {{1, 1}, {120, 80}};
    case ZyControlType::TabSet:
    case ZyControlType::MenuBar:
        return {{0, 0}, {120, 24}};
    case ZyControlType::Menu:
        return {{4, 4}, {0, 0}};
    default:
        return {{0, 0}, {0, 0}};
    }
}

bool IsButton(ZyControlType type)
{
    return type == ZyControlType::Button || type == ZyControlType::CaptionButton || type == ZyControlType::Switcher;
}

bool HoldsValue(ZyControlType type)
{
    return type == ZyControlType::Edit || type == ZyControlType::Tracker || type == ZyControlType::ListBox ||
           type == ZyControlType::TreeControl || type == ZyControlType::ProgressBar;
}
} // namespace

static const ZyBitmap noBitmap;

ZyStyle::ZyStyle() = default;
ZyStyle::~ZyStyle() = default;

ZyStyle& ZyStyle::GetDefault() { return ZyWindowSystem::Get().GetDefaultStyle(); }

const ZyBitmap& ZyStyle::GetStdIcon(ZyStdIcon) const { return noBitmap; }

const ZyBitmap& ZyStyle::GetStdBitmap(ZyStdBitmap) const { return GetStdIcon(ZyStdIcon::Left); }

const ZyFont& ZyStyle::GetStdFont(ZyStdFont font) const
{
    std::unique_ptr<ZyFont>& loaded = m_fonts[font];
    if (loaded)
        return *loaded;
    constexpr std::array<double, 8> heights{12, 12, 12, 10, 13, 16, 22, 22};
    const bool isBold = font == ZyStdFont::Bold || font >= ZyStdFont::Large1, isItalic = font == ZyStdFont::Italic;
    auto fresh = std::make_unique<ZyFont>();
    try
    {
        fresh->LoadSystemFont(isBold ? "Inter Medium" : "Inter", false, isItalic, true);
    }
    catch (const ZyException&)
    {
        fresh->LoadFromFile(ZySystemFonts::FindSubstitute("Inter", isBold, isItalic));
    }
    fresh->SetSize(heights[static_cast<std::size_t>(font)]);
    loaded = std::move(fresh);
    return *loaded;
}

ZyColor ZyStyle::GetStdColor(ZyStdColor color, const ZyControl* control, ZyDrawState state) const
{
    ZyColor result = colors[static_cast<std::size_t>(color)];
    if (control)
        result.alpha = static_cast<std::uint8_t>(
            std::min(255.0, result.alpha * (state.isEnabled ? 1 : 0.38) * (state.isHovered ? 1.11 : 1)));
    return result;
}

int ZyStyle::GetMetric(ZyStyleMetric metric) const
{
    constexpr std::array<int, 27> metrics{4, 4, 6, 4, 6,  2,  20, 16, 20, 16, 230, 87, 0, 0,
                                          0, 0, 0, 0, 16, 16, 16, 32, 32, 6,  6,   6,  6};
    return metrics[static_cast<std::size_t>(metric)];
}

ZySize ZyStyle::GetBorders(const ZyControl& control) const
{
    const ZySize border = control.IsWindow() ? ZySize{GetMetric(ZyStyleMetric::WindowBorderSizeX),
                                                      GetMetric(ZyStyleMetric::WindowBorderSizeY)}
                                             : GetMeasures(control.GetControlType()).border;
    return border + border;
}

int ZyStyle::GetCaptionHeight(const ZyControl& control) const
{
    if (control.GetCaptionType() == ZyCaptionType::None)
        return 0;
    return (control.IsWindow() ? 28 : 25) + captionGap;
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

const ZyFont& ZyStyle::GetCaptionFont(const ZyControl& control) const
{
    return GetStdFont(control.IsWindow() ? ZyStdFont::Large1 : ZyStdFont::Bold);
}

ZySize ZyStyle::GetDefaultClientSize(const ZyControl& control) const
{
    const ZySize least = GetMeasures(control.GetControlType()).size - GetBorders(control);
    int captionWidth = 0;
    if (control.GetCaptionType() != ZyCaptionType::None)
        captionWidth = ZyTextLayouter::MeasureText(GetCaptionFont(control), control.GetCaption()).x + 2 * captionSpace -
                       GetBorders(control).x;
    return {std::max(0, captionWidth), std::max(0, least.y)};
}

ZySize ZyStyle::GetDefaultControlSize(const ZyControl& control) const
{
    return GetMeasures(control.GetControlType()).size;
}

ZySize ZyStyle::GetHeaderSize(const ZyControl& control) const
{
    const int caption = GetCaptionHeight(control);
    return {0, caption > 0 ? caption : GetBorders(control).y};
}

void ZyStyle::DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const
{
    const ZyRect bounds = control.GetBounds();
    const ZyControlType type = control.GetControlType();
    const ZyDrawState state = control.GetDrawState();
    constexpr ZyColorOp copy = ZyColorOp::Copy, blend = ZyColorOp::Alphablend;
    if (control.IsWindow())
        drawer.FillRectangle(bounds, windowGround, copy);
    else if (type == ZyControlType::Panel)
        drawer.FillRoundRectangle(bounds, cornerRadius + 1, panelGround, blend);
    else if (IsButton(type))
    {
        drawer.FillRoundRectangle(bounds, cornerRadius,
                                  state.isPressed   ? pressedGround
                                  : state.isHovered ? hoveredGround
                                                    : buttonGround,
                                  blend);
        if (state.isPressed)
            drawer.FillRectangle({bounds.x1 + cornerRadius, bounds.y2 - 1, bounds.x2 - cornerRadius, bounds.y2},
                                 litLine, blend);
    }
    else if (HoldsValue(type))
        drawer.FillRoundRectangle(bounds, cornerRadius, valueGround, blend);
    if (state.isFocused && (IsButton(type) || HoldsValue(type)))
        drawer.RoundRectangle(bounds, cornerRadius, litLine, blend);

    if (const int height = GetCaptionHeight(control); height > 0)
    {
        const ZyRect caption{bounds.x1, bounds.y1, bounds.x2, height - 1 - captionGap};
        drawer.FillRectangle(caption, captionGround, copy);
        drawer.AlignedTextOut(GetCaptionFont(control),
                              {caption.x1 + captionSpace, caption.y1, caption.x2 - captionSpace, caption.y2},
                              control.GetCaption(), ZyTextMiddle | ZyTextSingleLine,
                              GetStdColor(ZyStdColor::Text, &control, state), blend);
    }
    if (const ZyWindow* window = control.GetWindow(); window == &control && !window->IsEmbedded())
        drawer.Rectangle(bounds, outline, copy);
}
