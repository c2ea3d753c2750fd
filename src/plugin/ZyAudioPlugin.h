#pragma once

#include "core/ZyHandOver.h"
#include "core/ZyString.h"
#include "plugin/ZyAudioPluginAdapter.h"
#include "plugin/ZyAudioRoad.h"
#include "plugin/ZyMIDIProcessor.h"

#include <atomic>
#include <cstddef>
#include <mutex>
#include <span>
#include <vector>

/// What a parameter's values are like.
enum class ZyParameterType
{
    Float = 1,
    Integer = 2,
    Enumeration = 3,
    Switch = 4,
};

/// One instance of the plug-in as its host adapter sees it, whatever the plug-in format.
///
/// The audio thread calls ProcessAudio, the MIDI operations and what is marked for it; nothing there waits or
/// allocates. Everything else may come from any other thread at any time, also during a block: it takes effect with
/// the next one. Failures are caught inside and answered with a neutral value.
class ZyAudioPlugin : public ZyMIDIProcessor
{
public:
    ZyAudioPlugin();
    ~ZyAudioPlugin() override;

    const ZyString& GetName() const { return m_name; }
    const ZyString& GetMakerName() const { return m_makerName; }
    bool ReceivesMIDI() const { return m_receivesMIDI; }
    bool SendsMIDI() const { return m_sendsMIDI; }
    /// Without it nobody looks at GetTransport, and the adapter needs not ask the host.
    bool WantsTransport() const { return m_wantsTransport; }

    /// Set it before anything else, null to leave the host.
    void SetHostAdapter(ZyAudioPluginAdapter* adapter) { m_hostAdapter = adapter; }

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
    void SetHostSampleRate(double rate);
    /// Makes the audio ready for what the setters say. Adapters call it when the host activates the plug-in and after
    /// SetHostSampleRate; the block length does not matter.
    void InitProcessing();
    int GetTotalLatency() const { return m_latency; } ///< In samples. The audio is late by it in every case.
    virtual int GetTailSize() const { return 0; }     ///< In samples; negative when it never ends.

    /// The audio thread: one block of any length, 0 included. `inputs` and `outputs` hold eight entries per group;
    /// those of unconnected channels, and all of `inputs`, may be null. Both may name the same buffers.
    void ProcessAudio(const float* const* inputs, float* const* outputs, int samples, bool replacing = true);

    /// Any thread.
    void SetBypass(bool bypass) { m_bypass = bypass; }
    bool IsBypassed() const { return m_bypass; }

    // Parameters, numbered from 0; values lie in 0..1. Setting one and asking for its value is for every thread, the
    // audio thread included. An unknown number has empty texts and the value 0, and setting it does nothing.
    int GetParameterCount() const;
    void SetParameter(int index, double value);
    double GetParameter(int index) const;
    double GetParameterDefaultValue(int index) const;
    ZyParameterType GetParameterType(int index) const;
    ZyString GetParameterName(int index) const; ///< The parameter's own name.
    ZyString GetParameterID(int index) const;   ///< The full title: group and name.
    ZyString GetParameterUnitsName(int index) const;
    ZyString GetParameterValueName(int index) const;
    ZyString GetParameterValueNameFrom01(int index, double value) const;
    double ParseParameterValueName(int index, const ZyString& text) const;

    /// Everything that a project keeps. The same settings always give the same bytes; empty after a failure.
    std::vector<std::byte> StoreState();
    /// Takes what StoreState gave. Anything else is refused: false, and all settings stay as they are.
    bool LoadState(std::span<const std::byte> state);

protected:
    /// Makes the effect's part for the audio thread; null lets everything pass. Under the instance's lock.
    virtual std::unique_ptr<ZyAudioEffectProcessor> CreateProcessor(int channels, double sampleRate);

    /// The instance's settings; the audio thread never takes it, and nobody holds it while calling the host.
    std::mutex m_lock;

    ZyString m_name;
    ZyString m_makerName = "Tarvelon";
    std::vector<ZyString> m_inputPortNames{"In L", "In R"};
    std::vector<ZyString> m_outputPortNames{"Out L", "Out R"};
    int m_channelsPerGroup = 2;
    bool m_receivesMIDI = false;
    bool m_sendsMIDI = false;
    bool m_wantsTransport = true;
    ZyChannelMode m_channelMode = ZyChannelMode::LeftRight; ///< In force from the next InitProcessing on.
    std::array<bool, 8> m_surroundChannels{true, true, true, true, true, true, true, true};

private:
    void PrepareRoad();
    void UpdateLatency();
    ZyProcessInfo GetProcessInfo(int offset) const;

    std::atomic<ZyAudioPluginAdapter*> m_hostAdapter{nullptr};
    std::atomic<bool> m_bypass{false};
    std::atomic<int> m_latency{0};
    std::atomic<int> m_hostInputs{-1};
    std::atomic<int> m_hostOutputs{-1};
    std::atomic<int> m_reportedLatency{0};
    ZyHandOver<ZyAudioRoad> m_road;
};
