#pragma once

#include "gui/base/ZyContentData.h"
#include "modulation/ZyEnvelope.h"

/// A line through one row for each column, over a translucent area that reaches to a baseline.
void ZyDrawFilledCurve(ZyDrawer& drawer, int firstColumn, std::span<const double> rows, double baseline, ZyColor color);
void ZyFillBelowCurve(ZyDrawer& drawer, int firstColumn, std::span<const double> rows, double baseline, ZyColor color);
inline ZyColor ZyGetLineColor(ZyColor color) { return color.Faded(200); }

// Small pictures for buttons, lists and menus. They take size and colours from the style whenever they are drawn.

ZyContentData ZyMakeEnvelopePicture(ZyEnvelope envelope);
ZyContentData ZyMakePointTypePicture(ZyEnvelope::PointType type); ///< Above its name.
ZyContentData ZyMakeShapePicture(int shape);                      ///< Beside its name.
ZyContentData ZyMakeStepShapePicture(int shape);
ZyContentData ZyMakeWaveIcon();
ZyContentData ZyMakeHarmonicsIcon();
