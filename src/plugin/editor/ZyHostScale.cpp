#include "plugin/editor/ZyHostScale.h"

#include <algorithm>
#include <cmath>

using namespace std::chrono_literals;

static int Round(double length) { return static_cast<int>(std::lround(length)); }

ZyHostSize ZyHostScale::ToHost(ZySize pixels) const
{
    return {Round(pixels.x / m_factor.x), Round(pixels.y / m_factor.y)};
}

ZySize ZyHostScale::ToPixels(ZyHostSize size) const
{
    return {Round(size.width * m_factor.x), Round(size.height * m_factor.y)};
}

bool ZyHostScale::AreAlike(ZySize a, ZySize b) const
{
    const ZyHostSize first = ToHost(a), second = ToHost(b);
    return std::abs(first.width - second.width) <= 1 && std::abs(first.height - second.height) <= 1;
}

void ZyHostScale::Tell(ZyHostSize size)
{
    m_told = {std::max(size.width, 1), std::max(size.height, 1)};
    m_toldAt = ZyClock::Now();
}

/// A host multiplies both lengths alike, and soon. What is too large for the screen is cut at once: later the user may
/// have maximized the window.
bool ZyHostScale::Learn(ZySize pixels, ZySize screen)
{
    if (pixels == ToPixels(m_told))
        return true;
    const ZyPointF factor{static_cast<double>(pixels.x) / m_told.width, static_cast<double>(pixels.y) / m_told.height};
    constexpr double rounding = 1.5; // Pixels
    constexpr int widestFrame = 64;
    const auto time = ZyClock::Now() - m_toldAt;
    const bool isEven = time < 2s && std::abs(factor.x - factor.y) * m_told.height < rounding;
    const bool isCut = time < 500ms && std::min(factor.x, factor.y) > 1 &&
                       (pixels.x > screen.x - widestFrame || pixels.y > screen.y - widestFrame);
    if (isEven || isCut)
        m_factor = factor;
    else
        m_toldAt = {};
    if (isEven)
        latestFactor = factor;
    return isEven || isCut;
}
