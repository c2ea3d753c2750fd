#pragma once

#include "analyzer/ZyMovingLoudness.h"
#include "analyzer/ZyPowerHistory.h"

#include <chrono>
#include <cmath>

/// K-weighted mean powers, all channels together, as ITU-R BS.1770 sums them.
namespace ZyLoudness
{
inline constexpr std::chrono::milliseconds stepTime{10};
inline constexpr int stepsPerHop = 10;       ///< A hop lasts 100 ms.
inline constexpr int hopsPerBlock = 4;       ///< Gating blocks overlap by three hops.
inline constexpr int momentarySteps = 40;    ///< 0.4 s
inline constexpr int shortTermSteps = 300;   ///< 3 s
inline constexpr int historyBlocks = 36'000; ///< Integrated loudness looks back an hour.

inline double ToLUFS(double power) { return -0.691 + 10 * std::log10(std::fmax(power, 1e-20)); }
inline double FromLUFS(double loudness) { return std::pow(10, (loudness + 0.691) / 10); }
} // namespace ZyLoudness

/// What meters show. The numbers are stored.
enum class ZyLoudnessMode
{
    Momentary = 0,
    ShortTerm = 1,
    Integrated = 2,
};

/// What a track publishes about its loudness.
struct ZyLoudnessHistory
{
    ZyMovingLoudness moving;
    /// The power of each hop. A reader may lag a minute behind before it loses the oldest block's hops.
    ZyPowerHistory<float, ZyLoudness::historyBlocks + 600> hops;
};
