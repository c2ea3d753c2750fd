// The plain answers of a style, which need no artwork.

#include "gui/base/ZyStyle.h"

#include "core/ZyException.h"
#include "core/threads/ZyLazy.h"
#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyFont.h"
#include "drawing/ZySystemFonts.h"
#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyWindow.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace
{
/// In the order of ZyStdColor.
constexpr std::array<ZyColor, 8> colors{ZyColor::FromRGB(0xE9E6E1, 0xE6), ZyColor::FromRGB(0xCAC6BF),
                                        ZyColor::FromRGB(0x5FB4E6),       ZyColor::FromRGB(0xFFFDF8),
                                        ZyColor::FromRGB(0x0B0D0F),       ZyColor::FromRGB(0xFF6B5E),
                                        ZyColor::FromRGB(0x6FD08C),       ZyColor::FromRGB(0x6FA8FF)};

constexpr ZyColor windowGround = ZyColor::FromRGB(0x15181A), panelGround = ZyColor::FromRGB(0x1B1F22),
                  buttonGround = ZyColor::FromRGB(0x2B3135), pressedGround = ZyColor::FromRGB(0x1E4154),
                  hoveredGround = ZyColor::FromRGB(0x343B40), valueGround = ZyColor::FromRGB(0x0E1011),
                  captionGround = ZyColor::FromRGB(0x282E32), litLine = ZyColor::FromRGB(0x57BAF0),
                  chosenGround = ZyColor::FromRGB(0x1A3848), outline = ZyColor::FromRGB(0x3C4449);

constexpr int captionGap = 4, captionSpace = 8, cornerRadius = 3, markSize = 16, dialSize = 30;
constexpr ZyColorOp copy = ZyColorOp::Copy, blend = ZyColorOp::Alphablend;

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
    case ZyControlType::Switcher:
        return {{6, 2}, {80, 22}};
    case ZyControlType::CaptionButton:
        return {{2, 2}, {20, 20}};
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

ZyBitmap MakeDot(int size)
{
    ZyBitmap dot({size, size}, true);
    ZyDrawerToZyBitmap(dot).FillCircle({size / 2, size / 2}, size / 4, colors[0], blend);
    return dot;
}

const ZyFont& GetCaptionFont(const ZyControl& control)
{
    return control.GetStyle().GetStdFont(control.IsWindow() ? ZyStdFont::Large1 : ZyStdFont::Bold);
}

void DrawFace(ZyDrawer& drawer, const ZyRect& rect, ZyDrawState state)
{
    const ZyColor ground = state.isPressed ? pressedGround : state.isHovered ? hoveredGround : buttonGround;
    drawer.FillRoundRectangle(rect, cornerRadius, ground, blend);
    if (state.isPressed)
        drawer.FillRectangle({rect.x1 + cornerRadius, rect.y2 - 1, rect.x2 - cornerRadius, rect.y2}, litLine, blend);
}

bool ShowsFocus(ZyControlType type) { return IsButton(type) || HoldsValue(type); }

void DrawGround(const ZyControl& control, ZyDrawer& drawer)
{
    const ZyRect bounds = control.GetBounds();
    const ZyControlType type = control.GetControlType();
    const ZyDrawState state = control.GetDrawState();
    if (control.IsWindow())
        drawer.FillRectangle(bounds, windowGround, copy);
    else if (type == ZyControlType::Panel)
        drawer.FillRoundRectangle(bounds, cornerRadius + 1, panelGround, blend);
    else if (IsButton(type))
        DrawFace(drawer, bounds, state);
    else if (HoldsValue(type))
        drawer.FillRoundRectangle(bounds, cornerRadius, valueGround, blend);
    if (state.isFocused && ShowsFocus(type))
        drawer.RoundRectangle(bounds, cornerRadius, litLine, blend);
}

void DrawSpan(const ZyControl& control, ZyDrawer& drawer)
{
    const ZyValueSpan span = control.GetValueSpan();
    const ZySize size = control.GetCurrentSize();
    const auto toColumn = [size](double value) { return 1 + static_cast<int>((size.x - 3) * value); };
    drawer.FillRectangle({toColumn(span.from), 1, toColumn(span.to), size.y - 2}, chosenGround, copy);
}

void DrawDial(ZyDrawer& drawer, ZyPoint center, int radius, double value)
{
    const double angle = (0.75 + 1.5 * value) * std::numbers::pi;
    const auto reach = [radius](double share) { return static_cast<int>(radius * 0.63 * share); };
    drawer.FillCircle(center, radius, buttonGround, blend);
    drawer.FillCircle(center + ZyPoint{reach(std::cos(angle)), reach(std::sin(angle))}, 2, litLine, blend);
}

void DrawMark(const ZyControl& control, ZyDrawer& drawer)
{
    const ZyCheckMark mark = control.GetCheckMark();
    const ZyRect rect = ZyRect::FromSize(0, (control.GetCurrentSize().y - markSize) / 2, markSize, markSize);
    if (mark.picture)
        drawer.BltAligned(rect, *mark.picture, mark.picture->GetBounds(), 0, mark.pictureOpacity, blend);
    else
        control.GetStyle().DrawCheckIcon(drawer, mark.state, rect);
}

void DrawThumb(const ZyControl& control, ZyDrawer& drawer, ZyAxis along)
{
    const ZyThumb thumb = control.GetThumb();
    if (thumb == ZyThumb())
        return;
    ZyRect rect = control.GetBounds();
    ZyStart(rect, along) = thumb.start;
    ZyEnd(rect, along) = thumb.end;
    drawer.FillRoundRectangle(rect, cornerRadius, outline, blend);
}

void DrawValue(const ZyControl& control, ZyDrawer& drawer)
{
    const ZySize size = control.GetCurrentSize();
    switch (control.GetControlType())
    {
    case ZyControlType::Tracker:
    case ZyControlType::ProgressBar:
        return DrawSpan(control, drawer);
    case ZyControlType::Rotator:
        return DrawDial(drawer, {size.x / 2, size.y / 2}, std::min(size.x, size.y) / 2 - 1, control.GetValueSpan().to);
    case ZyControlType::Knob:
        return DrawDial(drawer, {dialSize / 2, size.y / 2}, dialSize / 2 - 1, control.GetValueSpan().to);
    case ZyControlType::CheckBox:
        return DrawMark(control, drawer);
    case ZyControlType::HScrollBar:
        return DrawThumb(control, drawer, ZyAxis::X);
    case ZyControlType::VScrollBar:
        return DrawThumb(control, drawer, ZyAxis::Y);
    default:
        return;
    }
}

void DrawCaption(const ZyControl& control, ZyDrawer& drawer, int height)
{
    const ZyRect bar = ZyRect::FromSize(0, 0, control.GetCurrentSize().x, height - captionGap);
    drawer.FillRectangle(bar, captionGround, copy);
    drawer.AlignedTextOut(GetCaptionFont(control), {bar.x1 + captionSpace, bar.y1, bar.x2 - captionSpace, bar.y2},
                          control.GetCaption(), ZyTextMiddle | ZyTextSingleLine, control.GetColor(ZyStdColor::Text),
                          blend);
}

ZyLazy<ZyBitmap> sharedIcon, sharedBitmap;
} // namespace

