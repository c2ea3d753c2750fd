#include "plugin/ZyAudioEffectPluginToAudioPluginAdapter.h"

#include "core/ZyGuard.h"
#include "core/text/ZyFormatter.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "parameters/ZyStoredParameters.h"
#include "plugin/ZyPluginSettings.h"

#include <cmath>
#include <utility>

namespace
{
constexpr int oldestVersion = 0x50300; ///< Its settings did not tell their version.
constexpr int usualGlideStep = 256;

ZyParameterInfo GetTriggerInfo(const char* name)
{
    return {.name = name, .order = zyControllerOrder, .isRandomizable = false};
}

ZyString GetFlagText(const std::array<bool, 8>& flags)
{
    std::u16string text;
    for (const bool flag : flags)
        text += flag ? u'1' : u'0';
    return text;
}

ZyAudioEffectPluginToAudioPluginAdapter::MIDISource MakeSource(int channel, int number)
{
    return {static_cast<std::int16_t>(channel), static_cast<std::int16_t>(number)};
}
} // namespace

ZyAudioEffectPluginToAudioPluginAdapter::ZyAudioEffectPluginToAudioPluginAdapter(
    ZyString name, std::unique_ptr<ZyAudioEffectPlugin> effect, const Options& options)
    : m_effect(std::move(effect)),
      m_controllers(m_parameters),
      m_presetTriggers{PresetTrigger{{GetTriggerInfo("Preset trigger - previous"), {}}, -1, "PresetTriggerPrevious"},
                       PresetTrigger{{GetTriggerInfo("Preset trigger - next"), {}}, 1, "PresetTriggerNext"}},
      m_presets(DescribePresets(name)),
      m_controllerPresets(DescribeControllerPresets(name))
{
    m_name = std::move(name);
    m_makerName = options.maker;
    m_version = options.version;
    m_receivesMIDI = true;
    m_wantsTransport = m_effect->WantsTransport();
    NamePorts(options.surround);
    if (ZyMIDIProcessor* const listener = m_effect->GetMIDIListener())
        SetEffectListener(*listener);
    m_effect->loadGroupPreset = [this](const auto& load) { TellHost(FindChanges(By::User, load)); };
    m_effect->onEdit = [this] { ReportStateChange(); };
    m_effect->onProcessorRequest = [this] { RequestProcessor(); };
    AddParameters(options.ordersParameters);
    if (options.defaultSettings) // Damaged ones must not keep every new instance from starting.
        ZyGuard("ZyAudioPlugin::LoadDefaultSettings",
                [&] { ZyAudioEffectPluginToAudioPluginAdapter::Load(*options.defaultSettings); });
    InitProcessing();
}

void ZyAudioEffectPluginToAudioPluginAdapter::NamePorts(bool surround)
{
    const std::vector<ZyString> channels =
        surround ? std::vector<ZyString>{"0", "1", "2", "3", "4", "5", "6", "7"} : std::vector<ZyString>{"L", "R"};
    m_channelsPerGroup = static_cast<int>(channels.size());
    m_inputPortNames.clear();
    m_outputPortNames.clear();
    for (const ZyString& channel : channels)
    {
        m_inputPortNames.push_back("In " + channel);
        m_outputPortNames.push_back("Out " + channel);
    }
    const int sideChains = m_effect->GetInputGroupCount() - 1;
    for (int number = 1; number <= sideChains; ++number)
    {
        for (const ZyString& channel : channels)
            m_inputPortNames.push_back(sideChains == 1 ? "Sidechain " + channel
                                       : surround      ? ZyFormat("Sidechain {0} {1}", number, channel)
                                                       : ZyFormat("Sidechain {0} {1}", channel, number));
    }
}

void ZyAudioEffectPluginToAudioPluginAdapter::AddParameters(bool ordered)
{
    for (const auto& parameter : m_effect->GetParameters())
    {
        if (parameter->GetInfo().isExposed)
            m_parameters.Add(*parameter);
        const ZyParameterType type = parameter->GetParameterType(0);
        const bool isNumber = type == ZyParameterType::Float || type == ZyParameterType::Integer;
        if (parameter->GetInfo().isInterpolated && isNumber) // Others would pass all that lies between.
            m_interpolatedParameters.push_back(parameter.get());
    }
    for (ZyAutomationAdapter* const adapter : m_effect->GetSpecialAdapters())
        m_parameters.Add(*adapter);
    m_controllers.AddToParameters();
    for (PresetTrigger& trigger : m_presetTriggers)
        m_parameters.Add(trigger.parameter);
    m_parameters.AssignNumbers(ordered);
    m_effect->WatchDynamicParameters([this](auto dynamic) { RebuildAutomationParameters(std::move(dynamic)); });
}

