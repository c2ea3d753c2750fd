#include "plugin/editor/ZyStateWatch.h"

#include "plugin/ZyAudioPlugin.h"

#include <utility>

/// The state first: a load in between then counts as one.
ZyStateWatch::Snapshot ZyStateWatch::TakeSnapshot(unsigned sharedEdits) const
{
    return {m_plugin.StoreState(), m_plugin.GetLoadedStateCount(), sharedEdits};
}

void ZyStateWatch::Begin(unsigned sharedEdits)
{
    if (!m_known || m_known->loadedStates != m_plugin.GetLoadedStateCount())
        m_known = TakeSnapshot(sharedEdits);
}

void ZyStateWatch::Check(unsigned sharedEdits)
{
    if (!m_known)
        return;
    const Snapshot before = std::exchange(*m_known, TakeSnapshot(sharedEdits));
    const bool isEdited = m_known->state != before.state && m_known->loadedStates == before.loadedStates;
    if (isEdited || sharedEdits != before.sharedEdits)
        m_plugin.ReportStateChange();
}

void ZyStateWatch::End(unsigned sharedEdits)
{
    Check(sharedEdits);
    m_known.reset();
}
