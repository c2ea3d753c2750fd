#include "drawing/ZyAlphaMask.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyBitmap.h"

#include <algorithm>

namespace
{
/// Calls add(first, last) for every longest stretch of a row whose values pass the test.
template <typename Test, typename Add>
void FindRuns(std::span<const std::uint8_t> row, Test isInside, Add add)
{
    for (auto start = std::ranges::find_if(row, isInside); start != row.end();)
    {
        const auto end = std::find_if_not(start, row.end(), isInside);
        add(int(start - row.begin()), int(end - row.begin()) - 1);
        start = std::find_if(end, row.end(), isInside);
    }
}
} // namespace

ZyAlphaMask::ZyAlphaMask(ZySize size)
{
    if (size.x < 1 || size.y < 1)
        return;
    const auto pixelCount = std::int64_t(size.x) * size.y;
    if (pixelCount > ZyBitmap::maxPixelCount)
        throw ZyException(ZyTranslate("The alpha mask is too large."));
    m_coverage.resize(static_cast<std::size_t>(pixelCount));
    m_size = size;
}

ZyMaskView ZyAlphaMask::GetView() const
{
    ZyMaskView view{m_coverage.data(), m_size.x, m_size.y};
    if (m_runs)
        view.runs = *m_runs;
    return view;
}

void ZyAlphaMask::BuildRuns()
{
    m_runs.emplace();
    for (int y = 0; y < m_size.y; ++y)
        FindRuns(
            {GetRow(y), std::size_t(m_size.x)}, [](std::uint8_t coverage) { return coverage > 0; },
            [&](int x1, int x2) {
                m_runs->push_back({y, x1, x2});
            });
}

ZyBitmap ZyAlphaMask::ToBitmap(ZyColor color) const
{
    ZyBitmap bitmap(m_size, true);
    for (int y = 0; y < m_size.y; ++y)
        std::transform(GetRow(y), GetRow(y) + m_size.x, bitmap.GetRow(y), [color](std::uint8_t coverage) -> ZyColor {
            const auto alpha = std::uint8_t((color.alpha + 1) * coverage >> 8);
            return {color.blue, color.green, color.red, alpha};
        });
    return bitmap;
}

std::vector<ZyRect> ZyAlphaMask::GetRegion(std::uint8_t threshold) const
{
    std::vector<ZyRect> region;
    for (int y = 0; y < m_size.y; ++y)
        FindRuns(
            {GetRow(y), std::size_t(m_size.x)}, [=](std::uint8_t coverage) { return coverage >= threshold; },
            [&](int x1, int x2) {
                region.push_back({x1, y, x2, y});
            });
    return region;
}
