#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyTrackRows.h"
#include "gui/controls/ZyScroller.h"

class ZyCaptionButton;

/// "Tracks": a row for each track, to hide it in this editor or to change its look in all.
class ZyTrackListPanel final : public ZyScroller
{
public:
    explicit ZyTrackListPanel(ZyQuorlithAudioEffectPlugin& analyzer);

    void FollowTracks(const ZyWatchedTracks& tracks);
    /// Removes the rows. The list stays scrolled as it is, for when they return.
    void Clear();
    /// Shows whether all instances are disabled.
    void Update();

private:
    class Row;

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    ZyTrackRows<Row>& m_rows;
    ZyCaptionButton* m_disable = nullptr;
    bool m_showsDisabled = false;
};
