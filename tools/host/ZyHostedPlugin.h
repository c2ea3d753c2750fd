#pragma once

#include "host/ZyHostWindow.h"
#include "host/ZyPluginLibrary.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <thread>
#include <vector>

/// One instance of a plug-in as a host sees it, whatever its format.
///
/// The library must outlive it. What a host may not do at the same time, it may not either: Process belongs to one
/// thread at a time, all else to another. Failures throw std::runtime_error.
class ZyHostedPlugin
{
public:
    struct Bus
    {
        std::string name;
        int channelCount;
    };

    virtual ~ZyHostedPlugin() = default;

    virtual std::string GetName() const = 0;
    virtual std::string GetMaker() const = 0;
    virtual std::vector<Bus> GetBuses(bool input) const = 0;
    virtual int GetLatency() const = 0;

    virtual int GetParameterCount() const = 0;
    virtual std::string GetParameterName(int index) const = 0;
    virtual std::string GetParameterText(int index) const = 0;
    virtual double GetParameter(int index) const = 0; ///< 0..1
    /// A VST 3 plug-in learns it with the next block.
    virtual void SetParameter(int index, double value) = 0;

    /// Like a parameter, it may take effect only with the next block. MIDI channel 1; the value lies in 0..127.
    virtual void MoveController(int controller, int value) = 0;

    /// What the plug-in has told of the user's edits.
    struct Edit
    {
        enum Kind
        {
            Begin,
            Change,
            End
        };
        Kind kind;
        int parameter; ///< In VST 3 its ID.
        double value;
        std::thread::id thread = std::this_thread::get_id();
    };
    virtual std::vector<Edit> TakeEdits() = 0; ///< Those since the last call.
    virtual bool TakeStateChange() = 0; ///< Whether it has said since the last call that the project needs saving.

    virtual std::vector<std::uint8_t> GetState() = 0;
    virtual void SetState(std::span<const std::uint8_t> state) = 0;

    /// The width of its track, before it starts. Returns whether the plug-in takes it; without a word it is stereo.
    virtual bool SetChannelCounts(int inputs, int outputs) = 0;
    /// What its first side-chain hears in each block, before it starts. Without any channels it stays unconnected.
    void ConnectSideChain(std::vector<float*> channels) { m_sideChain = std::move(channels); }
    virtual void Start(double sampleRate, int largestBlock) = 0;
    virtual void Stop() = 0;

    /// Plays a block of any size up to the largest. What the plug-in has beyond these channels gets silence, and what
    /// it makes there is dropped.
    virtual void Process(std::span<float* const> inputs, std::span<float* const> outputs, int samples) = 0;

    // The editor, on the host's main thread.
    virtual bool HasEditor() = 0;
    virtual ZyHostWindow::Size GetEditorSize() = 0;
    /// The window, which must outlive the editor's showing, follows the size that the editor wants, and the editor
    /// follows the window.
    virtual void OpenEditor(ZyHostWindow& window) = 0;
    virtual void CloseEditor() = 0;
    virtual void Idle() = 0; ///< Again and again while an editor is open.

protected:
    /// All channels of one direction. Those that the caller of Process doesn't give have a buffer of their own each: a
    /// plug-in takes channels that share one for a mono track.
    class Channels
    {
    public:
        Channels() = default;
        Channels(int count, int largestBlock);

        float** Complete(std::span<float* const> given);

    private:
        std::size_t m_largestBlock = 0;
        std::vector<float> m_rest;
        std::vector<float*> m_table;
    };

    std::vector<float*> m_sideChain;
};

std::unique_ptr<ZyHostedPlugin> MakeVst2Plugin(const ZyPluginLibrary& library);
std::unique_ptr<ZyHostedPlugin> MakeVst3Plugin(const ZyPluginLibrary& library);
