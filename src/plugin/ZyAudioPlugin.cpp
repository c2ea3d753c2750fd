#include "plugin/ZyAudioPlugin.h"

#include "core/ZyException.h"
#include "core/ZyGuardAndReport.h"
#include "dsp/ZyFlushToZero.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"
#include "parameters/ZyParameter.h"
#include "plugin/ZyEditor.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace
{
/// How long a parameter glides that a note has moved, in glide steps. None glides shorter, unless the block is.
constexpr int noteGlide = 8;

/// And one that MIDI controllers move, in seconds.
constexpr double controllerGlide = 0.05;

/// In which a host that renders sends its next block, and one that is told a new latency has taken it.
constexpr std::chrono::seconds longestWait{2};
} // namespace

ZyAudioPlugin::ZyAudioPlugin() { PrepareRoad(); }

ZyAudioPlugin::~ZyAudioPlugin() = default;

void ZyAudioPlugin::SetHostAdapter(ZyAudioPluginAdapter* adapter)
{
    if (!adapter)
    {
        m_shared.Stop();
        m_renderingEnd.Stop();
        m_renewal.Stop();
    }
    m_hostAdapter = adapter;
    if (adapter)
    {
        m_renewal.Start();
        m_renderingEnd.Start();
        m_shared.Start();
    }
}

void ZyAudioPlugin::ReducePortsToStereo()
{
    {
        const std::lock_guard guard(m_lock);
        const auto inputs = std::min<std::size_t>(m_inputPortNames.size(), GetInputGroupCount() * 2u);
        m_inputPortNames.resize(inputs);
        m_outputPortNames.resize(std::min<std::size_t>(m_outputPortNames.size(), 2));
        m_channelsPerGroup = 2;
        if (m_channelMode == ZyChannelMode::Surround) // The user's default settings may have chosen it.
            m_channelMode = ZyChannelMode::LeftRight;
    }
    InitProcessing();
}

void ZyAudioPlugin::SetHostChannelCounts(int inputs, int outputs)
{
    const int before = std::max(m_hostInputs, m_hostOutputs);
    m_hostInputs = inputs;
    m_hostOutputs = outputs;
    if (std::max(inputs, outputs) != before)
        InitProcessing();
}

void ZyAudioPlugin::SetConnectedInputs(int channels)
{
    if (m_connectedInputs.exchange(channels) != channels)
        m_renewal.Request();
}

int ZyAudioPlugin::GetInputChannels() const
{
    const int connected = m_connectedInputs;
    return connected > 0 ? connected : m_hostInputs.load();
}

void ZyAudioPlugin::SetHostSampleRate(double rate) { m_sampleRate = rate; }

void ZyAudioPlugin::InitProcessing()
{
    m_hadBreak = true;
    m_effectEvents.Interrupt();
    m_needsRoad = true;
    ReplaceRoad();
}

void ZyAudioPlugin::EndProcessing() noexcept
{
    if (Clock::now() - m_latencyChange.load() > longestWait)
        m_wasSwitchedOff = true;
}

/// Unlike InitProcessing, for samples that go on where the last ones ended: what is under way is played to its end.
void ZyAudioPlugin::ReplaceRoad()
{
    {
        const std::lock_guard guard(m_lock);
        PrepareRoad();
    }
    UpdateLatency();
}

void ZyAudioPlugin::ResetProcessing()
{
    m_reportedLatency = -1;
    m_needsRoad = true;
    ChangeSettings([] {});
}

void ZyAudioPlugin::RequestProcessor() noexcept
{
    m_needsRoad = true;
    m_renewal.Request();
}

