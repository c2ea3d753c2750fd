/*
 * Keeps a curve and its columns of pixels for each watched track, and has them drawn again when
 * they change. An update takes the newest spectra of all tracks, matches them with each other, and
 * only then moves each curve on and turns it into heights. The heights are kept, so that other
 * columns can be read from them without a new spectrum.
 */
#include "analyzer/editor/ZyCurvesGraph.h"

#include "dsp/ZyVector.h"

#include <utility>

void ZyCurvesGraph::FollowTracks(const ZyWatchedTracks& tracks)
{
    tracks.Match(m_tracks, [](ZyWatchedTracks::Entry watched) { return Track{std::move(watched)}; });
    // The next update then reports a change even if no curve moves, since other tracks may be
    // shown.
    m_haveTracksChanged = true;
    Invalidate();
}

void ZyCurvesGraph::Update(const ZyTracksGraphFrame& frame)
{
    const bool areSettingsNew = std::exchange(m_settings, frame.settings) != frame.settings;
    m_smoothing.SetRadius(ZyShownCurve::GetSmoothingRadius(m_settings.smoothness));
    FetchSpectra();
    bool hasChanged = std::exchange(m_haveTracksChanged, false);
    for (Track& track : m_tracks)
    {
        // With no number stored, the present spectrum counts as new, so a shown curve follows the
        // settings at once.
        if (areSettingsNew)
            track.spectrum.reset();
        // This operator does not short-circuit, so the tracks after the first changed one are
        // updated too.
        hasChanged |= UpdateTrack(track, frame);
    }
    if (hasChanged)
        OnCurvesChanged();
}

void ZyCurvesGraph::FetchSpectra()
{
    m_spectra.clear();
    for (Track& track : m_tracks)
        m_spectra.push_back(track.newest = &track.watched->track->measured.GetSpectrum());
    ZyNewestSpectrum::Match(m_spectra);
}

/// False when there was nothing to do.
bool ZyCurvesGraph::UpdateTrack(Track& track, const ZyTracksGraphFrame& frame)
{
    // While frozen, a track keeps its state, so suspending it does not empty its curve.
    if (!frame.isFrozen)
        track.isSilenced = track.watched->IsSuspended();
    ZyNewestSpectrum& newest = *track.newest;
    const std::uint64_t spectrum = track.isSilenced ? 0 : newest.GetNumber();

    // Peaks that decay need every update, also while they are hidden.
    if (m_settings.curve.decay == 0 && (track.spectrum == spectrum || !track.watched->isShown))
        return false;
    // A hidden track without decay does not get here, so its old number makes it catch up when it
    // is shown.
    track.spectrum = spectrum;
    static constexpr ZyCurve silence{};
    const ZyCurve& magnitudes = spectrum == 0 ? silence : newest.GetCurve(m_settings.deharmonize);
    track.curve.Update(magnitudes, spectrum == 0 || newest.IsSilent(), m_settings.curve, m_smoothing, frame.time);
    if (track.watched->isShown)
        SetShape(track.shape, track.curve.GetMagnitudes(), track.curve.IsSilent());
    return true;
}

std::vector<const ZyCurvesGraph::Track*> ZyCurvesGraph::GetShownTracks() const
{
    std::vector<const Track*> shown;
    for (const Track& track : m_tracks)
        if (track.watched->isShown)
            shown.push_back(&track);
    return shown;
}

void ZyCurvesGraph::SetShape(Shape& shape, const ZyCurve& magnitudes, bool isSilent)
{
    shape.heights = ZyGetHeights(magnitudes, m_settings.curve, isSilent);
    GetColumns().Read(shape.heights, m_nextColumns);
    const float highest = std::clamp(ZyVectorMax(shape.heights), 0.0f, 1.0f);
    // The exchange comes first, so that the new maximum is stored whatever the columns say. It can
    // change alone when the peak is out of view.
    if (std::exchange(shape.highest, highest) == highest && m_nextColumns == shape.columns)
        return;
    // The old columns become the buffer for the next call.
    shape.columns.swap(m_nextColumns);
    Invalidate();
}

void ZyCurvesGraph::OnColumnsChanged()
{
    for (Track& track : m_tracks)
        GetColumns().Read(track.shape.heights, track.shape.columns);
}
