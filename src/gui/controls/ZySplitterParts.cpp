#include "gui/controls/ZySplitterParts.h"

#include <algorithm>
#include <cmath>

namespace
{
/// Without losing a pixel to the rounding errors of scaling and storing.
int ToPixels(double size) { return static_cast<int>(size + 1e-6); }
} // namespace

void ZySplitterParts::SetSize(int index, double size)
{
    constexpr double largest = 1e6;
    if (std::isfinite(size))
        Get(index).size = std::clamp(size, 1.0, largest);
}

int ZySplitterParts::GetLengthOfBars() const { return std::max(0, GetCount() - 1) * m_barSize; }

int ZySplitterParts::GetMinimalLength() const
{
    int length = GetLengthOfBars();
    for (const Part& part : m_parts)
        length += part.minimum;
    return length;
}

void ZySplitterParts::Fit(int length)
{
    Scale(length - GetLengthOfBars());
    MeetMinima();
}

void ZySplitterParts::Scale(double length)
{
    double sum = 0;
    for (const Part& part : m_parts)
        sum += part.size;
    for (Part& part : m_parts)
        part.size = std::max(1.0, length * part.size / sum);
}

void ZySplitterParts::MeetMinima()
{
    int deficit = 0, surplus = 0;
    for (const Part& part : m_parts)
        (part.GetSurplus() < 0 ? deficit : surplus) += std::abs(part.GetSurplus());
    if (deficit > surplus)
        return;
    for (Part& part : m_parts)
        if (part.GetSurplus() < 0)
            part.size = part.minimum;
        else
        {
            const int given = std::min(part.GetSurplus(), deficit);
            part.size -= given;
            deficit -= given;
        }
}

void ZySplitterParts::DragBar(int bar, int place)
{
    Part &before = Get(bar), &behind = Get(bar + 1);
    const double both = before.size + behind.size;
    before.size = std::max(std::min(place - GetStart(bar), ToPixels(both) - behind.minimum), before.minimum);
    behind.size = std::max(1.0, both - before.size);
}

int ZySplitterParts::GetPixels(int index) const { return ToPixels(Get(index).size); }

int ZySplitterParts::GetStart(int index) const
{
    int start = 0;
    for (int before = 0; before < index; ++before)
        start += GetPixels(before) + m_barSize;
    return start;
}

std::optional<int> ZySplitterParts::FindBar(int place) const
{
    for (int bar = 0; bar + 1 < GetCount(); ++bar)
        if (const int start = GetBarStart(bar); place >= start && place < start + m_barSize)
            return bar;
    return std::nullopt;
}
