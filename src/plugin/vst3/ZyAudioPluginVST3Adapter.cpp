#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"

#include "core/ZyGuard.h"
#include "core/text/ZyShorten.h"
#include "plugin/vst3/ZyVst3EditorView.h"
#include "plugin/vst3/ZyVst3Guard.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>

#include <pluginterfaces/base/ibstream.h>
#include <pluginterfaces/vst/ivsthostapplication.h>
#include <pluginterfaces/vst/ivstmidicontrollers.h>
#include <pluginterfaces/vst/ivstparameterchanges.h>
#include <pluginterfaces/vst/ivstprocesscontext.h>
#include <pluginterfaces/vst/ivstunits.h>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace
{
using ChannelTable = ZyAudioRoad::ChannelTable<float>;

void CopyText(const ZyString& text, String128 buffer)
{
    const ZyString fitting = ZyCut(text, 127);
    std::copy_n(fitting.GetData(), fitting.GetLength() + 1, buffer);
}

ChannelTable Spread(const AudioBusBuffers* buses, int32 busCount, int groupCount)
{
    ChannelTable table{};
    for (int32 bus = 0; buses && bus < std::min({busCount, groupCount, ZyAudioRoad::mostGroups}); ++bus)
        if (buses[bus].channelBuffers32)
            std::copy_n(buses[bus].channelBuffers32, std::clamp(buses[bus].numChannels, 0, ZyAudioRoad::channelStride),
                        &table[static_cast<std::size_t>(bus * ZyAudioRoad::channelStride)]);
    return table;
}

/// Tells the host which channels hold nothing but zeros, so that what follows may rest.
void MarkSilence(AudioBusBuffers& bus, int32 samples)
{
    bus.silenceFlags = 0;
    for (int32 channel = 0; bus.channelBuffers32 && channel < std::min(bus.numChannels, 64); ++channel)
    {
        const float* const buffer = bus.channelBuffers32[channel];
        if (buffer && std::all_of(buffer, buffer + samples, [](float sample) { return sample == 0; }))
            bus.silenceFlags |= static_cast<uint64>(1) << channel;
    }
}

bool IsController(ParamID id)
{
    constexpr ParamID first = ZyAudioPluginVST3Adapter::firstControllerID;
    return id >= first && id < first + ZyAudioPluginVST3Adapter::controllerCount;
}

/// What MIDI controllers do in a block, in the order of its time. Hosts bring each controller for itself, as a
/// parameter.
class ControllerMoves
{
public:
    struct Move
    {
        IParamValueQueue* queue; ///< Null when it has no more.
        int32 next;
        int32 offset;
        ParamValue value;
    };

    explicit ControllerMoves(IParameterChanges* changes)
    {
        const int32 count = changes ? changes->getParameterCount() : 0;
        for (int32 index = 0; index < count && m_count < m_moves.size(); ++index)
            if (IParamValueQueue* const queue = changes->getParameterData(index);
                queue && IsController(queue->getParameterId()))
                m_moves[m_count++] = FindNext({queue, 0, 0, 0});
    }

    /// The first one that is left, unless it comes later than that.
    std::optional<Move> TakeNext(int32 latest)
    {
        Move* first = nullptr;
        for (Move& move : std::span(m_moves).first(m_count))
            if (move.queue && move.offset <= latest && (!first || move.offset < first->offset))
                first = &move;
        if (!first)
            return {};
        return std::exchange(*first, FindNext(*first));
    }

private:
    static Move FindNext(Move move)
    {
        const bool hasMore = move.next < move.queue->getPointCount() &&
                             move.queue->getPoint(move.next++, move.offset, move.value) == kResultOk;
        if (!hasMore)
            move.queue = nullptr;
        return move;
    }

    std::array<Move, ZyAudioPluginVST3Adapter::controllerCount> m_moves; ///< The next one of each that moves.
    std::size_t m_count = 0;
};

bool IsArdour(FUnknown* context)
{
    String128 name{};
    const FUnknownPtr<IHostApplication> host(context);
    return host && host->getName(name) == kResultOk && ZyString(name) == "Ardour";
}

/// As Qtractor does.
bool KnowsOnlyEdits(IComponentHandler& host) { return !FUnknownPtr<IComponentHandler2>(&host); }

/// Streams may deliver less than they are asked for; only nothing at all is the end.
std::vector<std::byte> ReadAll(IBStream& stream)
{
    constexpr std::size_t mostBytes = 256 << 20;
    std::vector<std::byte> bytes;
    std::array<std::byte, 1024> buffer;
    while (bytes.size() < mostBytes)
    {
        int32 count = 0;
        stream.read(buffer.data(), buffer.size(), &count);
        if (count <= 0)
            break;
        bytes.insert(bytes.end(), buffer.begin(), buffer.begin() + std::min<int32>(count, buffer.size()));
    }
    return bytes;
}

bool WriteAll(IBStream& stream, std::span<std::byte> bytes)
{
    while (!bytes.empty())
    {
        int32 count = static_cast<int32>(bytes.size());
        if (stream.write(bytes.data(), count, &count) != kResultOk || count <= 0)
            return false;
        bytes = bytes.subspan(std::min(bytes.size(), static_cast<std::size_t>(count)));
    }
    return true;
}
} // namespace

