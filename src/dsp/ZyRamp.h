#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <span>

/// The value of a polynomial that begins with its highest power.
template <std::size_t count>
double ZyEvaluatePolynomial(const std::array<double, count>& coefficients, double x)
{
    double value = 0;
    for (const double coefficient : coefficients)
        value = value * x + coefficient;
    return value;
}

/// Writes the polynomial's values at x, x + step and so on.
template <typename T, std::size_t count>
void ZyPolynomialRamp(const std::array<double, count>& coefficients, double x, double step, std::span<T> output)
{
    for (T& value : output)
    {
        value = static_cast<T>(ZyEvaluatePolynomial(coefficients, x));
        x += step;
    }
}

/// The same for a Bézier curve: the curve's own parameter follows from x as b0 + b3 · √(b2 · x + b1).
template <typename T>
void ZyBezierRamp(const std::array<double, 3>& curve, const std::array<double, 4>& inversion, double x, double step,
                  std::span<T> output)
{
    const auto& [b0, b1, b2, b3] = inversion;
    for (T& value : output)
    {
        value = static_cast<T>(ZyEvaluatePolynomial(curve, b0 + b3 * std::sqrt(std::max(0.0, b2 * x + b1))));
        x += step;
    }
}
