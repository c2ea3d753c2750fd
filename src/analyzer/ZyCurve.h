#pragma once

#include "analyzer/ZySpectrum.h"

#include <array>

/// A spectrum as editors show it: linear magnitudes at 1024 points, spread evenly over the logarithm of the frequency
/// from 20 Hz to 20 kHz, whatever the sample rate of its track.
using ZyCurve = std::array<float, 1024>;

inline constexpr double ZyCurveLowest = 20;
inline constexpr double ZyCurveHighest = 20'000;

/// In Hz, the middle of the band that the point stands for.
double ZyGetCurveFrequency(std::size_t point);

/// The spectra of one moment, by level. A level that was not analysed yet is null.
using ZySpectrumLevels = std::array<const ZySpectrum*, ZySpectrum::levelCount>;

/// Draws harmonics back by `deharmonize` (0 to 1), then reads all points. Frequencies that no level holds are silent.
void ZyComputeCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve);
/// The same as natural logarithms of the magnitudes.
void ZyComputeLogarithmicCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve);
