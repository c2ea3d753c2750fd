#pragma once

#include "analyzer/ZyQuorlithAudioEffectPlugin.h"
#include "analyzer/editor/ZyLoudnessMeterItem.h"
#include "analyzer/editor/ZyTrackRows.h"
#include "graphs/ZyAxisRenderer.h"
#include "gui/controls/ZyScroller.h"

class ZyNameColumn;
class ZySelector;

/// The page of the tab Loudness: a meter for each track, under the choice of what they measure.
class ZyLoudnessView final : public ZyScroller
{
public:
    explicit ZyLoudnessView(ZyQuorlithAudioEffectPlugin& analyzer);

    /// Begins with new meters, as another mode does too.
    void Start(const ZyWatchedTracks& tracks);
    void Stop();
    void FollowTracks(const ZyWatchedTracks& tracks);
    void Update(const ZyWatchedTracks& tracks);

protected:
    void OnStyleChanged() override;

private:
    ZyLoudnessMode ReadMode() const { return m_analyzer.loudnessMode; }
    void AddAxis(ZyControl& parent);
    void FitNames();

    ZyQuorlithAudioEffectPlugin& m_analyzer;
    std::optional<ZyLoudnessMode> m_mode; ///< Of the meters that run.
    ZyAxisRendererVolumedBValues m_levels;
    ZyNameColumn* m_axisColumn = nullptr; ///< Keeps the axis above the bars.
    ZyEvent<ZyEventParams> m_onResetAll;
    ZySelector& m_selector;
    ZyTrackRows<ZyLoudnessMeterItem>& m_meters;
};
