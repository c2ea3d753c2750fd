#include "drawing/ZyDrawer.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/values/ZyRotator.h"
#include "io/values/ZyValueNumber.h"
#include "platform/WaylandDesktop.h"

namespace
{
/// Easy to find on the screen.
class RedDial final : public ZyRotator
{
public:
    using ZyRotator::ZyRotator;
    void Paint(ZyDrawer& drawer) override
    {
        drawer.FillRectangle(GetClientRect(), ZyColor::FromRGB(color), ZyColorOp::Copy);
    }
    bool OnMouseMove(const ZyMouseEvent& event) override
    {
        mouse = event.position;
        return true;
    }

    static constexpr std::uint32_t color = 0xFE0102;
    ZyPoint mouse{0, 0};
};

class DialOnWayland : public WaylandDesktop
{
protected:
    DialOnWayland()
    {
        Run([this] {
            ZyWindowSystem::Get().SetDesktop(std::move(m_desktop));
            window = std::make_unique<ZyWindow>("Dial");
            window->SetSavesState(false);
            auto number = std::make_unique<ZyValueNumber<double>>(&value, 0, 10'000);
            number->SetIncrements(1, 10);
            dial = &window->AddChild<RedDial>("dial", std::move(number));
            dial->SetMinimalClientSize({200, 200});
            window->SetOverlayControl(dial);
            window->ShowModeless(nullptr);
        });
    }
    ~DialOnWayland() override
    {
        Run([this] { window.reset(); });
    }

    double value = 5000;
    std::unique_ptr<ZyWindow> window;
    RedDial* dial = nullptr;
};
} // namespace

// The desktop keeps the pointer only when it is asked to while that is still inside the window.
TEST_F(DialOnWayland, AQuickDragNeitherEndsAtTheEdgeOfTheScreenNorLosesThePointer)
{
    ASSERT_TRUE(Becomes([&] { return Find(RedDial::color).has_value(); }));
    const ZyNativeRect place = *Find(RedDial::color);
    EXPECT_TRUE(Becomes([&] {
        EnterAt(place, 50, 100);
        return dial->mouse == ZyPoint{50, 100};
    }));
    Input("mousedown 1");
    MoveTo(place, 50, 103);
    EXPECT_TRUE(Becomes([&] { return value == 5000 - 4 * 3; })) << value;
    MoveTo(place, 50, 400);
    EXPECT_TRUE(Becomes([&] { return value == 5000 - 4 * 300; })) << value;
    Input("mouseup 1");
    EXPECT_TRUE(Becomes([&] {
        Input("mousemove_relative 1 0"); // What comes before the pointer is back gets lost.
        // Weston 16 takes it back only to where it was held from, after the first move.
        return dial->mouse.x > 50 && dial->mouse.x < 100 && std::abs(dial->mouse.y - 100) <= 3;
    })) << dial->mouse.x
        << ' ' << dial->mouse.y;
}

namespace
{
/// Turns by 4 for each pixel.
class DialOfBusyProgram : public Desktop
{
protected:
    DialOfBusyProgram()
    {
        Run([this] {
            ZyWindowSystem::Get().SetDesktop(std::move(m_desktop));
            window = std::make_unique<ZyWindow>("Dial");
            window->SetSavesState(false);
            auto number = std::make_unique<ZyValueNumber<double>>(&value, -10'000, 10'000);
            number->SetIncrements(1, 10);
            auto& dial = window->AddChild<ZyRotator>("dial", std::move(number));
            dial.SetMinimalClientSize({400, 400});
            window->SetOverlayControl(&dial);
            window->ShowModeless(nullptr);
            start = dial.ToScreen({200, 200});
        });
    }
    ~DialOfBusyProgram() override
    {
        Run([this] { window.reset(); });
    }

    double value = 0;
    std::unique_ptr<ZyWindow> window;
    ZyPoint start;
};
} // namespace

TEST_F(DialOfBusyProgram, CountsAllMovesThatArriveTogether)
{
    Input("mousemove " + std::to_string(start.x) + " " + std::to_string(start.y) + " mousedown 1");
    ASSERT_TRUE(Becomes([&] { return ZyWindowSystem::Get().IsMouseHeld(); }));
    for (const auto& [step, reached] : {std::pair("-5", 8000), {"5", 0}})
    {
        std::string moves;
        for (int move = 0; move < 20; ++move)
            moves += std::string("mousemove_relative -- 0 ") + step + " ";
        for (int burst = 0; burst < 20; ++burst)
            Run([&] { Input(moves); });
        EXPECT_TRUE(Becomes([&] { return value == reached; })) << value;
    }
    Input("mouseup 1");
}
