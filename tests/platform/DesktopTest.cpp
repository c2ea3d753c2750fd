#include "RealDesktop.h"
#include "platform/ZyKey.h"

#include <gmock/gmock.h>

using Type = ZyNativeEvent::Type;
using Kind = ZyNativeWindow::Kind;

namespace
{

TEST_F(Desktop, TellsOfClicksDoubleClicksWheelAndLeaving)
{
    Recorder recorder;
    Open(recorder, {.bounds = {100, 50, 200, 100}});
    Input("mousemove 110 60 keydown ctrl click 3 keyup ctrl click --repeat 3 --delay 20 1 click 5 mousemove 500 500");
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
    Input("key a shift+b F5 Left ctrl+c comma KP_Add type 'é€'");
    Input("key Escape");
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

    Input("mousemove 130 130 click 1 mousemove 300 300 click 1 mousemove 900 700 click 1 key Down");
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
    Input("click 1");
    EXPECT_TRUE(Becomes([&] { return menu.Find(Type::ButtonUp) != nullptr; }));
}

TEST_F(Desktop, ACapturedMouseIsFollowedOutside)
{
    Recorder recorder;
    auto& window = Open(recorder, {.bounds = {100, 100, 50, 50}});
    Run([&] { window.CaptureMouse(true); });
    Input("mousemove 500 90");
    EXPECT_TRUE(Becomes([&] {
        const auto* move = recorder.Find(Type::MouseMove);
        return move && move->x == 400 && move->y == -10;
    }));
    Run([&] { window.CaptureMouse(false); });
    recorder.events.clear();
    Input("mousemove 600 90 mousemove 110 110");
    EXPECT_TRUE(Becomes([&] { return recorder.Find(Type::MouseMove) != nullptr; }));
    EXPECT_EQ(recorder.Find(Type::MouseMove)->x, 10);
}

} // namespace