/// The road in use stays where a new one would be the same, so that the effect's sound goes on.
void ZyAudioPlugin::PrepareRoad()
{
    const int wanted = std::max<int>(GetInputChannels(), m_hostOutputs);
    const ZyAudioLayout layout{
        .mode = m_channelMode,
        .surroundChannels = m_surroundChannels,
        .channelsPerGroup = m_channelsPerGroup,
        .inputGroups = GetInputGroupCount(),
        .outputGroups = GetOutputGroupCount(),
        .hostChannels = wanted < 0 ? m_channelsPerGroup : std::clamp(wanted, 1, m_channelsPerGroup),
        .sampleRate = m_sampleRate,
    };
    if (!m_needsRoad.exchange(false) && layout == m_layout)
        return;
    const bool isSame = std::exchange(m_layout, layout) == layout;
    std::unique_ptr<ZyAudioEffectProcessor> processor; // Without one, the sound passes the effect by.
    const auto create = [&] { processor = CreateProcessor(ZyAudioRoad::GetEffectChannels(layout), layout.sampleRate); };
    if (!ZyGuardAndReport("ZyAudioPlugin::CreateProcessor", create) && isSame)
        return; // The one in use goes on.
    auto road = std::make_unique<ZyAudioRoad>(layout, std::move(processor));
    m_latency = road->GetLatency();
    m_road.Publish(std::make_unique<ZyChangingRoad>(std::move(road)));
}

void ZyAudioPlugin::UpdateLatency()
{
    const int latency = m_latency;
    ZyAudioPluginAdapter* const adapter = m_hostAdapter;
    if (m_reportedLatency.exchange(latency) == latency || !adapter)
        return;
    m_latencyChange = Clock::now();
    adapter->ReportLatency();
}

std::unique_ptr<ZyAudioEffectProcessor> ZyAudioPlugin::CreateProcessor(const ZyEffectChannels&, double)
{
    return nullptr;
}

void ZyAudioPlugin::SetOffline(bool isOffline)
{
    if (m_isOffline.exchange(isOffline) == isOffline)
        return;
    bool areResting;
    do
    {
        areResting = m_isOffline;
        SetWorkersResting(areResting);
    } while (areResting != m_isOffline); // Another thread has changed it meanwhile, and may have told them before.
    if (!isOffline)
        return;
    m_renderingEnd.RequestAfter(longestWait);
    m_shared.BeginRendering();
}

void ZyAudioPlugin::SetWorkersResting(bool areResting)
{
    m_parameters.SetOffline(areResting);
    m_renewal.SetResting(areResting);
}

void ZyAudioPlugin::FinishRequests()
{
    m_renderingEnd.RequestAfter(longestWait);
    m_parameters.FinishRequests();
    m_renewal.Finish();
}

/// The newest one, which has heard of everything since the last block.
ZyChangingRoad& ZyAudioPlugin::TakeRoad()
{
    const bool hadBreak = m_hadBreak.exchange(false);
    // Hosts switch off and on to silence what was played before, and each rendering is to be the same.
    const bool beginsAnew = m_wasSwitchedOff.exchange(false) || (hadBreak && m_isOffline);
    ZyChangingRoad* const current = m_road.GetCurrent();
    if (current && current->IsChanging() && !hadBreak && !beginsAnew)
        return *current;
    if (beginsAnew)
        m_parametersJump = true;
    ZyChangingRoad& road = *m_road.Get([=](ZyChangingRoad& next, ZyChangingRoad* previous) {
        if (previous && !beginsAnew)
            next.TakeOver(*previous);
    });
    if (beginsAnew && &road == current)
        road.Silence();
    else if (hadBreak)
        road.Interrupt();
    return road;
}

void ZyAudioPlugin::ProcessAudio(const float* const* inputs, float* const* outputs, int samples, bool replacing)
{
    if (samples <= 0 || !outputs || !outputs[0])
        return;
    const ZyFlushToZero flushToZero;
    PrepareForProcessingOnce();
    if (m_isOffline)
        FinishRequests();
    ZyChangingRoad& road = TakeRoad();
    const ZyAudioBlock block{inputs, outputs, samples, replacing, GetInputChannels(), m_hostOutputs};
    const bool bypass = m_bypass;
    if (m_parametersJump.exchange(false))
        for (ZyParameter* const parameter : m_interpolatedParameters)
            parameter->Follow({samples}, false);
    int next = PassTime(0);
    const int longest =
        std::max(noteGlide * std::min<int>(samples, m_glideStep), static_cast<int>(m_sampleRate * controllerGlide));
    const int stretches = next < samples ? 1 + (samples - 1) / longest : 1;
    const int stretch = 1 + (samples - 1) / stretches; // All as long as each other, but for the last samples.
    for (int start = 0, part = 0; start < samples; start += part)
    {
        part = std::min({next, samples - start, stretch - start % stretch});
        LetParametersFollow(samples, stretch, start % stretch == 0);
        PlayPart(road, block, start, part, bypass);
        next = PassTime(part);
    }
    m_effectEvents.EndBlock(samples);
}

