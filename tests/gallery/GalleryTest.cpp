// What a user does with windows, once on a real display with real input and once on a desktop in memory.

#include "gallery/Gallery.h"

#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyKey.h"
#include "platform/ZyMemoryDesktop.h"
#include "support/ErrorReports.h"
#include "support/TemporaryFolder.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <condition_variable>
#include <mutex>

using namespace std::chrono_literals;

namespace
{
/// A user's hands.
class Hands
{
public:
    virtual ~Hands() = default;
    virtual void Move(ZyPoint point) = 0;
    virtual void Press() = 0;
    virtual void Release() = 0;
    virtual void PressAgain() = 0; ///< The second press of a double click.
    virtual void TurnWheelUp() = 0;
    /// "Tab", "space", "ctrl+v" or a letter.
    virtual void Key(const std::string& name) = 0;

    void Click(ZyPoint point)
    {
        // The click that closed a window is over after a moment.
        std::this_thread::sleep_for(120ms);
        Move(point);
        Press();
        Release();
    }
};

// Works through xdotool, so input takes the same way through the X server as that of a real user.
// The display is a member and thus exists before the constructor starts a window manager on it.
class RealHands final : public Hands
{
public:
    RealHands() { m_display.StartWindowManager(); }

    void Move(ZyPoint point) override { Do("mousemove " + std::to_string(point.x) + " " + std::to_string(point.y)); }
    void Press() override { Do("mousedown 1"); }
    // On a real display a double click is only two presses in quick succession, so no other
    // command is needed.
    void PressAgain() override { Press(); }
    void Release() override { Do("mouseup 1"); }
    // X reports a turn of the wheel as a click, and button 4 is up.
    void TurnWheelUp() override { Do("click 4"); }
    void Key(const std::string& name) override { Do("key " + name); }

private:
    // A command that fails marks the test as failed but leaves only this function, so the steps
    // after it still run.
    static void Do(const std::string& what) { ASSERT_EQ(std::system(("xdotool " + what).c_str()), 0); }

    VirtualDisplay m_display;
};

// Does each step as a task on the GUI thread, because the desktop in memory belongs to it while
// the test runs on another.
class HandsInMemory final : public Hands
{
public:
    HandsInMemory()
    {
        ZyGuiThread::Call([this] {
            auto desktop = std::make_unique<ZyMemoryDesktop>();
            // The window system becomes the owner below, so this pointer is good only as long as
            // that desktop stays in place.
            m_desktop = desktop.get();
            ZyWindowSystem::Get().SetDesktop(std::move(desktop));
        });
    }

    void Move(ZyPoint point) override
    {
        Do([&] { m_desktop->MoveMouse(point.x, point.y); });
    }
    void Press() override
    {
        Do([&] { m_desktop->PressButton(ZyNativeEvent::LeftButton); });
    }
    void PressAgain() override
    {
        Do([&] { m_desktop->PressButton(ZyNativeEvent::LeftButton, true); });
    }
    void Release() override
    {
        Do([&] { m_desktop->ReleaseButton(ZyNativeEvent::LeftButton); });
    }
    void TurnWheelUp() override
    {
        // 120 is one notch, which "Pad turned 1" relies on.
        Do([&] { m_desktop->TurnWheel(120); });
    }
    void Key(const std::string& name) override
    {
        const bool isCommand = name.starts_with("ctrl+");
        const auto character = static_cast<unsigned char>(name.back());
        // Letters go by their capital, so "ctrl+v" gives the key V from its last letter. A further
        // name such as "Return" needs a case here, or its last letter would be pressed.
        const std::uint32_t key = name == "Tab"      ? ZyKeyTab
                                  : name == "space"  ? ZyKeySpace
                                  : name == "Escape" ? ZyKeyEscape
                                                     : static_cast<std::uint32_t>(std::toupper(character));
        Do([&] {
            m_desktop->HoldModifiers(isCommand ? ZyNativeEvent::Control : 0);
            // Only a single letter also types text. Commands and named keys carry no character.
            m_desktop->PressKey(key, isCommand || name.size() > 1 ? 0 : character);
            m_desktop->ReleaseKey(key);
            m_desktop->HoldModifiers(0);
        });
    }

private:
    static void Do(const ZyGuiThread::Task& task) { ZyGuiThread::Call(task); }

    ZyMemoryDesktop* m_desktop = nullptr;
};

// Runs each test with one kind of hands. The gallery writes its lines on the GUI thread, the test
// waits for them on its own, and what both touch is guarded by the mutex. Windows and controls are
// reached only through tasks on the GUI thread.
class Gallery : public testing::TestWithParam<const char*>
{
protected:
    Gallery()
    {
        if (GetParam() == std::string("Xvfb"))
            m_hands = std::make_unique<RealHands>();
        else
            m_hands = std::make_unique<HandsInMemory>();
        // The hands come first because they bring the desktop on which the window opens.
        Open();
    }

