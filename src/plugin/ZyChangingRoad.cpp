#include "plugin/ZyChangingRoad.h"

#include <algorithm>

void ZyChangingRoad::TakeOver(ZyChangingRoad& previous)
{
    m_road->TakeOver(*previous.m_road);
    // What isn't late changes at once: the new effect has something to say, and the old one has nothing under way.
    const bool isLate = m_road->GetLatency() > 0 || previous.m_road->GetLatency() > 0;
    if (!isLate || !m_road->HasShapeOf(*previous.m_road))
        return;
    m_former = std::move(previous.IsChanging() ? previous.m_former : previous.m_road);
    // Twice the latency, since the first windows of a spectral effect have none before them to overlap with.
    m_formerLeft = 2 * m_road->GetLatency() + fadeLength;
}

void ZyChangingRoad::Interrupt()
{
    m_road->Interrupt();
    if (IsChanging())
        m_former->Interrupt();
}

void ZyChangingRoad::Silence()
{
    m_formerLeft = 0;
    m_road->Silence();
}

int ZyChangingRoad::GetLongestRun() const
{
    return IsChanging() ? std::min(m_road->GetLongestRun(), m_former->GetLongestRun()) : m_road->GetLongestRun();
}

void ZyChangingRoad::Process(const ZyAudioBlock& block, int start, int samples, bool bypass, const ZyProcessInfo& info,
                             ZyWaitingEvents& events)
{
    if (bypass)
        m_formerLeft = 0;
    events.Tell(start + samples);
    m_road->Play(block, start, samples, bypass, info);
    if (IsChanging())
    {
        events.Tell(start + samples);
        m_former->Play(block, start, samples, bypass, info);
        m_road->FadeIn(*m_former, samples, static_cast<float>(m_formerLeft) / fadeLength, 1.0f / fadeLength);
        m_formerLeft = std::max(0, m_formerLeft - samples);
    }
    m_road->Deliver(block, start, samples);
    events.Drop(start + samples);
}
