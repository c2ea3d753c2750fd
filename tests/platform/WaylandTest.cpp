#include "RealDesktop.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

/// A desktop of Wayland, on which our windows and the host's are guests. It is shown on another display, where the user
/// sits.
class Wayland : public Desktop
{
protected:
    Wayland()
    {
        const std::string outer = std::getenv("DISPLAY"), log = m_folder.GetPath() / "log";
        setenv("XDG_RUNTIME_DIR", m_folder.GetPath().c_str(), 1);
        setenv("WAYLAND_DISPLAY", "test", 1);
        m_display.Start({"weston", "--backend=x11-backend.so", "--use-pixman", "--width=1000", "--height=700",
                         "--xwayland", "--no-config", "--idle-time=0", "--socket=test", "--log=" + log});
        const std::string announcement = "listening on display ";
        std::string text;
        const auto isReady = [&] {
            text = ReadFile(log);
            return text.find('\n', text.find(announcement)) != std::string::npos;
        };
        if (!Becomes(isReady))
            throw std::runtime_error("Weston did not start.");
        const auto number = text.find(announcement) + announcement.size();
        setenv("DISPLAY", text.substr(number, text.find('\n', number) - number).c_str(), 1);
        Run([this] { m_desktop = ZyDesktop::Open(); });
        host.emplace();
        setenv("DISPLAY", outer.c_str(), 1);
    }

    /// In a colour of its own. Returns where the user sees it, as soon as the desktop lets the mouse in.
    ZyNativeRect OpenDialog()
    {
        const std::vector<std::uint32_t> pixels(width * height, colour);
        auto& dialog = Open(recorder, {.kind = Kind::Dialog, .bounds = {300, 200, width, height}});
        Run([&] { dialog.Present(pixels.data(), width, height, {0, 0, width, height}); });
        EXPECT_TRUE(Becomes([&] { return FindDialog().has_value(); }));
        EXPECT_TRUE(Becomes([&] {
            Input("mousemove 1010 710"); // It believes in the mouse only when that comes in from outside.
            MoveTo(*FindDialog(), 50, 50);
            return recorder.Count(Type::MouseMove) > 0;
        }));
        return *FindDialog();
    }

    std::optional<ZyNativeRect> FindDialog()
    {
        const auto screen = user.GetPixels(1000, 700);
        const auto corner = static_cast<int>(std::ranges::find(screen, colour & 0xFFFFFF) - screen.begin());
        return corner < std::ssize(screen) ? std::optional(ZyNativeRect{corner % 1000, corner / 1000, width, height})
                                           : std::nullopt;
    }

    static void MoveTo(const ZyNativeRect& place, int x, int y, const std::string& then = "")
    {
        Input("mousemove " + std::to_string(place.x + x) + " " + std::to_string(place.y + y) + " " + then);
    }

    static constexpr int width = 200, height = 100;
    static constexpr std::uint32_t colour = 0xFF2468AC;
    TemporaryFolder m_folder;
    OtherProgram user;
    std::optional<OtherProgram> host;
    Recorder recorder;
};

TEST_F(Wayland, AClickInADialogLandsWhereItIsSeen)
{
    const ZyNativeRect opened = OpenDialog(), moved{opened.x + 40, opened.y + 30, width, height};
    MoveTo(opened, 50, 50, "keydown Super_L mousedown 1 sleep 0.1");
    MoveTo(moved, 50, 50, "sleep 0.1 mouseup 1 keyup Super_L");
    EXPECT_TRUE(Becomes([&] { return FindDialog() == moved; }));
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
