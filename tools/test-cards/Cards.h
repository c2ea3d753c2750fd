#pragma once

#include "drawing/ZyBitmap.h"
#include "drawing/ZyFont.h"

/// Pictures that show everything the renderer does. They come out the same every time.
ZyBitmap PaintShapes();
ZyBitmap PaintPictures();
ZyBitmap PaintText();
ZyBitmap PaintSpectrum();
ZyBitmap PaintManyCurves();

ZyFont LoadFont(const ZyString& faceName, double size);
