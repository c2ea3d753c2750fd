#pragma once

#include "analyzer/ZyLoudness.h"

#include <cstdint>

/// The moving loudness of one track and its highest value since the reader's own last reset.
///
/// Each viewer has one and updates it regularly; one that lags more than seconds misses peaks.
class ZyMovingLoudness
{
public:
    /// `steps` is the length of the window: ZyLoudness::momentarySteps or ZyLoudness::shortTermSteps.
    ZyMovingLoudness(int steps, const ZyLoudnessHistory& history);

    void Update(const ZyLoudnessHistory& history);
    void ResetMaximum() { m_maximum = 0; }

    double GetPower() const { return m_sum / static_cast<double>(m_steps); }
    double GetMaximum() const { return m_maximum; }

private:
    double SumWindow(const ZyLoudnessHistory& history) const;

    std::uint64_t m_steps;
    std::uint64_t m_end; ///< What was taken in: all steps before this one.
    double m_sum;
    double m_maximum = 0;
};
