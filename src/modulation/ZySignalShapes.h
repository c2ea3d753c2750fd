#pragma once

#include "core/text/ZyUnitTexts.h"

#include <array>

/// The curves from which a signal generator builds its period. They are computed on first use, by whichever thread.
namespace ZySignalShapes
{
inline constexpr std::size_t periodLength = 8192;
inline constexpr int shapeCount = zySignalGeneratorShapeNames.GetCount();
inline constexpr int sine = 5;
/// One period of a basic shape, within -1 to 1.
using Period = std::array<float, periodLength>;
const Period& GetShape(int shape);
/// The value at a position in samples: between them, and around the ends.
float Interpolate(const Period& period, double position);

inline constexpr ZyEnumNames stepShapeNames(
    u"Default|Linear up|Linear down|Sqr up|Sqr down|4th up|4th down|SqrRoot up|SqrRoot down|1/4th up|1/4th down|"
    u"Sine up|Sine down|Step left smooth|Step right smooth|Step left|Step right|Saw|Saw down|Sine saw|Sine saw down|"
    u"Wobble 1|Wobble 2|Wobble 3|Wobble 4|Wobble 1|Wobble 2|Wobble 3|Wobble 4|"
    u"Wobble 1 mirror|Wobble 2 mirror|Wobble 3 mirror|Wobble 4 mirror|"
    u"Wobble 1 mirror|Wobble 2 mirror|Wobble 3 mirror|Wobble 4 mirror");
inline constexpr int stepShapeCount = stepShapeNames.GetCount();
/// The course of one step, within 0 to 1. Shape 0 is flat, and so is a number that is no shape; that has no name.
using Step = std::array<float, 1024>;
const Step& GetStepShape(int shape);
} // namespace ZySignalShapes
