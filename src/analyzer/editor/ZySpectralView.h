#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyTracksGraph.h"
#include "graphs/ZyGraphEditor.h"
#include "io/values/ZyValueRef.h"

/// The page of the tabs Spectrum, Sonogram and Collisions: one graph of all tracks under a tool bar.
class ZySpectralView final : public ZyGraphEditor
{
public:
    explicit ZySpectralView(ZyQuorlithAudioEffectPlugin& analyzer);

    /// Begins with an empty graph for the mode.
    void Start(ZyAnalyzerMode mode, const ZyWatchedTracks& tracks);
    /// Drops the graph, with all that it costs.
    void Stop() { m_graph.reset(); }
    void FollowTracks(const ZyWatchedTracks& tracks);
    void Update();

private:
    /// What the tool bar shows. Other editors and the host change it without telling.
    using Switches = std::tuple<bool, bool, bool, ZyCurveBands>;

    ZyControl& AddSwitch(ZyString name, const ZyString& text, ZyStdIcon icon, ZyValueRef<bool> state,
                         const ZyString& help);
    void AddViewSelector();
    void UpdateToolBar();
    void UpdateLevelAxis(double floor);
    ZyTracksGraphSettings ReadSettings() const;

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    ZyAxisRendererFrequencyLog m_frequencies;
    ZyAxisRendererVolumedBValues m_levels;
    ZyLayout& m_toolBar;
    ZyControl* m_normalize = nullptr;
    Switches m_switches;

    ZyAnalyzerMode m_mode = ZyAnalyzerMode::Spectrum;
    std::unique_ptr<ZyTracksGraph> m_graph;
    ZyShownCurve::Time m_updated;
    ZyShownCurve::Time m_graphTime;
};
