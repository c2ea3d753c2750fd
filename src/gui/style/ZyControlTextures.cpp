#include "gui/style/ZyControlTextures.h"

#include "drawing/ZyAlphaMask.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "gui/base/ZyControl.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
/// Also makes 0 of what is no number.
double ToShare(double value) { return value > 0 ? std::min(value, 1.0) : 0; }

ZySize Scale(ZySize size, double factor)
{
    return {static_cast<int>(size.x * factor), static_cast<int>(size.y * factor)};
}

/// What makes a picture as large as fits into an area.
double GetFactorToFit(ZySize picture, ZySize area)
{
    if (std::min({picture.x, picture.y, area.x, area.y}) < 1)
        return 1;
    return std::min(static_cast<double>(area.x) / picture.x, static_cast<double>(area.y) / picture.y);
}

/// Lays the textures out over the whole rectangle, and shows only some columns of them.
void DrawColumns(ZyDrawerToZyBitmap& drawer, const ZyStateTextures& textures, const ZyRect& rect, int first, int last,
                 ZyDrawState state)
{
    if (const ZyClipScope clip(drawer, {first, rect.y1, last, rect.y2}); !clip.IsEmpty())
        textures.Draw(drawer, rect, state);
}

bool FillsItsRectangle(const ZyStateTextures& textures)
{
    const ZyTexture& texture = textures.GetNormal();
    return texture.fill.alpha == 255 && textures.GetOpacity({}) == 255 && texture.cornerRadius == 0 &&
           texture.inset == ZySize{0, 0};
}

ZyBitmap PaintOnGround(const ZyFrameTextures& frame, ZySize size, ZyCaptionType captionType, std::uint32_t ground)
{
    ZyBitmap picture(size);
    ZyDrawerToZyBitmap drawer(picture);
    drawer.FillRectangle(picture.GetBounds(), ZyColor::FromRGB(ground), ZyColorOp::Copy);
    frame.Draw(drawer, picture.GetBounds(), captionType, {});
    return picture;
}
} // namespace

ZyRect ZyCaptionTextures::GetContentRect(int width) const
{
    return {leftMargin, topMargin, width - 1 - rightMargin, barHeight - 1 - bottomMargin};
}

const ZyCaptionTextures* ZyFrameTextures::FindCaption(ZyCaptionType type) const
{
    switch (type)
    {
    case ZyCaptionType::Small:
        return &smallCaption;
    case ZyCaptionType::Normal:
        return &normalCaption;
    case ZyCaptionType::Large:
        return &largeCaption;
    default:
        return nullptr;
    }
}

void ZyFrameTextures::Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyCaptionType captionType,
                           ZyDrawState state) const
{
    const ZyCaptionTextures* caption = FindCaption(captionType);
    const int top = caption && caption->keepsBackgroundBelow ? caption->barHeight : rect.y1;
    background.Draw(drawer, {rect.x1, top, rect.x2, rect.y2}, state);
    if (caption)
        caption->bar.DrawTop(drawer, {rect.x1, rect.y1, rect.x2, caption->barHeight - 1}, state);
}

void ZyFrameTextures::FillCorners(ZyDrawerToZyBitmap& drawer, const ZyRect& rect) const
{
    if (FillsItsRectangle(background))
        return;
    const ZyTexture& texture = background.GetNormal();
    ZySize corner = texture.inset + ZySize{texture.cornerRadius, texture.cornerRadius};
    for (const ZyTextureImage& image : texture.images)
        corner = ZyMax(corner, image.frame.corner);
    const ZyClipScope clip(drawer, rect);
    background.Draw(drawer, ZyShrink(rect, ZySize{-corner.x, -corner.y}), {});
}

ZyAlphaMask ZyFrameTextures::MeasureCoverage(ZySize size, ZyCaptionType captionType) const
{
    const ZyCaptionTextures* caption = FindCaption(captionType);
    if (std::min(size.x, size.y) < 1 || (FillsItsRectangle(background) && !(caption && caption->keepsBackgroundBelow)))
        return {};

    // Blending keeps no alpha, but the more is hidden, the less the ground matters.
    const ZyBitmap dark = PaintOnGround(*this, size, captionType, 0x000000);
    const ZyBitmap light = PaintOnGround(*this, size, captionType, 0xFFFFFF);
    ZyAlphaMask coverage(size);
    for (int y = 0; y < size.y; ++y)
        for (int x = 0; x < size.x; ++x)
            coverage.GetRow(y)[x] =
                static_cast<std::uint8_t>(255 - std::abs(light.GetRow(y)[x].green - dark.GetRow(y)[x].green));
    const bool hasMiddle = coverage.CreateRegion()[static_cast<std::size_t>(size.y / 2 * size.x + size.x / 2)] != 0;
    return hasMiddle ? coverage : ZyAlphaMask();
}

void ZyCheckBoxTextures::Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, const ZyCheckMark& mark, int markWidth,
                              ZyDrawState state) const
{
    background.Draw(drawer, rect, state);
    const ZyRect markRect{rect.x1, rect.y1, rect.x1 + markWidth, rect.y2};
    if (mark.picture)
        return drawer.BltAligned(markRect, *mark.picture, mark.picture->GetBounds(), 0, mark.pictureOpacity,
                                 ZyColorOp::Alphablend);
    const ZyStateTextures& shown = mark.state == ZyCheckBoxState::Off      ? off
                                   : mark.state == ZyCheckBoxState::Grayed ? grayed
                                                                           : on;
    shown.DrawCentered(drawer, markRect, state);
}