void ZyAudioEffectPluginToAudioPluginAdapter::RebuildAutomationParameters(ZyParameterList::Temporary dynamic)
{
    m_parameters.SetTemporary(std::move(dynamic));
    m_controllers.FollowTemporaryParameters();
}

std::unique_ptr<ZyAudioEffectProcessor>
ZyAudioEffectPluginToAudioPluginAdapter::CreateProcessor(const ZyEffectChannels& channels, double sampleRate)
{
    m_controllers.ForgetHeldNotes();
    return m_effect->InitProcessing(channels, sampleRate);
}

void ZyAudioEffectPluginToAudioPluginAdapter::PrepareForProcessingOnce()
{
    constexpr double threshold = 2 / 3.0;
    for (PresetTrigger& trigger : m_presetTriggers)
    {
        const double value = trigger.parameter.GetValue();
        const bool hasRisen = trigger.lastValue.exchange(value) < threshold && value >= threshold;
        if (hasRisen && !(isLearning && m_controllers.AreMoving(trigger.parameter)))
            m_presetStepper.Request(trigger.step);
    }
}

void ZyAudioEffectPluginToAudioPluginAdapter::SetWorkersResting(bool areResting)
{
    m_presetStepper.SetResting(areResting);
    ZyAudioPlugin::SetWorkersResting(areResting);
}

/// First the presets, which may ask for the rest.
void ZyAudioEffectPluginToAudioPluginAdapter::FinishRequests()
{
    m_presetStepper.Finish();
    ZyAudioPlugin::FinishRequests();
}

void ZyAudioEffectPluginToAudioPluginAdapter::ProcessNote(const ZyMIDINoteEvent& event)
{
    ZyAudioPlugin::ProcessNote(event);
    const int channel = event.channel + 1;
    if (m_presetController.Hears(channel, ZyController::velocity) ||
        (event.on && m_presetController.Hears(channel, ZyController::noteOnVelocity)))
        StepByMIDI(1);
    m_timedControllers.Add(event.time.offset,
                           ZyTimedControllers::Note{channel, event.note, event.velocity, event.on, event.sustain});
    m_movedController = MakeSource(channel, ZyController::noteOnVelocity);
    m_playedNote = MakeSource(channel, event.note);
}

void ZyAudioEffectPluginToAudioPluginAdapter::ProcessAftertouch(ZyMIDITime time, int channel, int note, double value)
{
    ZyAudioPlugin::ProcessAftertouch(time, channel, note, value);
    OnControllerMoved(time, channel + 1, ZyController::aftertouch, value);
}

void ZyAudioEffectPluginToAudioPluginAdapter::ProcessPitchBend(ZyMIDITime time, int channel, double value)
{
    ZyAudioPlugin::ProcessPitchBend(time, channel, value);
    OnControllerMoved(time, channel + 1, ZyController::pitchBend, (value + 1) / 2);
}

bool ZyAudioEffectPluginToAudioPluginAdapter::ProcessMIDIController(ZyMIDITime time, int channel, int controller,
                                                                    double value)
{
    ZyAudioPlugin::ProcessMIDIController(time, channel, controller, value);
    OnControllerMoved(time, channel + 1, controller, value);
    return true;
}

void ZyAudioEffectPluginToAudioPluginAdapter::OnControllerMoved(ZyMIDITime time, int channel, int controller,
                                                                double value)
{
    m_timedControllers.Add(time.offset, ZyTimedControllers::Movement{channel, controller, value});
    if (m_presetController.Hears(channel, controller))
        StepByMIDI(m_presetController.GetStep(value));
    m_movedController = MakeSource(channel, controller);
}

void ZyAudioEffectPluginToAudioPluginAdapter::StepByMIDI(int step)
{
    if (!isLearning)
        m_presetStepper.Request(step);
}

