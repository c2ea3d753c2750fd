#pragma once

#include "gallery/Hands.h"
#include "gui/base/windows/ZyWindow.h"
#include "support/ErrorReports.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <deque>
#include <mutex>
#include <source_location>

/// What a user does with a page of the gallery: once on a real display with real input, once on a desktop in memory.
///
///     SCENES_OF_PAGE(Buttons);
///
///     TEST_P(ButtonsScene, AClickClicks)
///     {
///         Click("Push");
///         Expect("Push clicked");
///     }
///
/// A scene runs beside the GUI thread, so it waits for what it expects: a line of the page's log, or a condition.
/// Controls are found by name in all open windows, the newest first; "a/b" is the control b somewhere inside a.
class Scene : public testing::TestWithParam<const char*>
{
protected:
    explicit Scene(const char* page);
    ~Scene() override;

    /// Closes the window and opens a new one, which gets its stored state.
    void Reopen();

    // Acting.

    void Click(ZyPoint point, ZyMouseButton button = ZyMouseButton::Left);
    void Click(const char* name, ZyMouseButton button = ZyMouseButton::Left) { Click(Find(name), button); }
    void Drag(ZyPoint from, ZyPoint to);
    void Type(std::initializer_list<const char*> keys); ///< By the names of Hands.

    // Looking.

    /// Waits until the page logs a line, and forgets all that came before it.
    void Expect(const std::string& line) { Take(line); }
    /// The same, but nothing else may have come before it.
    void ExpectNext(const std::string& line);
    /// Until something holds on the GUI thread.
    static void WaitUntil(const std::function<bool()>& condition,
                          std::source_location caller = std::source_location::current());
    /// Until a window is open and has the keyboard.
    void WaitForWindow(const char* name);

    /// Where a control is on the screen, once it shows.
    static ZyRect GetPlace(const char* name);
    static ZyPoint Find(const char* name); ///< The centre of that.
    /// For the GUI thread, as in the condition of WaitUntil. Throws when no such control is showing.
    template <typename T = ZyControl>
    static T& Get(const char* name)
    {
        return dynamic_cast<T&>(GetControl(name));
    }

    std::unique_ptr<Hands> m_hands;
    std::unique_ptr<ZyWindow> m_window;

private:
    void Open();
    void Close();
    void Write(std::string line);
    std::vector<std::string> Take(const std::string& line);
    static ZyControl& GetControl(const char* name);

    const char* m_page;
    FailOnErrorReports m_listener;
    TemporaryFolder m_stateFolder;
    std::mutex m_mutex;
    std::condition_variable m_hasLine;
    std::deque<std::string> m_lines;
};

/// Runs the tests of a class derived from Scene on both desktops.
#define RUN_ON_BOTH_DESKTOPS(suite)                                        \
    INSTANTIATE_TEST_SUITE_P(On, suite, testing::Values("Xvfb", "Memory"), \
                             [](const auto& test) { return std::string(test.param); })

/// Makes the suite <page>Scene, whose tests begin with that page open.
#define SCENES_OF_PAGE(page)            \
    struct page##Scene : Scene          \
    {                                   \
        page##Scene() : Scene(#page) {} \
    };                                  \
    RUN_ON_BOTH_DESKTOPS(page##Scene)
