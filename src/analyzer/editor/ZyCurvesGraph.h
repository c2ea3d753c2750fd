#pragma once

#include "analyzer/editor/ZyTracksGraph.h"

/// A graph of each track's present spectrum.
class ZyCurvesGraph : public ZyTracksGraph
{
public:
    void FollowTracks(const ZyWatchedTracks& tracks) override;
    void Update(const ZyTracksGraphFrame& frame) override;

protected:
    /// Heights as they are drawn.
    struct Shape
    {
        ZyCurve heights{};
        float highest = 0;            ///< From 0 to 1, of the whole curve, however little of it is in view.
        std::vector<float> columns{}; ///< From 0 to 1.
    };

    struct Track
    {
        ZyWatchedTracks::Entry watched;
        ZyNewestSpectrum* newest = nullptr; ///< Since the last update.
        ZyShownCurve curve{};
        Shape shape{};
        bool isSilenced = false;
        std::optional<std::uint64_t> spectrum{}; ///< The number of the one that the curve shows; 0 for silence.
    };

    /// In their order.
    std::vector<const Track*> GetShownTracks() const;
    /// Has the graph drawn again if that changes any column.
    void SetShape(Shape& shape, const ZyCurve& magnitudes, bool isSilent = false);

    /// An update has changed a curve, or which ones are shown.
    virtual void OnCurvesChanged() {}
    void OnColumnsChanged() override;

private:
    void FetchSpectra();
    bool UpdateTrack(Track& track, const ZyTracksGraphFrame& frame);

    std::vector<Track> m_tracks;
    ZyTracksGraphSettings m_settings;
    ZySmoothingKernel m_smoothing;
    bool m_haveTracksChanged = false;
    // These save allocations.
    std::vector<ZyNewestSpectrum*> m_spectra;
    std::vector<float> m_nextColumns;
};
