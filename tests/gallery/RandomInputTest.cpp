// A user who clicks, drags and types at random. Nothing may fail; the address sanitizer watches for the rest.

#include "core/text/ZyFormatter.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "gallery/Pages.h"
#include "gui/base/ZyFindControl.h"
#include "gui/controls/ZyStatic.h"
#include "gui/style/ZyTexturedStyle.h"
#include "help/ZyHelpWindow.h"
#include "platform/ZyNestedLoop.h"
#include "soak/ZySandbox.h"
#include "support/ChildProcess.h"
#include "support/ErrorReports.h"
#include "support/ReadFile.h"
#include "support/Snapshot.h"
#include "support/TestDesktop.h"

#include <cstdio>
#include <iterator>
#include <random>
#include <set>
#include <thread>

namespace
{
bool HoldsMouse(const ZyControl* control)
{
    return control->HasCapture() ||
           std::ranges::any_of(control->GetChildren(), HoldsMouse, &std::unique_ptr<ZyControl>::get);
}

/// The page that pretends to work does so until it is cancelled. All other work ends by itself, and each time at
/// another moment for a user who doesn't wait.
bool AwaitsWork()
{
    return std::ranges::any_of(ZyWindowSystem::GetWindows(), [](const ZyWindow* window) {
        const auto* work = dynamic_cast<const ZyProgressWindow*>(window);
        return work && work->IsOpen() &&
               (work->IsCancelled() ||
                ZyFindControl<ZyStatic>(*work, "info").GetContent().GetText() != "Analysing the mix");
    });
}

/// Belongs to the GUI thread.
class RandomUser
{
public:
    explicit RandomUser(const std::string& page) : m_isAlive(page == "Windows")
    {
        ZyMessageDialogWindow::InstallServices();
        ZyHelpWindow::InstallServices();
        m_ui.window.SetStyle(&m_style);
        m_ui.window.SetClosesOnEscape(false);
        m_ui.window.SetCaptionType(ZyCaptionType::None); // Its buttons would close or minimize it.
        m_ui.window.SetSize({800, 450});
        GetGalleryPage(page).fill(m_ui.window, [this](const ZyString&) { m_hasReachedPage = true; });
        m_ui.Open();
    }

    /// Returns when everything that waits for an answer has returned. True when the page has logged something or opened
    /// a window. Each action follows when the one before has had its effect, so that a seed always does the same.
    bool Act(int times)
    {
        m_ui.WhenIdle([&times, this] {
            if (AwaitsWork())
                return std::this_thread::sleep_for(1ms);
            if (times <= 0) // The last one may have waited, with others inside it.
                return Leave();
            do
                Act();
            while (--times > 0 && Below(4) == 0); // Sometimes the hand is quicker than what it has begun.
        });
        m_loop.Run();
        m_ui.WhenIdle({});
        return m_hasReachedPage;
    }

    /// The places of all windows after each action.
    const std::string& GetTrace() const { return m_trace; }

private:
    void Act()
    {
        if (Below(4) != 0) // Sometimes the hand is quicker than a window that closes.
            m_ui.LetClickGuardPass();
        for (; AwaitsWork(); m_ui.Settle())
            std::this_thread::sleep_for(1ms);
        if (!m_ui.desktop->GetWindows().empty())
            Act(*m_ui.desktop);
        const bool isButtonHeld = (m_ui.desktop->GetMouse().modifiers & ZySystemEvent::AnyButton) != 0;
        EXPECT_TRUE(isButtonHeld || std::ranges::none_of(ZyWindowSystem::GetWindows(), HoldsMouse))
            << "Other programs would get no click.";
        EXPECT_TRUE(isButtonHeld || !ZyWindowSystem::Get().IsMouseHeld()) << "A gesture would never end.";
        m_hasReachedPage |= ZyWindowSystem::GetWindows().size() > 1;
        for (const ZyMemoryDesktop::Window* window : m_ui.desktop->GetWindows())
        {
            const ZyNativeRect place = window->GetBounds();
            m_trace += ZyFormat("{0},{1} {2}x{3} ", place.x, place.y, place.width, place.height).ToUTF8();
        }
        m_trace += '\n';
        if (Below(20) == 0)
            ExpectUpToDatePictures();
    }

    /// Who waited for one window may open another.
    void Leave()
    {
        m_loop.End(0);
        const auto& windows = ZyWindowSystem::GetWindows();
        if (const auto open = std::ranges::find_if(windows, &ZyWindow::IsOpen); open != windows.end())
            (*open)->Close();
    }

