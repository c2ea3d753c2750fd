/*
 * Plays audio on one thread while a second stores and loads the project and the GUI thread gets
 * random input, then checks that the audio thread neither locked nor allocated. PlayBlock does the
 * audio thread's work and ActAtRandom the user's, both on the frame's plug-in. The frame is built
 * and torn down on the GUI thread, and the other two threads have to be joined before it goes.
 */
#include "plugin/editor/Frame.h"
#include "plugin/editor/ZyControllerEditor.h"
#include "plugin/editor/ZySettingsWindow.h"
#include "support/AllocationCounter.h"
#include "support/LockCounter.h"

#include <random>
#include <set>

namespace
{
/// Clicks, drags and turns the wheel anywhere in the frame's windows. All others it closes: they may touch files.
void ActAtRandom(ZyMemoryDesktop& desktop, const Frame& frame, std::minstd_rand& random, std::set<ZyString>& clicked)
{
    // count is the divisor, so it must be above zero, and so must a window's width and height.
    const auto draw = [&random](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    const std::vector<ZyString> known{"Test", "MixerModeMenu", "ChannelModeMenu", "Settings", "MIDISettings"};
    ZyWindow* const active = ZyWindowSystem::GetActiveWindow();
    ZyWindow& window = active ? *active : *frame.window;
    if (std::ranges::count(known, window.GetName()) == 0 || (&window != frame.window.get() && draw(60) == 0))
        return window.Close();
    if (&window == frame.window.get() && draw(30) == 0)
        return FindCaptionButton(window, draw(4) ? "settings" : "ChannelMode").Click();

    // Noted before the action is chosen, so a turn of the wheel counts as well.
    clicked.insert(window.GetName());
    const ZyPoint point = window.ToScreen({draw(window.GetSize().x), draw(window.GetSize().y)});
    desktop.MoveMouse(point.x, point.y);
    if (draw(4) == 0)
        return desktop.TurnWheel(draw(2) ? 120 : -120);
    desktop.PressButton(ZyNativeEvent::LeftButton);
    // Half of the clicks become drags of up to 19 pixels to the right and up. The release follows
    // either way, so the button isn't left pressed for the next action.
    if (draw(2) == 0)
        desktop.MoveMouse(point.x + draw(20), point.y - draw(20));
    desktop.ReleaseButton(ZyNativeEvent::LeftButton);
}

/// Chance alone opens these two windows too seldom.
std::unique_ptr<ZyWindow> OpenSettings(const Frame& frame, bool isMIDI)
{
    std::unique_ptr<ZyWindow> window;
    if (isMIDI)
        window = std::make_unique<ZyControllerEditor>(*frame.plugin);
    else
        window = std::make_unique<ZySettingsWindow>(*frame.plugin);
    window->ShowModeless(frame.window.get());
    return window;
}

/// MIDI moves two parameters, and lets the worker step through presets that keep it so.
void AssignMIDI(ZyTarvelonAudioEffectPlugin& plugin)
{
    ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
    controllers.controllersEnabled = controllers.noteControllersEnabled = plugin.GetPresetController().enabled = true;
    controllers.GetController(0).enabled.SetValue(1);
    controllers.GetController(0).parameter.Bind(plugin.GetParameterList(), 0);
    controllers.GetNoteController(0).enabled.SetValue(1);
    controllers.GetNoteController(0).parameter.Bind(plugin.GetParameterList(), 1);
    for (const char* name : {"One", "Two"})
        plugin.GetPresets().GetList().AddPreset(ZyXMLItem(), plugin.GetPresets().MakePreset(name));
}

void PlayBlock(ZyTarvelonAudioEffectPlugin& plugin, std::minstd_rand& random)
{
    const auto draw = [&random](unsigned count) { return static_cast<std::uint8_t>(random() % count); };
    plugin.SetParameter(draw(12), draw(101) / 100.0);
    // One past the last index, which must not cost a lock or an allocation either.
    plugin.SetParameter(plugin.GetParameterCount(), 0.5);
    // The status runs from 0x80 to 0xE0 on the first MIDI channel. A draw of 3 gives 0xB0, a
    // control change.
    plugin.ProcessMIDIEvent(0, std::array{static_cast<std::uint8_t>(0x80 + 16 * draw(7)), draw(4), draw(128)});
    float left[64]{}, right[64]{};
    // The other six pointers are null. Input and output share the same buffers.
    float* const channels[8]{left, right};
    plugin.ProcessAudio(channels, channels, 64);
}
} // namespace

// It means most under the thread sanitizer.
TEST(EditorFrame, AudioNeitherLocksNorAllocatesAmidAutomationMIDILoadingAndInput)
{
    const Home home;
    const FailOnErrorReports errors;
    std::optional<ZyStoppedClock> clock;
    std::optional<MemoryDesktop> desktop;
    std::optional<Frame> frame;
    ZyGuiThread::Call([&] {
        clock.emplace();
        desktop.emplace();
        frame.emplace();
    });
    ZyTarvelonAudioEffectPlugin& plugin = *frame->plugin;
    AssignMIDI(plugin);
    std::unique_ptr<ZyWindow> settings;
    std::minstd_rand hand;
    std::set<ZyString> clicked;
    {
        const std::jthread audio([&plugin](std::stop_token stop) {
            std::minstd_rand random;
            // The sum must stay the same here while the project thread's counters must rise above
            // zero, which fits only counters that each thread has for itself.
            const int before = allocationCount + lockCount;
            for (; !stop.stop_requested(); std::this_thread::sleep_for(100us))
                PlayBlock(plugin, random);
            EXPECT_EQ(allocationCount + lockCount, before);
        });
        const std::jthread project([&](std::stop_token stop) {
            for (int round = 1; !stop.stop_requested(); ++round, std::this_thread::sleep_for(5ms))
            {
                plugin.LoadState(plugin.StoreState());
                if (round % 20 == 0)
                    frame->effect->SetDynamicParameters(
                        {std::make_shared<ZyParameterFloat>(ZyParameterInfo{.name = "New"}, ZyFloatRange{})});
            }
            EXPECT_TRUE(allocationCount > 0 && lockCount > 0) << "The counters are not at work.";
        });
        // Posted, since an action may wait in a dialog until a later one closes that.
        for (int action = 0; action < 500; ++action)
        {
            // Actions 50 and 150 open the settings window, 250, 350 and 450 the MIDI one. action
            // is captured by value, as the loop's own may change before this runs.
            if (action % 100 == 50)
                ZyGuiThread::Post([&, action] { settings = OpenSettings(*frame, action > 200); });
            ZyGuiThread::Post([&] { ActAtRandom(*desktop->desktop, *frame, hand, clicked); });
            ZyGuiThread::Post([&] { clock->Advance(60ms); });
            // The empty call waits its turn behind the posted actions, so that they don't pile up.
            ZyGuiThread::Call([] {});
            std::this_thread::sleep_for(1ms);
        }
    }
    // Both threads were joined at the end of the block above, so neither uses the plug-in any
    // more.
    ZyGuiThread::Call([&] { frame->window->CloseEditor(); });
    ZyGuiThread::Call([&] {
        // This window was made for the frame's plug-in and shown with the frame's window, so it
        // goes first.
        settings = nullptr;
        frame.reset();
        clock.reset();
    });
    for (const char* window : {"Test", "Settings", "MIDISettings"})
        EXPECT_TRUE(clicked.contains(window)) << window;
}
