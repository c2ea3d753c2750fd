/*
 * Turns measured spectra into heights for a graph, along two paths. ZyShownCurve keeps falling
 * peaks from call to call and derives magnitudes from them by tilting, smoothing and joining
 * bands, in that order; ZyGetHeights then scales these and takes logarithms. ZyTurnIntoHeights
 * keeps no state and starts from logarithms, where the tilt is a sum instead of a product.
 */
#include "analyzer/editor/ZyShownCurve.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyFastExp.h"
#include "dsp/ZyFastLog.h"
#include "dsp/ZyFlushToZero.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr std::size_t pointCount = std::tuple_size_v<ZyCurve>;

constexpr float decibelsPerNeper = 8.685889f;

/// What slope and gain add to the logarithms of the points.
class Tilt
{
public:
    explicit Tilt(const ZyCurveSettings& settings)
        : m_first(static_cast<float>(settings.gain / decibelsPerNeper)),
          m_step(static_cast<float>(settings.slope * GetOctavesPerPoint() / decibelsPerNeper))
    {}

    float GetAt(std::size_t point) const { return m_first + m_step * static_cast<float>(static_cast<int>(point)); }

private:
    static double GetOctavesPerPoint()
    {
        // Taken from the first two points for all, so the points must be evenly spaced in octaves.
        static const double octaves = std::log2(ZyGetCurveFrequency(1) / ZyGetCurveFrequency(0));
        return octaves;
    }

    float m_first, m_step;
};

ZY_MULTIVERSION void TiltMagnitudes(ZyCurve& magnitudes, Tilt tilt)
{
    for (std::size_t i = 0; i < pointCount; ++i)
        magnitudes[i] *= ZyFastExp(tilt.GetAt(i));
}

float GetHeightPerNeper(const ZyCurveSettings& settings)
{
    // The floor must be negative: at -90 a neper is 0.0965 high, and -90 dB, or -10.36 nepers,
    // comes to 1 - 1 = 0.
    return static_cast<float>(-decibelsPerNeper / settings.floor);
}

/// With Normalize, Gain means nothing to any track.
float GetScale(float highest, const ZyCurveSettings& settings, bool isSilent)
{
    if (!settings.normalize)
        return 1;
    // Takes back the gain that Update has put in: 6 dB there, a factor of about 0.5 here.
    if (isSilent)
        return static_cast<float>(std::pow(10, -settings.gain / 20));
    return highest > 1e-6f ? 1 / highest : 1;
}

/// Every band becomes as high as its highest point.
void JoinBands(ZyCurve& curve, ZyCurveBands bands)
{
    if (bands == ZyCurveBands::None)
        return;
    const std::size_t count = bands == ZyCurveBands::Octaves ? 10 : 30;
    for (std::size_t i = 0; i < count; ++i)
    {
        // Neighbours share their limits, so the bands leave no gap even where pointCount isn't a
        // multiple of count.
        const auto begin = curve.begin() + static_cast<std::ptrdiff_t>(pointCount * i / count);
        const auto end = curve.begin() + static_cast<std::ptrdiff_t>(pointCount * (i + 1) / count);
        std::fill(begin, end, *std::max_element(begin, end));
    }
}
} // namespace

double ZyShownCurve::GetSmoothingRadius(double smoothness)
{
    const double points = std::floor(smoothness * pointCount + 0.5);
    // Up to 2 points give 1, which Update takes as no smoothing.
    return points > 2 ? std::min<double>(points, pointCount) : 1;
}

void ZyShownCurve::Update(const ZyCurve& newest, bool isSilent, const ZyCurveSettings& settings,
                          ZySmoothingKernel& smoothing, Time now)
{
    const ZyFlushToZero flushToZero; // Peaks that decay into silence would become slow numbers.
    Decay(newest, isSilent, settings.decay, now);
    // The held peaks stay untilted, or slope and gain would be applied to them again with each
    // call.
    m_magnitudes = m_held;
    TiltMagnitudes(m_magnitudes, Tilt(settings));
    if (smoothing.GetRadius() > 1)
        smoothing.Apply(m_magnitudes, ZySmoothingKernel::Ends::Hold);
    // After the smoothing, which would round off the steps between bands.
    JoinBands(m_magnitudes, settings.bands);
}

void ZyShownCurve::Decay(const ZyCurve& newest, bool isSilent, double decay, Time now)
{
    using Period = std::chrono::duration<double, std::ratio<1, 20>>; // The peaks fall by √decay in each.
    const double periods = m_updated ? Period(now - *m_updated).count() : 0;
    // With decay 0.25 and 0.1 s gone, 2 periods give 0.25 to the power of 1. At the first call the
    // factor is 1 or 0, but nothing is held yet.
    const auto factor = static_cast<float>(decay > 0 ? std::pow(decay, periods / 2) : 0);
    m_updated = now;
    constexpr float quietestPeak = 1e-4f; // As loud as a pause can be.
    m_highestSound = std::max(m_highestSound * factor, isSilent ? 0 : ZyVectorMax(newest));
    m_isSilent = isSilent && m_highestSound <= quietestPeak;
    for (std::size_t i = 0; i < pointCount; ++i)
        m_held[i] = std::max(m_held[i] * factor, newest[i]);
}

ZY_MULTIVERSION ZyCurve ZyGetHeights(const ZyCurve& magnitudes, const ZyCurveSettings& settings, bool isSilent)
{
    constexpr float silence = 1e-10f; // -200 dB
    const float scale = GetScale(ZyVectorMax(magnitudes), settings, isSilent);
    const float heightPerNeper = GetHeightPerNeper(settings);
    ZyCurve heights;
    for (std::size_t i = 0; i < pointCount; ++i)
        heights[i] = 1 + ZyFastLog(std::max(magnitudes[i] * scale, silence)) * heightPerNeper;
    return heights;
}

ZY_MULTIVERSION void ZyTurnIntoHeights(ZyCurve& logarithms, const ZyCurveSettings& settings)
{
    const Tilt tilt(settings);
    const float heightPerNeper = GetHeightPerNeper(settings);
    for (std::size_t i = 0; i < pointCount; ++i)
        logarithms[i] = 1 + (logarithms[i] + tilt.GetAt(i)) * heightPerNeper;
    // Heights rise with the level, so the highest one in a band belongs to its loudest point.
    JoinBands(logarithms, settings.bands);
}
