#include "graphs/ZyAxisRenderer.h"

#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyFormatter.h"
#include "drawing/ZyTextLayouter.h"

#include <iterator>
#include <limits>

namespace
{
/// Where a label lies along its axis, in pixels from the start.
struct Extent
{
    int first = 0;
    int last = 0;
    bool isShown = true;
};

/// Drops labels that come too near to the one after them, or to those that are pinned to the ends and always stay.
void HideColliding(std::vector<Extent>& extents, bool isFirstPinned, bool isLastPinned, int gap)
{
    const int lowest = isFirstPinned ? extents.front().last + 1 + gap : std::numeric_limits<int>::min();
    int highest = isLastPinned ? extents.back().first - gap - 1 : std::numeric_limits<int>::max();
    for (std::size_t i = extents.size() - (isLastPinned ? 1u : 0u); i-- > (isFirstPinned ? 1u : 0u);)
    {
        Extent& extent = extents[i];
        extent.isShown = extent.first >= lowest && extent.last <= highest;
        if (extent.isShown)
            highest = extent.first - gap - 1;
    }
}

/// Drops every second label, and every second one of the rest, until they have room. One of them always stays.
void HideEvenly(std::vector<Extent>& extents, std::size_t kept, int gap)
{
    const auto haveRoom = [&](std::size_t step) {
        for (std::size_t i = kept % step + step; i < extents.size(); i += step)
            if (extents[i].first <= extents[i - step].last + gap)
                return false;
        return true;
    };
    std::size_t step = 1;
    while (!haveRoom(step))
        step *= 2;
    for (std::size_t i = 0; i < extents.size(); ++i)
        extents[i].isShown = i % step == kept % step;
}
} // namespace

ZyAxisLayout ZyAxisRenderer::Render(const ZyFont& font, const ZyRect& rect, ZyAxis axis, ZyGraphRange view,
                                    int gap) const
{
    ZyAxisLayout layout{.labels = {}, .minorLines = {}, .hasOwnMinorLines = m_hasOwnMinorLines};
    if (m_labels.empty())
        return layout;

    const ZyGraphScale scale{view, {0, ZyLength(rect, axis) - 1.0}};
    const auto makeLine = [&](double position) {
        const double distance = scale.ToPixel(position);
        return ZyAxisLayout::Line{position, axis == ZyAxis::X ? rect.x1 + distance : rect.y2 - distance};
    };
    const auto makeRect = [&](const Extent& extent) {
        return axis == ZyAxis::X ? ZyRect{rect.x1 + extent.first, rect.y1, rect.x1 + extent.last, rect.y2}
                                 : ZyRect{rect.x1, rect.y2 - extent.last, rect.x2, rect.y2 - extent.first};
    };

    const bool isFirstPinned = m_labels.size() > 1 && m_labels.front().position == 0;
    std::vector<Extent> extents;
    for (const Label& label : m_labels)
    {
        const int size = ZyAt(ZyTextLayouter::MeasureText(font, label.text), axis);
        const int before = label.position == 1 ? size - 1 : isFirstPinned && extents.empty() ? 0 : size / 2;
        const int first = ZyTruncatePixel(scale.ToPixel(label.position)) - before;
        extents.push_back({first, first + size - 1});
    }
    if (m_keepsStepsEven)
        HideEvenly(extents, m_keptLabel, gap);
    else
        HideColliding(extents, isFirstPinned, m_labels.back().position == 1, gap);

    const bool areAllShown = std::ranges::all_of(extents, &Extent::isShown);
    for (std::size_t i = 0; i < m_labels.size(); ++i)
    {
        const Label& label = m_labels[i];
        if (extents[i].isShown)
            layout.labels.push_back({makeLine(label.position), label.text, makeRect(extents[i])});
        else if (m_hasOwnMinorLines && label.position >= view.from && label.position < view.to)
            layout.minorLines.push_back(makeLine(label.position));
        if (areAllShown)
            std::ranges::transform(label.minorLines, std::back_inserter(layout.minorLines), makeLine);
    }
    return layout;
}

std::optional<ZyString> ZyAxisRenderer::GetTextAt(double position, int moreDecimals) const
{
    if (!m_numbers)
        return std::nullopt;
    const double unit = std::pow(10, -2 - moreDecimals);
    const double number = std::round(m_numbers->range.GetValueAt(position) / unit) * unit;
    constexpr int allDigits = 12; // Without zeros at the end.
    return ZyFormat(m_numbers->pattern, ZyString::FromDouble(number, allDigits));
}

void ZyAxisRenderer::AddMinorLine(double position)
{
    m_labels.back().minorLines.push_back(position);
    m_hasOwnMinorLines = true;
}

void ZyAxisRenderer::BuildNumbers(int from, int to, int step, const ZyString& pattern)
{
    Clear();
    const ZyGraphRange range{static_cast<double>(from), static_cast<double>(to)};
    m_numbers = {range, pattern};
    if (step < 1)
        return;
    constexpr std::int64_t mostLabels = 10'000; // Far more than have room. An owner's range may be of any size.
    std::int64_t distance = step;
    while (to - std::int64_t{from} > distance * mostLabels)
        distance *= 2;
    for (std::int64_t number = from; number <= to; number += distance)
        AddLabel(ZyFormat(pattern, number), range.GetShareOf(static_cast<double>(number)));
}

void ZyAxisRendererVolumedBValues::BuildLabels(double minLevel, double maxLevel, int step, bool withUnit)
{
    Clear();
    if (step < 1)
        return;
    int lowest = ZyRoundHalfUp(minLevel);
    const int highest = ZyRoundHalfUp(maxLevel);
    if (lowest < 0 && highest >= 0)
        lowest = lowest / step * step;
    const ZyGraphRange range{minLevel, maxLevel};
    for (int level = lowest; level <= highest; level += step)
    {
        AddLabel(ZyFormat(withUnit ? "{0} dB" : "{0}", level), level == highest ? 1 : range.GetShareOf(level));
        if (level == 0)
            KeepNewestLabel();
    }
}

ZyAxisRendererFrequencyLog::ZyAxisRendererFrequencyLog(ZyGraphRange logarithms)
{
    constexpr int frequencies[] = {20, 50, 100, 200, 500, 1'000, 2'000, 5'000, 10'000, 20'000};
    const auto getPosition = [&](int frequency) { return logarithms.GetShareOf(std::log10(frequency)); };
    for (std::size_t i = 0; i < std::size(frequencies); ++i)
    {
        const int frequency = frequencies[i];
        const double position = getPosition(frequency);
        if (position < 0 || position > 1)
            continue;
        AddLabel(frequency < 1'000 ? ZyFormat("{0}", frequency) : ZyFormat("{0}k", frequency / 1'000), position);

        // A line at each multiple of the decade: 30 and 40 after 20, 60 to 90 after 50.
        const int decade = frequency < 100 ? 10 : frequency < 1'000 ? 100 : frequency < 10'000 ? 1'000 : 10'000;
        const int next = i + 1 < std::size(frequencies) ? frequencies[i + 1] : frequency;
        for (int between = frequency + decade; between < next; between += decade)
            AddMinorLine(getPosition(between));
    }
}
