// A user who clicks, drags and types at random. Nothing may fail; the address sanitizer watches for the rest.

#include "gallery/Pages.h"
#include "gui/style/ZyTexturedStyle.h"
#include "support/ErrorReports.h"
#include "support/HarmlessPages.h"
#include "support/TestDesktop.h"

#include <random>
#include <set>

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
            OneOf<std::uint8_t>({ZyNativeEvent::LeftButton, ZyNativeEvent::LeftButton, ZyNativeEvent::LeftButton,
                                 ZyNativeEvent::RightButton, ZyNativeEvent::MiddleButton});
        const auto key = OneOf<std::uint32_t>({ZyKeyTab, ZyKeyEnter, ZyKeyEscape, ZyKeySpace, ZyKeyPageUp,
                                               ZyKeyPageDown, ZyKeyEnd, ZyKeyHome, ZyKeyLeft, ZyKeyUp, ZyKeyRight,
                                               ZyKeyDown, ZyKeyBackspace, ZyKeyDelete, 'A', 'C', 'V'});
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
            desktop.PressKey(key, OneOf<char32_t>({0, 0, U'a', U'7', U' ', U'<', U'😀'}));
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

struct RandomInput : testing::TestWithParam<const char*>
{};
INSTANTIATE_TEST_SUITE_P(On, RandomInput, testing::ValuesIn(harmlessPages),
                         [](const auto& test) { return std::string(test.param); });

TEST_P(RandomInput, DoesNoHarm)
{
    const std::set<std::string> silentPages{"RichText", "Icons", "States"};
    const FailOnErrorReports listener;
    int loggedLines = 0;
    ZyGuiThread::Call([&] { loggedLines = RandomUser(GetParam()).Work(3000); });
    ZyGuiThread::Join();
    EXPECT_TRUE(loggedLines > 0 || silentPages.contains(GetParam())) << "The input never reached the page.";
}

TEST(RandomInputPages, AreAllButThoseThatReachFiles)
{
    std::set<std::string> sorted(harmlessPages.begin(), harmlessPages.end());
    sorted.insert(pagesThatReachFiles.begin(), pagesThatReachFiles.end());
    for (const ZyGalleryPage& page : GetGalleryPages())
        EXPECT_TRUE(sorted.contains(page.name)) << page.name << " is missing in support/HarmlessPages.h.";
}
