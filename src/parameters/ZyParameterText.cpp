#include "parameters/ZyParameterText.h"

#include "core/text/ZyUnitTexts.h"

const ZyParameterText ZyParameterTextPercent{FormatPercent, ParsePercent};
const ZyParameterText ZyParameterTextMilliseconds{FormatTime, ParseTime};
