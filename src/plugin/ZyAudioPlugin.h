#pragma once

#include "core/text/ZyString.h"
#include "core/threads/ZyErrand.h"
#include "core/threads/ZyHandOver.h"
#include "parameters/ZyEditReceiver.h"
#include "parameters/ZyParameterList.h"
#include "plugin/ZyAudioPluginAdapter.h"
#include "plugin/ZyChangingRoad.h"
#include "plugin/ZyMIDIProcessor.h"
#include "plugin/ZySharedParameters.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstddef>
#include <functional>
#include <memory>
#include <mutex>
#include <span>
#include <vector>

class ZyEditor;
class ZyParameter;
class ZyXMLItem;
struct ZyGoal;

/// One instance of the plug-in as its host adapter sees it, whatever the plug-in format.
///
/// The audio thread calls ProcessAudio, the MIDI operations and what is marked for it; nothing there waits or
/// allocates. Everything else may come from any other thread at any time, also during a block: it takes effect with
/// the next one.
class ZyAudioPlugin : public ZyMIDIProcessor, public ZyEditReceiver, public std::enable_shared_from_this<ZyAudioPlugin>
{
public:
    ZyAudioPlugin();
    ~ZyAudioPlugin() override;

    const ZyString& GetName() const { return m_name; }
    const ZyString& GetMakerName() const { return m_makerName; }
    const ZyString& GetVersion() const { return m_version; }
    bool ReceivesMIDI() const { return m_receivesMIDI; }
    bool SendsMIDI() const { return m_sendsMIDI; } ///< Otherwise hosts expect nothing of GenerateNote.
    /// Without it nobody looks at GetTransport, and the adapter needs not ask the host.
    bool WantsTransport() const { return m_wantsTransport; }

    /// Set it before anything else, null to leave the host.
    virtual void SetHostAdapter(ZyAudioPluginAdapter* adapter);

    // One name per channel of every group.
    const std::vector<ZyString>& GetInputPortNames() const { return m_inputPortNames; }
    const std::vector<ZyString>& GetOutputPortNames() const { return m_outputPortNames; }
    int GetChannelsPerGroup() const { return m_channelsPerGroup; }
    int GetInputGroupCount() const { return static_cast<int>(m_inputPortNames.size()) / m_channelsPerGroup; }
    int GetOutputGroupCount() const { return static_cast<int>(m_outputPortNames.size()) / m_channelsPerGroup; }
    /// For hosts that know nothing but stereo. Before processing starts.
    void ReducePortsToStereo();

    /// Channels per group that the host connects; -1 when it has not said.
    void SetHostChannelCounts(int inputs, int outputs);
    /// Before a block, since Ardour changes the width of a VST 2's track without a word: how many channels of the main
    /// input have a signal, or -1 for all. The effect soon gets a processor for as many.
    void SetConnectedInputs(int channels);
    void SetHostSampleRate(double rate);
    double GetSampleRate() const final { return m_sampleRate; }
    /// Makes the audio ready for what the setters say. Adapters call it when the host activates the plug-in and after
    /// SetHostSampleRate; the block length does not matter.
    void InitProcessing();
    /// The host switches the audio off, on whatever thread: what it plays later has nothing of what it has played so
    /// far. Only where it does so because it was told a new latency, the sound goes on.
    void EndProcessing() noexcept;
    /// For the user: processing begins anew, glides end, and the host hears the latency once more.
    void ResetProcessing();
    /// Any thread: makes a new processor soon, and tells the host when its latency is another one.
    void RequestProcessor() noexcept;
    int GetTotalLatency() const { return m_latency; } ///< In samples. The audio is late by it in every case.
    virtual int GetTailSize() const { return 0; }     ///< In samples; negative when it never ends.

    /// The audio thread, before it brings a block's parameters and MIDI. A host that renders offline waits for each
    /// block: then all that workers would do a moment later is done before it, and every rendering sounds the same. It
    /// ends at the latest when the host switches the audio off, on whatever thread, or sends no more blocks.
    void SetOffline(bool isOffline);

    /// The audio thread: one block of any length, 0 included. `inputs` and `outputs` hold eight entries per group;
    /// those of unconnected channels, and all of `inputs`, may be null. Both may name the same buffers.
    void ProcessAudio(const float* const* inputs, float* const* outputs, int samples, bool replacing = true);

    /// Any thread.
    void SetBypass(bool bypass) { m_bypass = bypass; }
    bool IsBypassed() const { return m_bypass; }
    void SwitchBypass(bool bypass); ///< For the user: the host learns of it.

