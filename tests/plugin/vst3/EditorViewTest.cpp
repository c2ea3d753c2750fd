/*
 * Plays the host of a VST3 editor view, without a display. Views come from a component around a
 * plugin whose editor only notes its window and size in a Screen, while a Frame records timers and
 * size wishes. Tests fire the timers by hand, so work that a view puts off happens at a chosen
 * step. After each test the fixture's destructor checks that window, timers and references were
 * given back.
 */
#include "host/ZyVst3HostObjects.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "support/ComesTrue.h"
#include "support/TestEffect.h"

#include <functional>
#include <gtest/gtest.h>

#include <pluginterfaces/gui/iplugview.h>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace
{
/// What the host sees of an editor, without a display.
struct Screen
{
    std::uintptr_t window = 0; ///< That the editor shows in.
    ZyHostSize size{800, 450};
};

// Keeps its state in a Screen it doesn't own, so a test can read it after the editor is gone.
class ScreenEditor final : public ZyEditor
{
public:
    explicit ScreenEditor(Screen& screen) : m_screen(screen) {}

    ZyHostSize GetSize() override { return m_screen.size; }
    ZyHostSize GetMinimumSize() override { return {800, 450}; }
    void SetSize(ZyHostSize size) override { m_screen.size = size; }
    void Open(std::uintptr_t hostWindow) override { m_screen.window = hostWindow; }
    void Close() override { m_screen.window = 0; }
    bool ProcessKey(const ZyHostKey&) override { return false; }

private:
    Screen& m_screen;
};

class EffectWithEditor final : public TestEffect
{
public:
    explicit EffectWithEditor(Screen& screen) : m_screen(screen) {}

    // The cast holds because the fixture builds its plugin around an EffectWithEditor.
    static std::unique_ptr<ZyEditor> CreateEditor(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin)
    {
        return std::make_unique<ScreenEditor>(static_cast<EffectWithEditor&>(plugin->GetEffect()).m_screen);
    }

private:
    Screen& m_screen;
};

/// A frame whose run loop takes every registration at its word.
class Frame final : public IPlugFrame, public Linux::IRunLoop
{
public:
    tresult PLUGIN_API queryInterface(const TUID id, void** object) override
    {
        QUERY_INTERFACE(id, object, IPlugFrame::iid, IPlugFrame)
        QUERY_INTERFACE(id, object, Linux::IRunLoop::iid, Linux::IRunLoop)
        *object = nullptr;
        return kNoInterface;
    }
    // Counts but never deletes, as frames here are members or locals. The count starts at 1 for
    // the owner, so 1 at the end means that views gave back what they took.
    uint32 PLUGIN_API addRef() override { return ++references; }
    uint32 PLUGIN_API release() override { return --references; }

    tresult PLUGIN_API resizeView(IPlugView* view, ViewRect* size) override
    {
        // Noted before the hook runs, as the hook may release the view that asks.
        wishes.push_back(*size);
        if (duringResize)
            duringResize(*view);
        return kResultFalse;
    }
    tresult PLUGIN_API registerTimer(Linux::ITimerHandler* handler, Linux::TimerInterval) override
    {
        timers.push_back(handler);
        return kResultOk;
    }
    tresult PLUGIN_API unregisterTimer(Linux::ITimerHandler* handler) override
    {
        // Takes a reference and drops it on return, so a handler must still be alive while it
        // unregisters.
        const IPtr<Linux::ITimerHandler> hold(handler);
        timers.erase(std::ranges::find(timers, handler));
        return kResultOk;
    }
    tresult PLUGIN_API registerEventHandler(Linux::IEventHandler*, Linux::FileDescriptor) override { return kResultOk; }
    tresult PLUGIN_API unregisterEventHandler(Linux::IEventHandler*) override { return kResultOk; }

    uint32 references = 1;
    std::vector<Linux::ITimerHandler*> timers;
    std::vector<ViewRect> wishes;
    std::function<void(IPlugView&)> duringResize;
};

class Vst3EditorView : public testing::Test
{
protected:
    Vst3EditorView()
    {
        auto owned = std::make_unique<ZyTarvelonAudioEffectPlugin>("Test", std::make_unique<EffectWithEditor>(screen),
                                                                   ZyTarvelonAudioEffectPlugin::Options{},
                                                                   EffectWithEditor::CreateEditor);
        plugin = owned.get();
        component = Steinberg::owned(new ZyAudioPluginVST3Adapter(std::move(owned)));
        component->initialize(nullptr);
    }
    ~Vst3EditorView() override
    {
        EXPECT_EQ(screen.window, 0u);
        EXPECT_TRUE(frame.timers.empty());
        EXPECT_EQ(frame.references, 1u);
        component->terminate();
        // release() returns the count that is left, so this pair reads it: 1 is the fixture's own
        // reference, more would mean that something still holds the component.
        component->addRef();
        EXPECT_EQ(component->release(), 1u);
    }

    IPlugView* MakeView()
    {
        IPlugView* const view = component->createView(ViewType::kEditor);
        view->setFrame(&frame);
        return view;
    }
    // Any number but 0 will do for a window, as the editor only stores it and 0 means closed.
    static tresult Attach(IPlugView& view, std::uintptr_t window)
    {
        return view.attached(reinterpret_cast<void*>(window), kPlatformTypeX11EmbedWindowID);
    }

    // Members are destroyed in reverse order, so component goes while screen and frame still
    // exist.
    Screen screen;
    Frame frame;
    ZyTarvelonAudioEffectPlugin* plugin = nullptr;
    IPtr<ZyAudioPluginVST3Adapter> component;
};
} // namespace

