#pragma once

#include "analyzer/editor/ZyCurveColumns.h"
#include "analyzer/editor/ZyShownCurve.h"
#include "analyzer/editor/ZyWatchedTracks.h"
#include "graphs/ZyGraph.h"

/// What an instance's knobs and buttons say about all its graphs.
struct ZyTracksGraphSettings
{
    ZyCurveSettings curve{};
    double smoothness = 0;
    double deharmonize = 0;

    friend bool operator==(const ZyTracksGraphSettings&, const ZyTracksGraphSettings&) = default;
};

/// One update of an editor.
struct ZyTracksGraphFrame
{
    ZyTracksGraphSettings settings;
    bool isFrozen = false;   ///< Paused or disabled: the graphs follow their settings, and nothing else.
    ZyShownCurve::Time time; ///< Stands still while frozen.
    double sampleRate = 0;   ///< Of the editor's own instance; 0 while it has none.
};

/// The spectra of all tracks, from 20 Hz on the left to 20 kHz on the right.
///
/// It asks to be drawn only when it would look different.
class ZyTracksGraph : public ZyGraph
{
public:
    /// After tracks came, went or changed their look. What it shows of those that stay is kept.
    virtual void FollowTracks(const ZyWatchedTracks& tracks) = 0;
    /// Takes in what the tracks have published.
    virtual void Update(const ZyTracksGraphFrame& frame) = 0;

    void Prepare(ZyGraphEditor& editor) override;

protected:
    const ZyCurveColumns& GetColumns() const { return m_columns; }
    /// The plot has another width, or shows other frequencies.
    virtual void OnColumnsChanged() = 0;

private:
    ZyCurveColumns m_columns;
};
