#include "raster/ZyHsv.h"

ZyHsv ZyRgbToHsv(ZyColor color)
{
    const int value = ZyGetBrightness(color);
    const int range = value - std::min({color.blue, color.green, color.red});
    if (range == 0)
        return {0, 0, static_cast<std::uint8_t>(value)};

    const auto turn = [range](int a, int b) { return (a - b) * 255 / (6 * range); };
    const int hue = color.red == value     ? turn(color.green, color.blue)
                    : color.green == value ? turn(color.blue, color.red) + 85
                                           : turn(color.red, color.green) + 170;
    return {static_cast<std::uint8_t>(hue), static_cast<std::uint8_t>(range * 255 / value),
            static_cast<std::uint8_t>(value)};
}

void ZyHsvToRgb(ZyColor& color, ZyHsv hsv)
{
    const auto position = static_cast<std::uint8_t>(hsv.hue * 6);
    const auto dim = [&](std::uint8_t saturation) {
        return ZyFade(hsv.value, static_cast<std::uint8_t>(255 - saturation));
    };
    const std::uint8_t low = dim(hsv.saturation);
    const std::uint8_t falling = dim(ZyFade(hsv.saturation, position));
    const std::uint8_t rising = dim(ZyFade(hsv.saturation, static_cast<std::uint8_t>(255 - position)));
    const auto set = [&color](std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        color = {blue, green, red, color.alpha};
    };

    if (hsv.saturation == 0)
        return set(hsv.value, hsv.value, hsv.value);
    switch (hsv.hue * 6 >> 8)
    {
    case 0:
        return set(hsv.value, rising, low);
    case 1:
        return set(falling, hsv.value, low);
    case 2:
        return set(low, hsv.value, rising);
    case 3:
        return set(low, falling, hsv.value);
    case 4:
        return set(rising, low, hsv.value);
    default:
        return set(hsv.value, low, falling);
    }
}

ZyColor ZyInvertBrightness(ZyColor color)
{
    ZyHsv hsv = ZyRgbToHsv(color);
    hsv.value = static_cast<std::uint8_t>(255 - hsv.value);
    ZyHsvToRgb(color, hsv);
    return color;
}

std::uint8_t ZyGetLuminance(ZyColor color)
{
    return static_cast<std::uint8_t>((19595 * color.red + 38469 * color.green + 7471 * color.blue) >> 16);
}
