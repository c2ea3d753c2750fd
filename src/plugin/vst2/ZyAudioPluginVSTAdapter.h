#pragma once

#include "core/ZyLibrary.h"
#include "platform/ZyHostTimer.h"
#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyHostNotices.h"
#include "plugin/ZyProductIdentity.h"
#include "plugin/vst2/ZyBlockPace.h"
#include "plugin/vst2/ZyVst2Interface.h"

#include <array>
#include <atomic>
#include <memory>

namespace Vst2
{
/// Makes one plug-in object available to a VST 2.4 host, which owns the adapter through its AEffect record.
class ZyAudioPluginVSTAdapter final : private ZyAudioPluginAdapter
{
public:
    /// The adapter deletes itself when the host closes the effect.
    static AEffect* Create(DispatcherFunction host, std::shared_ptr<ZyAudioPlugin> plugin,
                           const ZyProductIdentity& identity);

private:
    ZyAudioPluginVSTAdapter(DispatcherFunction host, std::shared_ptr<ZyAudioPlugin> plugin, std::string_view code);
    ~ZyAudioPluginVSTAdapter();

    static ZyAudioPluginVSTAdapter& From(AEffect* effect)
    {
        return *static_cast<ZyAudioPluginVSTAdapter*>(effect->object);
    }
    static std::intptr_t Dispatch(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                  void* pointer, float option);
    std::intptr_t Answer(std::int32_t opcode, std::int32_t index, std::intptr_t value, void* pointer, float option);

    void DescribePorts();
    void Resume();
    void SetSampleRate(float rate);
    bool DescribePin(const std::vector<ZyString>& names, std::int32_t index, void* record) const;
    bool SetSpeakerArrangement(const VstSpeakerArrangement* input, const VstSpeakerArrangement* output);
    std::intptr_t CanDo(std::string_view ability) const;
    std::intptr_t GetChunk(void* pointer);
    bool SetChunk(std::span<const std::byte> chunk);
    std::intptr_t ProcessEvents(const VstEvents* events);
    void SetParameter(std::int32_t index, float value);

    std::intptr_t GetEditorRect(void* pointer);
    std::intptr_t OpenEditor(void* hostWindow);
    std::intptr_t CloseEditor();
    void ComeFromMainLoop(); ///< Again and again while the editor is open.
    std::intptr_t PressEditorKey(std::int32_t character, std::intptr_t code, bool isDown);

    void Process(float** inputs, float** outputs, std::int32_t samples, bool replacing);
    int CountConnectedInputs(int group);
    void NoticeTrackWidth();
    bool IsRenderingOffline();
    void NoticeRendering();
    void FetchTransport();
    void SendMIDIOutput();

    std::intptr_t CallHost(HostOpcode opcode, std::int32_t index = 0, std::intptr_t value = 0, void* pointer = nullptr,
                           float option = 0);
    void DeliverNotices()
    {
        m_notices.Deliver([this] { return TellNext(); });
    }
    bool TellNext();
    bool TellLatency();
    void DeliverStateChange(bool isToldByEdit);
    void DeliverEdit(const ZyHostNotices::Edit& edit);

    void SendAutomation(int index, double value) override { m_notices.AddEdit(index, value); }
    void SetParameterHeld(int index, bool isHeld) override { m_notices.SetHeld(index, isHeld); }
    void ReportLatency() override;
    void GenerateMIDIEvent(int offset, std::span<const std::uint8_t, 3> bytes) override;
    void ReportStateChange() override { m_notices.AddStateChange(); }
    void ChangeEditorSize(ZyHostSize size) override { m_notices.SetEditorSize(size); }

    /// Events on their way to the host, in the form in which it takes them.
    struct MIDIOutput
    {
        VstEvents head{};
        std::array<VstMidiEvent*, 256> pointers{};
        std::array<VstMidiEvent, 256> events{};
    };

    ZyInstanceHold m_hold;
    DispatcherFunction m_host;
    AEffect m_effect{};
    ZyHostNotices m_notices;
    MIDIOutput m_midiOutput;
    ZyBlockPace m_pace;
    std::vector<std::byte> m_chunk; ///< What the host was given last; it reads it until it asks again.
    ERect m_editorRect{};
    std::shared_ptr<ZyAudioPlugin> m_plugin;
    std::unique_ptr<ZyEditor> m_editor;
    ZyErrand m_latencyErrand{"ZyAudioPluginVSTAdapter::ReportLatency", [this] { TellLatency(); }};
    std::atomic<bool> m_isEditorOpen = false;
    ZyHostTimer m_hostTimer{std::chrono::milliseconds(20), [this] { ComeFromMainLoop(); }};
};
} // namespace Vst2