void ZyAudioEffectPluginToAudioPluginAdapter::Store(ZyXMLItem& item) const
{
    item.SetAttributeInt("Version", m_settingsVersion);
    item.SetAttribute("ChannelMode", zyChannelModeNames.GetName(m_channelMode));
    if (m_channelMode == ZyChannelMode::Surround)
        item.SetAttribute("SurroundChannelsEnable", GetFlagText(m_surroundChannels));
    ZyWriteUnless(0, item, "ControllersEnabled", m_controllers.controllersEnabled);
    ZyWriteUnless(0, item, "NoteControllersEnabled", m_controllers.noteControllersEnabled);
    m_presetController.Store(item.GetOrAddSubItem("PreviousNextPresetController"));
    ZyWriteUnless(0, item, "Bypass", IsBypassed());
    ZyWriteUnless(usualGlideStep, item, "MaxLFOBlockSize", m_glideStep);
    for (const PresetTrigger& trigger : m_presetTriggers)
        ZyWriteUnless(0.0, item, trigger.key, trigger.parameter.GetValue());
    StoreSettings(item);
}

void ZyAudioEffectPluginToAudioPluginAdapter::Load(const ZyXMLItem& item)
{
    LoadSettings(item);
    m_settingsVersion = item.GetAttributeInt("Version", oldestVersion);
    LoadChannelMode(item);
    m_controllers.controllersEnabled = item.GetAttributeBool("ControllersEnabled");
    m_controllers.noteControllersEnabled = item.GetAttributeBool("NoteControllersEnabled");
    const ZyXMLItem* const presetController = item.FindSubItem("PreviousNextPresetController");
    const ZyXMLItem missing;
    m_presetController.Load(presetController ? *presetController : missing);
    SetBypass(item.GetAttributeBool("Bypass"));
    m_glideStep = std::max(1, item.GetAttributeInt("MaxLFOBlockSize", usualGlideStep));
    LoadPresetTriggers(item);
}

/// Loaded settings stay as they are: neither the triggers' new values nor steps that still wait lead to a preset.
void ZyAudioEffectPluginToAudioPluginAdapter::LoadPresetTriggers(const ZyXMLItem& item)
{
    for (PresetTrigger& trigger : m_presetTriggers)
    {
        const double value = ZyReadNumber(item, trigger.key, 0);
        trigger.lastValue = value;
        trigger.parameter.SetValue(value);
        trigger.lastValue = value; // The audio thread may have looked in between.
    }
    m_presetStepper.TakeSteps();
}

std::array<int, 2> ZyAudioEffectPluginToAudioPluginAdapter::ListPresetTriggers() const
{
    return {m_parameters.FindFirst(m_presetTriggers[0].parameter).value(),
            m_parameters.FindFirst(m_presetTriggers[1].parameter).value()};
}

void ZyAudioEffectPluginToAudioPluginAdapter::LoadChannelMode(const ZyXMLItem& item)
{
    if (const ZyString* const name = item.FindAttribute("ChannelMode"))
        m_channelMode = zyChannelModeNames.Parse<ZyChannelMode>(*name);
    if (m_channelMode == ZyChannelMode::Surround)
    {
        const ZyString flags = item.GetAttribute("SurroundChannelsEnable");
        for (std::size_t i = 0; i < std::min(flags.GetLength(), m_surroundChannels.size()); ++i)
            m_surroundChannels[i] = flags[i] != u'0';
    }
    if (item.HasAttribute("EnableSurroundProcessing")) // Older versions knew nothing else.
        m_channelMode =
            item.GetAttributeBool("EnableSurroundProcessing") ? ZyChannelMode::Surround : ZyChannelMode::LeftRight;
    if (m_channelMode == ZyChannelMode::Surround && !HasSurroundChannels())
        m_channelMode = ZyChannelMode::LeftRight;
}

void ZyAudioEffectPluginToAudioPluginAdapter::CopySettingsTo(ZyXMLItem& item) const
{
    const std::lock_guard guard(m_lock);
    StoreSettings(item);
}

void ZyAudioEffectPluginToAudioPluginAdapter::ApplySettings(const ZyXMLItem& item, By by)
{
    ChangeForHost(by, [&] { LoadSettings(item); });
}

/// A switch that steps through the presets goes on, whatever they hold.
void ZyAudioEffectPluginToAudioPluginAdapter::ApplyPreset(const ZyXMLItem& preset, By by)
{
    ChangeForHost(by, [&] { LoadSettings(preset, ZyMIDIControllers::Others::SwitchOff, ListPresetTriggers()); });
}

