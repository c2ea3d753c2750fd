// Reading textures from a style definition, and tinting them.

#include "gui/style/ZyStyleAttributes.h"
#include "gui/style/ZyStyleDefinition.h"
#include "gui/style/ZyTexture.h"
#include "raster/ZyImageFilters.h"

namespace
{
struct StateNames
{
    const char* element;
    const char* opacity;
};

constexpr std::array<StateNames, ZyStateTextures::StateCount> stateNames{{{"normal", "normalalpha"},
                                                                          {"focused", "Focusedalpha"},
                                                                          {"hl", "HLalpha"},
                                                                          {"focusedhl", "FocusedHLalpha"},
                                                                          {"clicked", "Clickedalpha"},
                                                                          {"clickedhl", "ClickedHLalpha"},
                                                                          {"disabled", "Disabledalpha"}}};

/// What an element says, or has inherited, about the images inside it.
struct ImageAttributes
{
    ZySize minimalSize{0, 0};
    ZyBitmapFrame frame{{0, 0}};
    std::array<std::uint8_t, 4> tints{}; ///< Towards each main colour.
    bool tintsSaturation = true;
};

ImageAttributes ReadImageAttributes(const ZyXMLItem& item, const ImageAttributes& outer)
{
    ImageAttributes image;
    image.minimalSize = {ZyReadStyleLength(item, "minw", outer.minimalSize.x),
                         ZyReadStyleLength(item, "minh", outer.minimalSize.y)};
    image.frame.corner = {ZyReadStyleLength(item, "hcorner", outer.frame.corner.x),
                          ZyReadStyleLength(item, "vcorner", outer.frame.corner.y)};
    image.frame.leftAndRight = ZyReadStyleBitmapFill(item, "vfill", outer.frame.leftAndRight);
    image.frame.topAndBottom = ZyReadStyleBitmapFill(item, "hfill", outer.frame.topAndBottom);
    image.frame.center = ZyReadStyleBitmapFill(item, "fill", outer.frame.center);
    for (std::size_t i = 0; i < image.tints.size(); ++i)
        image.tints[i] = ZyReadStyleByte(item, "changecolortomain" + ZyString::FromUnsigned(i), outer.tints[i]);
    image.tintsSaturation = ZyReadStyleByte(item, "colorizewithsaturation", outer.tintsSaturation) != 0;
    return image;
}

ZyTexture ReadTextureAttributes(const ZyXMLItem& item, const ZyTexture& outer)
{
    ZyTexture texture;
    texture.size = {ZyReadStyleLength(item, "width", outer.size.x), ZyReadStyleLength(item, "height", outer.size.y)};
    texture.isSizedByCorners = ZyReadStyleByte(item, "minimalsizebycorners", outer.isSizedByCorners) != 0;
    texture.cornerRadius = ZyReadStyleLength(item, "cornersize", outer.cornerRadius);
    texture.op = ZyReadStyleColorOp(item, "op", outer.op);
    texture.imageOpacity = ZyReadStyleByte(item, "alpha", outer.imageOpacity);
    texture.fill = ZyReadColor(item, "color", outer.fill);
    texture.outline = ZyReadColor(item, "rectanglecolor", outer.outline);
    texture.outlineWidth = ZyReadStyleLength(item, "rectanglesize", outer.outlineWidth);
    texture.inset = ZyReadStyleOffsets(item, "rectangleborder", outer.inset);
    texture.gradient = ZyReadStyleOffset(item, "Gradient", texture.gradient); // The one that is not inherited.
    return texture;
}

void Tint(const ZyPixelView& pixels, const ImageAttributes& image, const ZyStyleSettings& settings)
{
    const auto colorize = image.tintsSaturation ? ZyRaster::ColorizeHueSaturation : ZyRaster::ColorizeHue;
    for (std::size_t i = 0; i < image.tints.size(); ++i)
    {
        if (image.tints[i] != 0)
            colorize(pixels, settings.mainColors[i].Faded(image.tints[i]));
    }
}

ZyPixelView AsPixels(ZyColor& color) { return {&color, 1, 1, {0, 0, 0, 0}}; }

void Adjust(const ZyPixelView& pixels, const ZyXMLItem& item)
{
    const auto read = [&item](const char* name, double missing) {
        return static_cast<float>(ZyReadStyleFraction(item, name, missing));
    };
    const float contrast = read("changecontrast", 1), brightness = read("changebrightness", 0);
    if (contrast != 1 || brightness != 0)
        ZyRaster::AdjustContrastBrightness(pixels, static_cast<int>(contrast * 255),
                                           static_cast<int>(brightness * 255));
    const float addend = read("changesaturation", 0), factor = read("multiplysaturation", 1);
    if (addend != 0 || factor != 1)
        ZyRaster::AdjustSaturation(pixels, static_cast<int>(addend), factor);
}

ZyTextureImage ReadImage(const ZyXMLItem& item, const ImageAttributes& outer, ZyStyleSource& source)
{
    const ImageAttributes attributes = ReadImageAttributes(item, outer);
    const ZySize cornersAndCenter = attributes.frame.corner + attributes.frame.corner + ZySize{1, 1};
    ZyTextureImage image{ZyMax(attributes.minimalSize, cornersAndCenter), attributes.frame,
                         source.CopyPicture(ZyGetStyleText(item, "id"))};
    Adjust(image.bitmap.GetView(), item);
    Tint(image.bitmap.GetView(), attributes, source.GetSettings());
    return image;
}

ZyTexture ReadTexture(const ZyXMLItem& item, const ZyTexture& outer, const ImageAttributes& outerImages,
                      ZyStyleSource& source)
{
    ZyTexture texture = ReadTextureAttributes(item, outer);
    const ImageAttributes images = ReadImageAttributes(item, outerImages);
    for (const ZyXMLItem& image : item.GetSubItems("image"))
        texture.images.push_back(ReadImage(image, images, source));
    if (!texture.images.empty())
        texture.size = texture.GetImageSize();
    Tint(AsPixels(texture.fill), images, source.GetSettings());
    Tint(AsPixels(texture.outline), images, source.GetSettings());
    return texture;
}
} // namespace

ZyStateTextures::ZyStateTextures(const ZyXMLItem& item, ZyStyleSource& source)
    : border(ZyReadStyleLengths(item, "border")), contentOffset(ZyReadStyleOffsets(item, "contentoffset"))
{
    const ZyTexture shared = ReadTextureAttributes(item, {});
    const ImageAttributes sharedByImages = ReadImageAttributes(item, {});
    for (std::size_t state = 0; state < StateCount; ++state)
    {
        const auto [name, opacityName] = stateNames[state];
        if (const ZyXMLItem* element = state == Normal ? &ZyGetStyleElement(item, name) : item.FindSubItem(name))
            textures[state] = ReadTexture(*element, shared, sharedByImages, source);
        opacities[state] = ZyReadStyleByte(item, opacityName, 255);
    }
}
