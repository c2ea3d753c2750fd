#include "host/ZyHostedPlugin.h"
#include "plugin/vst2/ZyVst2Interface.h"

#include <algorithm>
#include <atomic>
#include <mutex>
#include <stdexcept>
#include <utility>

using namespace Vst2;

namespace
{
class ZyHostedVst2Plugin final : public ZyHostedPlugin
{
public:
    explicit ZyHostedVst2Plugin(const ZyPluginLibrary& library)
    {
        auto* const entry = library.Find<AEffect*(DispatcherFunction)>("VSTPluginMain");
        m_effect = entry ? entry(Answer) : nullptr;
        if (!m_effect || m_effect->magic != kEffectMagic)
        {
            throw std::runtime_error("The library gives no VST 2.4 effect.");
        }
        m_effect->user = this;
        Dispatch(effOpen);
    }
    ~ZyHostedVst2Plugin() override { Dispatch(effClose); }

    std::string GetName() const override { return GetText(effGetEffectName); }
    std::string GetMaker() const override { return GetText(effGetVendorString); }

    std::vector<Bus> GetBuses(bool input) const override
    {
        std::vector<Bus> buses;
        VstPinProperties pin{};
        const int count = input ? m_effect->numInputs : m_effect->numOutputs;
        for (int i = 0; i < count; ++i)
        {
            const bool known = Dispatch(input ? effGetInputProperties : effGetOutputProperties, i, 0, &pin);
            buses.push_back({known ? pin.label : "", 1});
        }
        return buses;
    }

    int GetLatency() const override { return m_effect->initialDelay; }

    int GetParameterCount() const override { return m_effect->numParams; }
    std::string GetParameterName(int index) const override { return GetText(effGetParamName, index); }
    std::string GetParameterText(int index) const override
    {
        return GetText(effGetParamDisplay, index) + GetText(effGetParamLabel, index);
    }
    double GetParameter(int index) const override { return m_effect->getParameter(m_effect, index); }
    void SetParameter(int index, double value) override
    {
        m_effect->setParameter(m_effect, index, static_cast<float>(value));
    }

    void MoveController(int controller, int value) override
    {
        VstMidiEvent midi{{kVstMidiType, sizeof midi, 0, 0},
                          0,
                          0,
                          {0xB0, static_cast<std::uint8_t>(controller), static_cast<std::uint8_t>(value)},
                          0,
                          0,
                          {}};
        struct
        {
            VstEvents head;
            VstMidiEvent* first;
        } events{{1, 0}, &midi};
        Dispatch(effProcessEvents, 0, 0, &events);
    }
    std::vector<Edit> TakeEdits() override
    {
        const std::lock_guard guard(m_editsLock);
        return std::exchange(m_edits, {});
    }

    bool TakeStateChange() override { return m_hasStateChanged.exchange(false); }

    std::vector<std::uint8_t> GetState() override
    {
        std::uint8_t* bytes = nullptr;
        const auto size = Dispatch(effGetChunk, 0, 0, &bytes);
        return {bytes, bytes + size};
    }
    void SetState(std::span<const std::uint8_t> state) override
    {
        Dispatch(effSetChunk, 0, static_cast<std::intptr_t>(state.size()), const_cast<std::uint8_t*>(state.data()));
    }

    bool SetChannelCounts(int inputs, int outputs) override
    {
        const auto describe = [](int count) {
            const auto type = count == 1 ? kSpeakerArrMono : count == 2 ? kSpeakerArrStereo : kSpeakerArr80Music;
            return VstSpeakerArrangement{type, count};
        };
        VstSpeakerArrangement input = describe(inputs), output = describe(outputs);
        return Dispatch(effSetSpeakerArrangement, 0, reinterpret_cast<std::intptr_t>(&input), &output) != 0;
    }

    void Start(double sampleRate, int largestBlock) override
    {
        m_inputs = Channels(m_effect->numInputs, largestBlock);
        m_outputs = Channels(m_effect->numOutputs, largestBlock);
        Dispatch(effSetSampleRate, 0, 0, nullptr, static_cast<float>(sampleRate));
        Dispatch(effSetBlockSize, 0, largestBlock);
        Dispatch(effMainsChanged, 0, 1);
    }
    void Stop() override { Dispatch(effMainsChanged, 0, 0); }