ZyAudioPluginVST3Adapter::ZyAudioPluginVST3Adapter(std::shared_ptr<ZyAudioPlugin> plugin)
    : m_arrangements{SpeakerArr::kStereo, SpeakerArr::kStereo},
      m_plugin(std::move(plugin)),
      m_latencyErrand("ZyAudioPluginVST3Adapter::ReportLatency", [this] {
          if (!m_isFollowing) // Else the editor's timer comes at once, and on the host's own thread.
              TellLatency(*m_handler);
      })
{
    m_plugin->SetHostAdapter(this);
}

ZyAudioPluginVST3Adapter::~ZyAudioPluginVST3Adapter() { m_plugin->SetHostAdapter(nullptr); }

tresult PLUGIN_API ZyAudioPluginVST3Adapter::queryInterface(const TUID id, void** object)
{
    if (!object)
        return kInvalidArgument;
    QUERY_INTERFACE(id, object, FUnknown::iid, IComponent)
    QUERY_INTERFACE(id, object, IPluginBase::iid, IComponent)
    QUERY_INTERFACE(id, object, IComponent::iid, IComponent)
    QUERY_INTERFACE(id, object, IAudioProcessor::iid, IAudioProcessor)
    QUERY_INTERFACE(id, object, IProcessContextRequirements::iid, IProcessContextRequirements)
    QUERY_INTERFACE(id, object, IEditController::iid, IEditController)
    QUERY_INTERFACE(id, object, IMidiMapping::iid, IMidiMapping)
    QUERY_INTERFACE(id, object, IConnectionPoint::iid, IConnectionPoint)
    *object = nullptr;
    return kNoInterface;
}

uint32 PLUGIN_API ZyAudioPluginVST3Adapter::addRef() { return ++m_references; }