const ZyBitmap& ZyStyle::GetStdIcon(ZyStdIcon) const
{
    return sharedIcon.Get([] { return MakeDot(16); });
}

const ZyBitmap& ZyStyle::GetStdBitmap(ZyStdBitmap) const
{
    return sharedBitmap.Get([] { return MakeDot(32); });
}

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
    return state.isInverted && color < ZyStdColor::Red ? result.Inverted() : result;
}

int ZyStyle::GetMetric(ZyStyleMetric metric) const
{
    using enum ZyStyleMetric;
    switch (metric)
    {
    case YBorderInContent:
        return 2;
    case DefLayoutSpace:
    case ScrollerLayoutSpace:
    case YSpaceInContent:
        return 4;
    case XSpaceInContent:
    case XBorderInContent:
    case HSplitterSize:
    case VSplitterSize:
    case WindowBorderSizeX:
    case WindowBorderSizeY:
        return 6;
    case ListBoxItemCheckBoxSize:
    case TreeItemCheckBoxSize:
    case CheckBoxIconSize:
    case MaxStdIconSizeX:
    case MaxStdIconSizeY:
        return 16;
    case DefaultListBoxItemHeight:
    case DefaultTreeItemHeight:
        return 20;
    case MaxStdBitmapSizeX:
    case MaxStdBitmapSizeY:
        return 32;
    case AlphaEnabled:
        return 230;
    case AlphaDisabled:
        return 87;
    default:
        return 0; // Tabs and the entries of menu bars have no ends.
    }
}

