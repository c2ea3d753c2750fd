#pragma once

#include "drawing/ZyBitmap.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "drawing/ZyStyleItems.h"

#include <array>
#include <optional>
#include <vector>

class ZyStyleSource;
class ZyXMLItem;

/// A picture that is cut into corners, edges and a centre to fill any rectangle from some size on.
struct ZyTextureImage
{
    ZySize minimalSize{0, 0};
    ZyBitmapFrame frame{{0, 0}};
    ZyBitmap bitmap;
};

/// The look of something in one state: the first image that fits, then a colour fill and an outline.
struct ZyTexture
{
    std::vector<ZyTextureImage> images;
    ZySize size{0, 0}; ///< Of the first image, if there is one.
    bool isSizedByCorners = false;
    std::uint8_t imageOpacity = 255;
    ZyColorOp op = ZyColorOp::Alphablend;
    ZyColor fill, outline;
    int outlineWidth = 1;
    ZySize inset{0, 0}; ///< Of fill and outline.
    int cornerRadius = 0;
    int gradient = 16; ///< How much a square fill changes towards its middle.

    /// The least size for a control with this texture.
    ZySize GetNeededSize() const;
    /// Of the first image; 0 without any.
    ZySize GetImageSize() const { return images.empty() ? ZySize{0, 0} : images.front().bitmap.GetSize(); }

    void Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity) const;
    /// The image lies uncut in the middle, and the colours are flat and fill the whole rectangle.
    void DrawCentered(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, std::uint8_t opacity) const;
};

/// The look of something in all its states. A state without a texture borrows that of a plainer one.
struct ZyStateTextures
{
    enum State : std::uint8_t
    {
        Normal,
        Focused,
        Hovered,
        FocusedHovered,
        Pressed,
        PressedHovered,
        Disabled,
        StateCount
    };

    std::array<std::optional<ZyTexture>, StateCount> textures{ZyTexture()}; ///< The normal one is always there.
    std::array<std::uint8_t, StateCount> opacities{255, 255, 255, 255, 255, 255, 255};
    /// For the controls that have this as their background.
    ZySize border{0, 0};
    ZyPoint contentOffset{0, 0};

    ZyStateTextures() = default;
    /// Attributes pass from the element to its states, and from those to their images. Throws when something that is
    /// required is missing or unreadable.
    ZyStateTextures(const ZyXMLItem& item, ZyStyleSource& source);

    const ZyTexture& GetNormal() const { return *textures[Normal]; }
    const ZyTexture& GetTexture(ZyDrawState state) const;
    std::uint8_t GetOpacity(ZyDrawState state) const;
    bool ShowsFocus(ZyDrawState state) const; ///< Whether its texture is made for the focus.

    void Draw(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const;
    void DrawCentered(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const;
    /// At the texture's own height, cut off where the rectangle ends.
    void DrawTop(ZyDrawerToZyBitmap& drawer, const ZyRect& rect, ZyDrawState state) const;
};
