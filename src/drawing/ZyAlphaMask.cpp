#include "drawing/ZyAlphaMask.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "drawing/ZyBitmap.h"

#include <algorithm>

ZyAlphaMask::ZyAlphaMask(ZySize size)
{
    if (size.x < 1 || size.y < 1)
        return;
    const auto pixelCount = static_cast<std::int64_t>(size.x) * size.y;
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
    const auto isCovered = [](std::uint8_t coverage) { return coverage > 0; };
    for (int y = 0; y < m_size.y; ++y)
    {
        const std::uint8_t *const row = GetRow(y), *const rowEnd = row + m_size.x;
        for (auto start = std::find_if(row, rowEnd, isCovered); start != rowEnd;)
        {
            const auto end = std::find_if_not(start, rowEnd, isCovered);
            m_runs->push_back({y, static_cast<int>(start - row), static_cast<int>(end - row) - 1});
            start = std::find_if(end, rowEnd, isCovered);
        }
    }
}

ZyBitmap ZyAlphaMask::ToBitmap(ZyColor color) const
{
    ZyBitmap bitmap(m_size, true);
    for (int y = 0; y < m_size.y; ++y)
        std::transform(GetRow(y), GetRow(y) + m_size.x, bitmap.GetRow(y),
                       [color](std::uint8_t coverage) { return color.Faded(coverage); });
    return bitmap;
}

std::vector<std::uint8_t> ZyAlphaMask::CreateRegion(std::uint8_t threshold) const
{
    std::vector<std::uint8_t> region(m_coverage.size());
    std::ranges::transform(m_coverage, region.begin(), [=](std::uint8_t coverage) { return coverage >= threshold; });
    return region;
}
