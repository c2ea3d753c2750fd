#include "plugin/ZySharedValue.h"

#include <algorithm>
#include <cmath>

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

void ZySharedValue::Edit(double own, Moment moment) { Change(News::Edit, own, moment); }

void ZySharedValue::Step(double own, Moment moment)
{
    Change(News::Step, own, moment);
    m_agreed = none;
}

void ZySharedValue::Change(News news, double own, Moment moment)
{
    SetKnown(own, moment);
    if (!IsSoonAfter(m_toldTime, moment)) // What it would bring back has come.
        m_firstTold = m_toldCount.load();
    m_changeTime = moment.time;
    m_news = news;
    m_heard = none;
}

void ZySharedValue::Load(double own, Moment moment)
{
    SetKnown(own, moment);
    m_news = News::None;
    m_heard = m_agreed = none;
}

bool ZySharedValue::BeginTelling(double value, Moment moment)
{
    News news = News::Edit;
    if (!m_news.compare_exchange_strong(news, News::EditOnItsWay) && m_news.exchange(News::None) == News::Outdated)
        return false;
    m_told[m_toldCount % m_told.size()] = value;
    ++m_toldCount;
    m_toldTime = moment.time;
    m_agreed = value;
    m_heard = none;
    return true;
}

void ZySharedValue::EndTelling()
{
    News news = News::EditOnItsWay;
    if (m_news.compare_exchange_strong(news, News::None)) // Else the user has gone on.
        m_heard = none;
}

void ZySharedValue::Hear(double value, Moment moment)
{
    const bool isNews = !IsNear(m_agreed, value) || !IsSoonAfter(m_changeTime, moment);
    m_heard = isNews ? value : none;
}

double ZySharedValue::Choose(double own, Moment moment)
{
    News news = m_news;
    double heard = m_heard;
    if (heard == none || (m_isHeld && !moment.isRendering) || IsDoubtful(heard, moment))
        return own;
    if (!m_heard.compare_exchange_strong(heard, none)) // Another thread was faster, or the user has gone on.
        return own;
    if (news != News::None)
        m_news.compare_exchange_strong(news, News::Outdated); // Else there is newer news.
    m_agreed = heard;
    const bool hasOnlyFewerDigits = std::abs(heard - own) <= 1e-7;
    return hasOnlyFewerDigits ? own : heard;
}

void ZySharedValue::SetKnown(double own, Moment moment)
{
    m_known = own;
    m_knownTime = moment.time;
}

bool ZySharedValue::IsKnown(double own, Clock::time_point since) const
{
    return m_knownTime.load() >= since && IsNear(m_known, own);
}

bool ZySharedValue::IsDoubtful(double value, Moment moment) const
{
    const News news = m_news;
    const bool knowsOfEdit = news != News::Edit && news != News::EditOnItsWay;
    return IsSoonAfter(m_changeTime, moment) && (!knowsOfEdit || IsOutdated(value));
}

/// Whether the host was told the value lately, and something newer has come since.
bool ZySharedValue::IsOutdated(double value) const
{
    const unsigned first = m_firstTold, count = m_toldCount;
    const unsigned kept = std::min<unsigned>(count - first, m_told.size());
    for (unsigned age = m_news == News::Step ? 0 : 1; age < kept; ++age)
        if (IsNear(m_told[(count - 1 - age) % m_told.size()], value))
            return true;
    return false;
}