TEST_F(Vst3EditorView, ShowsInTheWindowThatCameLast)
{
    IPlugView &first = *MakeView(), &second = *MakeView();
    Attach(first, 1);
    Attach(first, 2);
    EXPECT_EQ(screen.window, 2u);
    EXPECT_EQ(frame.timers.size(), 1u);
    Attach(second, 3);
    // The second view has taken over the editor, so neither this call nor the release of the first
    // may close window 3.
    EXPECT_EQ(first.removed(), kResultFalse);
    first.release();
    EXPECT_EQ(screen.window, 3u);
    EXPECT_EQ(frame.timers.size(), 1u);
    EXPECT_EQ(second.removed(), kResultOk);
    second.release();
}

TEST_F(Vst3EditorView, LeavesNothingWhenReleasedWhileAttached)
{
    IPlugView& view = *MakeView();
    Attach(view, 1);
    EXPECT_EQ(view.release(), 0u);
}

TEST_F(Vst3EditorView, FollowsItsFrame)
{
    IPlugView& view = *MakeView();
    // Takes away the frame from MakeView, so the view is attached without a run loop and must
    // register its timer once a frame arrives.
    view.setFrame(nullptr);
    Attach(view, 1);
    Frame other;
    view.setFrame(&other);
    EXPECT_EQ(other.timers.size(), 1u);
    view.setFrame(&frame);
    EXPECT_EQ(frame.timers.size(), 1u);
    EXPECT_TRUE(other.timers.empty());
    EXPECT_EQ(other.references, 1u);
    view.removed();
    view.release();
}

TEST_F(Vst3EditorView, OnlyTheHostSizesIt)
{
    IPlugView& view = *MakeView();
    Attach(view, 1);
    plugin->ResizeEditor({900, 500});
    ProcessSetup setup{kRealtime, kSample32, 64, 48000};
    component->setupProcessing(setup);
    EXPECT_TRUE(frame.wishes.empty()); // Only its run loop is the right place.
    frame.timers[0]->onTimer();
    ASSERT_EQ(frame.wishes.size(), 1u);
    EXPECT_EQ(frame.wishes[0].getWidth(), 900);
    EXPECT_EQ(screen.size, (ZyHostSize{800, 450})); // It refused.
    // An empty rectangle, 0 by 0, is refused and leaves the size as it was.
    ViewRect nothing;
    EXPECT_NE(view.onSize(&nothing), kResultOk);
    EXPECT_EQ(screen.size, (ZyHostSize{800, 450}));

    plugin->ResizeEditor({1000, 600});
    // Removed before a timer call sees the wish for 1000 by 600, which is thereby dropped: after
    // attaching again the count stays at 1.
    view.removed();
    Attach(view, 2);
    frame.timers[0]->onTimer();
    EXPECT_EQ(frame.wishes.size(), 1u);
    view.removed();
    view.release();
}

TEST_F(Vst3EditorView, HostMayEndItWhileItAsks)
{
    IPlugView& view = *MakeView();
    Attach(view, 1);
    plugin->ResizeEditor({900, 500});
    // Runs inside resizeView, called from onTimer, so the view is released while its own timer
    // call is still on the stack. The test therefore makes no release of its own.
    frame.duringResize = [](IPlugView& asking) {
        asking.removed();
        asking.release();
    };
    frame.timers[0]->onTimer();
    EXPECT_EQ(frame.wishes.size(), 1u);
}

TEST_F(Vst3EditorView, ShowsWhatTheHostSetsWhileItsEngineStands)
{
    IPlugView& view = *MakeView();
    Attach(view, 1);
    const double before = plugin->GetParameter(0);
    // The blocks carry no parameter changes, so they don't bring the 0.9 themselves.
    const auto waitASecond = [&](bool isPlaying) {
        for (int call = 0; call < 50; ++call)
        {
            ProcessData block;
            if (isPlaying)
                component->process(block);
            frame.timers[0]->onTimer();
        }
    };
    component->setParamNormalized(0, 0.9); // Such as by an undo.
    waitASecond(true);
    EXPECT_EQ(plugin->GetParameter(0), before); // A block would bring it.
    waitASecond(false);
    EXPECT_DOUBLE_EQ(plugin->GetParameter(0), 0.9);
    view.removed();
    view.release();
}

TEST_F(Vst3EditorView, AnEditThatOvertookTheHostsValueMayGoBack)
{
    IPlugView& view = *MakeView();
    Attach(view, 1);
    const double before = plugin->GetParameter(0);
    component->setParamNormalized(0, 0.9);
    // The second round edits back to the value from before the host's 0.9. Comparing with that old
    // value alone would miss the edit and let the 0.9 in.
    for (const double edited : {0.1, before})
    {
        plugin->SetParameter(0, edited);
        for (int call = 0; call < 50; ++call)
            frame.timers[0]->onTimer();
        EXPECT_EQ(plugin->GetParameter(0), edited);
    }
    view.removed();
    view.release();
}

TEST_F(Vst3EditorView, AHostWithoutTimersHearsOfANewLatencyWhileTheEditorIsOpen)
{
    ZyVst3HostHandler handler;
    component->setComponentHandler(&handler);
    IPlugView& view = *component->createView(ViewType::kEditor); // It gets no frame, and so no run loop.
    Attach(view, 1);
    static_cast<TestEffect&>(plugin->GetEffect()).SetLatency(30);
    EXPECT_TRUE(ComesTrue([&] { return !handler.TakeCalls().empty(); }));
    view.removed();
    view.release();
    // The handler is a local that dies before component does, so component has to let go of it
    // first.
    component->setComponentHandler(nullptr);
}