ZySize ZyStyle::GetBorderSize(ZyControlType type) const { return GetMeasures(type).border; }

int ZyStyle::GetCaptionHeight(const ZyControl& control) const
{
    if (control.GetCaptionType() == ZyCaptionType::None)
        return 0;
    return (control.IsWindow() ? 28 : 25) + captionGap;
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

void ZyStyle::AttachToControl(ZyControl& control) const { control.SetCaptionPanel(nullptr); }

ZyScrollBarMeasures ZyStyle::GetScrollBarMeasures(const ZyControl&) const { return {0, 14}; }

ZyStyle::TreeLook ZyStyle::GetTreeLook(ZyDrawState) const { return {colors[1], buttonGround, 5}; }

void ZyStyle::DrawControlBackground(const ZyControl& control, ZyDrawer& drawer) const
{
    DrawGround(control, drawer);
    DrawValue(control, drawer);
    if (const int height = GetCaptionHeight(control); height > 0)
        DrawCaption(control, drawer, height);
    if (const ZyWindow* window = control.GetWindow(); window == &control && !window->IsEmbedded())
        drawer.Rectangle(control.GetBounds(), outline, copy);
}

void ZyStyle::DrawFocus(const ZyControl& control, ZyDrawer& drawer) const
{
    if (!ShowsFocus(control.GetControlType()))
        drawer.RoundRectangle(control.GetFocusRect(), cornerRadius, litLine, blend);
}

void ZyStyle::DrawCheckIcon(ZyDrawer& drawer, ZyCheckBoxState state, const ZyRect& rect) const
{
    drawer.RoundRectangle(rect, cornerRadius, outline, blend);
    if (state != ZyCheckBoxState::Off)
        drawer.FillRectangle(ZyShrink(rect, 4), state == ZyCheckBoxState::On ? litLine : outline, blend);
}

void ZyStyle::DrawItemBackground(const ZyControl&, ZyDrawer& drawer, const ZyRect& rect, ZyItemState item) const
{
    if (item.isSelected)
        drawer.FillRectangle(rect, chosenGround, blend);
    if (item.isCurrent)
        drawer.Rectangle(rect, outline, blend);
}

void ZyStyle::DrawTab(ZyDrawer& drawer, const ZyRect& rect, bool isSelected) const
{
    DrawFace(drawer, rect, {.isHovered = drawer.GetState().isHovered, .isPressed = isSelected});
}

void ZyStyle::DrawMenuBarItem(ZyDrawer& drawer, const ZyRect& rect, bool isOpen, bool) const
{
    DrawTab(drawer, rect, isOpen);
}

void ZyStyle::DrawSplitter(ZyDrawer& drawer, const ZyRect& rect, ZyAxis, bool isPressed) const
{
    drawer.FillRectangle(rect, isPressed ? litLine : panelGround, blend);
}
