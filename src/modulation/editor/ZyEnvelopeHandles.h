#pragma once

#include "graphs/ZyGraphMapping.h"
#include "modulation/ZyEnvelopeComputer.h"

#include <optional>

/// Where the parts of an envelope that the mouse can grab lie in a graph editor. It lasts for one event or painting:
/// the envelope must not change meanwhile.
class ZyEnvelopeHandles
{
public:
    using Index = std::optional<std::size_t>;

    /// How far a smoothing controller reaches at least, to each side of its point.
    static constexpr int leastSmoothingReach = 8;

    ZyEnvelopeHandles(const ZyEnvelope& envelope, const ZyGraphMapping& mapping)
        : m_envelope(envelope), m_mapping(mapping), m_computer(envelope)
    {}

    const ZyGraphMapping& GetMapping() const { return m_mapping; }
    const ZyEnvelopeComputer& GetComputer() const { return m_computer; }

    // In pixels. A segment has the index of its first point.

    ZyPointF GetPoint(std::size_t index) const;
    std::optional<ZyPoint> GetCurvatureCircle(std::size_t segment) const; ///< Nothing for types without a curvature.
    ZyGraphRange GetSmoothingEnds(std::size_t index) const;               ///< Needs two points or more.

    // The first one at a pixel, whether or not it is locked.

    Index FindPoint(ZyPoint pixel) const;
    Index FindCurvatureCircle(ZyPoint pixel) const;
    Index FindSmoothingHandle(ZyPoint pixel) const;
    Index FindLine(ZyPoint pixel) const;

private:
    const ZyEnvelope& m_envelope;
    ZyGraphMapping m_mapping;
    ZyEnvelopeComputer m_computer;
};
