#include "raster/ZyImageFilters.h"

#include "raster/ZyBlend.h"
#include "raster/ZyHsv.h"

#include <algorithm>
#include <span>

namespace
{
std::uint8_t Clamp(int value) { return static_cast<std::uint8_t>(std::clamp(value, 0, 255)); }

std::span<ZyColor> GetPixels(const ZyPixelView& image)
{
    return {image.pixels,
            static_cast<std::size_t>(std::max(image.width, 0)) * static_cast<std::size_t>(std::max(image.height, 0))};
}

ZyColor BlendColor(ZyColor from, ZyColor to, int weight, std::uint8_t alpha)
{
    const ZyColor blended = ZyBlend(from, to, weight);
    return {blended.blue, blended.green, blended.red, alpha};
}

/// Changes the pixels' HSV values and blends the result in; alpha stays.
template <typename Change>
void Recolor(const ZyPixelView& image, int weight, const Change& change)
{
    for (ZyColor& pixel : GetPixels(image))
    {
        ZyColor colored;
        ZyHsvToRgb(colored, change(ZyRgbToHsv(pixel)));
        pixel = BlendColor(pixel, colored, weight, pixel.alpha);
    }
}

void ModulatePixel(ZyColor& pixel, ZyColor color, std::uint8_t alpha)
{
    const ZyColor product{ZyFade(pixel.blue, color.blue), ZyFade(pixel.green, color.green),
                          ZyFade(pixel.red, color.red)};
    pixel = BlendColor(pixel, product, color.alpha, alpha);
}
} // namespace

void ZyRaster::AdjustContrastBrightness(const ZyPixelView& image, int contrast, int brightness)
{
    const auto adjust = [=](int channel) { return Clamp((channel - 127) * contrast / 255 + brightness + 127); };
    const ZyRect area = image.GetVisible();
    for (int y = area.y1; y <= area.y2; ++y)
        for (int x = area.x1; x <= area.x2; ++x)
        {
            ZyColor& pixel = image.GetRow(y)[x];
            pixel = {adjust(pixel.blue), adjust(pixel.green), adjust(pixel.red), pixel.alpha};
        }
}

void ZyRaster::AdjustSaturation(const ZyPixelView& image, int addend, float factor)
{
    for (ZyColor& pixel : GetPixels(image))
    {
        ZyHsv hsv = ZyRgbToHsv(pixel);
        hsv.saturation = Clamp(static_cast<int>(static_cast<float>(hsv.saturation) * factor) + addend);
        ZyHsvToRgb(pixel, hsv);
    }
}

void ZyRaster::ColorizeHue(const ZyPixelView& image, ZyColor color)
{
    const ZyHsv wanted = ZyRgbToHsv(color);
    Recolor(image, color.alpha, [&](ZyHsv hsv) { return ZyHsv{wanted.hue, hsv.saturation, hsv.value}; });
}

void ZyRaster::ColorizeHueSaturation(const ZyPixelView& image, ZyColor color)
{
    const ZyHsv wanted = ZyRgbToHsv(color);
    Recolor(image, color.alpha, [&](ZyHsv hsv) { return ZyHsv{wanted.hue, wanted.saturation, hsv.value}; });
}

void ZyRaster::Smooth(const ZyPixelView& image, float strength)
{
    const int weight = Clamp(static_cast<int>(strength * 255));
    for (int y = 1; y < image.height - 1; ++y)
        for (int x = 1; x < image.width - 1; ++x)
        {
            ZyColor& pixel = image.GetRow(y)[x];
            const ZyColor left = (&pixel)[-1];
            const ZyColor right = (&pixel)[1];
            const ZyColor above = image.GetRow(y - 1)[x];
            const ZyColor below = image.GetRow(y + 1)[x];
            const auto average = [&](std::uint8_t ZyColor::*channel) {
                return static_cast<std::uint8_t>((left.*channel >> 2) + (right.*channel >> 2) + (above.*channel >> 2) +
                                                 (below.*channel >> 2));
            };
            const ZyColor mean{average(&ZyColor::blue), average(&ZyColor::green), average(&ZyColor::red),
                               average(&ZyColor::alpha)};
            pixel = ZyBlend(pixel, mean, weight);
        }
}

void ZyRaster::ModulateRowRun(const ZyPixelView& image, int x1, int y, int x2, ZyColor color, std::uint8_t alpha)
{
    const auto [first, last] = std::minmax(x1, x2);
    const ZyRect run = ZyIntersect({first, y, last, y}, image.GetVisible());
    for (int x = run.x1; x <= run.x2 && !run.IsEmpty(); ++x)
        ModulatePixel(image.GetRow(y)[x], color, alpha);
}

void ZyRaster::ModulateColumnRun(const ZyPixelView& image, int x, int y1, int y2, ZyColor color, std::uint8_t alpha)
{
    const auto [first, last] = std::minmax(y1, y2);
    const ZyRect run = ZyIntersect({x, first, x, last}, image.GetVisible());
    for (int y = run.y1; y <= run.y2 && !run.IsEmpty(); ++y)
        ModulatePixel(image.GetRow(y)[x], color, alpha);
}
