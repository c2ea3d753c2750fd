#include "analyzer/editor/ZyWatchedTracks.h"

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"

#include <algorithm>
#include <utility>

namespace
{
std::uint64_t CountSteps(const ZyTrack& track) { return track.measured.GetLoudness().moving.GetStepCount(); }
} // namespace

bool ZyWatchedTracks::Update(ZyColor standard)
{
    // The revision first: what changes while the list is read raises it again.
    const auto revision = std::pair(m_analyzer.GetTracks().GetRevision(), standard);
    const bool hasChanged = std::exchange(m_revision, revision) != revision;
    if (hasChanged)
        FollowList(standard);
    for (const auto& watched : m_tracks)
        watched->track->measured.Collect();
    CountAudio();
    return hasChanged;
}

void ZyWatchedTracks::Clear()
{
    m_tracks.clear();
    m_revision.reset();
}

void ZyWatchedTracks::FollowList(ZyColor standard)
{
    const ZyTrackList::Tracks tracks = m_analyzer.GetTracks().GetTracks();
    for (const auto& watched : m_tracks)
        watched->isRemoved = std::ranges::find(tracks, watched->track) == tracks.end();
    std::erase_if(m_tracks, [](const auto& watched) { return watched->isRemoved; });
    for (std::size_t i = m_tracks.size(); i < tracks.size(); ++i)
        m_tracks.push_back(
            std::make_shared<ZyWatchedTrack>(ZyWatchedTrack{.track = tracks[i], .steps = CountSteps(*tracks[i])}));

    for (const auto& watched : m_tracks)
    {
        watched->look = watched->track->GetLook();
        if (watched->look.name.IsEmpty())
            watched->look.name = ZyTrackLook::GetDefault(watched->look.nameIndex).name;
        if (watched->look.color.alpha == 0)
            watched->look.color = standard;
        watched->isShown = m_analyzer.IsShown(*watched->track);
    }
}

void ZyWatchedTracks::CountAudio()
{
    const ZyClock::Time previous = std::exchange(m_updated, ZyClock::Now());
    if (m_analyzer.GetTracks().IsDisabled())
        return;
    ZyClock::Time::duration passed = m_updated - previous;
    std::vector<ZyWatchedTrack*> waiting;
    for (const auto& watched : m_tracks)
    {
        const std::uint64_t before = std::exchange(watched->steps, CountSteps(*watched->track));
        const auto steps = static_cast<int>(watched->steps - before);
        passed = std::max<ZyClock::Time::duration>(passed, steps * ZyLoudness::stepTime);
        if (steps == 0)
            waiting.push_back(watched.get());
        else
            watched->waits = {};
    }
    for (ZyWatchedTrack* watched : waiting)
        watched->waits += passed;
}
