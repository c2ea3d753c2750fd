#pragma once

#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyMovingLoudness.h"
#include "core/text/ZyString.h"

#include <optional>

/// One track's loudness as one meter shows it: in units above the target of -23 LUFS, since the meter's last reset.
class ZyLoudnessReading
{
public:
    static constexpr double silence = -100; ///< Whatever is lower.

    /// The history must outlive it.
    ZyLoudnessReading(const ZyLoudnessHistory& history, ZyLoudnessMode mode);

    void Update();
    /// Forgets the maximum, or all that was integrated.
    void Reset();

    /// While a track is suspended, its moving loudness is silence.
    double GetLevel(bool isSuspended) const;
    std::optional<double> GetMaximum() const; ///< Integrated loudness has none.

    static ZyString FormatLevel(double level);

private:
    double Select(const ZyMovingPower& power) const;

    const ZyLoudnessHistory& m_history;
    ZyLoudnessMode m_mode;
    ZyMovingLoudness m_moving;
    ZyIntegratedLoudness m_integrated;
};
