#include "parameters/ZyParameterText.h"

#include "core/text/ZyUnitTexts.h"

const ZyParameterText ZyParameterTextPercent{FormatPercent,
                                             [](const ZyString& text) { return text.ToDouble() * 0.01; }};
const ZyParameterText ZyParameterTextMilliseconds{FormatTime,
                                                  [](const ZyString& text) { return text.ToDouble() * 0.001; }};
