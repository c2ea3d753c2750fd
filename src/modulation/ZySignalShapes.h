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
ZyString GetShapeName(int shape);
/// The value at a position in samples: between them, and around the ends.
float Interpolate(const Period& period, double position);

inline constexpr int stepShapeCount = 37;
/// The course of one step, within 0 to 1. Shape 0 is flat, and so is a number that is no shape; that has no name.
using Step = std::array<float, 1024>;
const Step& GetStepShape(int shape);
ZyString GetStepShapeName(int shape);
} // namespace ZySignalShapes
