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

    std::size_t GetCount() const { return m_points.size(); }
    /// The heights of all columns, cut off at 0 and 1.
    void Read(const ZyCurve& heights, std::vector<float>& columns) const;

    friend bool operator==(const ZyCurveColumns&, const ZyCurveColumns&) = default;

private:
    std::vector<int> m_points;      ///< The last one before each column.
    std::vector<float> m_fractions; ///< Of the way to the next point.
    double m_pointsPerColumn = 0;
};
