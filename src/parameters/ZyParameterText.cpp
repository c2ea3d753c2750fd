#include "parameters/ZyParameterText.h"

#include "core/text/ZyUnitTexts.h"

const ZyParameterText ZyParameterTextPercent{ZyFormatPercent, ZyParsePercent};
const ZyParameterText ZyParameterTextMilliseconds{ZyFormatTime, ZyParseTime};
