#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/RealDesktop.h"

namespace
{
/// Low on a screen with a window manager.
class WindowPlace : public Desktop
{
protected:
    WindowPlace()
    {
        m_display.StartWindowManager();
        Run([this] {
            ZyWindowSystem::Get().SetDesktop(std::move(m_desktop));
            window = std::make_unique<ZyWindow>("Low");
            window->SetCaption("Low");
            window->SetSavesState(false);
            window->SetMinimalClientSize({200, 200});
            window->MoveToFitScreen(home);
            window->ShowModeless(nullptr);
        });
        EXPECT_TRUE(Becomes([&] { return window->IsActive() && IsAt(home); }));
    }
    ~WindowPlace() override
    {
        Run([this] { window.reset(); });
    }

    /// Both for the program and for the display.
    bool IsAt(ZyPoint place) const
    {
        const ZyNativeRect bounds = window->GetNativeWindow()->GetBounds();
        return window->GetPosition() == place && ZyPoint{bounds.x, bounds.y} == place;
    }

    void SetHeight(int height)
    {
        Run([&] {
            window->SetRect(ZyRect::FromSize(window->GetPosition().x, window->GetPosition().y, 200, height));
            window->ReturnToScreen();
        });
    }

    const ZyPoint home{300, 450};
    std::unique_ptr<ZyWindow> window;
};
} // namespace

TEST_F(WindowPlace, IsKeptThoughTheWindowManagerTakesItsTimeToMoveAWindowThatHasGrown)
{
    Input("mousemove 350 500");
    m_display.Hold(true);
    SetHeight(600);
    Input("mousemove 350 510 sleep 0.05 mousemove 350 520"); // The window still is where it was.
    EXPECT_TRUE(Becomes([&] { return IsAt(home); }));
    m_display.Hold(false);
    EXPECT_TRUE(Becomes([&] { return window->GetPosition().y < 200; }));
    SetHeight(200);
    EXPECT_TRUE(Becomes([&] { return IsAt(home); }));
}

TEST_F(WindowPlace, IsWhereTheUserHasPutAWindowSince)
{
    SetHeight(600);
    EXPECT_TRUE(Becomes([&] { return window->GetPosition().y < 200; }));
    Input("search --name Low windowmove 20 30");
    EXPECT_TRUE(Becomes([&] { return IsAt({20, 30}); }));
    SetHeight(200);
    EXPECT_TRUE(Becomes([&] { return IsAt({20, 30}); }));
}