/// What the host has set glides through its block. What MIDI controllers move glides through a stretch of it, to where
/// they will have it at the end: a sweep that only followed them would be late. Notes may be short, so they hurry, but
/// don't disturb what a controller is about to move.
void ZyAudioPlugin::LetParametersFollow(int samples, int stretch, bool isNewStretch)
{
    const int step = std::min<int>(samples, m_glideStep);
    const bool glides = samples > step, haveNotesMoved = HaveNotesMoved();
    if (glides && !isNewStretch && !haveNotesMoved)
        return;
    for (ZyParameter* const parameter : m_interpolatedParameters)
    {
        if (!isNewStretch && parameter->IsClaimed())
            continue;
        const std::optional<ZyGoal> coming = glides && isNewStretch ? Foresee(*parameter, stretch) : std::nullopt;
        parameter->Follow(coming.value_or(ZyGoal{haveNotesMoved ? std::min(samples, noteGlide * step) : samples}),
                          glides);
    }
}

void ZyAudioPlugin::PlayPart(ZyChangingRoad& road, const ZyAudioBlock& block, int start, int samples, bool bypass)
{
    const bool isGliding = std::ranges::any_of(m_interpolatedParameters, &ZyParameter::IsGliding);
    const int longest = isGliding ? std::min<int>(m_glideStep, road.GetLongestRun()) : road.GetLongestRun();
    for (int done = 0, run; done < samples; done += run)
    {
        run = std::min(longest, samples - done);
        road.Process(block, start + done, run, bypass, GetProcessInfo(start + done), m_effectEvents);
        for (ZyParameter* const parameter : m_interpolatedParameters)
            parameter->EndRun(run);
    }
}

void ZyAudioPlugin::SetEffectListener(ZyMIDIProcessor& listener)
{
    m_effectEvents.SetListener(listener);
    AddListener(m_effectEvents);
}

int ZyAudioPlugin::PassTime(int) { return std::numeric_limits<int>::max(); }
bool ZyAudioPlugin::HaveNotesMoved() { return false; }
std::optional<ZyGoal> ZyAudioPlugin::Foresee(const ZyParameter&, int) const { return {}; }

ZyProcessInfo ZyAudioPlugin::GetProcessInfo(int offset) const
{
    if (!m_wantsTransport)
        return {.offset = offset};
    const ZyTransport& transport = GetTransport();
    std::optional<std::int64_t> samplePosition = transport.samplePosition;
    if (samplePosition)
        *samplePosition += offset;
    if (!transport.IsPlaying())
        return {.tempo = transport.tempo, .offset = offset, .samplePosition = samplePosition};
    const double position = GetTime(offset).position;
    return {.tempo = transport.tempo,
            .position = position,
            .barStart = transport.GetBarStartAt(position),
            .numerator = transport.numerator,
            .denominator = transport.denominator,
            .offset = offset,
            .samplePosition = samplePosition};
}

void ZyAudioPlugin::SwitchBypass(bool bypass)
{
    SetBypass(bypass);
    if (ZyAudioPluginAdapter* const adapter = m_hostAdapter)
        adapter->SendBypassAutomation(bypass);
}

void ZyAudioPlugin::SetGlideStep(int samples)
{
    if (const int step = std::max(1, samples); m_glideStep.exchange(step) != step)
        ReportStateChange();
}

