#include "plugin/vst2/ZyAudioPluginVSTAdapter.h"

#include "core/ZyGuard.h"
#include "core/text/ZyNameComparison.h"
#include "platform/ZySystem.h"

#include <algorithm>
#include <cstring>
#include <limits>

namespace Vst2
{
namespace
{
constexpr std::int32_t positionFlags = kVstPpqPosValid | kVstTempoValid | kVstBarsValid | kVstTimeSigValid;
constexpr std::int32_t transportFlags = positionFlags | kVstCyclePosValid | kVstTransportChanged |
                                        kVstTransportPlaying | kVstTransportCycleActive | kVstAutomationWriting |
                                        kVstAutomationReading;

/// Cuts what is too long for the host's buffer between two characters. Returns whether there is a buffer.
bool CopyText(const ZyString& text, void* buffer, std::size_t size)
{
    if (!buffer)
        return false;
    const std::string utf8 = text.ToUTF8();
    std::size_t length = std::min(utf8.size(), size - 1);
    while (length < utf8.size() && length > 0 && (utf8[length] & 0xC0) == 0x80)
        --length;
    std::memcpy(buffer, utf8.data(), length);
    static_cast<char*>(buffer)[length] = 0;
    return true;
}

/// Ardour, for one, reads names in the encoding of the locale, and doesn't load a plug-in with one that is none there.
/// Its exporter has no locale.
ZyString FitToLocale(const ZyString& name)
{
    if (ZyHasUTF8Locale())
        return name;
    std::u16string plain(name);
    for (char16_t& character : plain)
        if (character = ZyGetBaseLetter(character); character > 126)
            character = u'?';
    return plain;
}

void TakePosition(ZyTransport& transport, const VstTimeInfo& time)
{
    if (time.flags & kVstPpqPosValid)
        transport.songPosition = time.ppqPos;
    if (time.flags & kVstTempoValid)
        transport.tempo = time.tempo;
    if (time.flags & kVstTimeSigValid)
    {
        transport.numerator = time.timeSigNumerator;
        transport.denominator = time.timeSigDenominator;
    }
    if (time.flags & kVstBarsValid)
        transport.SetBarStart(time.barStartPos);
}
} // namespace

AEffect* ZyAudioPluginVSTAdapter::Create(DispatcherFunction host, std::shared_ptr<ZyAudioPlugin> plugin,
                                         const ZyProductIdentity& identity)
{
    return &(new ZyAudioPluginVSTAdapter(host, std::move(plugin), identity.code))->m_effect;
}

ZyAudioPluginVSTAdapter::ZyAudioPluginVSTAdapter(DispatcherFunction host, std::shared_ptr<ZyAudioPlugin> plugin,
                                                 std::string_view code)
    : m_host(host), m_plugin(std::move(plugin))
{
    const ZyHostNotices::HostCall call(m_notices);
    m_latencyErrand.Start();
    m_plugin->SetHostAdapter(this);
    m_editor = m_plugin->CreateEditor();
    m_effect.magic = kEffectMagic;
    m_effect.dispatcher = Dispatch;
    m_effect.setParameter = [](AEffect* effect, std::int32_t index, float value) {
        ZyGuard("ZyAudioPluginVSTAdapter::setParameter", [&] { From(effect).SetParameter(index, value); });
    };
    m_effect.getParameter = [](AEffect* effect, std::int32_t index) {
        return ZyGuard("ZyAudioPluginVSTAdapter::getParameter",
                       [&] { return static_cast<float>(From(effect).m_plugin->GetParameter(index)); });
    };
    m_effect.process = [](AEffect* effect, float** inputs, float** outputs, std::int32_t samples) {
        ZyGuard("ZyAudioPluginVSTAdapter::process", [&] { From(effect).Process(inputs, outputs, samples, false); });
    };
    m_effect.processReplacing = [](AEffect* effect, float** inputs, float** outputs, std::int32_t samples) {
        ZyGuard("ZyAudioPluginVSTAdapter::processReplacing",
                [&] { From(effect).Process(inputs, outputs, samples, true); });
    };
    m_effect.numParams = m_plugin->GetParameterCount();
    m_effect.ioRatio = 1;
    m_effect.object = this;
    m_effect.uniqueID = MakeCode(code[0], code[1], code[2], code[3]);
    m_effect.version = 1;
    DescribePorts();
    Resume();
    ReportLatency();
    DeliverNotices();
}

ZyAudioPluginVSTAdapter::~ZyAudioPluginVSTAdapter() { m_plugin->SetHostAdapter(nullptr); }

void ZyAudioPluginVSTAdapter::DescribePorts()
{
    const auto version = std::max<std::intptr_t>(1, CallHost(audioMasterVersion));
    if (version < 2300 && !m_plugin->GetInputPortNames().empty())
        m_plugin->ReducePortsToStereo();
    m_effect.numInputs = static_cast<std::int32_t>(m_plugin->GetInputPortNames().size());
    m_effect.numOutputs = static_cast<std::int32_t>(m_plugin->GetOutputPortNames().size());
    const bool isSynth = m_plugin->ReceivesMIDI() && m_effect.numInputs == 0;
    m_effect.flags = effFlagsCanReplacing | effFlagsProgramChunks | (isSynth ? effFlagsIsSynth : 0) |
                     (m_editor ? effFlagsHasEditor : 0);
    if (version < 100)
        m_effect.numInputs = std::max(m_effect.numInputs, 2);
}

std::intptr_t ZyAudioPluginVSTAdapter::Dispatch(AEffect* effect, std::int32_t opcode, std::int32_t index,
                                                std::intptr_t value, void* pointer, float option)
{
    if (opcode == effClose)
    {
        delete &From(effect);
        return 1;
    }
    return ZyGuard("ZyAudioPluginVSTAdapter::dispatcher", [&] {
        ZyAudioPluginVSTAdapter& adapter = From(effect);
        const bool isAudioThread = opcode == effProcessEvents || opcode == effStartProcess || opcode == effStopProcess;
        if (isAudioThread)
            return adapter.Answer(opcode, index, value, pointer, option);
        // Ardour opens editors on a thread of its own, and crashes there when it is told of an edit that it records.
        if (adapter.m_hostTimer.IsElsewhere())
        {
            const std::intptr_t answer = adapter.Answer(opcode, index, value, pointer, option);
            adapter.m_hostTimer.Start();
            return answer;
        }
        const ZyHostNotices::HostCall call(adapter.m_notices);
        const std::intptr_t answer = adapter.Answer(opcode, index, value, pointer, option);
        adapter.DeliverNotices();
        return answer;
    });
}

std::intptr_t ZyAudioPluginVSTAdapter::Answer(std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                              void* pointer, float option)
{
    switch (opcode)
    {
    case effGetProgramName:
        CopyText({}, pointer, kParameterTextSize); // There are none, but hosts show the buffer.
        return 0;
    case effGetParamLabel:
        CopyText(m_plugin->GetParameterUnitsName(index), pointer, kParameterTextSize);
        return 0;
    case effGetParamDisplay:
        CopyText({}, pointer, kParameterTextSize); // For an effect whose text fails.
        CopyText(m_plugin->GetParameterValueName(index), pointer, kParameterTextSize);
        return 0;
    case effGetParamName:
    {
        const ZyString title = m_plugin->GetParameterID(index);
        const bool fits = title.GetLength() < kParameterTextSize;
        CopyText(FitToLocale(fits ? title : m_plugin->GetParameterName(index)), pointer, kParameterTextSize);
        return 0;
    }
    case effSetSampleRate:
        SetSampleRate(option);
        return 0;
    case effMainsChanged:
        NoticeTrackWidth();
        m_pace.Restart();
        m_plugin->SetOffline(false);
        value ? Resume() : m_plugin->EndProcessing();
        return 0;
    case effEditGetRect:
        return GetEditorRect(pointer);
    case effEditOpen:
        return OpenEditor(pointer);
    case effEditClose:
        return CloseEditor();
    case effEditKeyDown:
    case effEditKeyUp:
        return PressEditorKey(index, value, opcode == effEditKeyDown);
    case effGetChunk:
        return GetChunk(pointer);
    case effSetChunk:
        return pointer && value >= 0 &&
               SetChunk({static_cast<const std::byte*>(pointer), static_cast<std::size_t>(value)});
    case effProcessEvents:
        return ProcessEvents(static_cast<const VstEvents*>(pointer));
    case effCanBeAutomated:
        return 1;
    case effGetInputProperties:
        return DescribePin(m_plugin->GetInputPortNames(), index, pointer);
    case effGetOutputProperties:
        return DescribePin(m_plugin->GetOutputPortNames(), index, pointer);
    case effSetSpeakerArrangement:
        return SetSpeakerArrangement(reinterpret_cast<const VstSpeakerArrangement*>(value),
                                     static_cast<const VstSpeakerArrangement*>(pointer));
    case effGetSpeakerArrangement:
        for (void* const place : {reinterpret_cast<void*>(value), pointer})
            if (place)
                *static_cast<VstSpeakerArrangement**>(place) = nullptr;
        return 0;
    case effGetEffectName:
        return CopyText(m_plugin->GetName(), pointer, kEffectNameSize);
    case effGetVendorString:
        return CopyText(m_plugin->GetMakerName(), pointer, kVendorStringSize);
    case effGetProductString:
        return CopyText(m_plugin->GetName(), pointer, kProductStringSize);
    case effCanDo:
        return pointer ? CanDo(static_cast<const char*>(pointer)) : 0;
    case effGetVstVersion:
        return kVstVersion;
    default:
        return 0;
    }
}

void ZyAudioPluginVSTAdapter::Resume()
{
    if (m_plugin->ReceivesMIDI())
        CallHost(audioMasterWantMidi, 0, 1);
    m_plugin->InitProcessing();
}

void ZyAudioPluginVSTAdapter::SetSampleRate(float rate)
{
    if (!(rate > 100))
        return;
    m_plugin->SetHostSampleRate(rate);
    m_plugin->InitProcessing();
}

bool ZyAudioPluginVSTAdapter::DescribePin(const std::vector<ZyString>& names, std::int32_t index, void* record) const
{
    if (!record || index < 0 || static_cast<std::size_t>(index) >= names.size())
        return false;
    auto& pin = *static_cast<VstPinProperties*>(record);
    CopyText(names[static_cast<std::size_t>(index)], pin.label, sizeof pin.label);
    switch (m_plugin->GetChannelsPerGroup())
    {
    case 1:
        pin.flags = kVstPinIsActive;
        pin.arrangementType = kSpeakerArrMono;
        break;
    case 2:
        pin.flags = kVstPinIsActive | kVstPinIsStereo;
        pin.arrangementType = kSpeakerArrStereo;
        break;
    default:
        pin.flags = kVstPinIsActive | kVstPinUseSpeaker;
        pin.arrangementType = kSpeakerArr80Music;
    }
    return true;
}

bool ZyAudioPluginVSTAdapter::SetSpeakerArrangement(const VstSpeakerArrangement* input,
                                                    const VstSpeakerArrangement* output)
{
    const auto fits = [](const VstSpeakerArrangement* wanted, const std::vector<ZyString>& ports) {
        return !wanted || (wanted->numChannels >= 0 && static_cast<std::size_t>(wanted->numChannels) <= ports.size());
    };
    if (!fits(input, m_plugin->GetInputPortNames()) || !fits(output, m_plugin->GetOutputPortNames()))
        return false;
    const int most = m_plugin->GetChannelsPerGroup();
    const int inputs = m_plugin->GetInputGroupCount() == 0 ? 0 : input ? std::min(input->numChannels, most) : -1;
    const int outputs = output ? std::clamp(output->numChannels, 1, most) : 1;
    m_plugin->SetHostChannelCounts(inputs, outputs);
    return true;
}

std::intptr_t ZyAudioPluginVSTAdapter::CanDo(std::string_view ability) const
{
    for (const char* const name : {"VstEvents", "VstEvent", "VstMidiEvents", "VstMidiEvent"})
    {
        if (ability == std::string("receive") + name)
            return m_plugin->ReceivesMIDI() ? 1 : -1;
        if (ability == std::string("send") + name)
            return m_plugin->SendsMIDI() ? 1 : -1;
    }
    for (const char* const name : {"plugAsChannelInsert", "canMono", "plugAsSend", "receiveVstTimeInfo"})
        if (ability == name)
            return 1;
    return ability == "bypass" ? -1 : 0;
}

std::intptr_t ZyAudioPluginVSTAdapter::GetChunk(void* pointer)
{
    std::vector<std::byte> state = m_plugin->StoreState();
    if (!pointer || state.empty())
        return 0;
    m_chunk = std::move(state);
    *static_cast<void**>(pointer) = m_chunk.data();
    return static_cast<std::intptr_t>(m_chunk.size());
}

bool ZyAudioPluginVSTAdapter::SetChunk(std::span<const std::byte> chunk)
{
    if (!m_plugin->LoadState(chunk))
        return false;
    m_notices.DropEdits();
    return true;
}

std::intptr_t ZyAudioPluginVSTAdapter::ProcessEvents(const VstEvents* events)
{
    if (!events || events->numEvents <= 0)
        return 1;
    const auto* const time = reinterpret_cast<const VstTimeInfo*>(CallHost(audioMasterGetTime, 0, positionFlags));
    if (time)
        TakePosition(m_plugin->GetTransport(), *time);
    NoticeRendering();
    const std::span pointers(reinterpret_cast<const VstEvent* const*>(events + 1),
                             static_cast<std::size_t>(events->numEvents));
    for (const VstEvent* const event : pointers)
    {
        if (!event || event->type != kVstMidiType)
            continue;
        const auto& midi = *reinterpret_cast<const VstMidiEvent*>(event);
        m_plugin->ProcessMIDIEvent(event->deltaFrames, std::span(midi.midiData).first<3>());
    }
    return 1;
}

void ZyAudioPluginVSTAdapter::SetParameter(std::int32_t index, float value)
{
    NoticeRendering();
    m_plugin->SetParameterFromHost(index, value);
}

std::intptr_t ZyAudioPluginVSTAdapter::GetEditorRect(void* pointer)
{
    if (!m_editor || !pointer)
        return 0;
    const ZyHostSize size = m_editor->GetSize();
    m_editorRect = {0, 0, static_cast<std::int16_t>(size.height), static_cast<std::int16_t>(size.width)};
    *static_cast<ERect**>(pointer) = &m_editorRect;
    return 1;
}

std::intptr_t ZyAudioPluginVSTAdapter::OpenEditor(void* hostWindow)
{
    if (!m_editor || !hostWindow)
        return 0;
    m_editor->Open(reinterpret_cast<std::uintptr_t>(hostWindow));
    m_isEditorOpen = true;
    m_hostTimer.Start();
    return 1;
}

std::intptr_t ZyAudioPluginVSTAdapter::CloseEditor()
{
    m_isEditorOpen = false;
    if (m_editor)
        m_editor->Close();
    m_notices.TakeEditorSize(); // It is closed, whatever it still wanted.
    return 0;
}

void ZyAudioPluginVSTAdapter::ComeFromMainLoop()
{
    ZyGuard("ZyAudioPluginVSTAdapter::ComeFromMainLoop", [this] {
        const ZyHostNotices::HostCall call(m_notices);
        DeliverNotices();
    });
    if (m_isEditorOpen)
        m_hostTimer.Start();
}

std::intptr_t ZyAudioPluginVSTAdapter::PressEditorKey(std::int32_t character, std::intptr_t code, bool isDown)
{
    return m_editor && m_editor->ProcessKey({static_cast<char32_t>(character), static_cast<int>(code), isDown});
}

void ZyAudioPluginVSTAdapter::Process(float** inputs, float** outputs, std::int32_t samples, bool replacing)
{
    if (samples <= 0 || !outputs)
        return;
    m_pace.AddBlock(ZyBlockPace::Seconds(samples / m_plugin->GetSampleRate()));
    m_plugin->SetOffline(IsRenderingOffline());
    FetchTransport();
    NoticeTrackWidth();

    using ChannelTable = ZyAudioRoad::ChannelTable<float>;
    const int channels = m_plugin->GetChannelsPerGroup();
    const auto spread = [channels](float** from, std::size_t ports) {
        ChannelTable table{};
        const int count = from ? static_cast<int>(ports) : 0;
        for (int port = 0; port < count; ++port)
            table.at(port / channels * ZyAudioRoad::channelStride + port % channels) = from[port];
        return table;
    };
    ChannelTable inputTable = spread(inputs, m_plugin->GetInputPortNames().size());
    for (int group = 1; group < m_plugin->GetInputGroupCount(); ++group)
    {
        const int count = CountConnectedInputs(group); // What the host gives for the others is silence.
        for (int channel = count; count > 0 && channel < channels; ++channel)
            inputTable.at(group * ZyAudioRoad::channelStride + channel) = nullptr;
    }
    const ChannelTable outputTable = spread(outputs, m_plugin->GetOutputPortNames().size());
    m_plugin->ProcessAudio(inputTable.data(), outputTable.data(), samples, replacing);
    SendMIDIOutput();
}

/// Up to the last one. Hosts that can't tell connect all.
int ZyAudioPluginVSTAdapter::CountConnectedInputs(int group)
{
    const int channels = m_plugin->GetChannelsPerGroup();
    int count = channels;
    while (count > 0 && CallHost(audioMasterPinConnected, group * channels + count - 1) != 0)
        --count;
    return count;
}

/// On a mono track, Ardour connects one input, and says so only when it is asked. It connects none yet while it loads a
/// project, and calls for nothing when the track becomes stereo between two blocks.
void ZyAudioPluginVSTAdapter::NoticeTrackWidth()
{
    if (m_plugin->GetInputGroupCount() == 0)
        return;
    if (const int count = CountConnectedInputs(0); count > 0)
        m_plugin->SetConnectedInputs(count < m_plugin->GetChannelsPerGroup() ? count : -1);
}

/// Ardour, for one, doesn't say how it renders.
bool ZyAudioPluginVSTAdapter::IsRenderingOffline()
{
    const std::intptr_t level = CallHost(audioMasterGetCurrentProcessLevel);
    return level == kVstProcessLevelOffline || (level == kVstProcessLevelUnknown && m_pace.IsFarAhead());
}

/// The host may bring the first values and notes before the first block.
void ZyAudioPluginVSTAdapter::NoticeRendering()
{
    if (IsRenderingOffline())
        m_plugin->SetOffline(true);
}

void ZyAudioPluginVSTAdapter::FetchTransport()
{
    if (!m_plugin->WantsTransport())
        return;
    const auto* const time = reinterpret_cast<const VstTimeInfo*>(CallHost(audioMasterGetTime, 0, transportFlags));
    ZyTransport& transport = m_plugin->GetTransport();
    const bool isPlaying = time && time->flags & kVstTransportPlaying;
    transport.SetSamplePosition(isPlaying ? time->samplePos : std::numeric_limits<double>::quiet_NaN());
    if (!time)
        return;
    TakePosition(transport, *time);
    if (time->flags & kVstCyclePosValid)
        transport.SetCycle(time->cycleStartPos, time->cycleEndPos);
    else
        transport.ClearCycle();
    transport.SetPlaying(isPlaying);
    if (transport.HasPlayingChanged() && !transport.IsPlaying())
        m_pace.Restart();
}

void ZyAudioPluginVSTAdapter::GenerateMIDIEvent(int offset, std::span<const std::uint8_t, 3> bytes)
{
    MIDIOutput& output = m_midiOutput;
    if (output.head.numEvents == static_cast<std::int32_t>(output.events.size()))
        SendMIDIOutput();
    const auto index = static_cast<std::size_t>(output.head.numEvents++);
    VstMidiEvent& event = output.events[index];
    event = {};
    event.event = {kVstMidiType, sizeof event, offset, 0};
    std::ranges::copy(bytes, event.midiData);
    output.pointers[index] = &event;
}

void ZyAudioPluginVSTAdapter::SendMIDIOutput()
{
    if (m_midiOutput.head.numEvents == 0)
        return;
    CallHost(audioMasterProcessEvents, 0, 0, &m_midiOutput.head);
    m_midiOutput.head.numEvents = 0;
}

std::intptr_t ZyAudioPluginVSTAdapter::CallHost(HostOpcode opcode, std::int32_t index, std::intptr_t value,
                                                void* pointer, float option)
{
    return m_host(&m_effect, opcode, index, value, pointer, option);
}

/// Qtractor saves only a project that it takes for changed, and believes nothing but an edit. Others might record one.
void ZyAudioPluginVSTAdapter::DeliverStateChange(bool isToldByEdit)
{
    CallHost(audioMasterUpdateDisplay);
    if (isToldByEdit) // Its undo would get another step, which changes nothing.
        return;
    std::array<char, 256> host{};
    CallHost(audioMasterGetProductString, 0, 0, host.data());
    if (std::string_view(host.data(), host.size()).starts_with("Qtractor") && m_plugin->GetParameterCount() > 0)
        m_notices.AddEdit(0, m_plugin->GetParameter(0));
}

/// Returns whether there was anything to tell.
bool ZyAudioPluginVSTAdapter::TellNext()
{
    using StateChange = ZyHostNotices::StateChange;
    if (m_plugin->TellEdit(m_notices, [this](const auto& edit) { DeliverEdit(edit); }) || TellLatency())
        return true;
    if (const StateChange change = m_notices.TakeStateChange(); change != StateChange::None)
        DeliverStateChange(change == StateChange::ToldByEdit);
    else if (const auto size = m_notices.TakeEditorSize())
    {
        if (CallHost(audioMasterSizeWindow, size->width, size->height))
            m_editor->SetSize(*size);
    }
    else
        return false;
    return true;
}

/// The host may look at the number with each block, or only when it is told. Without an open editor it may not call for
/// long, so a worker goes to it.
void ZyAudioPluginVSTAdapter::ReportLatency()
{
    std::atomic_ref(m_effect.initialDelay) = m_plugin->GetTotalLatency();
    m_notices.AddLatencyChange();
    if (!m_notices.IsInHostCall())
        m_latencyErrand.Request();
}

bool ZyAudioPluginVSTAdapter::TellLatency()
{
    const bool isNew = m_notices.TakeLatencyChange();
    if (isNew)
        CallHost(audioMasterIOChanged);
    return isNew;
}

void ZyAudioPluginVSTAdapter::DeliverEdit(const ZyHostNotices::Edit& edit)
{
    if (edit.begins)
        CallHost(audioMasterBeginEdit, edit.parameter);
    if (edit.value)
        CallHost(audioMasterAutomate, edit.parameter, 0, nullptr, static_cast<float>(*edit.value));
    if (edit.ends)
        CallHost(audioMasterEndEdit, edit.parameter);
}
} // namespace Vst2
