#include "plugin/ZySharedValue.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace
{
bool IsSoonAfter(ZySharedValue::Clock::time_point time, ZySharedValue::Moment moment)
{
    return !moment.isRendering && moment.time - time < ZySharedValue::doubt;
}

/// Hosts round.
bool IsNear(double value, double other)
{
    constexpr double rounding = 1e-4; // Less than any step of a control.
    return std::abs(value - other) < rounding;
}
} // namespace

void ZySharedValue::Edit(Moment moment)
{
    m_editTime = moment.time;
    m_news = News::Edit;
    m_word = none;
}

void ZySharedValue::Replace()
{
    m_news = News::Replacement;
    m_word = m_inHost = none;
}

void ZySharedValue::Load()
{
    m_news = News::None;
    m_word = m_inHost = none;
}

bool ZySharedValue::Tell(double value, Moment moment)
{
    if (m_news.exchange(News::None) == News::Outdated)
        return false;
    m_told[m_toldCount % m_told.size()] = value;
    ++m_toldCount;
    m_toldTime = moment.time;
    m_inHost = value;
    m_word = none;
    return true;
}

void ZySharedValue::Hear(double value, Moment moment)
{
    const bool isRepeated = IsNear(m_inHost.exchange(value), value);
    if (!isRepeated || !IsSoonAfter(m_editTime, moment))
        m_word = value;
}

double ZySharedValue::Choose(double own, Moment moment)
{
    const double word = m_word;
    if (word == none || (m_isHeld && !moment.isRendering) || IsDoubtful(word, moment))
        return own;
    const bool mayBeBroughtBack = IsSoonAfter(m_toldTime, moment) && WasTold(word);
    if (m_news != News::None && !mayBeBroughtBack)
        m_news = News::Outdated;
    return Compare(own, m_word.exchange(none));
}

double ZySharedValue::GetInHost(double own, Moment moment) const
{
    const double word = m_word;
    return IsDoubtful(word, moment) ? own : Compare(own, word);
}

/// Where the host's word is only the plug-in's value in fewer digits, that stays.
double ZySharedValue::Compare(double own, double word)
{
    return word == none || std::abs(word - own) <= 1e-7 ? own : word;
}

bool ZySharedValue::IsDoubtful(double value, Moment moment) const
{
    const bool knowsOfEdit = m_news != News::Edit;
    return IsSoonAfter(m_editTime, moment) && (!knowsOfEdit || WasTold(value));
}

bool ZySharedValue::WasTold(double value) const
{
    const std::size_t count = std::min<std::size_t>(m_toldCount, m_told.size());
    return std::ranges::any_of(std::span(m_told).first(count), [value](double told) { return IsNear(told, value); });
}
