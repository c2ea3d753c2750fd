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
    Input("mouseup 1 mousemove_relative 7 0");
    EXPECT_TRUE(Becomes([&] { return dial->mouse == ZyPoint{57, 100}; })) << dial->mouse.x << ' ' << dial->mouse.y;
}
