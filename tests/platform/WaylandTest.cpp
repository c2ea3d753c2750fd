#include "WaylandDesktop.h"

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

class Wayland : public WaylandDesktop
{
protected:
    /// In a colour of its own. Returns where the user sees it, as soon as the desktop lets the mouse in.
    ZyNativeRect OpenDialog()
    {
        const std::vector<std::uint32_t> pixels(width * height, colour);
        auto& dialog = Open(recorder, {.kind = Kind::Dialog, .bounds = {300, 200, width, height}});
        Run([&] { dialog.Present(pixels.data(), width, height, {0, 0, width, height}); });
        EXPECT_TRUE(Becomes([&] { return Find(colour).has_value(); }));
        EXPECT_TRUE(Becomes([&] {
            EnterAt(*Find(colour), 50, 50);
            return recorder.Count(Type::MouseMove) > 0;
        }));
        return *Find(colour);
    }

    static constexpr int width = 200, height = 100;
    static constexpr std::uint32_t colour = 0xFF2468AC;
    Recorder recorder;
};

TEST_F(Wayland, AClickInADialogLandsWhereItIsSeen)
{
    const ZyNativeRect opened = OpenDialog(), moved{opened.x + 40, opened.y + 30};
    MoveTo(opened, 50, 50, "keydown Super_L mousedown 1 sleep 0.1");
    MoveTo(moved, 50, 50, "sleep 0.1 mouseup 1 keyup Super_L");
    EXPECT_TRUE(Becomes([&] { return Find(colour) == moved; }));
    recorder.Clear();
    MoveTo(moved, 10, 20, "click 1");
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::ButtonUp) == 1; }));
    EXPECT_EQ(recorder.Find(Type::ButtonDown)->x, 10);
    EXPECT_EQ(recorder.Find(Type::ButtonDown)->y, 20);
}

TEST_F(Wayland, MenusCloseWhenTheUserTurnsToAnotherProgram)
{
    Recorder menu;
    const auto window = host->CreateWindow(host->root, 50, 50);
    host->Synchronize();
    auto& editor = Open(recorder, {.kind = Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = window});
    ASSERT_TRUE(Becomes([&] { return host->GetFocus() == window; }));
    Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}, .owner = &editor});
    m_display.Start({"weston-simple-shm"});
    EXPECT_TRUE(Becomes([&] { return menu.Count(Type::Focus) > 0; }));
}

TEST_F(Wayland, AHiddenPointerCanBeFetchedBack)
{
    const ZyNativeRect place = OpenDialog();
    Run([&] {
        recorder.window->HideCursor();
        m_desktop->SetMousePosition(place.x + 50, place.y + 80);
    });
    recorder.Clear();
    MoveTo(place, 50, 48);
    ASSERT_TRUE(Becomes([&] { return recorder.Count(Type::MouseMove) > 0; }));
    EXPECT_GT(recorder.GetLast().y, 70);
}

} // namespace
