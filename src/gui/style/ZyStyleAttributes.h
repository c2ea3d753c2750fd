#pragma once

#include "core/ZyColor.h"
#include "core/ZyVector2D.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "raster/ZyColorOp.h"

enum class ZyBitmapFill : std::uint8_t;

// The kinds of values in a style definition. Anybody may have written it, so numbers are limited to what no sum or
// product of them overflows with.

/// In pixels, and may be negative.
int ZyReadStyleOffset(const ZyXMLItem& item, const ZyString& name, int missing = 0);
int ZyReadStyleLength(const ZyXMLItem& item, const ZyString& name, int missing = 0);
/// From the two attributes with "x" and "y" behind the name.
ZyPoint ZyReadStyleOffsets(const ZyXMLItem& item, const ZyString& name, ZyPoint missing = {0, 0});
ZySize ZyReadStyleLengths(const ZyXMLItem& item, const ZyString& name, ZySize missing = {0, 0});
std::uint8_t ZyReadStyleByte(const ZyXMLItem& item, const ZyString& name, std::uint8_t missing);
double ZyReadStyleFraction(const ZyXMLItem& item, const ZyString& name, double missing);

// What a definition must have. They throw without it, as do those below for an unknown name. The message begins with
// the element's place, such as "style/button/image: ...".

const ZyXMLItem& ZyGetStyleElement(const ZyXMLItem& parent, const ZyString& name);
const ZyString& ZyGetStyleText(const ZyXMLItem& item, const ZyString& name);

// For these an empty attribute is a missing one.

ZyColorOp ZyReadStyleColorOp(const ZyXMLItem& item, const ZyString& name, ZyColorOp missing);
ZyBitmapFill ZyReadStyleBitmapFill(const ZyXMLItem& item, const ZyString& name, ZyBitmapFill missing);
