#pragma once

#include "analyzer/editor/ZySonogramTrack.h"
#include "analyzer/editor/ZyTracksGraph.h"
#include "drawing/ZyBitmap.h"

/// What all tracks have played, over each other: each in its colour, the louder the more opaque. The newest row is at
/// the bottom, and the picture rises by one for each spectrum of the editor's own instance.
///
/// A row is blended once. When all must look different, the newest come first and the rest within the next updates.
class ZySonogramGraph final : public ZyTracksGraph
{
public:
    void FollowTracks(const ZyWatchedTracks& tracks) override;
    void Update(const ZyTracksGraphFrame& frame) override;
    void Prepare(ZyGraphEditor& editor) override;
    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override;

private:
    struct Track
    {
        ZyWatchedTracks::Entry watched;
        std::unique_ptr<ZySonogramTrack> history;
    };

    struct RowState
    {
        bool isStale = true; ///< To be blended again.
        bool isEmpty = true; ///< All transparent.
    };

    void OnColumnsChanged() override { MarkAllStale(); }
    void AdvanceClock(double rowsPerSecond);
    void Resize(ZySize size);
    void MarkStale(std::int64_t firstRow);
    void MarkAllStale() { MarkStale(GetFirstRow()); }
    void BlendStaleRows();
    int BlendRow(std::int64_t row);
    bool IsEmpty() const;

    std::int64_t GetFirstRow() const { return m_endRow - m_picture.GetHeight(); }
    /// In the picture.
    int GetPlace(std::int64_t row) const;
    RowState& GetState(std::int64_t row) { return m_states[static_cast<std::size_t>(GetPlace(row))]; }

    std::vector<Track> m_tracks;
    std::vector<std::pair<int, ZyColor>> m_shown; ///< The numbers and colours of the tracks in the picture.
    ZyCurveSettings m_settings;
    bool m_wasDrawn = false;
    double m_now = 0;               ///< In rows.
    double m_clockStart = 0;        ///< When the tracks' clocks showed 0.
    std::int64_t m_endRow = 0;      ///< The number after that of the newest.
    ZyBitmap m_picture;             ///< As large as the plot. A ring: each new row takes the place of the oldest.
    std::vector<RowState> m_states; ///< By place.
};
