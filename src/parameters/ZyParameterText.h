#pragma once

#include "core/text/ZyString.h"

#include <optional>

/// How a parameter's value is shown, and how a typed text is read.
struct ZyParameterText
{
    ZyString (*format)(double value) = nullptr;
    std::optional<double> (*parse)(const ZyString& text) = nullptr; ///< Nothing for what says no such value.
};

extern const ZyParameterText ZyParameterTextPercent;      ///< 1 is 100 %.
extern const ZyParameterText ZyParameterTextMilliseconds; ///< For seconds.
