#pragma once

#include "analyzer/ZyTrackList.h"

#include <array>
#include <map>

/// Which tracks an editor shows: all but those that the user has hidden, now or before the project was stored.
///
/// Settings know tracks only by the index of their name. A stored tick counts for the tracks that are there when it is
/// loaded, and for those that the host still loads from the project, but not for a new one that got the name of one
/// that has gone. Once the user has ticked any track, all that are there keep their ticks, whatever they are called.
class ZyShownTracks
{
public:
    using Tracks = ZyTrackList::Tracks;

    ZyShownTracks() { m_stored.fill(true); }

    bool IsShown(const ZyTrack& track) const;
    void SetShown(const ZyTrack& track, bool shown, const Tracks& tracks);

    /// A "1" or a "0" for each name. Copies of a track share theirs: it is "0" when all of them are hidden.
    ZyString Store(const Tracks& tracks) const;
    /// Names that the text doesn't reach are shown.
    void Load(const ZyString& shown, const Tracks& tracks);

private:
    std::map<int, bool> m_chosen; ///< By the track's number.
    std::array<bool, ZyTrackLook::nameCount> m_stored;
    int m_newestTrack = 0; ///< When they were loaded.
};
