#pragma once

#include "core/text/ZyString.h"

/// How a parameter's value is shown, and how a typed text is read.
struct ZyParameterText
{
    ZyString (*format)(double value) = nullptr;
    double (*parse)(const ZyString& text) = nullptr;
};

extern const ZyParameterText ZyParameterTextPercent;      ///< 1 is 100 %.
extern const ZyParameterText ZyParameterTextMilliseconds; ///< For seconds.
