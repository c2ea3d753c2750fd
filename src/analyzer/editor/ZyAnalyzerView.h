#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyWatchedTracks.h"
#include "plugin/editor/ZyEffectView.h"

class ZyInstancePanel;
class ZyLoudnessView;
class ZySpectralView;
class ZyTabSet;
class ZyTrackListPanel;

/// The analyzer's part of an editor: the instance's own look, the list of all tracks, and four tabs that show them.
///
/// It reads what the tracks publish and what the instance holds, so it needs to be told of no change; and where nothing
/// has changed it paints nothing. The instance must outlive it.
class ZyAnalyzerView final : public ZyEffectView
{
public:
    explicit ZyAnalyzerView(ZyQuorlithAudioEffectPlugin& analyzer);

    void ProcessUpdate() override;
    unsigned GetSharedEditCount() const override { return m_analyzer.GetTracks().GetEditCount(); }
    int GetSpareHeight() const override { return GetMinimalSize().y; }

protected:
    void OnHidden() override;

private:
    void AddTabs();
    void FollowTracks();
    void FollowMode();
    void Start(ZyAnalyzerMode mode);
    void Stop();

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    ZyWatchedTracks m_tracks;
    std::optional<ZyAnalyzerMode> m_mode; ///< Of the page that runs.

    ZyInstancePanel& m_instance;
    ZyTrackListPanel& m_trackList;
    ZyTabSet& m_tabs;
    ZySpectralView& m_spectra;
    ZyLoudnessView& m_loudness;
};
