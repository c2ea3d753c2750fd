#pragma once

#include <cstddef>
#include <optional>
#include <vector>

class ZyAudioPlugin;

/// Tells the host when the state of an instance changes while the user works in its editor. Most settings are no
/// parameters of the host's, which would otherwise close the project without asking, or even refuse to save it.
///
/// Belongs to the GUI thread; the instance must outlive it. `sharedEdits` is ZyEffectView::GetSharedEditCount.
class ZyStateWatch
{
public:
    explicit ZyStateWatch(ZyAudioPlugin& plugin) : m_plugin(plugin) {}

    /// Before each input of the user. Until the first one nothing is reported.
    void Begin(unsigned sharedEdits);
    /// Reports what has changed since the last time, unless the host has loaded it.
    void Check(unsigned sharedEdits);
    /// Checks a last time.
    void End(unsigned sharedEdits);

private:
    struct Snapshot
    {
        std::vector<std::byte> state;
        unsigned loadedStates, sharedEdits;
    };

    Snapshot TakeSnapshot(unsigned sharedEdits) const;

    ZyAudioPlugin& m_plugin;
    std::optional<Snapshot> m_known;
};
