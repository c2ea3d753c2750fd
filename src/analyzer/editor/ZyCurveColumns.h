#pragma once

#include "analyzer/ZyCurve.h"

#include <span>
#include <vector>

/// Reads curves once for each column of pixels. Where several points share a column, the highest one counts, so that
/// narrow peaks stay visible.
class ZyCurveColumns
{
public:
    ZyCurveColumns() = default;
    /// The first and the last column lie at places from 0 (lowest frequency) to 1.
    ZyCurveColumns(int count, double firstPlace, double lastPlace);

    std::size_t GetCount() const { return m_places.size() - (m_isDense ? 1 : 0); }
    /// The heights of all columns, cut off at 0 and 1.
    void Read(const ZyCurve& heights, std::vector<float>& columns) const;

    friend bool operator==(const ZyCurveColumns&, const ZyCurveColumns&) = default;

private:
    /// Between two points of a curve.
    struct Place
    {
        std::size_t point;
        float fraction; ///< Of the way to the next point.

        float Read(const ZyCurve& curve) const { return curve[point] + fraction * (curve[point + 1] - curve[point]); }
        friend bool operator==(const Place&, const Place&) = default;
    };

    void ReadHighest(const ZyCurve& heights, std::span<float> columns) const;

    bool m_isDense = false;      ///< There are more points than columns.
    std::vector<Place> m_places; ///< Of the columns' middles; of their edges where points are dense.
};
