#include "plugin/editor/ZyHostScale.h"

#include "gui/base/ZyAxis.h"
#include "platform/ZyHostLook.h"

#include <algorithm>
#include <cmath>
#include <utility>

using namespace std::chrono_literals;

namespace
{
/// A host misses a multiple by less than so many of its own pixels: Qt rounds twice.
constexpr double rounding = 1.5;

constexpr auto longestAnswer = 10s; ///< Of a host that has many editors to resize.

int Round(double length) { return static_cast<int>(std::lround(length)); }

bool AreSame(ZyHostSize a, ZyHostSize b)
{
    return std::abs(a.width - b.width) < rounding && std::abs(a.height - b.height) < rounding;
}

/// Ardour sometimes keeps a few pixels below a VST 2 editor, which may leave it as many again.
bool IsAnswerTo(ZyHostSize told, ZyHostSize size)
{
    const int kept = std::clamp(told.height - size.height, 0, 2 * ZyHostLook::fewPixels);
    return AreSame(told, {size.width, size.height + kept});
}
} // namespace

ZyHostSize ZyHostScale::ToHost(ZySize pixels) const
{
    return {Round(pixels.x / m_factor.x), Round(pixels.y / m_factor.y)};
}

ZySize ZyHostScale::ToPixels(ZyHostSize size) const
{
    return {Round(size.width * m_factor.x), Round(size.height * m_factor.y)};
}

/// The host would make the same of both.
bool ZyHostScale::AreAlike(ZySize a, ZySize b) const { return AreSame(ToHost(a), ToHost(b)); }

/// The host knows that size, and may now make something of it.
void ZyHostScale::Tell(ZyHostSize size)
{
    m_told = {std::max(size.width, 1), std::max(size.height, 1)};
    m_toldAt = ZyClock::Now();
    m_isCut = false;
}

/// Whether the editor gets one.
bool ZyHostScale::NoteFormerSize(ZyHostSize size)
{
    m_hasFormerSize =
        ZyClock::Now() < m_wantedAt + longestAnswer &&
        std::ranges::any_of(m_formerSizes, [size](ZyHostSize former) { return IsAnswerTo(former, size); });
    return m_hasFormerSize;
}

ZySize ZyHostScale::Begin(ZySize least, ZySize plain, std::optional<ZySize> chosen)
{
    m_kept = ZyMax(least, chosen.value_or(least));
    m_plain = chosen ? ZyHostSize{} : ZyHostSize{std::min(plain.x, least.x), std::min(plain.y, least.y)};
    const ZySize size = *GetKeptSize();
    Tell(ToHost(size));
    return size;
}

std::optional<ZySize> ZyHostScale::GetKeptSize() const
{
    if (m_hasFormerSize)
        return ToPixels(m_told);
    return m_kept ? std::optional(ZyMax(*m_kept, ToPixels(m_plain))) : std::nullopt;
}

void ZyHostScale::Open(ZySize size, ZySize least)
{
    m_hasFormerSize = false;
    m_formerSizes.clear();
    Tell(ToHost(size));
    if (GetLeastSize(least) != least)
    {
        m_kept = size;
        m_plain = {};
    }
}

ZyHostSize ZyHostScale::Want(ZySize size, bool isDragged)
{
    const ZyHostSize wanted = ToHost(size);
    if (isDragged)
    {
        m_kept = size;
        m_plain = wanted;
        m_formerSizes.clear(); // The user may take any of them back with the host's frame.
    }
    else
    {
        if (size != GetKeptSize())
            m_kept.reset();
        if (ZyClock::Now() < m_toldAt + longestAnswer) // Else the user may still go back to it with the host's frame.
            m_formerSizes.push_back(m_told);
    }
    std::erase_if(m_formerSizes, [wanted](ZyHostSize former) { return AreSame(former, wanted); });
    m_wantedAt = ZyClock::Now();
    Tell(wanted);
    return wanted;
}

ZySize ZyHostScale::Take(ZyHostSize size)
{
    if (NoteFormerSize(size))
        return ToPixels(size);
    if (size != m_told)
    {
        m_kept.reset();
        if (ZySize{size.width, size.height} == m_learnedFrom) // It doesn't scale: the desktop has sized its window.
            m_factor = latestFactor = {1, 1};
        if (std::exchange(m_isGuess, false))
            m_factor = latestFactor;
    }
    Tell(size);
    return ToPixels(size);
}

/// A drag sends sizes after each other, whose answers may be late.
void ZyHostScale::Resize(ZySize size, ZySize screen, bool isDragged)
{
    if (NoteFormerSize(ToHost(size)))
    {
        m_isMissed = !isDragged;
        return;
    }
    if (!isDragged && !Learn(size, screen))
        m_kept.reset();
    m_isMissed = !isDragged && m_kept && !AreAlike(size, *GetKeptSize());
}

/// Whether the host has made the size of what it was told. A host multiplies both lengths alike, and soon. What is too
/// large for the screen is cut at once: later the user may have maximized the window. It is cut only once: what changes
/// again has got its size from a project.
bool ZyHostScale::Learn(ZySize pixels, ZySize screen)
{
    if (pixels == ToPixels(m_told))
        return true;
    const ZyPointF factor{static_cast<double>(pixels.x) / m_told.width, static_cast<double>(pixels.y) / m_told.height};
    constexpr int widestFrame = 64;
    const auto time = ZyClock::Now() - m_toldAt;
    const bool isEven = time < 2s && std::abs(factor.x / factor.y - 1) * m_told.height < rounding;
    const bool isCut = !m_isCut && time < 500ms && std::min(factor.x, factor.y) > 1 &&
                       (pixels.x > screen.x - widestFrame || pixels.y > screen.y - widestFrame);
    if (isEven || isCut)
    {
        m_factor = factor;
        m_isGuess = !isEven;
        m_learnedFrom = pixels;
    }
    else
        m_toldAt = {};
    if (std::exchange(m_isCut, isCut) && !isEven)
        m_factor = latestFactor;
    if (isEven)
        latestFactor = factor;
    return isEven || isCut;
}

std::optional<ZySize> ZyHostScale::TakeMissedSize()
{
    if (!std::exchange(m_isMissed, false))
        return std::nullopt;
    // What comes again after this is no late answer: the desktop gives the window no other size. But the window of a
    // host that scales may only be late, and the host would then seem to scale by more.
    if (m_factor == ZyPointF{1, 1})
        m_formerSizes.clear();
    return GetKeptSize();
}

ZySize ZyHostScale::Restyle(ZySize size, ZySize least)
{
    if (m_hasFormerSize)
        size = ToPixels(m_told);
    m_hasFormerSize = false;
    m_kept.reset();
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        int& chosen = ZyAt(m_unstyled, axis);
        const int length = ZyAt(size, axis);
        const double allowance = rounding * ZyAt(m_factor, axis);
        if (length > ZyAt(least, axis) + allowance)
            chosen = length;
        else if (chosen > length + allowance)
            chosen = 0;
    }
    return m_unstyled;
}

ZySize ZyHostScale::GetLeastSize(ZySize least) const
{
    return {std::min(least.x, m_told.width), std::min(least.y, m_told.height)};
}
