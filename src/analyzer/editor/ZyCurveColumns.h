#pragma once

#include "analyzer/ZyCurve.h"

#include <vector>

/// Reads curves once for each column of pixels. The highest place in a column counts, so that peaks keep their height
/// at every width and zoom.
class ZyCurveColumns
{
public:
    ZyCurveColumns() = default;
    /// The middles of the first and the last column lie at these shares of the axis of frequencies.
    ZyCurveColumns(int count, double first, double last);

    std::size_t GetCount() const { return m_borders.empty() ? 0 : m_borders.size() - 1; }
    /// The heights of all columns, cut off at 0 and 1.
    void Read(const ZyCurve& heights, std::vector<float>& columns) const;

    friend bool operator==(const ZyCurveColumns&, const ZyCurveColumns&) = default;

private:
    /// Between two points of a curve.
    struct Border
    {
        std::size_t point;
        float fraction; ///< Of the way to the next point.

        float Read(const ZyCurve& curve) const { return curve[point] + fraction * (curve[point + 1] - curve[point]); }
        friend bool operator==(const Border&, const Border&) = default;
    };

    std::vector<Border> m_borders;      ///< One more than there are columns.
    std::vector<int> m_columnsOfPoints; ///< From the first point behind the first border on.
};
