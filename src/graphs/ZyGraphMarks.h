#pragma once

#include "core/ZyColor.h"
#include "core/ZyRect.h"

class ZyDrawer;
class ZyFont;
class ZyString;

// What editors and graphs draw on top of a plot.

/// The box for a text beside a point: to its right where the area has room, and never above or below the area.
ZyRect ZyPlaceValueLabel(const ZyRect& area, ZyPoint point, const ZyFont& font, const ZyString& text);

/// A text in a framed box, whose grey contrasts with the text's colour.
void ZyDrawValueLabel(ZyDrawer& drawer, const ZyRect& box, const ZyFont& font, const ZyString& text, ZyColor color);

/// A translucent rectangle with a frame, between any two opposite corners.
void ZyDrawSelectionRectangle(ZyDrawer& drawer, ZyPoint corner, ZyPoint opposite, ZyColor color);
