#include "plugin/editor/ZyStateWatch.h"

#include "plugin/ZyAudioPlugin.h"

#include <utility>

/// The host may load at any moment. A state that is paired with the count of another would look like an edit later.
ZyStateWatch::Snapshot ZyStateWatch::TakeSnapshot(unsigned sharedEdits) const
{
    while (true)
    {
        const unsigned loadedStates = m_plugin.GetLoadedStateCount();
        std::vector<std::byte> state = m_plugin.StoreState();
        if (loadedStates == m_plugin.GetLoadedStateCount())
            return {std::move(state), loadedStates, sharedEdits};
    }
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
