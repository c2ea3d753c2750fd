#include "analyzer/ZyTrackList.h"

#include <algorithm>

std::shared_ptr<ZyTrackList> ZyTrackList::Get()
{
    static std::mutex lock;
    static std::weak_ptr<ZyTrackList> shared;
    const std::lock_guard guard(lock);
    auto list = shared.lock();
    if (!list)
        shared = list = std::make_shared<ZyTrackList>();
    return list;
}

ZyTrackList::ZyTrackList()
    : m_averaging(std::make_shared<ZyParameterFloat>(
          ZyParameterInfo{
              .name = "Averaging",
              .shortName = "Average",
              .help =
                  "<name>Averaging</name> makes the analyser show mean values over a specified period of time, which "
                  "makes the values \"jump\" less and display more user-friendly value, which is however not so "
                  "accurate in the time-domain. Note that this parameter is shared between all instances of the "
                  "plugin, so when you change this value in one of them, others will be changed as well.",
              .text = ZyParameterTextMilliseconds,
              .isExposed = false,
              .look = {.columns = {.sliders = 4, .knobs = 7, .buttons = 7}}},
          ZyFloatRange{0, 5, 0.1}))
{
    m_averaging->SetListener(this);
}

std::shared_ptr<ZyTrack> ZyTrackList::Add()
{
    const std::lock_guard guard(m_lock);
    auto track = std::make_shared<ZyTrack>(m_addedCount++, ZyTrackLook::GetDefault(GetRarestNameIndex()), m_song);
    m_tracks.push_back(track);
    Configure(*track);
    track->measured.SetPaused(m_paused);
    NoteChange();
    return track;
}

void ZyTrackList::Remove(const ZyTrack& track)
{
    const std::lock_guard guard(m_lock);
    std::erase_if(m_tracks, [&](const auto& each) { return each.get() == &track; });
    NoteChange();
}

ZyTrackList::Tracks ZyTrackList::GetTracks() const
{
    const std::lock_guard guard(m_lock);
    return m_tracks;
}

std::size_t ZyTrackList::GetCount() const
{
    const std::lock_guard guard(m_lock);
    return m_tracks.size();
}

int ZyTrackList::GetRarestNameIndex() const
{
    std::array<int, ZyTrackLook::nameCount> uses{};
    for (const auto& track : m_tracks)
        ++uses[static_cast<std::size_t>(track->GetNameIndex())];
    return static_cast<int>(std::ranges::min_element(uses) - uses.begin());
}

void ZyTrackList::SetSuperResolution(bool superResolution)
{
    m_superResolution = superResolution;
    ConfigureAll();
}

void ZyTrackList::SetPaused(bool paused)
{
    const std::lock_guard guard(m_lock);
    m_paused = paused;
    for (const auto& track : m_tracks)
        track->measured.SetPaused(paused);
}

void ZyTrackList::FollowAveraging()
{
    if (m_hasAveragingMoved.exchange(false))
        ConfigureAll();
}

/// Under the lock, or one of two threads that load settings at once could give a track the older ones last.
void ZyTrackList::ConfigureAll() const
{
    const std::lock_guard guard(m_lock);
    for (const auto& track : m_tracks)
        Configure(*track);
}

void ZyTrackList::Configure(ZyTrack& track) const
{
    track.measured.Configure({.averageTime = m_averaging->GetValue(), .superResolution = m_superResolution});
}
