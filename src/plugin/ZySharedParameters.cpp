#include "plugin/ZySharedParameters.h"

#include "plugin/ZyAudioPluginAdapter.h"

#include <optional>
#include <utility>

void ZySharedParameters::Start()
{
    m_values = std::vector<ZySharedValue>(static_cast<std::size_t>(m_parameters.GetCount()));
    m_doubtEnd.Start();
}

void ZySharedParameters::Stop() { m_doubtEnd.Stop(); }

void ZySharedParameters::SetFromHost(int index, double value)
{
    if (static_cast<std::size_t>(index) >= m_values.size())
        return m_parameters.SetValue(index, value);
    m_values[static_cast<std::size_t>(index)].Hear(value, GetMoment());
    Follow(index);
}

void ZySharedParameters::EndLoading()
{
    for (std::size_t place = 0; place < m_values.size(); ++place)
        m_values[place].Load(m_parameters.GetValue(static_cast<int>(place)), GetMoment());
}

void ZySharedParameters::Follow(int index)
{
    ZySharedValue& shared = m_values.at(static_cast<std::size_t>(index));
    const ZySharedValue::Moment now = GetMoment();
    const bool isPresetUnderWay = !now.isRendering && now.time - m_userChange.load() < ZySharedValue::doubt;
    const double own = m_parameters.GetValue(index);
    if (const double value = isPresetUnderWay ? own : shared.Choose(own, now); value != own)
    {
        m_parameters.SetValue(index, value);
        shared.SetKnown(m_parameters.GetValue(index), now);
    }
    if (shared.IsInDoubt())
        m_doubtEnd.RequestAfter(ZySharedValue::doubt);
}

void ZySharedParameters::FollowAll()
{
    for (int index = 0; index < static_cast<int>(m_values.size()); ++index)
        Follow(index);
}

bool ZySharedParameters::TellEdit(ZyHostNotices& notices,
                                  const std::function<void(const ZyHostNotices::Edit&)>& tellHost)
{
    if (m_isRendering)
        return false;
    ZySharedValue* told = nullptr;
    const auto edit = notices.TakeEdit([&](int index, double value) -> std::optional<double> {
        const auto place = static_cast<std::size_t>(index);
        if (place >= m_values.size()) // Such as the bypass.
            return value;
        const double present = m_parameters.GetValue(index);
        if (!m_values[place].BeginTelling(present, GetMoment()))
            return {};
        told = &m_values[place];
        return present;
    });
    if (edit)
        tellHost(*edit);
    if (told)
        told->EndTelling();
    return edit.has_value();
}

void ZySharedParameters::SetHeld(const ZyAutomationAdapter& edited, bool isHeld)
{
    const auto first = m_parameters.FindFirst(edited);
    for (int entry = 0; first && entry < edited.GetEntryCount(); ++entry)
        SetHeld(*first + entry, isHeld);
}

void ZySharedParameters::SetHeld(int index, bool isHeld)
{
    ZyAudioPluginAdapter* const host = m_host;
    if (!host)
        return;
    m_values.at(static_cast<std::size_t>(index)).SetHeld(isHeld);
    Follow(index);
    host->SetParameterHeld(index, isHeld);
}

bool ZySharedParameters::SendEdits(const ZyAutomationAdapter& edited, int firstEntry, int count)
{
    const auto first = m_parameters.FindFirst(edited);
    for (int entry = firstEntry; first && m_host.load() && entry < firstEntry + count; ++entry)
    {
        const int index = *first + entry;
        if (m_isUserHolding && m_editedInOneGesture.insert(index).second)
            SetHeld(index, true);
        m_values.at(static_cast<std::size_t>(index)).Edit(m_parameters.GetValue(index), GetMoment());
        SendChange(index);
    }
    return first.has_value();
}

void ZySharedParameters::SetUserHolding(bool isHolding)
{
    m_isUserHolding = isHolding;
    if (!isHolding)
        for (const int index : std::exchange(m_editedInOneGesture, {}))
            SetHeld(index, false);
}

std::vector<int> ZySharedParameters::FindChanges(By by, const std::function<void()>& change)
{
    const Clock::time_point begin = Clock::now();
    if (by == By::User)
        m_userChange = begin;
    std::vector<double> before;
    for (int index = 0; index < static_cast<int>(m_values.size()); ++index)
        before.push_back(m_parameters.GetValue(index));
    change();
    std::vector<int> changed;
    const ZySharedValue::Moment now = GetMoment();
    for (std::size_t place = 0; place < before.size(); ++place)
    {
        const int index = static_cast<int>(place);
        const double own = m_parameters.GetValue(index);
        ZySharedValue& shared = m_values[place];
        if (own == before[place] || shared.IsKnown(own, begin)) // The host may have set it meanwhile.
            continue;
        by == By::User ? shared.Edit(own, now) : shared.Step(own, now);
        changed.push_back(index);
    }
    if (by == By::User)
    {
        m_userChange = Clock::time_point();
        FollowAll(); // The other parameters have waited, too.
    }
    return changed;
}

void ZySharedParameters::SendChange(int index)
{
    if (ZyAudioPluginAdapter* const host = m_host)
        host->SendAutomation(index, m_parameters.GetValue(index));
}
