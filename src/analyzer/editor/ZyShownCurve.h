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

    /// Peaks fall with the time between the calls, however many there are.
    void Update(const ZyCurve& newest, bool isSilent, const ZyCurveSettings& settings, ZySmoothingKernel& smoothing,
                Time now);

    /// Linear magnitudes.
    const ZyCurve& GetMagnitudes() const { return m_magnitudes; }
    /// The track is silent, and peaks that sounded have fallen as low.
    bool IsSilent() const { return m_isSilent; }

private:
    void Decay(const ZyCurve& newest, bool isSilent, double decay, Time now);

    ZyCurve m_held{};
    ZyCurve m_magnitudes{};
    float m_highestSound = 0; ///< Of the peaks that are held: pauses have theirs too, at the edge, from below 20 Hz.
    bool m_isSilent = true;
    std::optional<Time> m_updated;
};

/// Magnitudes as a graph shows them: 0 at its floor, 1 at 0 dB. Values may lie outside. Neither Normalize
/// nor, beside it, Gain lifts those of silence, or the noise of a pause would become the largest thing in the picture.
ZyCurve ZyGetHeights(const ZyCurve& magnitudes, const ZyCurveSettings& settings, bool isSilent = false);

/// From the logarithms of a spectrum to heights in one go: slope, gain and bands apply, but nothing else.
void ZyTurnIntoHeights(ZyCurve& logarithms, const ZyCurveSettings& settings);
