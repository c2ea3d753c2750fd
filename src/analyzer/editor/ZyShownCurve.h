#pragma once

#include "analyzer/ZyCurve.h"
#include "dsp/ZySmoothingKernel.h"

#include <chrono>
#include <optional>

/// How one editor shows the spectra of all tracks.
struct ZyCurveSettings
{
    double slope = 0; ///< dB per octave, from the lowest point on.
    double gain = 0;  ///< dB
    double decay = 0; ///< 0 shows the newest spectrum, 1 holds every peak.
    ZyCurveBands bands = ZyCurveBands::None;
    bool normalize = false; ///< Lifts the highest point to 0 dB.
    double floor = -90;     ///< dB at the bottom of the graph.

    friend bool operator==(const ZyCurveSettings&, const ZyCurveSettings&) = default;
};

/// One track's spectrum as one editor shows it.
class ZyShownCurve
{
public:
    using Time = std::chrono::steady_clock::time_point;

    /// The radius of the smoothing kernel for the parameter Smoothness, in points.
    static double GetSmoothingRadius(double smoothness);

    /// Peaks fall with the time between the calls, however many there are. Editors without smoothing pass null.
    void Update(const ZyCurve& newest, const ZyCurveSettings& settings, ZySmoothingKernel* smoothing, Time now);

    /// Linear magnitudes.
    const ZyCurve& GetMagnitudes() const { return m_magnitudes; }

private:
    void Decay(const ZyCurve& newest, double decay, Time now);

    ZyCurve m_held{};
    ZyCurve m_magnitudes{};
    std::optional<Time> m_updated;
};

/// Magnitudes as a graph shows them: 0 at its floor, 1 at 0 dB. Values may lie outside.
ZyCurve ZyGetHeights(const ZyCurve& magnitudes, const ZyCurveSettings& settings);

/// From the logarithms of a spectrum to heights in one go: slope, gain and bands apply, but nothing else.
void ZyTurnIntoHeights(ZyCurve& logarithms, const ZyCurveSettings& settings);
