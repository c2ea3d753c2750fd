#include "analyzer/ZyShownTracks.h"

namespace
{
std::size_t GetNameIndex(const ZyTrack& track) { return static_cast<std::size_t>(track.GetNameIndex()); }
} // namespace

bool ZyShownTracks::IsShown(const ZyTrack& track) const
{
    if (const auto chosen = m_chosen.find(track.number); chosen != m_chosen.end())
        return chosen->second;
    const bool isNew = track.number > m_newestTrack && !track.isFromProject;
    return isNew || m_stored[GetNameIndex(track)];
}

void ZyShownTracks::SetShown(const ZyTrack& track, bool shown, const Tracks& tracks)
{
    for (const auto& each : tracks)
        m_chosen.try_emplace(each->number, IsShown(*each));
    for (const auto& each : tracks)
        m_stored[GetNameIndex(*each)] = true;
    m_chosen[track.number] = shown;
}

ZyString ZyShownTracks::Store(const Tracks& tracks) const
{
    auto shown = m_stored;
    for (const auto& track : tracks)
        shown[GetNameIndex(*track)] = false;
    for (const auto& track : tracks)
        shown[GetNameIndex(*track)] |= IsShown(*track);
    ZyString text;
    for (const bool isShown : shown)
        text += isShown ? u'1' : u'0';
    return text;
}

void ZyShownTracks::Load(const ZyString& shown, const Tracks& tracks)
{
    m_chosen.clear();
    m_newestTrack = tracks.back()->number;
    for (std::size_t i = 0; i < m_stored.size(); ++i)
        m_stored[i] = i >= shown.GetLength() || shown[i] == u'1';
}
