#pragma once

#include "drawing/ZyBitmap.h"
#include "drawing/ZyFont.h"

/// Pictures that show everything the renderer does. They come out the same every time and everywhere: the letters of
/// DejaVu Sans have not changed for years, nor does any version of FreeType paint them differently.
ZyBitmap PaintShapes();
ZyBitmap PaintPictures();
ZyBitmap PaintText();
ZyBitmap PaintSpectrum();
ZyBitmap PaintManyCurves();

ZyFont LoadFont(const ZyString& faceName, double size);