uint32 PLUGIN_API ZyAudioPluginVST3Adapter::release()
{
    const uint32 left = --m_references;
    if (left == 0)
        delete this;
    return left;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::initialize(FUnknown* context)
{
    if (m_initialized)
        return kResultOk;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::initialize", [&] {
        const ZyHostNotices::HostCall call(m_notices);
        m_isArdour = m_hostCountsBars = IsArdour(context);
        m_arrangements.fill(SpeakerArr::kStereo);
        m_sideChain = 0;
        m_plugin->SetHostChannelCounts(2, 2);
        m_plugin->SetHostSampleRate(44100);
        m_plugin->InitProcessing();
        m_initialized = true;
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::terminate()
{
    m_initialized = false;
    SetHandler(nullptr);
    m_peer = nullptr;
    return kResultOk;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setState(IBStream* stream)
{
    if (!stream)
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::setState", [&]() -> tresult {
        {
            const ZyHostNotices::HostCall call(m_notices);
            if (!m_plugin->LoadState(ReadAll(*stream)))
                return kResultFalse;
        }
        m_notices.DropEdits();
        ++m_changes;
        // Qtractor would else keep the values of a new instance, and go back to them when the user undoes an edit.
        // Others look by themselves, and Ardour would wait for the lock that it holds.
        if (const IPtr<IComponentHandler> handler = m_handler; handler && KnowsOnlyEdits(*handler))
            handler->restartComponent(kParamValuesChanged);
        TellLatencySoon();
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getState(IBStream* stream)
{
    if (!stream)
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::getState", [&] {
        ApplyWaitingValues();
        std::vector<std::byte> state = m_plugin->StoreState();
        return !state.empty() && WriteAll(*stream, state) ? kResultOk : kResultFalse;
    });
}

int ZyAudioPluginVST3Adapter::GetGroupCount(BusDirection direction) const
{
    return direction == kInput ? m_plugin->GetInputGroupCount() : m_plugin->GetOutputGroupCount();
}

int32 PLUGIN_API ZyAudioPluginVST3Adapter::getBusCount(MediaType type, BusDirection direction)
{
    if (!m_initialized || (direction != kInput && direction != kOutput))
        return 0;
    if (type == kEvent)
        return direction == kInput ? m_plugin->ReceivesMIDI() : m_plugin->SendsMIDI();
    return type == kAudio ? GetGroupCount(direction) : 0;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getBusInfo(MediaType type, BusDirection direction, int32 index,
                                                        BusInfo& info)
{
    const int32 count = getBusCount(type, direction);
    if (index < 0 || index >= count)
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::getBusInfo", [&]() -> tresult {
        const bool isSidechain = type == kAudio && direction == kInput && index > 0;
        info.mediaType = type;
        info.direction = direction;
        info.busType = isSidechain ? kAux : kMain;
        info.flags = isSidechain ? 0 : BusInfo::kDefaultActive;
        if (type == kEvent)
        {
            info.channelCount = 16;
            CopyText(direction == kInput ? "Midi In" : "Midi Out", info.name);
            return kResultOk;
        }
        info.channelCount = SpeakerArr::getChannelCount(GetArrangement(direction, index));
        ZyString name = isSidechain ? "Sidechain" : direction == kInput ? "Stereo In" : "Stereo Out";
        if (isSidechain ? count > 2 : direction == kOutput && count > 1)
            name += " " + std::to_string(isSidechain ? index : index + 1);
        CopyText(name, info.name);
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::activateBus(MediaType type, BusDirection direction, int32 index, TBool)
{
    return index >= 0 && index < getBusCount(type, direction) ? kResultOk : kInvalidArgument;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setActive(TBool state)
{
    m_plugin->SetOffline(false);
    m_isActive = state;
    if (!state)
    {
        m_plugin->EndProcessing();
        return kResultOk;
    }
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::setActive", [&]() -> tresult {
        const ZyHostNotices::HostCall call(m_notices);
        m_plugin->InitProcessing();
        m_notices.TakeLatencyChange(); // The host asks for the latency after this call anyway.
        return kResultOk;
    });
}

/// Hosts may silence a plug-in with this alone.
tresult PLUGIN_API ZyAudioPluginVST3Adapter::setProcessing(TBool state)
{
    if (!state)
        m_plugin->EndProcessing();
    return kNotImplemented;
}

SpeakerArrangement ZyAudioPluginVST3Adapter::ChooseArrangement(std::span<const SpeakerArrangement> wanted,
                                                               SpeakerArrangement current) const
{
    const int most = m_plugin->GetChannelsPerGroup();
    const bool fits = std::ranges::all_of(
        wanted, [most](SpeakerArrangement each) { return SpeakerArr::getChannelCount(each) <= most; });
    if (!fits)
        return most == 1 ? SpeakerArr::kMono : most == 2 ? SpeakerArr::kStereo : SpeakerArr::k80Music;
    return wanted.empty() ? current : wanted.front();
}

SpeakerArrangement ZyAudioPluginVST3Adapter::GetArrangement(BusDirection direction, int32 bus) const
{
    const SpeakerArrangement sideChain = direction == kInput && bus > 0 ? m_sideChain.load() : 0;
    return sideChain ? sideChain : m_arrangements[static_cast<std::size_t>(direction)];
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setBusArrangements(SpeakerArrangement* inputs, int32 inputCount,
                                                                SpeakerArrangement* outputs, int32 outputCount)
{
    if (inputCount < 0 || outputCount < 0 || (inputCount && !inputs) || (outputCount && !outputs))
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::setBusArrangements", [&]() -> tresult {
        const ZyHostNotices::HostCall call(m_notices);
        const std::array wanted{std::span(inputs, static_cast<std::size_t>(inputCount)),
                                std::span(outputs, static_cast<std::size_t>(outputCount))};
        const bool hasSideChain =
            inputCount > 1 && SpeakerArr::getChannelCount(inputs[1]) <= m_plugin->GetChannelsPerGroup();
        m_sideChain = hasSideChain ? inputs[1] : 0;
        bool accepted = true;
        for (const BusDirection direction : {kInput, kOutput})
        {
            const auto side = static_cast<std::size_t>(direction);
            const SpeakerArrangement chosen = ChooseArrangement(wanted[side], m_arrangements[side]);
            m_arrangements[side] = chosen;
            accepted = accepted && static_cast<int32>(wanted[side].size()) <= getBusCount(kAudio, direction);
            for (int32 bus = 0; accepted && bus < static_cast<int32>(wanted[side].size()); ++bus)
                accepted = wanted[side][static_cast<std::size_t>(bus)] == GetArrangement(direction, bus);
        }
        m_plugin->SetHostChannelCounts(SpeakerArr::getChannelCount(m_arrangements[0]),
                                       SpeakerArr::getChannelCount(m_arrangements[1]));
        TellLatencySoon();
        return accepted ? kResultTrue : kResultFalse;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getBusArrangement(BusDirection direction, int32 index,
                                                               SpeakerArrangement& arrangement)
{
    if (index < 0 || index >= getBusCount(kAudio, direction))
        return kInvalidArgument;
    arrangement = GetArrangement(direction, index);
    return kResultOk;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::canProcessSampleSize(int32 size)
{
    return size == kSample32 ? kResultTrue : kResultFalse;
}

uint32 PLUGIN_API ZyAudioPluginVST3Adapter::getLatencySamples()
{
    return static_cast<uint32>(m_plugin->GetTotalLatency());
}

uint32 PLUGIN_API ZyAudioPluginVST3Adapter::getTailSamples()
{
    const int tail = m_plugin->GetTailSize();
    return tail < 0 ? kInfiniteTail : static_cast<uint32>(tail);
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setupProcessing(ProcessSetup& setup)
{
    if (canProcessSampleSize(setup.symbolicSampleSize) != kResultTrue)
        return kResultFalse;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::setupProcessing", [&]() -> tresult {
        const ZyHostNotices::HostCall call(m_notices);
        m_isSetUpOffline = setup.processMode == kOffline;
        if (setup.sampleRate > 100)
        {
            m_plugin->SetHostSampleRate(std::floor(setup.sampleRate + 0.5));
            m_plugin->InitProcessing();
            TellLatencySoon();
        }
        return kResultOk;
    });
}

uint32 PLUGIN_API ZyAudioPluginVST3Adapter::getProcessContextRequirements()
{
    return m_plugin->WantsTransport() ? kNeedContinousTimeSamples | kNeedProjectTimeMusic | kNeedBarPositionMusic |
                                            kNeedCycleMusic | kNeedTempo | kNeedTimeSignature | kNeedTransportState
                                      : 0;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::process(ProcessData& data)
{
    if (data.numSamples > 0 && data.symbolicSampleSize != kSample32)
        return kResultFalse;
    m_callsSinceBlock = 0;
    m_outputEvents = data.outputEvents; // Also what is played in answer to MIDI goes there.
    ZyGuard("ZyAudioPluginVST3Adapter::process", [&] {
        m_plugin->SetOffline(m_isSetUpOffline || data.processMode == kOffline);
        if (data.processContext && m_plugin->WantsTransport())
            TakeTransport(*data.processContext);
        if (data.inputParameterChanges)
            ApplyParameterChanges(*data.inputParameterChanges);
        TakeMIDI(data.inputParameterChanges, data.inputEvents);
        if (data.numSamples > 0)
        {
            TakeSamplePosition(data.processContext);
            ProcessAudio(data);
        }
    });
    m_outputEvents = nullptr;
    return kResultOk;
}

void ZyAudioPluginVST3Adapter::TakeTransport(const ProcessContext& context)
{
    ZyTransport& transport = m_plugin->GetTransport();
    if (context.state & ProcessContext::kProjectTimeMusicValid)
        transport.songPosition = context.projectTimeMusic;
    if (context.state & ProcessContext::kTempoValid)
        transport.tempo = context.tempo;
    if (context.state & ProcessContext::kTimeSigValid)
    {
        transport.numerator = context.timeSigNumerator;
        transport.denominator = context.timeSigDenominator;
    }
    if (context.state & ProcessContext::kBarPositionValid)
        transport.SetBarStart(FindBarStart(context));
    if (context.state & ProcessContext::kCycleActive && context.state & ProcessContext::kCycleValid)
        transport.SetCycle(context.cycleStartMusic, context.cycleEndMusic);
    else
        transport.ClearCycle();
    transport.SetPlaying(context.state & ProcessContext::kPlaying);
}

/// While the song stands, hosts may still count the samples. Where they repeat its position, they count nothing.
void ZyAudioPluginVST3Adapter::TakeSamplePosition(const ProcessContext* context)
{
    if (!m_plugin->WantsTransport())
        return;
    double position = std::numeric_limits<double>::quiet_NaN();
    if (context && context->state & ProcessContext::kPlaying)
        position = static_cast<double>(context->projectTimeSamples);
    else if (context && context->state & ProcessContext::kContTimeValid &&
             context->continousTimeSamples != context->projectTimeSamples)
        position = static_cast<double>(context->continousTimeSamples);
    m_plugin->GetTransport().SetSamplePosition(position);
}

/// Ardour, and hosts made of it, count the bars from one and give four quarter notes for each, however long they are.
/// Those with a name of their own show it by a bar that is yet to come. But others also name one for a moment, such as
/// after a jump, and the song's first one before its start.
double ZyAudioPluginVST3Adapter::FindBarStart(const ProcessContext& context)
{
    constexpr double rounding = 1e-3;
    if (!(context.state & ProcessContext::kProjectTimeMusicValid))
        return context.barPositionMusic;
    const double barLength = m_plugin->GetTransport().GetBarLength();
    const double barsBefore = std::floor(context.projectTimeMusic / barLength);
    const bool isAhead = context.barPositionMusic > context.projectTimeMusic + rounding;
    if (context.barPositionMusic != 4 * (barsBefore + 1))
        m_hostCountsBars = m_isArdour;
    else if (isAhead && barsBefore >= 0)
        m_hostCountsBars = true;
    return isAhead || m_hostCountsBars ? barsBefore * barLength : context.barPositionMusic;
}

void ZyAudioPluginVST3Adapter::ApplyParameterChanges(IParameterChanges& changes)
{
    const int32 count = changes.getParameterCount();
    for (int32 index = 0; index < count; ++index)
    {
        IParamValueQueue* const queue = changes.getParameterData(index);
        const int32 points = queue && !IsController(queue->getParameterId()) ? queue->getPointCount() : 0;
        int32 offset = 0;
        ParamValue value = 0;
        if (points > 0 && queue->getPoint(points - 1, offset, value) == kResultOk)
            ApplyParameterChange(queue->getParameterId(), value);
    }
    if (count > 0)
        ++m_changes;
}

void ZyAudioPluginVST3Adapter::ApplyParameterChange(ParamID id, double value)
{
    if (id == bypassID)
        m_plugin->SetBypass(value > 0.5);
    else if (id < firstControllerID)
        m_plugin->SetParameterFromHost(static_cast<int>(id), value);
}

/// Notes and controllers, each at its time: a pedal that is let go for a moment ends what it held.
void ZyAudioPluginVST3Adapter::TakeMIDI(IParameterChanges* changes, IEventList* events)
{
    ControllerMoves moves(changes);
    const auto moveControllers = [&](int32 latest) {
        while (const auto move = moves.TakeNext(latest))
            MoveController(move->queue->getParameterId() - firstControllerID, move->offset, move->value);
    };
    const int32 count = events ? events->getEventCount() : 0;
    for (int32 index = 0; index < count; ++index)
    {
        Event event{};
        if (events->getEvent(index, event) != kResultOk)
            continue;
        moveControllers(event.sampleOffset);
        TakeEvent(event);
    }
    moveControllers(std::numeric_limits<int32>::max());
}

void ZyAudioPluginVST3Adapter::MoveController(uint32 number, int32 offset, double value)
{
    const ZyMIDITime time = m_plugin->GetTime(offset);
    if (number == kPitchBend)
        m_plugin->ProcessPitchBend(time, 0, value * 2 - 1);
    else if (number == kAfterTouch)
        m_plugin->ProcessAftertouch(time, 0, ZyMIDIProcessor::wholeChannel, value);
    else
        m_plugin->ProcessMIDIController(time, 0, static_cast<int>(number), value);
    if (number == kCtrlSustainOnOff) // The pedals of all channels share this parameter.
        m_plugin->SetSustainOfAll(time, value >= 0.5);
}

void ZyAudioPluginVST3Adapter::TakeEvent(const Event& event)
{
    const ZyMIDITime time = m_plugin->GetTime(event.sampleOffset);
    if (event.type == Event::kNoteOnEvent)
        m_plugin->ProcessNotePerform(
            {time, event.noteOn.channel, event.noteOn.pitch, event.noteOn.velocity, /* on */ true});
    else if (event.type == Event::kNoteOffEvent)
        m_plugin->ProcessNotePerform(
            {time, event.noteOff.channel, event.noteOff.pitch, event.noteOff.velocity, /* on */ false});
    else if (event.type == Event::kDataEvent && event.data.bytes)
        m_plugin->ProcessMIDIEvent(event.sampleOffset, {event.data.bytes, event.data.size});
}

void ZyAudioPluginVST3Adapter::ProcessAudio(ProcessData& data)
{
    ChannelTable inputs = Spread(data.inputs, data.numInputs, GetGroupCount(kInput));
    if (const SpeakerArrangement sideChain = m_sideChain) // Ardour has more channels all the same, and they are silent.
        for (auto group = inputs.begin() + ZyAudioRoad::channelStride; group != inputs.end();
             group += ZyAudioRoad::channelStride)
            std::fill(group + SpeakerArr::getChannelCount(sideChain), group + ZyAudioRoad::channelStride, nullptr);
    const ChannelTable outputs = Spread(data.outputs, data.numOutputs, GetGroupCount(kOutput));
    m_plugin->ProcessAudio(inputs.data(), outputs.data(), data.numSamples);
    for (int32 bus = 0; data.outputs && bus < data.numOutputs; ++bus)
        MarkSilence(data.outputs[bus], data.numSamples);
}

void ZyAudioPluginVST3Adapter::GenerateMIDIEvent(int offset, std::span<const std::uint8_t, 3> bytes)
{
    const int status = bytes[0] & 0xF0;
    if (!m_outputEvents || (status != 0x80 && status != 0x90))
        return;
    const int16 channel = bytes[0] & 0x0F, pitch = bytes[1];
    const float velocity = static_cast<float>(bytes[2]) / 127;
    Event event{};
    event.sampleOffset = offset;
    if (status == 0x90)
    {
        event.type = Event::kNoteOnEvent;
        event.noteOn = {channel, pitch, /* tuning */ 0, velocity, /* length */ 0, /* noteId */ -1};
    }
    else
    {
        event.type = Event::kNoteOffEvent;
        event.noteOff = {channel, pitch, velocity, /* noteId */ -1, /* tuning */ 0};
    }
    m_outputEvents->addEvent(event);
}

bool ZyAudioPluginVST3Adapter::IsKnown(ParamID id)
{
    return id == bypassID || IsController(id) || id < static_cast<ParamID>(m_plugin->GetParameterCount());
}

int32 PLUGIN_API ZyAudioPluginVST3Adapter::getParameterCount()
{
    return m_initialized ? m_plugin->GetParameterCount() + 1 + controllerCount : 0;
}

/// What later versions of a plug-in have added comes last: Ardour, for one, keeps the automation of a project by the
/// places in this list.
ZyAudioPluginVST3Adapter::ParamID ZyAudioPluginVST3Adapter::GetListedID(int32 place) const
{
    const int32 bypass = m_plugin->GetParameterList().GetCountOfFirstVersion();
    const int32 firstController = bypass + 1, end = firstController + controllerCount;
    if (place == bypass)
        return bypassID;
    if (place >= firstController && place < end)
        return firstControllerID + static_cast<ParamID>(place - firstController);
    return static_cast<ParamID>(place < bypass ? place : place - end + bypass);
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getParameterInfo(int32 index, ParameterInfo& info)
{
    if (index < 0 || index >= getParameterCount())
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::getParameterInfo", [&]() -> tresult {
        info = {};
        info.id = GetListedID(index);
        info.unitId = kRootUnitId;
        if (info.id == bypassID)
        {
            CopyText("Bypass", info.title);
            info.stepCount = 1;
            info.flags = ParameterInfo::kCanAutomate | ParameterInfo::kIsBypass;
        }
        else if (info.id >= firstControllerID)
        {
            CopyText("Controller " + std::to_string(info.id - firstControllerID + 1), info.title);
        }
        else
        {
            const auto own = static_cast<int>(info.id);
            CopyText(m_plugin->GetParameterID(own), info.title);
            info.stepCount = m_plugin->GetParameterType(own) == ZyParameterType::Switch;
            info.defaultNormalizedValue = static_cast<float>(m_plugin->GetParameterDefaultValue(own));
            info.flags = ParameterInfo::kCanAutomate;
        }
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getParamStringByValue(ParamID id, ParamValue value, String128 text)
{
    if (!text || !IsKnown(id))
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::getParamStringByValue", [&]() -> tresult {
        if (id == bypassID)
            CopyText(value > 0.5 ? "On" : "Off", text);
        else if (id >= firstControllerID)
            CopyText(std::to_string(std::lround(std::clamp(value, 0.0, 1.0) * 127)), text);
        else
            CopyText(m_plugin->GetParameterValueNameFrom01(static_cast<int>(id), value), text);
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getParamValueByString(ParamID id, TChar* text, ParamValue& value)
{
    if (!text || !IsKnown(id))
        return kInvalidArgument;
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::getParamValueByString", [&]() -> tresult {
        const ZyString given = ZyString(text).Trim();
        if (id == bypassID)
        {
            if (given != "On" && given != "Off")
                return kResultFalse;
            value = given == "On";
        }
        else if (id >= firstControllerID)
        {
            const std::string digits = given.ToUTF8();
            int position = 0;
            if (std::from_chars(digits.data(), digits.data() + digits.size(), position).ec != std::errc())
                return kResultFalse;
            value = std::clamp(position, 0, 127) / 127.0;
        }
        else
        {
            const std::optional<double> typed = m_plugin->ParseParameterValueName(static_cast<int>(id), given);
            value = typed.value_or(value);
            return typed ? kResultOk : kResultFalse;
        }
        return kResultOk;
    });
}

double ZyAudioPluginVST3Adapter::GetPluginValue(ParamID id) const
{
    if (id == bypassID)
        return m_plugin->IsBypassed();
    return id < firstControllerID ? m_plugin->GetParameter(static_cast<int>(id)) : 0;
}

bool ZyAudioPluginVST3Adapter::IsWaiting(ParamID id, const ShownValue& shown) const
{
    return shown.before == GetPluginValue(id) && shown.changes == m_changes && !m_notices.HasEdit(static_cast<int>(id));
}

/// A host whose engine stands still sends no block: it would save its project without these values, and an editor would
/// not show an undo.
void ZyAudioPluginVST3Adapter::ApplyWaitingValues()
{
    // Held until all are set, since another thread may store the state right after.
    const std::lock_guard guard(m_shownLock);
    const auto isStored = [](const auto& shown) { return shown.first < firstControllerID || shown.first == bypassID; };
    std::vector<std::pair<ParamID, double>> waiting;
    for (const auto& shown : m_shown)
        if (isStored(shown) && IsWaiting(shown.first, shown.second))
            waiting.emplace_back(shown.first, shown.second.value);
    std::erase_if(m_shown, isStored); // Else the others would wait again once the user goes back to the value before.
    for (const auto& [id, value] : waiting)
        ApplyParameterChange(id, value);
}

ParamValue PLUGIN_API ZyAudioPluginVST3Adapter::getParamNormalized(ParamID id)
{
    return ZyGuard(
        "ZyAudioPluginVST3Adapter::getParamNormalized",
        [&]() -> ParamValue {
            DeliverNotices();
            const std::lock_guard guard(m_shownLock);
            const auto shown = m_shown.find(id);
            return shown != m_shown.end() && IsWaiting(id, shown->second) ? shown->second.value : GetPluginValue(id);
        },
        0);
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setParamNormalized(ParamID id, ParamValue value)
{
    return ZyVst3Guard("ZyAudioPluginVST3Adapter::setParamNormalized", [&]() -> tresult {
        if (!IsKnown(id))
            return kResultFalse;
        const std::lock_guard guard(m_shownLock);
        m_shown.insert_or_assign(id, ShownValue{std::clamp(value, 0.0, 1.0), GetPluginValue(id), m_changes});
        return kResultOk;
    });
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::setComponentHandler(IComponentHandler* handler)
{
    SetHandler(handler);
    return kResultOk;
}

/// Waits for a call to the handler before this one, which the host may delete right afterwards, or unload this library.
/// So a host hangs here if it lets that call wait for this very thread: to go on would end in a crash.
void ZyAudioPluginVST3Adapter::SetHandler(IComponentHandler* handler)
{
    m_latencyErrand.Stop();
    m_handler = handler;
    if (handler)
        m_latencyErrand.Start();
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::getMidiControllerAssignment(int32 bus, int16 channel,
                                                                         CtrlNumber controller, ParamID& id)
{
    if (bus < 0 || bus >= getBusCount(kEvent, kInput) || channel < 0 || channel >= 16 || controller < 0 ||
        controller >= controllerCount)
        return kResultFalse;
    id = firstControllerID + static_cast<ParamID>(controller);
    return kResultOk;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::connect(IConnectionPoint* other)
{
    if (!other)
        return kInvalidArgument;
    if (m_peer)
        return kResultFalse;
    m_peer = other;
    return kResultOk;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::disconnect(IConnectionPoint* other)
{
    if (!other || m_peer != other)
        return kResultFalse;
    m_peer = nullptr;
    return kResultOk;
}

tresult PLUGIN_API ZyAudioPluginVST3Adapter::notify(IMessage* message)
{
    return message ? kResultFalse : kInvalidArgument;
}

IPlugView* PLUGIN_API ZyAudioPluginVST3Adapter::createView(FIDString name)
{
    if (!name || std::string_view(name) != ViewType::kEditor)
        return nullptr;
    return ZyGuard("ZyAudioPluginVST3Adapter::createView", [&]() -> IPlugView* {
        if (!m_editor)
            m_editor = m_plugin->CreateEditor();
        return m_editor ? new ZyVst3EditorView(*this, *m_editor) : nullptr;
    });
}

void ZyAudioPluginVST3Adapter::SetFollowing(bool isFollowing)
{
    m_isFollowing = isFollowing;
    if (!isFollowing) // The timer may have left a new latency.
        m_latencyErrand.Request();
}

void ZyAudioPluginVST3Adapter::DeliverNotices()
{
    if (const IPtr<IComponentHandler> handler = m_handler)
        m_notices.Deliver([&] { return TellNext(*handler); });
}

void ZyAudioPluginVST3Adapter::FollowHost()
{
    if (const IPtr<IComponentHandler> handler = m_handler)
        m_notices.Deliver([&] { return TellNext(*handler) || TellLatency(*handler); });
    constexpr int longestBlock = 10; // In calls of the editor's timer.
    if (++m_callsSinceBlock <= longestBlock)
        return;
    m_callsSinceBlock = 0;
    ApplyWaitingValues();
}

/// Returns whether there was anything to tell.
bool ZyAudioPluginVST3Adapter::TellNext(IComponentHandler& handler)
{
    using StateChange = ZyHostNotices::StateChange;
    if (m_plugin->TellEdit(m_notices, [&](const auto& edit) { DeliverEdit(handler, edit); }))
        return true;
    const StateChange change = m_notices.TakeStateChange();
    if (change == StateChange::None)
        return false;
    if (!KnowsOnlyEdits(handler))
        FUnknownPtr<IComponentHandler2>(&handler)->setDirty(true);
    else if (change == StateChange::Untold) // It saves a project only after an edit. This one changes nothing.
        SendBypassAutomation(m_plugin->IsBypassed());
    return true;
}

void ZyAudioPluginVST3Adapter::DeliverEdit(IComponentHandler& handler, const ZyHostNotices::Edit& edit)
{
    const auto id = static_cast<ParamID>(edit.parameter);
    if (edit.begins)
        handler.beginEdit(id);
    if (edit.value)
    {
        {
            const std::lock_guard guard(m_shownLock);
            m_shown.erase(id);
        }
        handler.performEdit(id, *edit.value);
    }
    if (edit.ends)
        handler.endEdit(id);
}

/// The host's main loop is the right place for it, but we reach that only through an open editor. Inside of a call, the
/// host may hold the lock that it needs for this, as Ardour does while it loads a preset. So a worker goes, and holds
/// no lock that the host could wait for.
void ZyAudioPluginVST3Adapter::ReportLatency()
{
    m_notices.AddLatencyChange();
    if (!m_notices.IsInHostCall())
        m_latencyErrand.Request();
}

/// After what may have changed it inside of a call.
void ZyAudioPluginVST3Adapter::TellLatencySoon()
{
    if (m_isActive) // Else the host asks for it when it activates the plug-in.
        m_latencyErrand.Request();
}

bool ZyAudioPluginVST3Adapter::TellLatency(IComponentHandler& handler)
{
    const bool isNew = m_notices.TakeLatencyChange();
    if (isNew)
        handler.restartComponent(kLatencyChanged);
    return isNew;
}
