#pragma once

#include "core/text/ZyEnumNames.h"
#include "gui/base/ZyAxis.h"

/// A place in a rectangle. Bits: 1 left, 2 right, 4 top, 8 bottom; without a bit an axis is centred.
enum class ZyAlignment : unsigned char
{
    Center = 0,
    LeftCenter = 1,
    RightCenter = 2,
    CenterTop = 4,
    LeftTop = 5,
    RightTop = 6,
    CenterBottom = 8,
    LeftBottom = 9,
    RightBottom = 10,
};
inline constexpr auto zyAlignmentNames = ZyEnumNames::UpTo<ZyAlignment::RightBottom>(
    u"center,center|left,center|right,center|yyy|center,top|left,top|right,top|xxx|center,bottom|left,bottom|"
    u"right,bottom");

/// At the left or the top.
constexpr bool ZyIsAtStart(ZyAlignment alignment, ZyAxis axis)
{
    return (static_cast<int>(alignment) & (axis == ZyAxis::X ? 1 : 4)) != 0;
}

/// At the right or the bottom.
constexpr bool ZyIsAtEnd(ZyAlignment alignment, ZyAxis axis)
{
    return (static_cast<int>(alignment) & (axis == ZyAxis::X ? 2 : 8)) != 0;
}

/// Reads names such as "left,top"; the empty one is the centre. Throws for an unknown one.
ZyAlignment ZyParseAlignment(const ZyString& name);