void ZySliderTextures::Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, const ZyValueSpan& span,
                            ZyDrawState state) const
{
    ZyRect track = rect;
    if (const ZyTrackerMeasures measures = GetMeasures(); span.wantsValueButton && measures.FitsButton(rect.GetWidth()))
    {
        track.x2 -= measures.valueButtonWidth + 1;
        valueButton->Draw(drawer, {track.x2 + 1, rect.y1, rect.x2, rect.y2}, state);
    }
    const int length = track.x2 - track.x1 - 2 * border;
    const auto toColumn = [&](double value) { return track.x1 + border + static_cast<int>(length * ToShare(value)); };
    const int from = toColumn(span.from), to = toColumn(span.to);
    if (isSelectorOverlay || from > to)
        background.Draw(drawer, track, state);
    else
    {
        DrawColumns(drawer, background, track, track.x1, from - 1, state);
        DrawColumns(drawer, background, track, to + 1, track.x2, state);
    }
    DrawColumns(drawer, selector, track, from, to, state);
}

ZyRect ZyRotaryTextures::GetPointerRect(ZyPoint center, ZySize dialSize, ZySize pointerSize, double value) const
{
    using std::numbers::pi;
    const double angle = (2 * pi - 2 * baseAngle) * ToShare(value) + baseAngle - pi / 2;
    const auto getDistance = [this](int diameter, double direction) {
        const int radius = diameter / 2;
        return static_cast<int>(std::trunc(radius * direction) * pointerDistance);
    };
    return ZyRect::FromSize(center.x + getDistance(dialSize.x, -std::cos(angle)) - pointerSize.x / 2,
                            center.y + getDistance(dialSize.y, -std::sin(angle)) - pointerSize.y / 2, pointerSize.x,
                            pointerSize.y);
}

void ZyRotaryTextures::DrawRotator(ZyDrawerToZyBitmap& drawer, ZySize size, double value, ZyDrawState state) const
{
    const ZyPoint center{size.x / 2, (size.y - valueButton.GetNormal().size.y) / 2};
    const ZySize picture = dial.GetNormal().GetImageSize();
    const ZySize fitted = Scale(picture, GetFactorToFit(picture, size));
    const ZyRect rect{center.x - fitted.x / 2, center.y - fitted.y / 2, center.x + fitted.x / 2,
                      center.y + fitted.y / 2};
    dial.Draw(drawer, rect, state);
    const ZySize pointerSize = Scale(pointer.GetNormal().GetImageSize(), factor);
    pointer.Draw(drawer, GetPointerRect(center, fitted, pointerSize, value), state);
}

void ZyRotaryTextures::DrawKnob(ZyDrawerToZyBitmap& drawer, ZySize size, double value, ZyDrawState state) const
{
    const ZySize picture = dial.GetNormal().GetImageSize();
    const double fitted = picture.y * factor > size.y ? GetFactorToFit(picture, size) : factor;
    const ZySize dialSize = Scale(picture, fitted), pointerSize = Scale(pointer.GetNormal().GetImageSize(), fitted);
    const ZyPoint center{dialSize.x / 2, size.y / 2};
    dial.Draw(drawer, ZyRect::FromSize(0, center.y - dialSize.y / 2, dialSize.x, dialSize.y), state);
    valueButton.Draw(drawer, ZyRect::FromSize(0, 0, size.x, size.y), state);
    pointer.Draw(drawer, GetPointerRect(center, dialSize, pointerSize, value), state);
}

const ZyFrameTextures* ZyControlTextures::FindFrame(ZyControlType type) const
{
    switch (type)
    {
    case ZyControlType::Window:
        return &window;
    case ZyControlType::Panel:
        return &panel;
    case ZyControlType::Control:
    case ZyControlType::ListBox:
    case ZyControlType::TreeControl:
        return &control;
    case ZyControlType::Edit:
    case ZyControlType::Switcher:
        return &edit;
    case ZyControlType::Menu:
        return &menu;
    default:
        return nullptr;
    }
}

const ZyStateTextures* ZyControlTextures::FindBackground(ZyControlType type) const
{
    switch (type)
    {
    case ZyControlType::Button:
        return &button.background;
    case ZyControlType::CaptionButton:
        return &captionButton.background;
    case ZyControlType::CheckBox:
        return &checkBox.background;
    case ZyControlType::Tracker:
        return &tracker.background;
    case ZyControlType::ProgressBar:
        return &progressBar.background;
    case ZyControlType::Rotator:
        return &rotator.dial;
    case ZyControlType::Knob:
        return &knob.dial;
    case ZyControlType::HScrollBar:
        return &horizontalScrollBar.background;
    case ZyControlType::VScrollBar:
        return &verticalScrollBar.background;
    case ZyControlType::TabSet:
        return &tabSet.background;
    case ZyControlType::MenuBar:
        return &menuBar.background;
    default:
        const ZyFrameTextures* frame = FindFrame(type);
        return frame ? &frame->background : nullptr;
    }
}

bool ZyControlTextures::ShowsFocus(const ZyControl& focused) const
{
    const ZyDrawState state = focused.GetDrawState();
    switch (const ZyControlType type = focused.GetControlType())
    {
    case ZyControlType::CheckBox:
    {
        const ZyCheckMark mark = focused.GetCheckMark();
        return !mark.picture && (mark.isRadio ? radioButton : checkBox).off.ShowsFocus(state);
    }
    case ZyControlType::Knob:
        return knob.dial.ShowsFocus(state) || knob.valueButton.ShowsFocus(state);
    default:
        const ZyStateTextures* background = FindBackground(type);
        return background && background->ShowsFocus(state);
    }
}
