#include "analyzer/ZyShownCurve.h"

#include "dsp/ZyFastLog.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr std::size_t pointCount = std::tuple_size_v<ZyCurve>;

double FromDecibels(double decibels) { return std::pow(10, decibels / 20); }

void Tilt(ZyCurve& curve, double slope, double gain)
{
    constexpr double octavesPerPoint = 9.9658 / pointCount;
    const double step = FromDecibels(slope * octavesPerPoint);
    double factor = FromDecibels(gain);
    for (float& value : curve)
    {
        value = static_cast<float>(value * factor);
        factor *= step;
    }
}

/// Every band becomes as high as its highest point.
void JoinBands(ZyCurve& curve, ZyCurveSettings::Bands bands)
{
    if (bands == ZyCurveSettings::Bands::None)
        return;
    const std::size_t count = bands == ZyCurveSettings::Bands::Octaves ? 10 : 30;
    for (std::size_t i = 0; i < count; ++i)
    {
        const auto begin = curve.begin() + static_cast<std::ptrdiff_t>(pointCount * i / count);
        const auto end = curve.begin() + static_cast<std::ptrdiff_t>(pointCount * (i + 1) / count);
        std::fill(begin, end, *std::max_element(begin, end));
    }
}
} // namespace

double ZyShownCurve::GetSmoothingRadius(double smoothness)
{
    const double points = std::floor(smoothness * pointCount + 0.5);
    return points > 2 ? std::min<double>(points, pointCount) : 1;
}

void ZyShownCurve::Update(const ZyCurve& newest, const ZyCurveSettings& settings, ZySmoothingKernel* smoothing,
                          Time now)
{
    Decay(newest, settings.decay, now);
    m_magnitudes = m_held;
    Tilt(m_magnitudes, settings.slope, settings.gain);
    if (smoothing && smoothing->GetRadius() > 1)
        smoothing->Apply(m_magnitudes, ZySmoothingKernel::Ends::Hold);
    JoinBands(m_magnitudes, settings.bands);
}

void ZyShownCurve::Decay(const ZyCurve& newest, double decay, Time now)
{
    using Period = std::chrono::duration<double, std::ratio<1, 20>>; // The peaks fall by √decay in each.
    const double periods = m_updated ? Period(now - *m_updated).count() : 0;
    const auto factor = static_cast<float>(decay > 0 ? std::pow(decay, periods / 2) : 0);
    m_updated = now;
    for (std::size_t i = 0; i < pointCount; ++i)
        m_held[i] = std::max(m_held[i] * factor, newest[i]);
}

ZyCurve ZyShownCurve::GetHeights(const ZyCurveSettings& settings) const
{
    const float highest = *std::max_element(m_magnitudes.begin(), m_magnitudes.end());
    const float scale = settings.normalize && highest > 1e-6f ? 1 / highest : 1;
    const auto floor = static_cast<float>(settings.floor);
    ZyCurve heights;
    for (std::size_t i = 0; i < pointCount; ++i)
    {
        constexpr float silence = 1e-10f; // -200 dB
        const float decibels = ZyFastLog(std::max(m_magnitudes[i] * scale, silence)) * 8.685889f;
        heights[i] = 1 - decibels / floor;
    }
    return heights;
}

float ZyGetHeight(const ZyCurve& heights, double place, double pointsPerPixel)
{
    const double position = std::clamp(place, 0.0, 1.0) * (pointCount - 1);
    const std::size_t index = std::min(static_cast<std::size_t>(position), pointCount - 2);
    if (pointsPerPixel <= 1)
        return std::lerp(heights[index], heights[index + 1], static_cast<float>(position - static_cast<double>(index)));
    if (pointsPerPixel <= 3)
        return std::max(heights[index], heights[index + 1]);
    const auto reach = static_cast<std::size_t>(pointsPerPixel) / 2;
    return *std::max_element(&heights[index - std::min(index, reach)],
                             &heights[std::min(index + reach, pointCount - 1)] + 1);
}
