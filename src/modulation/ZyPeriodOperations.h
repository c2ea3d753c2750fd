#pragma once

#include "modulation/ZyEnvelope.h"
#include "modulation/ZySignalShapes.h"

#include <array>

/// Ways to bend a period out of shape. A plain value; numbers run from -1 to 1 unless they say otherwise.
struct ZyPeriodOperations
{
    static constexpr int harmonicCount = 7;

    /// They change nothing.
    ZyPeriodOperations();

    double phase = 0; ///< A delay, in periods.
    double skew = 0;
    double fullSkew = 0;
    double halve = 0; ///< Moves the middle of the period.
    /// Adds the period itself at 2 to 8 times its speed.
    std::array<double, harmonicCount> harmonicLevels{};
    std::array<double, harmonicCount> harmonicPhases{}; ///< 0 to 1.

    bool isTransformEnabled = false;
    bool isAmplitudeTransformEnabled = false;
    ZyEnvelope transform;          ///< For each place in the period, where its value comes from; both 0 to 1.
    ZyEnvelope amplitudeTransform; ///< For each value, what becomes of it.

    /// All but the amplitude transform, in the order above.
    void Reshape(ZySignalShapes::Period& period) const;
    void TransformAmplitude(ZySignalShapes::Period& period) const;

    void StoreToXml(ZyXMLItem& item) const;
    void LoadFromXml(const ZyXMLItem& item);

    friend bool operator==(const ZyPeriodOperations&, const ZyPeriodOperations&) = default;
};