ZyChannelMode ZyAudioPlugin::GetChannelMode() const
{
    const std::lock_guard guard(m_lock);
    return m_channelMode;
}

void ZyAudioPlugin::SetChannelMode(ZyChannelMode mode)
{
    if (mode == ZyChannelMode::Surround && !HasSurroundChannels())
        return;
    bool isNew = false;
    ChangeSettings([&] { isNew = std::exchange(m_channelMode, mode) != mode; });
    if (isNew)
        ReportStateChange();
}

bool ZyAudioPlugin::IsSurroundChannelOn(std::size_t channel) const
{
    const std::lock_guard guard(m_lock);
    return m_surroundChannels.at(channel);
}

void ZyAudioPlugin::SetSurroundChannel(std::size_t channel, bool isOn)
{
    ChangeSettings([&] { m_surroundChannels.at(channel) = isOn; });
    ReportStateChange();
}

void ZyAudioPlugin::GenerateRandomSettings(double amount)
{
    ChangeSettings([&] { m_parameters.Randomize(amount); });
}

void ZyAudioPlugin::SendEdits(const ZyAutomationAdapter& edited, int firstEntry, int count)
{
    if (!m_shared.SendEdits(edited, firstEntry, count))
        ReportStateChange();
}

/// Compares the states before the host hears of anything. It may call meanwhile, and would take news of the state that
/// come after all edits for a change of its own.
void ZyAudioPlugin::SendChanges(const std::function<void()>& change)
{
    const std::vector<std::byte> stateBefore = StoreState();
    const std::vector<int> changed = FindChanges(By::User, change);
    const bool isStateNew = StoreState() != stateBefore; // What was changed may be no host's parameter.
    for (const int index : changed)
        SendChange(index);
    if (isStateNew)
        ReportStateChange();
}

void ZyAudioPlugin::GenerateNote(int offset, int channel, int note, double velocity, bool on)
{
    const std::uint8_t bytes[] = {static_cast<std::uint8_t>((on ? 0x90 : 0x80) | (channel & 15)),
                                  static_cast<std::uint8_t>(note & 127),
                                  static_cast<std::uint8_t>(std::clamp(velocity, 0.0, 1.0) * 127)};
    if (ZyAudioPluginAdapter* const adapter = m_hostAdapter)
        adapter->GenerateMIDIEvent(offset, bytes);
}

std::unique_ptr<ZyEditor> ZyAudioPlugin::CreateEditor() { return nullptr; }

void ZyAudioPlugin::ResizeEditor(ZyHostSize size)
{
    if (ZyAudioPluginAdapter* const adapter = m_hostAdapter)
        adapter->ChangeEditorSize(size);
}

void ZyAudioPlugin::ReportStateChange()
{
    if (ZyAudioPluginAdapter* const adapter = m_hostAdapter)
        adapter->ReportStateChange();
}

std::vector<std::byte> ZyAudioPlugin::StoreState() const
{
    ZyXMLItem settings("settings");
    {
        const std::lock_guard guard(m_lock);
        Store(settings);
    }
    ZyMemoryStream stream;
    ZyXML::WriteCompressed(settings, stream, ZyXML::settingsLimits);
    return stream.TakeData();
}

bool ZyAudioPlugin::LoadState(std::span<const std::byte> state)
{
    try
    {
        ZyMemoryStream stream = ZyMemoryStream::ReadFrom(state);
        const ZyXMLItem settings = ZyXML::ReadCompressed(stream, ZyXML::settingsLimits);
        ChangeSettings([&] { Load(settings); });
        m_shared.EndLoading();
    }
    catch (const ZyException&)
    {
        return false;
    }
    return true;
}

void ZyAudioPlugin::ChangeSettings(const std::function<void()>& change)
{
    {
        const std::lock_guard guard(m_lock);
        m_parametersJump = true;
        change();
        m_parametersJump = true;
    }
    ++m_settingsRevision;
    ReplaceRoad();
}

void ZyAudioPlugin::Store(ZyXMLItem&) const {}
void ZyAudioPlugin::Load(const ZyXMLItem&) {}
