#pragma once

#include "plugin/ZyEditor.h"

#include <atomic>

#include <pluginterfaces/base/smartpointer.h>
#include <pluginterfaces/gui/iplugview.h>

class ZyAudioPluginVST3Adapter;

/// Shows an instance's editor in a window of the host, who may make many views. The editor is in one of them at a time:
/// attaching another takes it away.
///
/// While it shows, the host's run loop has the instance's notices delivered.
class ZyVst3EditorView final : public Steinberg::IPlugView, public Steinberg::Linux::ITimerHandler
{
public:
    using tresult = Steinberg::tresult;
    using FIDString = Steinberg::FIDString;
    using ViewRect = Steinberg::ViewRect;

    /// The adapter owns the editor.
    ZyVst3EditorView(ZyAudioPluginVST3Adapter& adapter, ZyEditor& editor);

    tresult PLUGIN_API queryInterface(const Steinberg::TUID id, void** object) override;
    Steinberg::uint32 PLUGIN_API addRef() override { return ++m_references; }
    Steinberg::uint32 PLUGIN_API release() override;

    tresult PLUGIN_API isPlatformTypeSupported(FIDString type) override;
    tresult PLUGIN_API attached(void* parent, FIDString type) override;
    tresult PLUGIN_API removed() override;
    tresult PLUGIN_API onWheel(float) override { return Steinberg::kResultFalse; }
    tresult PLUGIN_API onKeyDown(Steinberg::char16 character, Steinberg::int16 code, Steinberg::int16) override;
    tresult PLUGIN_API onKeyUp(Steinberg::char16 character, Steinberg::int16 code, Steinberg::int16) override;
    tresult PLUGIN_API getSize(ViewRect* size) override;
    tresult PLUGIN_API onSize(ViewRect* size) override;
    tresult PLUGIN_API onFocus(Steinberg::TBool) override { return Steinberg::kResultFalse; }
    tresult PLUGIN_API setFrame(Steinberg::IPlugFrame* frame) override;
    tresult PLUGIN_API canResize() override { return Steinberg::kResultTrue; }
    tresult PLUGIN_API checkSizeConstraint(ViewRect* rect) override;

    void PLUGIN_API onTimer() override;

private:
    ~ZyVst3EditorView();

    bool IsAttached() const;
    void StartTimer();
    void StopTimer();
    void DeliverSize();
    tresult ProcessKey(const ZyHostKey& key);

    std::atomic<Steinberg::uint32> m_references = 1;
    Steinberg::IPtr<ZyAudioPluginVST3Adapter> m_adapter;
    ZyEditor& m_editor;
    Steinberg::IPlugFrame* m_frame = nullptr; ///< The host takes it back before it goes.
    Steinberg::IPtr<Steinberg::Linux::IRunLoop> m_runLoop;
    bool m_isResizing = false;
};
