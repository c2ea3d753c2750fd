#pragma once

#include "analyzer/ZyTrack.h"
#include "platform/ZyClock.h"

#include <memory>
#include <optional>
#include <vector>

class ZyQuorlithAudioEffectPlugin;

/// A track as one editor knows it since its last update.
struct ZyWatchedTrack
{
    std::shared_ptr<ZyTrack> track;
    ZyTrackLook look{}; ///< Its name is never empty, nor its colour transparent.
    bool isShown = true;
    bool isRemoved = false;

    std::uint64_t steps = 0;         ///< Of audio that the track has got, as its loudness counts them.
    ZyClock::Time::duration waits{}; ///< Since its last audio. While others play faster than in real time, as they do.

    /// Hosts stop calling plug-ins on tracks that have nothing to play, and what these have measured last would stay.
    bool IsSuspended() const { return waits >= std::chrono::seconds(1); }
};

/// All tracks of the process as one instance's editor shows them, in their order. Belongs to the GUI thread.
class ZyWatchedTracks
{
public:
    using Entry = std::shared_ptr<const ZyWatchedTrack>;

    explicit ZyWatchedTracks(const ZyQuorlithAudioEffectPlugin& analyzer) : m_analyzer(analyzer) {}

    /// True when tracks came, went, or look different. Those without a colour get the given one.
    bool Update(ZyColor standard);
    /// Forgets all tracks until the next update. The lists that were matched with them must be emptied, too.
    void Clear();

    /// Brings a list with one item for each track up to date; the items of tracks that stay are kept. An item has its
    /// Entry as `watched`, and `make` turns an Entry into a new one.
    template <typename Item, typename Make>
    void Match(std::vector<Item>& items, const Make& make) const
    {
        std::erase_if(items, [](const Item& item) { return item.watched->isRemoved; });
        while (items.size() < m_tracks.size()) // New tracks always come last.
            items.push_back(make(Entry(m_tracks[items.size()])));
    }

private:
    void FollowList(ZyColor standard);
    void CountAudio();

    const ZyQuorlithAudioEffectPlugin& m_analyzer;
    std::vector<std::shared_ptr<ZyWatchedTrack>> m_tracks;
    std::optional<std::pair<unsigned, ZyColor>> m_revision;
    ZyClock::Time m_updated; ///< Long ago at first, so that only tracks that play show anything.
};