    void Process(std::span<float* const> inputs, std::span<float* const> outputs, int samples) override
    {
        m_connectedInputs = static_cast<int>(inputs.size());
        float** const allInputs = m_inputs.Complete(inputs);
        // Side-chains follow the main input, which is as wide as the output.
        const int sideChain = m_effect->numOutputs;
        const int width = std::min(m_effect->numInputs - sideChain, sideChain);
        std::copy_n(m_sideChain.begin(), std::clamp(width, 0, static_cast<int>(m_sideChain.size())),
                    allInputs + sideChain);
        m_effect->processReplacing(m_effect, allInputs, m_outputs.Complete(outputs), samples);
    }

    bool HasEditor() override { return (m_effect->flags & effFlagsHasEditor) != 0; }
    ZyHostWindow::Size GetEditorSize() override
    {
        ERect* rect = nullptr;
        Dispatch(effEditGetRect, 0, 0, &rect);
        return rect ? ZyHostWindow::Size{rect->right - rect->left, rect->bottom - rect->top} : ZyHostWindow::Size{};
    }
    void OpenEditor(ZyHostWindow& window) override
    {
        m_window = &window;
        if (!Dispatch(effEditOpen, 0, 0, reinterpret_cast<void*>(window.GetHandle())))
            throw std::runtime_error("The editor did not open.");
    }
    void CloseEditor() override
    {
        Dispatch(effEditClose);
        m_window = nullptr;
    }
    void Idle() override { Dispatch(effEditIdle); }

private:
    static std::intptr_t Answer(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t value, void*,
                                float option)
    {
        if (opcode == audioMasterVersion)
            return kVstVersion;
        auto* const self = effect ? static_cast<ZyHostedVst2Plugin*>(effect->user) : nullptr;
        if (self && (opcode == audioMasterBeginEdit || opcode == audioMasterAutomate || opcode == audioMasterEndEdit))
        {
            const auto kind = opcode == audioMasterAutomate  ? Edit::Change
                              : opcode == audioMasterEndEdit ? Edit::End
                                                             : Edit::Begin;
            const std::lock_guard guard(self->m_editsLock);
            self->m_edits.push_back({kind, index, option});
        }
        if (self && opcode == audioMasterPinConnected && value == 0)
            return !self->IsConnected(index);
        if (self && opcode == audioMasterUpdateDisplay)
            self->m_hasStateChanged = true;
        if (opcode != audioMasterSizeWindow || !self || !self->m_window)
            return 0;
        self->m_window->SetSize({index, static_cast<int>(value)});
        return 1;
    }

    /// What the last block has shown; nothing before the first one.
    bool IsConnected(int input) const
    {
        const int sideChain = m_effect->numOutputs;
        return input < sideChain ? input < m_connectedInputs : input - sideChain < static_cast<int>(m_sideChain.size());
    }

    std::intptr_t Dispatch(std::int32_t opcode, std::int32_t index = 0, std::intptr_t value = 0,
                           void* pointer = nullptr, float option = 0) const
    {
        return m_effect->dispatcher(m_effect, opcode, index, value, pointer, option);
    }

    std::string GetText(std::int32_t opcode, std::int32_t index = 0) const
    {
        char text[256] = {};
        Dispatch(opcode, index, 0, text);
        return text;
    }

    AEffect* m_effect;
    ZyHostWindow* m_window = nullptr; ///< While the editor is open.
    Channels m_inputs, m_outputs;
    int m_connectedInputs = 0;
    std::mutex m_editsLock;
    std::vector<Edit> m_edits;
    std::atomic<bool> m_hasStateChanged = false;
};
} // namespace

std::unique_ptr<ZyHostedPlugin> MakeVst2Plugin(const ZyPluginLibrary& library)
{
    return std::make_unique<ZyHostedVst2Plugin>(library);
}
