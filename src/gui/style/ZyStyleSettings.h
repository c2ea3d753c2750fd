#pragma once

#include "core/ZyColor.h"
#include "core/ZyVector2D.h"

#include <array>

class ZyXMLItem;

/// What the user may change of any style.
struct ZyStyleSettings
{
    static constexpr double smallestSizeFactor = 0.8, largestSizeFactor = 2.0;
    static constexpr ZyColor white = ZyColor::FromRGB(0xFFFFFF);

    /// Textures are tinted towards them: general background, titles, background of editors, highlight.
    std::array<ZyColor, 4> mainColors{white, white, white, white};
    ZyVector2DT<double> sizeFactors{1, 1};

    /// A colour that the item lacks stays; a size factor that it lacks becomes 1.
    void Load(const ZyXMLItem& item);
    void Store(ZyXMLItem& item) const;
    void LimitSizeFactors();

    ZySize Scale(ZySize size) const;

    friend bool operator==(const ZyStyleSettings&, const ZyStyleSettings&) = default;
};
