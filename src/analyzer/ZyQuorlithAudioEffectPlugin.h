#pragma once

#include "analyzer/ZyTrackList.h"
#include "plugin/ZyAudioEffectPlugin.h"
#include "presets/ZyPresetManager.h"

#include <map>

/// What an editor shows. The numbers are stored.
enum class ZyAnalyzerMode
{
    Spectrum = 0,
    Sonogram = 1,
    Collisions = 2,
    Meters = 3,
};

/// The analyzer on one track: it passes the audio untouched, measures it, and keeps what its editor shows of all
/// tracks.
///
/// Settings may be read and changed on every thread.
class ZyQuorlithAudioEffectPlugin final : public ZyAudioEffectPlugin
{
public:
    enum ParameterIndex
    {
        Averaging, ///< The same in all instances.
        Smoothness,
        Resolution,
        Gain,
        Slope,
        Decay,
        Deharmonize,
    };

    ZyQuorlithAudioEffectPlugin();
    ~ZyQuorlithAudioEffectPlugin() override;

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels,
                                                           double sampleRate) override;
    bool WantsTransport() const override { return true; }

    ZyTrackList& GetTracks() const { return *m_tracks; }
    ZyTrack& GetTrack() const { return *m_track; }
    const std::shared_ptr<ZyTrack>& ShareTrack() const { return m_track; }
    void SetLook(const ZyTrackLook& look); ///< Every editor shows it.
    /// Name, colour, area and line of this track.
    ZyPresetManager& GetVisualPresets() { return m_visualPresets; }

    /// Whether this instance's editor shows a track.
    bool IsShown(const ZyTrack& track) const;
    void SetShown(const ZyTrack& track, bool shown);

    /// The track keeps its look, and the other tracks what all have in common.
    void AdaptDefaults(ZyXMLItem& settings, const ZyXMLItem& present) const override;
    void JoinProject() override;

    /// Whether the parameter means anything to what the editor shows now.
    bool IsParameterUsed(int index) const override;

    std::atomic<ZyAnalyzerMode> mode{ZyAnalyzerMode::Spectrum};
    std::atomic<ZyCurveBands> viewType{ZyCurveBands::None};
    std::atomic<ZyLoudnessMode> loudnessMode{ZyLoudnessMode::ShortTerm};
    std::atomic<bool> normalize{true};

protected:
    void Store(ZyXMLItem& item) const override;
    std::function<void()> PrepareLoad(const ZyXMLItem& item) override;

private:
    using ShownNames = std::array<bool, ZyTrackLook::nameCount>;

    void Load(const ZyXMLItem& item);
    void LoadShownNames(const ZyString& shown);
    // Both under the lock.
    bool IsTicked(const ZyTrack& track) const;
    ShownNames GetShownNames(const ZyTrackList::Tracks& tracks) const;
    ZyPresetKind DescribeVisualPresets();

    std::shared_ptr<ZyTrackList> m_tracks;
    std::shared_ptr<ZyTrack> m_track;
    ZyPresetManager m_visualPresets{DescribeVisualPresets()};

    mutable std::mutex m_lock;
    ShownNames m_shownNames;           ///< As they were loaded.
    int m_newestTrack = 0;             ///< At that time. Of later ones, only those from the project were meant.
    std::map<int, bool> m_shownTracks; ///< By number, once the user has chosen any. Later tracks are shown.
};
