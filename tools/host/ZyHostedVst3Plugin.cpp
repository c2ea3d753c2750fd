/*
 * Runs a VST 3 plug-in whose component is also its edit controller, behind the ZyHostedPlugin
 * interface. The constructor gets both interfaces from the one component and gives it the host's
 * own objects; the destructor takes them back. SetParameter tells the controller at once and puts
 * the value into m_sent, which Process swaps into m_changes for its block, while the plug-in's own
 * edits wait in m_handler for TakeEdits. Start must come before Process, because it builds the bus
 * buffers.
 */
#include "host/ZyHostedPlugin.h"
#include "host/ZyVst3HostObjects.h"
#include "host/ZyVst3Module.h"

#include <atomic>
#include <codecvt>
#include <locale>
#include <thread>

#include <pluginterfaces/base/funknown.h>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace
{
// The text must end with a zero. Invalid UTF-16, such as half a surrogate pair, throws
// std::range_error.
std::string ToUTF8(const char16* text)
{
    return std::wstring_convert<std::codecvt_utf8_utf16<char16_t>, char16_t>().to_bytes(text);
}

class ZyHostedVst3Plugin final : public ZyHostedPlugin
{
public:
    explicit ZyHostedVst3Plugin(const ZyPluginLibrary& library)
        : m_module(library), m_component(m_module.MakeComponent())
    {
        m_processor = FUnknownPtr<IAudioProcessor>(m_component.get());
        m_controller = FUnknownPtr<IEditController>(m_component.get());
        if (!m_processor || !m_controller || m_component->initialize(&m_application) != kResultOk)
        {
            throw std::runtime_error("The library gives no VST 3 component that is its own controller.");
        }
        m_controller->setComponentHandler(&m_handler);
    }
    ~ZyHostedVst3Plugin() override
    {
        // The view goes before terminate, since it comes from the controller that terminate shuts
        // down. The frame and the handler are taken back first, so the plug-in can give up its
        // references to them.
        if (m_view)
            m_view->setFrame(nullptr);
        m_view = nullptr;
        m_controller->setComponentHandler(nullptr);
        m_component->terminate();
    }

    std::string GetName() const override
    {
        PClassInfo info;
        m_module.GetFactory().getClassInfo(0, &info);
        return info.name;
    }
    std::string GetMaker() const override
    {
        PFactoryInfo info;
        m_module.GetFactory().getFactoryInfo(&info);
        return info.vendor;
    }

    std::vector<Bus> GetBuses(bool input) const override
    {
        std::vector<Bus> buses;
        for (int32 i = 0; i < m_component->getBusCount(kAudio, input ? kInput : kOutput); ++i)
        {
            BusInfo info{};
            m_component->getBusInfo(kAudio, input ? kInput : kOutput, i, info);
            buses.push_back({ToUTF8(info.name), info.channelCount});
        }
        return buses;
    }

    int GetLatency() const override { return static_cast<int>(m_processor->getLatencySamples()); }

    int GetParameterCount() const override { return m_controller->getParameterCount(); }
    std::string GetParameterName(int index) const override { return ToUTF8(GetInfo(index).title); }
    std::string GetParameterText(int index) const override
    {
        String128 text{};
        const ParamID id = GetInfo(index).id;
        m_controller->getParamStringByValue(id, m_controller->getParamNormalized(id), text);
        return ToUTF8(text);
    }
    double GetParameter(int index) const override { return m_controller->getParamNormalized(GetInfo(index).id); }
    void SetParameter(int index, double value) override
    {
        // In VST 3 the controller only keeps and shows the value; the processing side learns it
        // from the parameter changes of a block.
        const ParamID id = GetInfo(index).id;
        m_controller->setParamNormalized(id, value);
        SendChange(id, value);
    }

    void MoveController(int controller, int value) override
    {
        ParamID id = 0;
        const FUnknownPtr<IMidiMapping> mapping(m_controller.get());
        // Asks for bus 0 and channel 0. Values from 0 to 127 become 0 to 1, so 64 gives about
        // 0.504. A controller without an assignment does nothing.
        if (mapping && mapping->getMidiControllerAssignment(0, 0, static_cast<CtrlNumber>(controller), id) == kResultOk)
            SendChange(id, value / 127.0);
    }
    std::vector<Edit> TakeEdits() override
    {
        using Call = ZyVst3HostHandler::Call;
        std::vector<Edit> edits;
        // Begin and End carry the value 0. An edit names its parameter by ID, not by the index
        // that the other methods take.
        for (const auto& [call, id, value] : m_handler.TakeCalls())
            if (call != Call::Restart)
                edits.push_back({call == Call::Perform ? Edit::Change
                                 : call == Call::End   ? Edit::End
                                                       : Edit::Begin,
                                 static_cast<int>(id), value});
        return edits;
    }

    bool TakeStateChange() override { return m_handler.TakeDirty(); }

    std::vector<std::uint8_t> GetState() override
    {
        ZyVst3HostStream stream;
        if (m_component->getState(&stream) != kResultOk)
        {
            throw std::runtime_error("The plug-in gave no state.");
        }
        // A plain return wouldn't move a member of a local object, so the bytes would be copied
        // without std::move.
        return std::move(stream.bytes);
    }
    void SetState(std::span<const std::uint8_t> state) override
    {
        ZyVst3HostStream stream({state.begin(), state.end()});
        if (m_component->setState(&stream) != kResultOk)
        {
            throw std::runtime_error("The plug-in refused the state.");
        }
    }

    bool SetChannelCounts(int inputs, int outputs) override
    {
        SpeakerArrangement input = Describe(inputs), output = Describe(outputs);
        return m_processor->setBusArrangements(&input, 1, &output, 1) == kResultTrue;
    }

    void Start(double sampleRate, int largestBlock) override
    {
        // MakeBuses reads the channel counts from the plug-in, so the side chain must have its
        // width by then.
        if (!m_sideChain.empty())
            ArrangeSideChain();
        m_inputs = MakeBuses(true, largestBlock);
        m_outputs = MakeBuses(false, largestBlock);
        // Setup and bus activation must precede setActive, and setProcessing comes last. Stop
        // undoes them in reverse.
        ProcessSetup setup{kRealtime, kSample32, largestBlock, sampleRate};
        m_processor->setupProcessing(setup);
        ActivateBuses(true);
        m_component->setActive(true);
        m_processor->setProcessing(true);
    }
    void Stop() override
    {
        m_processor->setProcessing(false);
        m_component->setActive(false);
        ActivateBuses(false);
    }

    void Process(std::span<float* const> inputs, std::span<float* const> outputs, int samples) override
    {
        m_inputs.Connect(0, inputs);
        m_outputs.Connect(0, outputs);
        if (!m_sideChain.empty())
            m_inputs.Connect(1, m_sideChain);
        ProcessData data;
        data.numSamples = samples;
        data.numInputs = static_cast<int32>(m_inputs.buffers.size());
        data.numOutputs = static_cast<int32>(m_outputs.buffers.size());
        data.inputs = m_inputs.buffers.data();
        data.outputs = m_outputs.buffers.data();
        TakeSentChanges();
        data.inputParameterChanges = &m_changes;
        m_processor->process(data);
        // Without this the next swap would put the played changes back into m_sent, and a block
        // without a swap would play them again.
        m_changes.Clear();
    }

    bool HasEditor() override
    {
        // The view is kept until CloseEditor or the destructor, so GetEditorSize and OpenEditor
        // use the same one. owned takes over the reference that createView returns and adds none.
        if (!m_view)
            m_view = owned(m_controller->createView(ViewType::kEditor));
        return m_view != nullptr;
    }
    ZyHostWindow::Size GetEditorSize() override
    {
        ViewRect rect;
        if (!HasEditor() || m_view->getSize(&rect) != kResultOk)
            return {};
        return {rect.getWidth(), rect.getHeight()};
    }
    void OpenEditor(ZyHostWindow& window) override
    {
        const bool fits = HasEditor() && m_view->isPlatformTypeSupported(kPlatformTypeX11EmbedWindowID) == kResultTrue;
        // The frame needs its window, and the view its frame, before attached: a view may ask for
        // another size or register timers during that call.
        m_frame.SetWindow(&window);
        if (fits)
            m_view->setFrame(&m_frame);
        if (!fits ||
            m_view->attached(reinterpret_cast<void*>(window.GetHandle()), kPlatformTypeX11EmbedWindowID) != kResultOk)
            throw std::runtime_error("The editor did not open.");
        m_frame.LimitWindow(*m_view);
        // The handler uses m_view, so the window must report no size once CloseEditor has run.
        window.onSize = [this](ZyHostWindow::Size size) {
            ViewRect rect(0, 0, size.width, size.height);
            m_view->onSize(&rect);
        };
    }
    void CloseEditor() override
    {
        // The view still has its frame here, so it can unregister its timers. Dropping it makes
        // the next HasEditor create a new one.
        m_view->removed();
        m_view->setFrame(nullptr);
        m_view = nullptr;
        m_frame.SetWindow(nullptr);
    }
    void Idle() override { m_frame.Run(); }

private:
    static SpeakerArrangement Describe(int channels) // From left and right on, as 5.1 and 7.1 have them.
    {
        // One bit for each speaker: 2 channels give binary 11, 6 give 111111. Mono has a bit of
        // its own that the formula can't give.
        return channels == 1 ? SpeakerArr::kMono : (static_cast<SpeakerArrangement>(1) << channels) - 1;
    }

    /// It has a width of its own.
    void ArrangeSideChain()
    {
        // The main input and the output are read and passed back as they are, because
        // setBusArrangements takes the arrangements of all buses at once.
        SpeakerArrangement inputs[]{0, Describe(static_cast<int>(m_sideChain.size()))}, output = 0;
        m_processor->getBusArrangement(kInput, 0, inputs[0]);
        m_processor->getBusArrangement(kOutput, 0, output);
        m_processor->setBusArrangements(inputs, 2, &output, 1);
    }

    void SendChange(ParamID id, double value)
    {
        // A sender spins until the flag is its own. It is held only for one Add or one swap.
        while (m_isSentInUse.exchange(true, std::memory_order_acquire))
            std::this_thread::yield();
        m_sent.Add(id, value);
        m_isSentInUse.store(false, std::memory_order_release);
    }

    /// The audio thread doesn't wait: what is being sent just now comes a block later.
    void TakeSentChanges()
    {
        // True means that a sender holds the flag. m_changes is empty then, since Process cleared
        // it, and the values stay in m_sent.
        if (m_isSentInUse.exchange(true, std::memory_order_acquire))
            return;
        m_changes.Swap(m_sent);
        m_isSentInUse.store(false, std::memory_order_release);
    }

    ParameterInfo GetInfo(int index) const
    {
        ParameterInfo info{};
        m_controller->getParameterInfo(index, info);
        return info;
    }

    void ActivateBuses(bool active)
    {
        m_component->activateBus(kAudio, kInput, 0, active);
        m_component->activateBus(kAudio, kOutput, 0, active);
        if (!m_sideChain.empty())
            m_component->activateBus(kAudio, kInput, 1, active);
    }

    /// Those that are never connected are inactive and have null pointers.
    struct Buses
    {
        void Connect(std::size_t bus, std::span<float* const> given)
        {
            if (bus < buffers.size())
                buffers[bus].channelBuffers32 = channels[bus].Complete(given);
        }

        std::vector<AudioBusBuffers> buffers;
        std::vector<Channels> channels; ///< Of each bus.
    };
    Buses MakeBuses(bool input, int largestBlock)
    {
        Buses buses;
        for (const Bus& bus : GetBuses(input))
        {
            AudioBusBuffers& buffers = buses.buffers.emplace_back();
            buffers.numChannels = bus.channelCount;
            // An unconnected bus still reports its channel count, so its pointer array must exist.
            // Such buses share these 64 null pointers.
            buffers.channelBuffers32 = m_noChannels;
            buses.channels.emplace_back(bus.channelCount, largestBlock);
        }
        return buses;
    }

    // Members are destroyed in reverse order, so the interface pointers below are released while
    // the module and the host objects still exist. The constructor also needs m_module before
    // m_component.
    ZyVst3Module m_module;
    ZyVst3HostApplication m_application;
    ZyVst3HostHandler m_handler;
    ZyVst3HostFrame m_frame;
    ZyVst3HostParameterChanges m_sent, m_changes; ///< For the next block, and for the one that plays.
    // Guards m_sent; m_changes belongs to the thread that calls Process.
    std::atomic<bool> m_isSentInUse = false;
    IPtr<IComponent> m_component;
    IPtr<IAudioProcessor> m_processor;
    IPtr<IEditController> m_controller;
    IPtr<IPlugView> m_view;
    Buses m_inputs, m_outputs;
    float* m_noChannels[64] = {};
};
} // namespace

std::unique_ptr<ZyHostedPlugin> MakeVst3Plugin(const ZyPluginLibrary& library)
{
    return std::make_unique<ZyHostedVst3Plugin>(library);
}
