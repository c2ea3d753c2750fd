// A user who clicks, drags and types at random. Nothing may fail; the address sanitizer watches for the rest.

#include "gallery/Pages.h"
#include "gui/style/ZyTexturedStyle.h"
#include "support/TestDesktop.h"

#include <random>

namespace
{
class RandomUser
{
public:
    explicit RandomUser(const char* page)
    {
        m_ui.window.SetStyle(&m_style);
        m_ui.window.SetClosesOnEscape(false);
        m_ui.window.SetCaptionType(ZyCaptionType::None); // Its buttons would close or minimize it.
        m_ui.window.SetSize({800, 450});
        GetGalleryPage(page).fill(m_ui.window, [this](const ZyString&) { ++m_loggedLines; });
        m_ui.Open();
    }

    /// Answers how many lines the page logged.
    int Work(int actions)
    {
        m_actionsLeft = actions;
        ZyGuiThread::Post([this] { GoOn(); });
        m_loop.Run();
        return m_loggedLines;
    }

private:
    /// Each action is posted, so that it also comes while a menu or a dialog waits for its answer.
    void GoOn()
    {
        if (m_actionsLeft-- == 0)
        {
            m_ui.window.Close();
            return m_loop.End(0);
        }
        m_ui.LetClickGuardPass();
        Act(*m_ui.desktop);
        ZyGuiThread::Post([this] { GoOn(); });
    }

    int Below(int limit) { return std::uniform_int_distribution(0, limit - 1)(m_random); }

    template <typename T>
    T OneOf(std::initializer_list<T> choices)
    {
        return choices.begin()[Below(static_cast<int>(choices.size()))];
    }

    void Act(ZyMemoryDesktop& desktop)
    {
        const auto button =
            OneOf<std::uint8_t>({ZyNativeEvent::LeftButton, ZyNativeEvent::LeftButton, ZyNativeEvent::RightButton});
        const auto key =
            OneOf<std::uint32_t>({ZyKeyTab, ZyKeyEnter, ZyKeyEscape, ZyKeySpace, ZyKeyPageUp, ZyKeyPageDown, ZyKeyEnd,
                                  ZyKeyHome, ZyKeyLeft, ZyKeyUp, ZyKeyRight, ZyKeyDown, 'A'});
        switch (Below(10))
        {
        case 0:
        case 1:
            desktop.PressButton(button, Below(5) == 0);
            if (Below(3) == 0)
                MoveNearAWindow(desktop);
            return desktop.ReleaseButton(button);
        case 2:
            return desktop.TurnWheel(Below(721) - 360);
        case 3:
            return desktop.HoldModifiers(OneOf<std::uint8_t>({0, 0, ZyNativeEvent::Shift, ZyNativeEvent::Control}));
        case 4:
        case 5:
            desktop.PressKey(key);
            desktop.ReleaseKey(key);
            return;
        default:
            return MoveNearAWindow(desktop);
        }
    }

    void MoveNearAWindow(ZyMemoryDesktop& desktop)
    {
        const auto& windows = desktop.GetWindows();
        const ZyNativeRect bounds = windows.begin()[Below(static_cast<int>(windows.size()))]->GetBounds();
        desktop.MoveMouse(bounds.x - 5 + Below(bounds.width + 10), bounds.y - 5 + Below(bounds.height + 10));
    }

    ZyTexturedStyle m_style;
    std::mt19937 m_random{1};
    int m_actionsLeft = 0, m_loggedLines = 0;
    ZyNestedLoop m_loop;
    TestDesktop m_ui;
};
} // namespace

// Only pages that touch nothing outside of the program.
GUI_TEST(RandomInput, DoesNoHarm)
{
    for (const char* page : {"Lists", "Menus"})
        EXPECT_GT(RandomUser(page).Work(5000), 50) << page;
}