    int Below(int limit) { return std::uniform_int_distribution(0, limit - 1)(m_random); }

    void ExpectUpToDatePictures()
    {
        if (m_isAlive)
            return;
        m_ui.Settle();
        for (ZyWindow* const window : ZyWindowSystem::GetWindows())
        {
            const bool isSqueezed = ZyMax(window->GetSize(), window->GetMinimalSize()) != window->GetSize();
            EXPECT_TRUE(!window->IsOnScreen() || isSqueezed || IsUpToDate(*window)) << window->GetName().ToUTF8();
        }
    }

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
        switch (Below(14))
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
        case 6:
            return desktop.PressButton(button); // And holds it for a while.
        case 7:
            return desktop.ReleaseButton(button);
        case 8:
            m_ui.window.OfferEvent({.type = ZyNativeEvent::Type::Focus, .isGained = Below(2) == 0});
            return;
        case 9:
            return ResizeAWindow(desktop);
        default:
            return MoveNearAWindow(desktop);
        }
    }

    /// Tiling desktops give windows any size.
    void ResizeAWindow(const ZyMemoryDesktop& desktop)
    {
        const auto& windows = desktop.GetWindows();
        ZyMemoryDesktop::Window& window = *windows[static_cast<std::size_t>(Below(static_cast<int>(windows.size())))];
        const ZyNativeRect place = window.GetBounds();
        const int width = 1 + Below(OneOf({100, 1500})), height = 1 + Below(OneOf({100, 900}));
        window.SetBounds({place.x, place.y, width, height});
    }

    void MoveNearAWindow(ZyMemoryDesktop& desktop)
    {
        const auto& windows = desktop.GetWindows();
        if (windows.empty())
            return;
        const ZyNativeRect bounds = windows.begin()[Below(static_cast<int>(windows.size()))]->GetBounds();
        desktop.MoveMouse(bounds.x - 5 + Below(bounds.width + 10), bounds.y - 5 + Below(bounds.height + 10));
    }

    ZyTexturedStyle m_style;
    std::mt19937 m_random{1 + static_cast<unsigned>(GTEST_FLAG_GET(random_seed))};
    const bool m_isAlive; ///< Another thread moves something on the page.
    bool m_hasReachedPage = false;
    std::string m_trace;
    ZyNestedLoop m_loop;
    TestDesktop m_ui;
};

std::string PlayWith(const char* page, int times)
{
    const std::set<std::string> silentPages{"RichText", "Icons", "States", "Files"};
    const FailOnErrorReports listener;
    std::string trace;
    ZyGuiThread::Call([&] {
        RandomUser user(page);
        EXPECT_TRUE(user.Act(times) || silentPages.contains(page)) << "The input never reached the page.";
        trace = user.GetTrace();
    });
    ZyGuiThread::Join();
    return trace;
}

/// In a sandbox: even the help window can write a manual over any file. Returns the trace.
std::string PlayInSandbox(const char* page, int times)
{
    ZyGuiThread::Join(); // Only this thread goes on in the child.
    ZySandbox sandbox;
    sandbox.RefuseCalls();
    const TemporaryFolder folder;
    const auto file = folder.GetPath() / "trace";
    std::ofstream stream(file); // The child could not open it.
    const int status = Fork([&] {
        sandbox.Enter(ZY_GALLERY_DESCRIPTIONS);
        stream << PlayWith(page, times) << std::flush;
        std::fflush(nullptr);
        _exit(testing::Test::HasFailure());
    });
    EXPECT_EQ(status, 0);
    return ReadFile(file);
}

std::vector<const char*> GetPageNames()
{
    std::vector<const char*> names;
    std::ranges::transform(GetGalleryPages(), std::back_inserter(names), &ZyGalleryPage::name);
    return names;
}
} // namespace

struct RandomInput : testing::TestWithParam<const char*>
{};
INSTANTIATE_TEST_SUITE_P(On, RandomInput, testing::ValuesIn(GetPageNames()),
                         [](const auto& test) { return std::string(test.param); });

TEST_P(RandomInput, DoesNoHarm) { PlayInSandbox(GetParam(), 3000); }

/// Messages there name the home and the web service.
TEST(RandomInputWithPaths, IsTheSameForASeed)
{
    for (const char* const page : {"Dialogs", "Presets"})
        EXPECT_EQ(PlayInSandbox(page, 1000), PlayInSandbox(page, 1000)) << page;
}
