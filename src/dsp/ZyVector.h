#pragma once

#include <span>

/// Loops over samples. All spans of a call have the same length; where it makes sense they may be the same memory.
float ZyVectorMaxAbs(std::span<const float> source); ///< 0 for nothing.
float ZyVectorMax(std::span<const float> source);    ///< Minus infinity for nothing.
float ZyVectorMin(std::span<const float> source);    ///< Infinity for nothing.
float ZyVectorSum(std::span<const float> source);    ///< Four running sums, so that rounding errors stay small.
/// What is no number becomes `low`. With `low` above `high`, all become `high`.
void ZyVectorClamp(std::span<float> data, float low, float high);
void ZyVectorScaleInPlace(std::span<float> data, float factor);
void ZyVectorScaleCopy(std::span<float> destination, std::span<const float> source, float factor);
void ZyVectorAddScaled(std::span<float> destination, std::span<const float> source, float factor);
void ZyVectorMultiply(std::span<float> destination, std::span<const float> a, std::span<const float> b);
void ZyVectorWeightedSum(std::span<float> destination, std::span<const float> a, float gainA, std::span<const float> b,
                         float gainB);

/// Stretches or shrinks a curve by linear interpolation; the ends stay. One value fills everything.
void ZyResampleLinear(std::span<const float> source, std::span<float> destination);
