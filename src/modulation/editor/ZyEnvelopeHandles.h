#pragma once

#include "graphs/ZyGraphMapping.h"
#include "modulation/ZyEnvelopeComputer.h"

#include <optional>

class ZyStyle;

/// Where the parts of an envelope that the mouse can grab lie in a graph editor, and how large they are in its style.
/// It lasts for one event or painting: the envelope must not change meanwhile.
class ZyEnvelopeHandles
{
public:
    using Index = std::optional<std::size_t>;

    ZyEnvelopeHandles(const ZyEnvelope& envelope, const ZyGraphMapping& mapping, const ZyStyle& style)
        : m_envelope(envelope), m_mapping(mapping), m_style(style), m_computer(envelope)
    {}

    const ZyGraphMapping& GetMapping() const { return m_mapping; }
    const ZyEnvelopeComputer& GetComputer() const { return m_computer; }

    // In pixels. A segment has the index of its first point.

    int GetRadius() const;   ///< Of the marks of points and curvatures.
    int GetBarReach() const; ///< Of the ends of a smoothing bar, up and down.
    ZyPointF GetPoint(std::size_t index) const;
    std::optional<ZyPoint> GetCurvatureCircle(std::size_t segment) const; ///< Nothing for types without a curvature.
    ZyGraphRange GetSmoothingEnds(std::size_t index) const;               ///< Needs two points or more.

    // The nearest one at a pixel, whether or not it is locked. Of those that lie on each other, one that moves.

    Index FindPoint(ZyPoint pixel) const;
    Index FindCurvatureCircle(ZyPoint pixel) const;
    Index FindSmoothingHandle(ZyPoint pixel) const;
    Index FindLine(ZyPoint pixel) const;

private:
    int Scale(int length) const;
    template <typename Function>
    Index FindNearest(const Function& getDistance) const;

    const ZyEnvelope& m_envelope;
    ZyGraphMapping m_mapping;
    const ZyStyle& m_style;
    ZyEnvelopeComputer m_computer;
};