    ~Gallery() override
    {
        // The window calls Write until it is closed, so it has to go before the lines and their
        // mutex do. After the join no task can be left that uses them.
        Close();
        ZyGuiThread::Join();
    }

    void Open()
    {
        ZyGuiThread::Call([this] {
            // The folder stays the same for the whole test, so a window that is opened again finds
            // the state of the one before.
            ZyWindowSystem::Get().SetStateFolder(m_folder.GetPath().string());
            m_window = std::make_unique<ZyWindow>("Gallery");
            m_window->SetCaption("Gallery");
            m_window->SetSize({800, 450});
            FillGallery(*m_window, [this](const ZyString& line) { Write(line.ToUTF8()); });
            m_window->ShowModeless(nullptr);
        });
        // Keys typed before the window is active would be lost to it.
        WaitUntil([this] { return m_window->IsActive(); });
        // A window manager may still move it.
        std::this_thread::sleep_for(300ms);
    }

    /// Until something holds on the GUI thread: busy machines take their time.
    static void WaitUntil(const std::function<bool()>& condition)
    {
        // 500 pauses of 10 ms make at least 5 seconds. When they have passed the test is marked as
        // failed but goes on.
        for (int attempt = 0; attempt < 500; ++attempt, std::this_thread::sleep_for(10ms))
        {
            bool isTrue = false;
            ZyGuiThread::Call([&] { isTrue = condition(); });
            if (isTrue)
                return;
        }
        ADD_FAILURE() << "It never came about.";
    }

    void OpenDialog()
    {
        m_hands->Click(Find("Dialog"));
        // The dialog has taken over once the gallery is no longer active.
        WaitUntil([this] { return !m_window->IsActive(); });
        std::this_thread::sleep_for(100ms);
    }

    void OpenMenu()
    {
        m_hands->Click(Find("Menu"));
        Expect("Menu clicked");
        // The line tells only that the button was clicked, so this gives the menu time to come up
        // before a test clicks into it.
        std::this_thread::sleep_for(300ms);
    }

    // Needs an open window. The destructor closes once more, so a test that calls this has to call
    // Open again.
    void Close()
    {
        ZyGuiThread::Call([this] {
            m_window->Close();
            m_window.reset();
        });
    }

    void Write(std::string line)
    {
        // Runs on the GUI thread while the test may be looking through the lines.
        const std::lock_guard lock(m_mutex);
        m_lines.push_back(std::move(line));
        m_hasLine.notify_one();
    }

    /// Waits until the gallery writes a line; forgets all that came before it.
    void Expect(const std::string& line)
    {
        std::unique_lock lock(m_mutex);
        const auto take = [&] {
            const auto found = std::ranges::find(m_lines, line);
            if (found == m_lines.end())
                return false;
            // Takes the line itself away too, so the same text must be written again to be found
            // twice. Lines have to be expected in the order in which they come.
            m_lines.erase(m_lines.begin(), found + 1);
            return true;
        };
        // Looks through the lines that are already there before it waits, and lets go of the mutex
        // while waiting so that Write can add more.
        if (m_hasLine.wait_for(lock, 5s, take))
            return;
        // The lines still waiting go into the message, to show what the gallery did instead.
        std::string all;
        for (const auto& other : m_lines)
            all += "\n  " + other;
        ADD_FAILURE() << "\"" << line << "\" never came, but:" << all;
    }

    /// Where a control is on the screen.
    ZyRect GetPlace(const ZyString& name)
    {
        ZyRect place;
        ZyGuiThread::Call([&] {
            if (const ZyControl* control = FindControl(*m_window, name))
                place = ::Move(control->GetBounds(), m_window->GetPosition() + control->GetWindowPosition());
        });
        // An unknown name leaves the place empty, so it fails here just as a control without any
        // size does.
        EXPECT_FALSE(place.IsEmpty()) << name.ToUTF8();
        return place;
    }

    ZyPoint Find(const ZyString& name)
    {
        const ZyRect place = GetPlace(name);
        return {(place.x1 + place.x2) / 2, (place.y1 + place.y2) / 2};
    }

    void Type(std::initializer_list<const char*> keys)
    {
        for (const char* key : keys)
            m_hands->Key(key);
    }

    std::unique_ptr<Hands> m_hands;
    std::unique_ptr<ZyWindow> m_window;

private:
    // Starts with the parent itself, so "Gallery" gives the window, and then goes down each branch
    // in turn. The first control of that name wins.
    static const ZyControl* FindControl(const ZyControl& parent, const ZyString& name)
    {
        if (parent.GetName() == name)
            return &parent;
        for (const auto& child : parent.GetChildren())
            if (const ZyControl* found = FindControl(*child, name))
                return found;
        return nullptr;
    }

    FailOnErrorReports m_listener;
    // Each test has a folder of its own, so it begins without the state that others left.
    TemporaryFolder m_folder;
    std::mutex m_mutex;
    std::condition_variable m_hasLine;
    std::vector<std::string> m_lines;
};
} // namespace

