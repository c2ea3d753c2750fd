/*
 * Moves the user's colours and size factors between a style's XML attributes and memory, and
 * applies the factors to sizes. Loading ends with the limits; storing writes the values as they
 * are.
 */
#include "gui/style/ZyStyleSettings.h"

#include "gui/style/ZyStyleAttributes.h"

#include <algorithm>
#include <cmath>

namespace
{
ZyString GetColorName(std::size_t index) { return "maincolor" + ZyString::FromUnsigned(index); }

double Limit(double factor)
{
    // NaN has to be caught first, as std::clamp would return it unchanged. Infinite factors end at
    // the limits.
    return std::isnan(factor)
               ? 1
               : std::clamp(factor, ZyStyleSettings::smallestSizeFactor, ZyStyleSettings::largestSizeFactor);
}
} // namespace

void ZyStyleSettings::Load(const ZyXMLItem& item)
{
    for (std::size_t i = 0; i < mainColors.size(); ++i)
        mainColors[i] = ZyReadColor(item, GetColorName(i), mainColors[i]);
    sizeFactors = {ZyReadNumber(item, "ResizeX", 1), ZyReadNumber(item, "ResizeY", 1)};
    LimitSizeFactors();
}

void ZyStyleSettings::Store(ZyXMLItem& item) const
{
    for (std::size_t i = 0; i < mainColors.size(); ++i)
        item.SetAttribute(GetColorName(i), mainColors[i].ToHexString());
    item.SetAttributeDouble("ResizeX", sizeFactors.x);
    item.SetAttributeDouble("ResizeY", sizeFactors.y);
}

void ZyStyleSettings::LimitSizeFactors() { sizeFactors = {Limit(sizeFactors.x), Limit(sizeFactors.y)}; }

ZySize ZyStyleSettings::Scale(ZySize size) const
{
    // Some lengths stand for "as much as there is".
    const auto scale = [](int length, double factor) {
        // Converting a double that an int cannot hold is undefined, hence the clamp before the
        // cast. INT32_MAX at factor 2 stays INT32_MAX, and 13 at 1.5 is cut from 19.5 to 19.
        return static_cast<int>(std::clamp(length * factor, double{INT32_MIN}, double{INT32_MAX}));
    };
    return {scale(size.x, sizeFactors.x), scale(size.y, sizeFactors.y)};
}
