#include "platform/ZyDesktop.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyKey.h"
#include "support/VirtualDisplay.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <xcb/xcb.h>

#include <algorithm>
#include <chrono>
#include <cstring>
#include <fstream>
#include <sstream>
#include <thread>

using namespace std::chrono_literals;
using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

/// Writes down what its window is told.
class Recorder final : public ZyNativeWindowHandler
{
public:
    bool HandleNativeEvent(const ZyNativeEvent& event) override
    {
        events.push_back(event);
        return isWanted;
    }

    const ZyNativeEvent* Find(Type type) const
    {
        const auto found = std::ranges::find(events, type, &ZyNativeEvent::type);
        return found != events.end() ? &*found : nullptr;
    }

    std::vector<ZyNativeEvent> events;
    bool isWanted = true;
};

/// Another program on the same display, such as a host.
class OtherProgram
{
public:
    OtherProgram() : connection(xcb_connect(nullptr, nullptr)), root(GetScreen().root) {}
    ~OtherProgram() { xcb_disconnect(connection); }
    OtherProgram(const OtherProgram&) = delete;
    OtherProgram& operator=(const OtherProgram&) = delete;

    xcb_window_t CreateWindow(xcb_window_t parent, int x, int y, std::uint32_t events = 0)
    {
        const auto window = xcb_generate_id(connection);
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, parent, static_cast<std::int16_t>(x),
                          static_cast<std::int16_t>(y), 300, 200, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                          XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
        xcb_map_window(connection, window);
        return window;
    }

    const xcb_screen_t& GetScreen() const { return *xcb_setup_roots_iterator(xcb_get_setup(connection)).data; }

    /// A round trip: everything before it has happened.
    void Synchronize() { std::free(xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr)); }

    std::uint32_t GetPixel(int x, int y)
    {
        auto* image =
            xcb_get_image_reply(connection,
                                xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, root, static_cast<std::int16_t>(x),
                                              static_cast<std::int16_t>(y), 1, 1, ~0u),
                                nullptr);
        std::uint32_t pixel = 0;
        std::memcpy(&pixel, xcb_get_image_data(image), 4);
        std::free(image);
        return pixel & 0xFFFFFF;
    }

    xcb_window_t GetFocus()
    {
        auto* focus = xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr);
        const auto window = focus->focus;
        std::free(focus);
        return window;
    }

    /// The next event of a type within a second.
    std::unique_ptr<xcb_generic_event_t, decltype(&std::free)> WaitFor(std::uint8_t type)
    {
        xcb_flush(connection);
        for (int attempt = 0; attempt < 100; ++attempt, std::this_thread::sleep_for(10ms))
            while (auto* event = xcb_poll_for_event(connection))
            {
                if ((event->response_type & 0x7F) == type)
                    return {event, std::free};
                std::free(event);
            }
        return {nullptr, std::free};
    }

    xcb_connection_t* connection;
    xcb_window_t root;
};

class Desktop : public testing::Test
{
protected:
    Desktop()
    {
        Run([this] { m_desktop = ZyDesktop::Open(); });
    }

    ~Desktop() override
    {
        Run([this] {
            m_windows.clear();
            m_desktop.reset();
        });
        ZyGuiThread::Join();
    }

    static void Run(const std::function<void()>& task) { ZyGuiThread::Call(task); }

    /// False when it doesn't come true on the GUI thread in time.
    static bool Becomes(const std::function<bool()>& condition)
    {
        for (int attempt = 0; attempt < 500; ++attempt, std::this_thread::sleep_for(10ms))
        {
            bool isTrue = false;
            Run([&] { isTrue = condition(); });
            if (isTrue)
                return true;
        }
        return false;
    }

    /// Shows a window and waits until it can be seen.
    ZyNativeWindow& Open(Recorder& recorder, ZyNativeWindow::Options options)
    {
        ZyNativeWindow* window = nullptr;
        Run([&] {
            m_windows.push_back(m_desktop->CreateWindow(options, recorder));
            window = m_windows.back().get();
            window->Show();
        });
        EXPECT_TRUE(Becomes([&] { return recorder.Find(Type::Expose) != nullptr; }));
        return *window;
    }

    static void Type(const std::string& input) { ASSERT_EQ(std::system(("xdotool " + input).c_str()), 0); }

    VirtualDisplay m_display;
    std::unique_ptr<ZyDesktop> m_desktop;
    std::vector<std::unique_ptr<ZyNativeWindow>> m_windows;
};

