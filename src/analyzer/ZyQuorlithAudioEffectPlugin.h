#pragma once

#include "analyzer/ZyShownTracks.h"
#include "plugin/ZyAudioEffectPlugin.h"
#include "presets/ZyPresetManager.h"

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
    // First, since the parameters need them.
    const std::shared_ptr<ZyTrackList> m_tracks = ZyTrackList::Get();
    const std::shared_ptr<ZyTrack> m_track = m_tracks->Add();

public:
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
    bool IsParameterUsed(const ZyParameter& parameter) const override;

    ZyParameter& averaging = AddSharedParameter(m_tracks->GetAveraging()); ///< The same in all instances.
    ZyParameterFloat& smoothness = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Smoothness",
                        .shortName = "Smoothness",
                        .help =
                            "<name>Smoothness</name> makes the analyser smooth out the curve, so it contains less "
                            "bumping. It approximates energy in each frequency and resulting graph may be easier to "
                            "understand.",
                        .text = ZyParameterTextPercent,
                        .isExposed = false},
        ZyFloatRange{0, 0.2, 0.04});
    ZyParameterFloat& resolution = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Resolution",
                        .shortName = "Resolution",
                        .help = "<name>Resolution</name> defines vertical range on the display.",
                        .format = "{+0.2} dB",
                        .isExposed = false},
        ZyFloatRange{-200, -10, -60});
    ZyParameterFloat& gain = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Gain",
                        .shortName = "Gain",
                        .help = "<name>Gain</name> makes all frequencies change magnitude by specified amount. This "
                                "has no meaning when normalization is enabled.",
                        .format = "{+0.2} dB",
                        .isExposed = false},
        ZyFloatRange{-48, 48, 0});
    ZyParameterFloat& slope = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Slope",
                        .shortName = "Slope",
                        .help = "<name>Slope</name> makes the analyser increase magnitude of higher frequencies, since "
                                "they are typically lower in energy. 3dB per octave is a typical value, which makes "
                                "pink noise horizontal as pink noise contains equal energy in each octave. Therefore "
                                "if you set slope to 3dB, the response would be the same for the FFT and 1/3 octave "
                                "graphs.",
                        .format = "{+0.2} dB",
                        .isExposed = false},
        ZyFloatRange{-6, 6, 3});
    ZyParameterFloat& decay = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Decay",
                        .shortName = "Decay",
                        .help = "<name>Decay</name> controls the speed the magnitudes return to minimum value, the "
                                "silence. It is an alternative to averaging, which affects both the speed the "
                                "frequencies gain and lose their magnitudes. For 0% the magnitude goes to minimum "
                                "immediately. For 100% it stays the same forever, so it makes it basically compute "
                                "the maximum.",
                        .text = ZyParameterTextPercent,
                        .isExposed = false},
        ZyFloatRange{0, 1, 0});
    ZyParameterFloat& deharmonize = AddParameter<ZyParameterFloat>(
        ZyParameterInfo{.name = "Deharmonize",
                        .shortName = "Deharmonize",
                        .help = "<name>Deharmonize</name> tries to remove harmonics in the content and leave only "
                                "fundamentals. This may help you find the dominant frequencies in the signal.",
                        .text = ZyParameterTextPercent,
                        .isExposed = false},
        ZyFloatRange{0, 1, 0});

    std::atomic<ZyAnalyzerMode> mode = ZyAnalyzerMode::Spectrum;
    std::atomic<ZyCurveBands> viewType = ZyCurveBands::None;
    std::atomic<ZyLoudnessMode> loudnessMode = ZyLoudnessMode::ShortTerm;
    std::atomic<bool> normalize = true;

protected:
    void Store(ZyXMLItem& item) const override;
    std::function<void()> PrepareLoad(const ZyXMLItem& item) override;

private:
    void Load(const ZyXMLItem& item);
    void LoadShownTracks(const ZyString& shown);
    ZyPresetKind DescribeVisualPresets();

    ZyPresetManager m_visualPresets{DescribeVisualPresets()};

    mutable std::mutex m_lock;
    ZyShownTracks m_shownTracks;
};
