#pragma once

#include "modulation/ZyEnvelopeSegment.h"

#include <span>
#include <vector>

/// The curve of an envelope as it was at one moment. Before the first point and after the last it is flat.
///
/// It never changes, so any number of threads may evaluate it at any positions; that neither waits nor allocates.
/// Splines and rounded corners can swing beyond the envelope's range.
class ZyEnvelopeComputer
{
public:
    /// The points must be sorted. Throws "Invalid control point type.".
    explicit ZyEnvelopeComputer(const ZyEnvelope& envelope = {});

    double GetValueAt(double x) const { return Find(x)->GetValueAt(x); }
    /// The values at x, x + step and so on. A step of 0 or less repeats the first.
    void ComputeBlock(std::span<float> output, double x, double step) const;
    void ComputeBlock(std::span<double> output, double x, double step) const;

private:
    /// Segment i ends at point i, until corners are rounded.
    void ResolveSpline(const std::vector<ZyEnvelope::Point>& points, std::size_t segment);
    void RoundCorners(const ZyEnvelope& envelope);

    const ZyEnvelopeSegment* Find(double x) const;
    template <typename T>
    void Compute(std::span<T> output, double x, double step) const;

    std::vector<ZyEnvelopeSegment> m_segments;
};