TEST_P(Gallery, MouseAndKeysReachTheControls)
{
    Expect("Clock shows 1.0 s");
    m_hands->Click(Find("Two"));
    Expect("Two clicked");
    // The click has given "Two" the focus, so one Tab leads to "Three".
    Type({"Tab", "space"});
    Expect("Three clicked");
    Type({"ctrl+s"});
    Expect("Ctrl+S");

    const ZyPoint pad = Find("Pad");
    m_hands->Click(pad);
    // The pointer still rests on the pad after the click, and the wheel goes to the control below
    // it.
    m_hands->TurnWheelUp();
    Expect("Pad turned 1");
    m_hands->Press();
    m_hands->Move(Find("One"));
    m_hands->Release();
    // The button is let go over "One", yet the pad gets the release, because it was pressed there.
    // It reports the dot from its own corner, so that corner is taken off.
    const ZyPoint dot = Find("One") - ZyPoint{GetPlace("Pad").x1, GetPlace("Pad").y1};
    Expect("Pad dropped its dot at " + std::to_string(dot.x) + " " + std::to_string(dot.y));
    m_hands->Click(Find("One"));
    Expect("One clicked");
}

TEST_P(Gallery, TextIsTypedCopiedAndPasted)
{
    m_hands->Click(Find("Edit"));
    Type({"h", "i"});
    Expect("Edit holds \"hi\"");
    // Nothing is selected at any time here: copying and cutting then take the whole text.
    Type({"ctrl+c", "ctrl+v"});
    Expect("Edit holds \"hihi\"");
    Type({"ctrl+x"});
    Expect("Edit holds \"\"");
    Type({"ctrl+v"});
    Expect("Edit holds \"hihi\"");
}

TEST_P(Gallery, DialogBlocksTheWindowUntilItIsAnswered)
{
    OpenDialog();
    // The window behind the dialog must not react or take the focus, so the letter below still
    // goes to "Reason".
    m_hands->Click(Find("One"));
    Type({"a"});
    Expect("Reason holds \"a\"");
    Type({"Tab", "space"});
    Expect("Yes clicked");
    Expect("Dialog answered 3");
    OpenDialog();
    Type({"Escape"});
    Expect("Dialog answered 2");
    // After the answer the window takes clicks again.
    m_hands->Click(Find("Three"));
    Expect("Three clicked");
}

TEST_P(Gallery, MenuAnswersOrGoesWithAClickOutside)
{
    const ZyPoint menu = Find("Menu");
    OpenMenu();
    // The menu opens below its button, and 22 pixels under the middle lies the entry that answers
    // 10.
    m_hands->Click({menu.x, menu.y + 22});
    Expect("Menu answered 10");
    OpenMenu();
    m_hands->Click(Find("Pad"));
    Expect("Menu answered 2");
}

TEST_P(Gallery, ComesBackAsItWasLeft)
{
    const ZyRect first = GetPlace("Gallery");
    // The right and bottom edges of a rectangle lie just outside it, so the last pixel is one
    // less. The other point is in the title bar, which moves the window.
    const ZyPoint caption{first.x1 + 300, first.y1 + 10}, corner{first.x2 - 1, first.y2 - 1};
    m_hands->Move(corner);
    m_hands->Press();
    m_hands->Move({corner.x + 60, corner.y + 40});
    m_hands->Release();
    m_hands->Move(caption);
    m_hands->Press();
    m_hands->Move({caption.x - 50, caption.y + 30});
    m_hands->Release();
    // A slow window manager may still report the place before the last one.
    const auto hasMoved = [&] { return m_window->GetPosition() == ZyPoint{first.x1 - 50, first.y1 + 30}; };
    WaitUntil(hasMoved);
    std::this_thread::sleep_for(300ms);
    // Asked once more after the pause, since a late report of the old place would undo the first
    // yes.
    WaitUntil(hasMoved);
    const ZyRect left = GetPlace("Gallery");
    // The size may be off by 2 pixels after a drag, but what is then stored has to come back
    // exactly.
    EXPECT_NEAR(left.GetWidth(), first.GetWidth() + 60, 2);
    EXPECT_NEAR(left.GetHeight(), first.GetHeight() + 40, 2);
    Close();
    Open();
    EXPECT_EQ(GetPlace("Gallery"), left);

    m_hands->Click({left.x1 + 300, left.y1 + 10});
    // Together with the click before it this is a double click on the title bar, which maximizes
    // the window.
    m_hands->PressAgain();
    m_hands->Release();
    WaitUntil([&] { return m_window->GetSize().x > left.GetWidth(); });
    const ZyRect maximized = GetPlace("Gallery");
    Close();
    Open();
    // The second window must come up maximized too, and not in the size it had before.
    EXPECT_EQ(GetPlace("Gallery"), maximized);
}

// The kind of desktop becomes the end of each test's name, so a failure tells at once where it
// happened. GoogleTest allows only letters, digits and underscores there.
INSTANTIATE_TEST_SUITE_P(On, Gallery, testing::Values("Xvfb", "Memory"),
                         [](const auto& test) { return std::string(test.param); });
