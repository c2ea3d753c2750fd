#pragma once

#include "analyzer/ZyMeasuredTrack.h"
#include "core/ZyColor.h"
#include "core/text/ZyString.h"

class ZyXMLItem;

/// How a track looks in every editor.
struct ZyTrackLook
{
    static constexpr int nameCount = 42;
    static constexpr std::size_t longestName = 1000;

    int nameIndex = 0; ///< Of the default name; settings remember hidden tracks by it.
    ZyString name;
    ZyColor color;
    bool showArea = false;
    bool thickLine = false;

    static ZyTrackLook GetDefault(int nameIndex);

    void Store(ZyXMLItem& item) const;
    /// What the item lacks stays, but for the index.
    void Load(const ZyXMLItem& item);
    // A visual preset is named like its track, and holds no name index.
    void StorePreset(ZyXMLItem& preset) const;
    void LoadPreset(const ZyXMLItem& preset); ///< What it lacks stays.

    friend bool operator==(const ZyTrackLook&, const ZyTrackLook&) = default;

private:
    void StoreGraph(ZyXMLItem& item) const;
    void LoadGraph(const ZyXMLItem& item);
};

/// What one instance shares with the editors of all: its look, and what it measures.
///
/// Any thread may use it. It lives for as long as anybody looks at it.
class ZyTrack
{
public:
    ZyTrack(int trackNumber, const ZyTrackLook& look, std::shared_ptr<ZySongClock> song)
        : number(trackNumber), measured(trackNumber, std::move(song)), m_look(look)
    {}

    const int number; ///< No other track ever has it.

    ZyTrackLook GetLook() const;
    int GetNameIndex() const;       ///< Of its look.
    void SetLook(ZyTrackLook look); ///< Cuts names that are too long.

    std::atomic<bool> isFromProject = false; ///< Else it is new.
    ZyMeasuredTrack measured;

private:
    mutable std::mutex m_lock;
    ZyTrackLook m_look;
};