TEST_F(Desktop, TellsOfClicksDoubleClicksWheelAndLeaving)
{
    Recorder recorder;
    Open(recorder, {.bounds = {100, 50, 200, 100}});
    Type("mousemove 110 60 keydown ctrl click 3 keyup ctrl click --repeat 3 --delay 20 1 click 5 mousemove 500 500");
    ASSERT_TRUE(Becomes([&] { return recorder.Find(Type::MouseLeave) != nullptr; }));

    std::vector<std::string> log;
    for (const auto& event : recorder.events)
        if (event.type == Type::ButtonDown || event.type == Type::ButtonUp)
            log.push_back((event.type == Type::ButtonUp ? "up "
                           : event.isDoubleClick        ? "double "
                                                        : "down ") +
                          std::to_string(event.button) + " " + std::to_string(event.modifiers));
    EXPECT_THAT(log, testing::ElementsAre("down 4 20", "up 4 16", "down 1 1", "up 1 0", "double 1 1", "up 1 0",
                                          "down 1 1", "up 1 0"));
    const auto* press = recorder.Find(Type::ButtonDown);
    EXPECT_EQ(press->x, 10);
    EXPECT_EQ(press->y, 10);
    EXPECT_EQ(recorder.Find(Type::Wheel)->wheel, -120);
}

TEST_F(Desktop, TellsOfKeysAndTheirCharacters)
{
    Recorder recorder;
    Open(recorder, {.kind = Kind::Dialog, .bounds = {0, 0, 200, 100}});
    ASSERT_TRUE(Becomes([&] { return recorder.Find(Type::Focus) != nullptr; }));
    Type("key a shift+b F5 Left ctrl+c comma KP_Add type 'é€'");
    Type("key Escape");
    ASSERT_TRUE(Becomes([&] { return !recorder.events.empty() && recorder.events.back().key == ZyKeyEscape; }));

    std::u32string typed;
    std::vector<std::uint32_t> keys;
    for (const auto& event : recorder.events)
        if (event.type == Type::Character)
            typed += event.character;
        else if (event.type == Type::KeyDown && event.key != 0)
            keys.push_back(event.key);
    EXPECT_EQ(typed, U"aB,+é€");
    EXPECT_THAT(keys, testing::ElementsAre('A', ZyKeyShift, 'B', ZyKeyF1 + 4, ZyKeyLeft, ZyKeyControl, 'C', ZyKeyComma,
                                           ZyKeyAdd, ZyKeyEscape));
}

TEST_F(Desktop, ShowsWhatIsPresented)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {20, 30, 64, 32}});
    std::vector<std::uint32_t> pixels(64 * 32, 0xFF102030);
    OtherProgram observer;
    Run([&] {
        window.Present(pixels.data(), 64, 32, {0, 0, 64, 32});
        std::ranges::fill(pixels, 0xFF405060);
        window.Present(pixels.data(), 64, 32, {10, 10, 5, 1000});
    });
    Run([&] { m_desktop->GetMouse(); });
    EXPECT_EQ(observer.GetPixel(20 + 9, 30 + 10), 0x102030u);
    EXPECT_EQ(observer.GetPixel(20 + 10, 30 + 10), 0x405060u);
    EXPECT_EQ(observer.GetPixel(20 + 14, 30 + 31), 0x405060u);
    EXPECT_EQ(observer.GetPixel(20 + 15, 30 + 31), 0x102030u);
}

TEST_F(Desktop, AMenuHearsOfTheMouseEverywhereAndOfKeys)
{
    Recorder editor, menu, submenu;
    Open(editor, {.bounds = {100, 100, 300, 300}});
    Open(menu, {.kind = Kind::Popup, .bounds = {120, 120, 50, 50}});
    auto& child = Open(submenu, {.kind = Kind::Popup, .bounds = {170, 120, 50, 50}});
    editor.events.clear();

    Type("mousemove 130 130 click 1 mousemove 300 300 click 1 mousemove 900 700 click 1 key Down");
    ASSERT_TRUE(Becomes([&] { return submenu.Find(Type::KeyUp) != nullptr; }));
    std::vector<std::pair<int, int>> presses;
    for (const auto& event : submenu.events)
        if (event.type == Type::ButtonDown)
            presses.emplace_back(event.x, event.y);
    EXPECT_THAT(presses, testing::ElementsAre(std::pair(130, 180), std::pair(730, 580)));
    ASSERT_NE(menu.Find(Type::ButtonDown), nullptr);
    EXPECT_EQ(menu.Find(Type::ButtonDown)->x, 10);
    EXPECT_EQ(editor.Find(Type::ButtonDown), nullptr);
    EXPECT_EQ(editor.Find(Type::Focus), nullptr);

    Run([&] { child.Hide(); });
    menu.events.clear();
    Type("click 1");
    EXPECT_TRUE(Becomes([&] { return menu.Find(Type::ButtonUp) != nullptr; }));
}

TEST_F(Desktop, ACapturedMouseIsFollowedOutside)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 50, 50}});
    Run([&] { window.CaptureMouse(true); });
    Type("mousemove 500 90");
    EXPECT_TRUE(Becomes([&] {
        const auto* move = recorder.Find(Type::MouseMove);
        return move && move->x == 400 && move->y == -10;
    }));
    Run([&] { window.CaptureMouse(false); });
    recorder.events.clear();
    Type("mousemove 600 90 mousemove 110 110");
    EXPECT_TRUE(Becomes([&] { return recorder.Find(Type::MouseMove) != nullptr; }));
    EXPECT_EQ(recorder.Find(Type::MouseMove)->x, 10);
}

} // namespace
