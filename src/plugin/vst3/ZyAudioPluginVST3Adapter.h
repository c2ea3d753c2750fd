#pragma once

#include "core/ZyLibrary.h"
#include "plugin/ZyAudioPlugin.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyHostNotices.h"

#include <array>
#include <atomic>
#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include <pluginterfaces/base/smartpointer.h>
#include <pluginterfaces/vst/ivstaudioprocessor.h>
#include <pluginterfaces/vst/ivsteditcontroller.h>
#include <pluginterfaces/vst/ivstevents.h>
#include <pluginterfaces/vst/ivstmessage.h>

class ZyVst3EditorView;

/// Presents one plug-in object to a VST 3 host: audio processor and edit controller in one, counted by its references.
///
/// Parameter IDs are the plug-in's own numbers, `bypassID`, and one for each MIDI controller.
class ZyAudioPluginVST3Adapter final : public Steinberg::Vst::IComponent,
                                       public Steinberg::Vst::IAudioProcessor,
                                       public Steinberg::Vst::IProcessContextRequirements,
                                       public Steinberg::Vst::IEditController,
                                       public Steinberg::Vst::IMidiMapping,
                                       public Steinberg::Vst::IConnectionPoint,
                                       private ZyAudioPluginAdapter
{
public:
    using tresult = Steinberg::tresult;
    using int16 = Steinberg::int16;
    using int32 = Steinberg::int32;
    using uint32 = Steinberg::uint32;
    using TBool = Steinberg::TBool;
    using IBStream = Steinberg::IBStream;
    using FUnknown = Steinberg::FUnknown;
    using ParamID = Steinberg::Vst::ParamID;
    using ParamValue = Steinberg::Vst::ParamValue;
    using MediaType = Steinberg::Vst::MediaType;
    using BusDirection = Steinberg::Vst::BusDirection;
    using SpeakerArrangement = Steinberg::Vst::SpeakerArrangement;

    static constexpr ParamID firstControllerID = 10000;
    static constexpr int controllerCount = 130;
    static constexpr ParamID bypassID = 32767;

    explicit ZyAudioPluginVST3Adapter(std::shared_ptr<ZyAudioPlugin> plugin);

    tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override;
    uint32 PLUGIN_API addRef() override;
    uint32 PLUGIN_API release() override;

    // Of both the component and the controller. Hosts may call each pair once for either.
    tresult PLUGIN_API initialize(FUnknown* context) override;
    tresult PLUGIN_API terminate() override;
    tresult PLUGIN_API setState(IBStream* stream) override;
    tresult PLUGIN_API getState(IBStream* stream) override;

    // IComponent
    tresult PLUGIN_API getControllerClassId(Steinberg::TUID) override { return Steinberg::kResultFalse; }
    tresult PLUGIN_API setIoMode(Steinberg::Vst::IoMode) override { return Steinberg::kNotImplemented; }
    int32 PLUGIN_API getBusCount(MediaType type, BusDirection direction) override;
    tresult PLUGIN_API getBusInfo(MediaType type, BusDirection direction, int32 index,
                                  Steinberg::Vst::BusInfo& info) override;
    tresult PLUGIN_API getRoutingInfo(Steinberg::Vst::RoutingInfo&, Steinberg::Vst::RoutingInfo&) override
    {
        return Steinberg::kNotImplemented;
    }
    tresult PLUGIN_API activateBus(MediaType type, BusDirection direction, int32 index, TBool state) override;
    tresult PLUGIN_API setActive(TBool state) override;

    // IAudioProcessor
    tresult PLUGIN_API setBusArrangements(SpeakerArrangement* inputs, int32 inputCount, SpeakerArrangement* outputs,
                                          int32 outputCount) override;
    tresult PLUGIN_API getBusArrangement(BusDirection direction, int32 index, SpeakerArrangement& arrangement) override;
    tresult PLUGIN_API canProcessSampleSize(int32 size) override;
    uint32 PLUGIN_API getLatencySamples() override;
    tresult PLUGIN_API setupProcessing(Steinberg::Vst::ProcessSetup& setup) override;
    tresult PLUGIN_API setProcessing(TBool state) override;
    tresult PLUGIN_API process(Steinberg::Vst::ProcessData& data) override;
    uint32 PLUGIN_API getTailSamples() override;

    // IProcessContextRequirements
    uint32 PLUGIN_API getProcessContextRequirements() override;

    // IEditController
    tresult PLUGIN_API setComponentState(IBStream*) override { return Steinberg::kNotImplemented; }
    int32 PLUGIN_API getParameterCount() override;
    tresult PLUGIN_API getParameterInfo(int32 index, Steinberg::Vst::ParameterInfo& info) override;
    tresult PLUGIN_API getParamStringByValue(ParamID id, ParamValue value, Steinberg::Vst::String128 text) override;
    tresult PLUGIN_API getParamValueByString(ParamID id, Steinberg::Vst::TChar* text, ParamValue& value) override;
    ParamValue PLUGIN_API normalizedParamToPlain(ParamID, ParamValue value) override { return value; }
    ParamValue PLUGIN_API plainParamToNormalized(ParamID, ParamValue value) override { return value; }
    ParamValue PLUGIN_API getParamNormalized(ParamID id) override;
    tresult PLUGIN_API setParamNormalized(ParamID id, ParamValue value) override;
    tresult PLUGIN_API setComponentHandler(Steinberg::Vst::IComponentHandler* handler) override;
    Steinberg::IPlugView* PLUGIN_API createView(Steinberg::FIDString name) override;

    // IMidiMapping
    tresult PLUGIN_API getMidiControllerAssignment(int32 bus, int16 channel, Steinberg::Vst::CtrlNumber controller,
                                                   ParamID& id) override;

    // IConnectionPoint. There is nothing to say to oneself.
    tresult PLUGIN_API connect(IConnectionPoint* other) override;
    tresult PLUGIN_API disconnect(IConnectionPoint* other) override;
    tresult PLUGIN_API notify(Steinberg::Vst::IMessage* message) override;

    // For the editor's view, on the host's own thread.
    void SetOpenView(ZyVst3EditorView* view) { m_openView = view; }
    ZyVst3EditorView* GetOpenView() const { return m_openView; } ///< Null while the editor shows nowhere.
    std::optional<ZyHostSize> TakeEditorSize() { return m_notices.TakeEditorSize(); }
    void DeliverNotices(); ///< All but a new latency.
    /// Again and again from the host's main loop, where it holds no lock: also tells it a new latency, and lets the
    /// plug-in follow a host that sets values while its engine stands.
    void FollowHost();
    void SetFollowing(bool isFollowing); ///< Whether FollowHost is being called.

private:
    ~ZyAudioPluginVST3Adapter();

    /// A value that the host set in the controller, which it then reads back until the plug-in's own value moves. The
    /// plug-in itself gets it with the next block. Where none comes, it gets it for its open editor and its stored
    /// state. An edit of the user's that the host hears of later outdates it.
    struct ShownValue
    {
        double value;
        double before;
        unsigned changes;
    };

    bool TellNext(Steinberg::Vst::IComponentHandler& handler);
    void DeliverEdit(Steinberg::Vst::IComponentHandler& handler, const ZyHostNotices::Edit& edit);
    bool TellLatency(Steinberg::Vst::IComponentHandler& handler);
    void TellLatencySoon();
    void SetHandler(Steinberg::Vst::IComponentHandler* handler);
    bool IsKnown(ParamID id);
    ParamID GetListedID(int32 place) const;
    double GetPluginValue(ParamID id) const;
    bool IsWaiting(ParamID id, const ShownValue& shown) const;
    void ApplyWaitingValues();
    int GetGroupCount(BusDirection direction) const;
    SpeakerArrangement GetArrangement(BusDirection direction, int32 bus) const;
    SpeakerArrangement ChooseArrangement(std::span<const SpeakerArrangement> wanted, SpeakerArrangement current) const;

    void ApplyParameterChanges(Steinberg::Vst::IParameterChanges& changes);
    void ApplyParameterChange(ParamID id, double value);
    void TakeTransport(const Steinberg::Vst::ProcessContext& context);
    void TakeSamplePosition(const Steinberg::Vst::ProcessContext* context);
    double FindBarStart(const Steinberg::Vst::ProcessContext& context);
    void TakeMIDI(Steinberg::Vst::IParameterChanges* changes, Steinberg::Vst::IEventList* events);
    void MoveController(uint32 number, int32 offset, double value);
    void TakeEvent(const Steinberg::Vst::Event& event);
    void ProcessAudio(Steinberg::Vst::ProcessData& data);

    void SendAutomation(int index, double value) override { m_notices.AddEdit(index, value); }
    void SetParameterHeld(int index, bool isHeld) override { m_notices.SetHeld(index, isHeld); }
    void SendBypassAutomation(bool isBypassed) override { m_notices.AddEdit(bypassID, isBypassed); }
    void ReportLatency() override;
    void GenerateMIDIEvent(int offset, std::span<const std::uint8_t, 3> bytes) override;
    void ReportStateChange() override { m_notices.AddStateChange(); }
    void ChangeEditorSize(ZyHostSize size) override { m_notices.SetEditorSize(size); }

    ZyInstanceHold m_hold;
    std::atomic<uint32> m_references = 1;
    bool m_initialized = false;
    bool m_isArdour = false, m_hostCountsBars = false;
    std::atomic<bool> m_isActive = false;
    std::atomic<bool> m_isSetUpOffline = false;       ///< Ardour says it with each block instead.
    std::array<SpeakerArrangement, 2> m_arrangements; ///< Of all inputs and of all outputs.
    std::atomic<SpeakerArrangement> m_sideChain = 0;  ///< 0 while it is like the other inputs.
    Steinberg::IPtr<Steinberg::Vst::IComponentHandler> m_handler;
    IConnectionPoint* m_peer = nullptr; ///< Only compared.
    ZyHostNotices m_notices;
    std::mutex m_shownLock;
    std::map<ParamID, ShownValue> m_shown;
    std::atomic<unsigned> m_changes = 0;                  ///< Counts what the plug-in was told in blocks.
    std::atomic<int> m_callsSinceBlock = 0;               ///< Of FollowHost.
    Steinberg::Vst::IEventList* m_outputEvents = nullptr; ///< The host's, during a block.
    std::shared_ptr<ZyAudioPlugin> m_plugin;
    std::unique_ptr<ZyEditor> m_editor;
    std::atomic<ZyVst3EditorView*> m_openView = nullptr;
    std::atomic<bool> m_isFollowing = false;
    ZyErrand m_latencyErrand;
};
