#pragma once

#include "analyzer/ZySpectrum.h"

#include <array>

/// A spectrum as editors show it: linear magnitudes at 1024 points, whatever the sample rate of its track.
///
/// Each point lies in the middle of a band, and has the highest magnitude there. All bands are equally wide on the
/// logarithmic axis from 20 Hz to 20 kHz.
using ZyCurve = std::array<float, 1024>;

inline constexpr double ZyCurveLowest = 20;
inline constexpr double ZyCurveHighest = 20'000;

/// Where a share of that axis lies among the points; its ends are half a point outside.
constexpr double ZyGetCurvePoint(double share) { return share * std::tuple_size_v<ZyCurve> - 0.5; }
/// In Hz, also between two points.
double ZyGetCurveFrequency(double point);

/// The steps that a curve may be drawn in. The numbers are stored.
enum class ZyCurveBands
{
    None = 0,
    ThirdOctaves = 1,
    Octaves = 2,
};

/// The spectra of one moment, by level. A level that was not analysed yet is null.
using ZySpectrumLevels = std::array<const ZySpectrum*, ZySpectrum::levelCount>;

/// Leaves out the levels that don't belong to the sample rate and the resolution of level 0.
ZySpectrumLevels ZyMatchLevels(ZySpectrumLevels levels);

/// Draws harmonics back by `deharmonize` (0 to 1), then reads all points. Frequencies that no level holds are silent.
void ZyComputeCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve);
/// The same as natural logarithms of the magnitudes.
void ZyComputeLogarithmicCurve(const ZySpectrumLevels& levels, double deharmonize, ZyCurve& curve);
