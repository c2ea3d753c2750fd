#include "analyzer/ZyQuorlithAudioEffectPlugin.h"

#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
/// Passes its track's audio untouched and has it measured.
class Processor final : public ZyAudioEffectProcessor
{
public:
    Processor(std::shared_ptr<ZyTrackList> tracks, std::shared_ptr<ZyTrack> track, int channelCount)
        : m_tracks(std::move(tracks)), m_track(std::move(track)), m_channelCount(static_cast<std::size_t>(channelCount))
    {}

    void Process(const ZyProcessInfo& info, const float* const* inputs, float* const* outputs, int samples) override
    {
        for (std::size_t channel = 0; channel < m_channelCount; ++channel)
            if (inputs[channel] != outputs[channel])
                std::copy_n(inputs[channel], samples, outputs[channel]);
        if (m_tracks->IsDisabled())
            Interrupt();
        else
            m_track->measured.Process({inputs, m_channelCount}, static_cast<std::size_t>(samples),
                                      {info.samplePosition, info.IsPlaying()});
    }

    void Interrupt() override { m_track->measured.Interrupt(); }

private:
    const std::shared_ptr<ZyTrackList> m_tracks;
    const std::shared_ptr<ZyTrack> m_track;
    const std::size_t m_channelCount;
};

template <typename Value>
void LoadNumber(const ZyXMLItem& item, const ZyString& name, std::atomic<Value>& value, int highest)
{
    value = static_cast<Value>(std::clamp(item.GetAttributeInt(name, static_cast<int>(value.load())), 0, highest));
}
} // namespace

ZyQuorlithAudioEffectPlugin::~ZyQuorlithAudioEffectPlugin() { m_tracks->Remove(*m_track); }

std::unique_ptr<ZyAudioEffectProcessor> ZyQuorlithAudioEffectPlugin::InitProcessing(const ZyEffectChannels& channels,
                                                                                    double sampleRate)
{
    m_track->measured.Initialize(sampleRate, channels);
    return std::make_unique<Processor>(m_tracks, m_track, channels.GetCount());
}

void ZyQuorlithAudioEffectPlugin::SetLook(const ZyTrackLook& look)
{
    m_track->SetLook(look);
    m_tracks->NoteChange();
}

ZyPresetKind ZyQuorlithAudioEffectPlugin::DescribeVisualPresets()
{
    const auto load = [this](const ZyXMLItem& preset) {
        ZyTrackLook look = m_track->GetLook();
        look.LoadPreset(preset);
        SetLook(look);
        ReportEdit();
    };
    return {.type = "ZyQuorlithVisualSettings",
            .store = [this](ZyXMLItem& preset) { m_track->GetLook().StorePreset(preset); },
            .load = load,
            .asksForName = false};
}

bool ZyQuorlithAudioEffectPlugin::IsShown(const ZyTrack& track) const
{
    const std::lock_guard guard(m_lock);
    return m_shownTracks.IsShown(track);
}

void ZyQuorlithAudioEffectPlugin::SetShown(const ZyTrack& track, bool shown)
{
    const ZyTrackList::Tracks tracks = m_tracks->GetTracks();
    const std::lock_guard guard(m_lock);
    m_shownTracks.SetShown(track, shown, tracks);
    m_tracks->NoteChange();
}

void ZyQuorlithAudioEffectPlugin::AdaptDefaults(ZyXMLItem& settings, const ZyXMLItem& present) const
{
    std::vector<ZyString> kept{"NameIndex", "NameOverride", "Color", "ShowArea", "ThickLine", "GlobalDisable"};
    if (m_tracks->GetCount() > 1)
        kept.insert(kept.end(), {"parameterAveraging", "SuperResolution"});
    for (const ZyString& name : kept)
    {
        if (const ZyString* const value = present.FindAttribute(name))
            settings.SetAttribute(name, *value);
        else
            settings.RemoveAttribute(name);
    }
}

void ZyQuorlithAudioEffectPlugin::JoinProject()
{
    m_track->isFromProject = true;
    m_tracks->NoteChange();
}

bool ZyQuorlithAudioEffectPlugin::IsParameterUsed(const ZyParameter& parameter) const
{
    switch (mode)
    {
    case ZyAnalyzerMode::Spectrum:
        return true;
    case ZyAnalyzerMode::Sonogram:
        return &parameter != &smoothness && &parameter != &decay;
    case ZyAnalyzerMode::Collisions:
        return &parameter != &decay;
    default:
        return false;
    }
}

void ZyQuorlithAudioEffectPlugin::Store(ZyXMLItem& item) const
{
    item.SetAttributeInt("Normalize", normalize);
    item.SetAttributeInt("Mode", static_cast<int>(mode.load()));
    item.SetAttributeInt("LoudnessMode", static_cast<int>(loudnessMode.load()));
    item.SetAttributeInt("SuperResolution", m_tracks->HasSuperResolution());
    ZyWriteUnless(0, item, "ViewType", static_cast<int>(viewType.load()));
    item.SetAttributeInt("GlobalDisable", m_tracks->IsDisabled());
    m_track->GetLook().Store(item);

    const ZyTrackList::Tracks tracks = m_tracks->GetTracks();
    const std::lock_guard guard(m_lock);
    item.SetAttribute("EnableDefaults", m_shownTracks.Store(tracks));
}

std::function<void()> ZyQuorlithAudioEffectPlugin::PrepareLoad(const ZyXMLItem& item)
{
    return [this, &item] { Load(item); };
}

/// Brings into range what it doesn't know, and so refuses nothing.
void ZyQuorlithAudioEffectPlugin::Load(const ZyXMLItem& item)
{
    normalize = item.GetAttributeBool("Normalize", normalize);
    LoadNumber(item, "Mode", mode, 3);
    LoadNumber(item, "LoudnessMode", loudnessMode, 2);
    viewType = static_cast<ZyCurveBands>(std::clamp(item.GetAttributeInt("ViewType"), 0, 2));
    m_tracks->SetSuperResolution(item.GetAttributeBool("SuperResolution", m_tracks->HasSuperResolution()));
    m_tracks->SetDisabled(item.GetAttributeBool("GlobalDisable", m_tracks->IsDisabled()));
    m_tracks->SetPaused(false);
    LoadShownTracks(item.GetAttribute("EnableDefaults"));
    ZyTrackLook look = m_track->GetLook();
    look.Load(item);
    SetLook(look); // Last, since it tells the editors to look at the tracks again.
}

void ZyQuorlithAudioEffectPlugin::LoadShownTracks(const ZyString& shown)
{
    const ZyTrackList::Tracks tracks = m_tracks->GetTracks();
    const std::lock_guard guard(m_lock);
    m_shownTracks.Load(shown, tracks);
}
