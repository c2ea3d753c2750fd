#include "colors/ZyMakeColorBands.h"

#include "drawing/ZyBitmap.h"

ZyContentData ZyMakeColorBands(std::span<const ZyColor> colors, ZySize band)
{
    auto picture = std::make_shared<ZyBitmap>(ZySize{band.x * static_cast<int>(colors.size()), band.y});
    for (int y = 0; y < picture->GetHeight(); ++y)
    {
        ZyColor* pixel = picture->GetRow(y);
        for (const ZyColor color : colors)
            pixel = std::fill_n(pixel, band.x, color);
    }
    return ZyImageSource(std::move(picture));
}
