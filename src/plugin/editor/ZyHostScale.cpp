#include "plugin/editor/ZyHostScale.h"

#include <cmath>

using namespace std::chrono_literals;

static int Round(double length) { return static_cast<int>(std::lround(length)); }

ZySize ZyHostScale::ToHost(ZySize pixels) const { return {Round(pixels.x / m_factor.x), Round(pixels.y / m_factor.y)}; }

ZySize ZyHostScale::ToPixels(ZySize told) const { return {Round(told.x * m_factor.x), Round(told.y * m_factor.y)}; }

void ZyHostScale::Tell(ZySize size)
{
    m_told = Max(size, {1, 1});
    m_answersUntil = ZyClock::Now() + 2s;
}

/// A host multiplies both lengths alike, and at once.
void ZyHostScale::Learn(ZySize pixels)
{
    const ZyPointF factor{static_cast<double>(pixels.x) / m_told.x, static_cast<double>(pixels.y) / m_told.y};
    constexpr double rounding = 1.5; // Pixels
    if (ZyClock::Now() < m_answersUntil && std::abs(factor.x - factor.y) * m_told.y < rounding)
        m_factor = factor;
    else
        m_answersUntil = {};
}
