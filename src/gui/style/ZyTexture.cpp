/*
 * Paints a control's background from textures that are chosen by state and by size.
 * ZyStateTextures picks a texture and an opacity for the state; the texture then draws the first
 * image that fits, a fill over it and an outline last. Choosing the texture and choosing the
 * opacity follow separate rules, so a state may borrow a texture and still fade it in its own way.
 * Nothing is changed by drawing except the target.
 */
#include "gui/style/ZyTexture.h"

#include "drawing/ZyContrastColor.h"

#include <algorithm>

namespace
{
const ZyTextureImage* FindImage(const ZyTexture& texture, const ZyRect& rect)
{
    const auto fits = [&rect](const ZyTextureImage& image) {
        return image.minimalSize.x <= rect.GetWidth() && image.minimalSize.y <= rect.GetHeight();
    };
    // The order of the images matters: one with small minimums hides those after it. With null the
    // callers leave out the image and still draw fill and outline.
    const auto found = std::ranges::find_if(texture.images, fits);
    return found == texture.images.end() ? nullptr : &*found;
}

void DrawFill(const ZyTexture& texture, ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity,
              int gradient)
{
    if (texture.fill.alpha == 0 || rect.IsEmpty())
        return;
    const ZyColor color = texture.fill.Faded(opacity);
    // Round corners take precedence, so a texture that has them is filled flat whatever its
    // gradient.
    if (texture.cornerRadius > 0)
        drawer.FillRoundRectangle(rect, texture.cornerRadius, color, texture.op);
    else if (gradient != 0)
        ZyFillRaised(drawer, rect, color, gradient, texture.op);
    else
        drawer.FillRectangle(rect, color, texture.op);
}

void DrawOutline(const ZyTexture& texture, ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity)
{
    if (texture.outline.alpha == 0 || rect.IsEmpty())
        return;
    const ZyColor color = texture.outline.Faded(opacity);
    // Each line lies one pixel further in with a radius smaller by one, which keeps the corners
    // parallel. Radius 2 and width 3 give radii of 2 and 1, then a square line. Once the rectangle
    // is used up, the remaining lines are dropped.
    for (int line = 0; line < texture.outlineWidth; ++line)
        if (const ZyRect inner = ZyShrink(rect, line); inner.IsEmpty())
            return;
        else if (texture.cornerRadius > line)
            drawer.RoundRectangle(inner, texture.cornerRadius - line, color, texture.op);
        else
            drawer.Rectangle(inner, color, texture.op);
}
} // namespace

ZySize ZyTexture::GetNeededSize() const
{
    if (images.empty())
        return size;
    // The last image is what FindImage falls back on when no earlier one fits.
    if (!isSizedByCorners)
        return images.back().bitmap.GetSize();
    ZySize needed{0, 0};
    // The largest minimum of each direction lets every image fit: 8 by 4 and 4 by 6 need 8 by 6.
    for (const ZyTextureImage& image : images)
        needed = ZyMax(needed, image.minimalSize);
    return needed;
}

void ZyTexture::Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity) const
{
    if (const ZyTextureImage* image = FindImage(*this, rect))
        drawer.DrawBitmapFramed(rect, image->bitmap, image->bitmap.GetBounds(), image->frame,
                                ZyFade(imageOpacity, opacity), op);
    // The image has filled the whole rectangle; just fill and outline keep the distance.
    const ZyRect inner = ZyShrink(rect, inset);
    DrawFill(*this, drawer, inner, opacity, gradient);
    DrawOutline(*this, drawer, inner, opacity);
}

void ZyTexture::DrawCentered(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity) const
{
    if (const ZyTextureImage* image = FindImage(*this, rect))
        drawer.BltAligned(rect, image->bitmap, image->bitmap.GetBounds(), 0, ZyFade(imageOpacity, opacity), op);
    DrawFill(*this, drawer, rect, opacity, 0);
    DrawOutline(*this, drawer, rect, opacity);
}

const ZyTexture& ZyStateTextures::GetTexture(ZyDrawState state) const
{
    // Hover and focus do not count for a disabled control.
    if (!state.isEnabled) // What is on shows that also then.
        return *textures[textures[Disabled] ? Disabled : state.isPressed && textures[Pressed] ? Pressed : Normal];
    // From the most specific to the plainest, with pressing before focus and focus before
    // hovering. A control that is pressed and hovered but has a texture for hovering alone gets
    // that one.
    const std::pair<State, bool> candidates[] = {{PressedHovered, state.isPressed && state.isHovered},
                                                 {Pressed, state.isPressed},
                                                 {FocusedHovered, state.isFocused && state.isHovered},
                                                 {Focused, state.isFocused},
                                                 {Hovered, state.isHovered}};
    for (const auto& [candidate, applies] : candidates)
        if (applies && textures[candidate])
            return *textures[candidate];
    return GetNormal();
}

// Looks at the state alone and not at which textures exist: a focused control that borrows the
// normal texture still gets the focused opacity.
std::uint8_t ZyStateTextures::GetOpacity(ZyDrawState state) const
{
    if (!state.isEnabled)
        return opacities[Disabled];
    if (state.isPressed)
        return opacities[state.isHovered ? PressedHovered : Pressed];
    if (state.isFocused)
        return opacities[state.isHovered ? FocusedHovered : Focused];
    return opacities[state.isHovered ? Hovered : Normal];
}

bool ZyStateTextures::ShowsFocus(ZyDrawState state) const
{
    // Compares addresses, not contents. A focused control that is pressed and has a pressed
    // texture gives false, since that texture is the one shown.
    const ZyTexture& shown = GetTexture(state);
    return std::ranges::any_of(std::array{Focused, FocusedHovered},
                               [&](State focused) { return textures[focused] && &*textures[focused] == &shown; });
}

void ZyStateTextures::Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const
{
    GetTexture(state).Draw(drawer, rect, GetOpacity(state));
}

void ZyStateTextures::DrawCentered(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const
{
    GetTexture(state).DrawCentered(drawer, rect, GetOpacity(state));
}

void ZyStateTextures::DrawTop(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const
{
    // Must come before the drawing, as the texture may be taller than the rectangle: of 20 rows in
    // a height of 15 the last 5 are cut off. A shorter one leaves the rest unpainted.
    const ZyClipScope clip(drawer, rect);
    Draw(drawer, ZyRect::FromSize(rect.x1, rect.y1, rect.GetWidth(), GetTexture(state).size.y), state);
}