    ZyChannelMode GetChannelMode() const;
    /// Surround is ignored where there are no channels for it.
    void SetChannelMode(ZyChannelMode mode);
    bool HasSurroundChannels() const { return m_channelsPerGroup > 2; }
    /// Whether the mode Surround gives one of the eight channels to the effect.
    bool IsSurroundChannelOn(std::size_t channel) const;
    void SetSurroundChannel(std::size_t channel, bool isOn);

    /// Samples between two steps of a gliding parameter; shorter blocks let it jump.
    void SetGlideStep(int samples);
    int GetGlideStep() const { return m_glideStep; }

    // Parameters as ZyParameterList has them.
    const ZyParameterList& GetParameterList() const { return m_parameters; }
    int GetParameterCount() const { return m_parameters.GetCount(); }
    void SetParameter(int index, double value) { m_parameters.SetValue(index, value); }
    double GetParameter(int index) const { return m_parameters.GetValue(index); }
    double GetParameterDefaultValue(int index) const { return m_parameters.GetDefaultValue(index); }
    ZyParameterType GetParameterType(int index) const { return m_parameters.GetType(index); }
    ZyString GetParameterName(int index) const { return m_parameters.GetName(index); }
    ZyString GetParameterID(int index) const { return m_parameters.GetID(index); }
    ZyString GetParameterUnitsName(int) const { return {}; } ///< The values' texts have their units.
    ZyString GetParameterValueName(int index) const { return m_parameters.GetValueText(index); }
    ZyString GetParameterValueNameFrom01(int index, double value) const
    {
        return m_parameters.GetValueTextFor(index, value);
    }
    std::optional<double> ParseParameterValueName(int index, const ZyString& text) const
    {
        return m_parameters.ParseValue(index, text);
    }
    /// Moves the parameters at random by at most the amount; from 1 on they get entirely new values.
    void GenerateRandomSettings(double amount);

    // What the host and the user set, as ZySharedParameters has it.
    using By = ZySharedParameters::By;
    void SetParameterFromHost(int index, double value) { m_shared.SetFromHost(index, value); }
    bool TellEdit(ZyHostNotices& notices, const std::function<void(const ZyHostNotices::Edit&)>& tellHost)
    {
        return m_shared.TellEdit(notices, tellHost);
    }
    void BeginEdit(const ZyAutomationAdapter& edited) override { m_shared.SetHeld(edited, true); }
    /// Where the host doesn't see the object, it learns that the state has changed.
    void SendEdit(const ZyAutomationAdapter& edited) override { SendEdits(edited, 0, edited.GetEntryCount()); }
    void SendEntryEdit(const ZyAutomationAdapter& edited, int entry) override { SendEdits(edited, entry, 1); }
    void EndEdit(const ZyAutomationAdapter& edited) override { m_shared.SetHeld(edited, false); }
    void SendChanges(const std::function<void()>& change) override;
    void SetUserHolding(bool isHolding) { m_shared.SetUserHolding(isHolding); }

    /// A window for the host; null when the plug-in has none. The editor shares the instance, since its dialogs may
    /// return later than the host adapter lives. A dying adapter first takes itself from SetHostAdapter, then destroys
    /// the editor.
    virtual std::unique_ptr<ZyEditor> CreateEditor();
    /// Another number than before tells an editor that many settings have changed at once, such as with a new state.
    unsigned GetSettingsRevision() const { return m_settingsRevision; }
    /// Asks the host for another size of the open editor. The GUI thread.
    void ResizeEditor(ZyHostSize size);

    /// The audio thread, while it handles a block or its MIDI: plays a note to the host. The velocity lies in 0..1.
    void GenerateNote(int offset, int channel, int note, double velocity, bool on);

    /// Everything that a project keeps, as a compressed XML document. The same settings always give the same bytes.
    std::vector<std::byte> StoreState() const;
    /// Takes what StoreState gave, or the same document without compression. Anything else is refused: false, and all
    /// settings stay as they are.
    bool LoadState(std::span<const std::byte> state);
    /// Tells the host that the user has changed what a project keeps, and no parameter shows. The functions above do so
    /// themselves where they serve the user.
    void ReportStateChange() override;

protected:
    /// Makes the effect's part for the audio thread; null lets everything pass. Under the instance's lock.
    virtual std::unique_ptr<ZyAudioEffectProcessor> CreateProcessor(const ZyEffectChannels& channels,
                                                                    double sampleRate);

