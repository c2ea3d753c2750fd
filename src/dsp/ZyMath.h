#pragma once

#include <cmath>

/// Ways to show the size of a value, 1 for full scale. Viewers choose one by its address.
namespace ZyMath
{
inline double Abs(double x) { return std::abs(x); }
inline double Square(double x) { return x * x; }

/// 0 at and below `floor` decibels, 1 at 0 dB.
template <int floor>
double DecibelScale(double x)
{
    const double decibels = 20 * std::log10(std::abs(x));
    return decibels < floor ? 0 : 1 - decibels / floor;
}

inline constexpr auto DecibelScale90 = DecibelScale<-90>;
inline constexpr auto DecibelScale120 = DecibelScale<-120>;
} // namespace ZyMath
