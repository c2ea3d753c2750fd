#pragma once

#include "analyzer/ZyLoudness.h"

#include <cstdint>

/// The momentary and short-term loudness of one track and their highest values since the viewer's own last reset.
///
/// Each viewer has one and updates it regularly.
class ZyMovingLoudness
{
public:
    /// Starts with what comes next.
    explicit ZyMovingLoudness(const ZyLoudnessHistory& history) : m_next(history.steps.GetCount()) {}

    void Update(const ZyLoudnessHistory& history);
    void ResetMaximum() { m_maximum = {}; }

    const ZyMovingPower& GetPower() const { return m_power; }
    const ZyMovingPower& GetMaximum() const { return m_maximum; }

private:
    std::uint64_t m_next;
    ZyMovingPower m_power;
    ZyMovingPower m_maximum;
};