/// It compares under the lock, since the host may be loading a state until then.
void ZyAudioEffectPluginToAudioPluginAdapter::ChangeForHost(By by, const std::function<void()>& change)
{
    std::vector<int> changed;
    ChangeSettings([&] { changed = FindChanges(by, change); });
    TellHost(changed);
}

void ZyAudioEffectPluginToAudioPluginAdapter::TellHost(const std::vector<int>& changed)
{
    const auto triggers = ListPresetTriggers();
    for (const int index : changed)
        if (std::ranges::find(triggers, index) == triggers.end())
            SendChange(index);
    ReportStateChange();
}

ZyPresetKind ZyAudioEffectPluginToAudioPluginAdapter::DescribePresets(const ZyString& name)
{
    const auto store = [this, name](ZyXMLItem& preset) {
        CopySettingsTo(preset);
        preset.SetAttribute(zySettingsOwner, name); // What else it has may depend on the effect's state.
    };
    // MIDI controllers, and what belongs to a track, have presets of their own.
    const auto storeOwn = [this](ZyXMLItem& preset) {
        const std::lock_guard guard(m_lock);
        m_effect->StoreSettings(preset);
        ZyXMLItem ofTrack;
        m_effect->AdaptDefaults(ofTrack, preset);
        for (const ZyAttribute& attribute : ofTrack.GetAttributes())
            preset.RemoveAttribute(attribute.name);
        preset.RemoveSubItems(zyOwnSettingsName); // Those of other plug-ins have it, too.
    };
    return {.type = name,
            .store = store,
            .load = [this](const ZyXMLItem& preset) { ApplyPreset(preset, By::User); },
            .storeOwn = storeOwn,
            .onStored = [this] { ReportStateChange(); },
            .exchangesOnline = ZyPluginSettings::ExchangesPresets};
}

ZyPresetKind ZyAudioEffectPluginToAudioPluginAdapter::DescribeControllerPresets(const ZyString& name)
{
    const auto store = [this](ZyXMLItem& preset) {
        const std::lock_guard guard(m_lock);
        m_controllers.Store(preset);
    };
    const auto load = [this](const ZyXMLItem& preset) {
        ChangeForHost(By::User, [&] { m_controllers.Load(preset, ZyMIDIControllers::Others::SwitchOff); });
    };
    return {name + "Controllers", store, load};
}

bool ZyAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart()
{
    return ZyGuard("ZyAudioEffectPluginToAudioPluginAdapter::GenerateRandomSettingsSmart", [this] {
        if (m_presets.RandomizeWithPresets() == 0)
            return false;
        TellHost(FindChanges(By::User, [this] { m_effect->RandomizeSpecialParameters(); }));
        m_effect->RandomizeParameterObjects();
        return true;
    });
}

bool ZyAudioEffectPluginToAudioPluginAdapter::ChangeGain(double factor)
{
    const auto& parameters = m_effect->GetParameters();
    const auto gain = std::ranges::find_if(parameters, [](const auto& each) { return each->GetInfo().isGain; });
    if (gain == parameters.end())
        return false;
    (*gain)->SetValue((*gain)->GetValue() + 20 * std::log10(factor));
    return true;
}

void ZyAudioEffectPluginToAudioPluginAdapter::SetHostAdapter(ZyAudioPluginAdapter* adapter)
{
    adapter ? m_presetStepper.Start() : m_presetStepper.Stop();
    ZyAudioPlugin::SetHostAdapter(adapter);
}

void ZyAudioEffectPluginToAudioPluginAdapter::StoreSettings(ZyXMLItem& item) const
{
    m_effect->StoreSettings(item);
    m_controllers.Store(item);
    m_presets.GetCurrent().StoreToXml(item);
}

void ZyAudioEffectPluginToAudioPluginAdapter::LoadSettings(const ZyXMLItem& item,
                                                           ZyMIDIControllers::Others otherControllers,
                                                           std::span<const int> keptControllers)
{
    m_effect->LoadSettings(item); // First, because only this can refuse the item.
    m_controllers.Load(item, otherControllers, keptControllers);
    ZyCurrentPreset preset = m_presets.GetCurrent();
    preset.LoadFromXml(item);
    m_presets.SetCurrent(preset);
}