    // Both under the instance's lock.
    virtual void Store(ZyXMLItem& item) const;
    virtual void Load(const ZyXMLItem& item);
    /// Changes many settings under the instance's lock, then makes the audio ready for them. The effect's processor
    /// stays unless it has other channels now, or the effect asks for a new one.
    void ChangeSettings(const std::function<void()>& change);

    // As ZySharedParameters has them.
    std::vector<int> FindChanges(By by, const std::function<void()>& change)
    {
        return m_shared.FindChanges(by, change);
    }
    void SendChange(int index) { m_shared.SendChange(index); }

    /// The audio thread: once before each block.
    virtual void PrepareForProcessingOnce() {}
    /// While the host renders offline, workers leave to the next function what they were asked for.
    virtual void SetWorkersResting(bool areResting);
    /// The audio thread, while the host renders offline: before each block, and after the function above.
    virtual void FinishRequests();
    /// The audio thread: once before each block with 0, and then for each part of it that has been played. Returns how
    /// many samples are left until something happens to the parameters.
    virtual int PassTime(int samples);
    /// The audio thread: whether notes may have moved parameters since the last call.
    virtual bool HaveNotesMoved();
    /// The audio thread: as ZyTimedControllers has it.
    virtual std::optional<ZyGoal> Foresee(const ZyParameter& parameter, int samples) const;

    /// For the constructor.
    void SetEffectListener(ZyMIDIProcessor& listener);

    /// Guards the instance's settings. The audio thread never takes it, and nobody holds it while calling the host.
    mutable std::mutex m_lock;

    ZyParameterList m_parameters;
    std::vector<ZyParameter*> m_interpolatedParameters;
    std::atomic<int> m_glideStep = 32;

    ZyString m_name;
    ZyString m_makerName;
    ZyString m_version;
    std::vector<ZyString> m_inputPortNames{"In L", "In R"};
    std::vector<ZyString> m_outputPortNames{"Out L", "Out R"};
    int m_channelsPerGroup = 2;
    bool m_receivesMIDI = false;
    bool m_sendsMIDI = false;
    bool m_wantsTransport = true;
    ZyChannelMode m_channelMode = ZyChannelMode::LeftRight;
    std::array<bool, 8> m_surroundChannels{true, true, true, true, true, true, true, true};

private:
    using Clock = std::chrono::steady_clock;

    void SendEdits(const ZyAutomationAdapter& edited, int firstEntry, int count);
    void PrepareRoad();
    ZyChangingRoad& TakeRoad();
    void ReplaceRoad();
    int GetInputChannels() const; ///< Per group, as ZyAudioBlock has them.
    void UpdateLatency();
    ZyProcessInfo GetProcessInfo(int offset) const;
    void LetParametersFollow(int samples, int stretch, bool isNewStretch);
    void PlayPart(ZyChangingRoad& road, const ZyAudioBlock& block, int start, int samples, bool bypass);

    std::atomic<ZyAudioPluginAdapter*> m_hostAdapter = nullptr;
    std::atomic<bool> m_isOffline = false;
    ZySharedParameters m_shared{m_parameters, m_hostAdapter, m_isOffline};
    std::atomic<double> m_sampleRate = 44100;
    std::atomic<bool> m_bypass = false;
    std::atomic<int> m_latency = 0;
    std::atomic<int> m_hostInputs = -1;
    std::atomic<int> m_hostOutputs = -1;
    std::atomic<int> m_connectedInputs = -1;
    std::atomic<int> m_reportedLatency = 0;
    std::atomic<unsigned> m_settingsRevision = 0;
    /// Set by InitProcessing, ResetProcessing and RequestProcessor: PrepareRoad makes a new road, also where the one in
    /// use would do.
    std::atomic<bool> m_needsRoad = true;
    // For the next block.
    std::atomic<bool> m_hadBreak = false; ///< Set by InitProcessing: the host may have been silent since the last one.
    std::atomic<bool> m_wasSwitchedOff = false; ///< Set by EndProcessing: what was played before is not heard again.
    std::atomic<bool> m_parametersJump = true;  ///< Set by ChangeSettings: they start where they are, and don't glide.
    /// When the host last had to hear of one.
    std::atomic<Clock::time_point> m_latencyChange = Clock::time_point();
    ZyAudioLayout m_layout; ///< Of the road in use.
    ZyHandOver<ZyChangingRoad> m_road;
    ZyWaitingEvents m_effectEvents;
    ZyErrand m_renewal{"ZyAudioPlugin::RequestProcessor", [this] { ReplaceRoad(); }};
    ZyErrand m_renderingEnd{"ZyAudioPlugin::SetOffline", [this] { SetOffline(false); }};
};
