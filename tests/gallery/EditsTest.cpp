// Typing, turning knobs, and the small windows that these open.

#include "gallery/Scene.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/edits/ZyEdit.h"
#include "gui/values/ZyKnob.h"
#include "platform/RealDesktop.h"
#include "platform/ZyGuiThread.h"

namespace
{
bool RunCommand(const std::string& command) { return std::system(command.c_str()) == 0; }

// Counts only windows that are on the screen. With the page open, two means that one menu has come
// up as well.
bool HasWindows(std::size_t count)
{
    return static_cast<std::size_t>(std::ranges::count_if(ZyWindowSystem::Get().GetWindows(), &ZyWindow::IsOnScreen)) ==
           count;
}

// The desktop is asked on the GUI thread, and the answer is brought back in a local variable.
ZyPoint GetMouse()
{
    ZyNativeEvent mouse{};
    ZyGuiThread::Call([&] { mouse = ZyWindowSystem::Get().GetDesktop().GetMouse(); });
    return {mouse.x, mouse.y};
}

/// On a knob's dial, or on the first word of an edit.
ZyPoint AtStartOf(const ZyRect& place) { return {place.x1 + 14, (place.y1 + place.y2) / 2}; }
} // namespace

SCENES_OF_PAGE(Edits);

TEST_P(EditsScene, TypesOverAWordAndPastesElsewhere)
{
    m_hands->Move(AtStartOf(GetPlace("Track")));
    m_hands->DoubleClick();
    // The double click selects "Lead", which the first letter replaces. The 2 is taken back, so
    // "Bg 1" stands before " vocal".
    Type({"shift+b", "g", "space", "2", "BackSpace", "1"});
    Expect("Track Bg 1 vocal");
    Type({"ctrl+a", "ctrl+c", "Tab", "End", "ctrl+v"});
    Expect("Centred Lead vocalBg 1 vocal");
    Click("Number");
    // Of the pasted "Bg 1 vocal" only the 1 is kept, the x is dropped, and the 5 finds no more
    // room. That makes 1234, which loses its first digit to Home and Delete.
    Type({"ctrl+v", "2", "x", "3", "4", "5", "Home", "Delete"});
    Expect("Number 234");
}

TEST_P(EditsScene, MaskedTextIsTypedButNotCopied)
{
    Click("Track");
    Type({"ctrl+a", "ctrl+c"});
    Click("Password");
    // The copy has to leave the clipboard alone, so the "Lead vocal" taken from "Track" is still
    // there to be pasted below.
    Type({"s", "ctrl+a", "ctrl+c"});
    Expect("Password secrets");
    // One dot for each of the seven letters of "secrets".
    WaitUntil([] { return Get<ZyEdit>("Password").GetDisplayText() == "●●●●●●●"; });
    Click("Name");
    Type({"ctrl+v"});
    ExpectNext("Name Lead vocal");
}

TEST_P(EditsScene, KeysFollowWrappedLines)
{
    const ZyRect place = GetPlace("Wrapped");
    Click({place.x1 + 14, place.y1 + 8});
    Type({"Home", "Down", "shift+End"});
    WaitUntil([] {
        const auto& edit = Get<ZyEdit>("Wrapped");
        const ZyTextRange second = edit.GetSelection();
        // The selection has to be exactly the second line. The blank before it shows that the line
        // was wrapped there and not ended by a line break.
        return second.start > 0 && second == edit.GetLines()[1] &&
               edit.GetText()[static_cast<std::size_t>(second.start - 1)] == ' ';
    });
}

TEST_P(EditsScene, MenusAndKeyboardChangeTheText)
{
    Click("Combo/Menu");
    // A menu is a window of its own, so keys are typed only after a second one is on the screen.
    WaitUntil([] { return HasWindows(2); });
    Type({"End", "Return"});
    Expect("Combo Lead vocal");
    Click("Combo", ZyMouseButton::Right);
    WaitUntil([] { return HasWindows(2); });
    // The last entry of this menu empties the edit, so nothing follows the name in the line.
    Type({"End", "Return"});
    Expect("Combo ");

    Click("Number/Key");
    Click("Keyboard/7");
    // While the keyboard window is open, real keys still reach the same edit: 7 from the one and 5
    // from the other make 75.
    Type({"5"});
    Click("closebutton");
    Expect("Number 75");
}

/// What only a real desktop has.
struct EditsOnDisplay : EditsScene
{};
INSTANTIATE_TEST_SUITE_P(On, EditsOnDisplay, testing::Values("Xvfb"));

TEST_P(EditsOnDisplay, DeadKeysAndUmlautsType)
{
    // The keys typed below exist on a German keyboard. The dead accent writes nothing by itself
    // and joins the letter after it.
    ASSERT_TRUE(RunCommand("setxkbmap de"));
    Type({"shift+t", "udiaeresis", "r", "space", "dead_acute", "e"});
    Expect("Name Tür é");
}

TEST_P(EditsOnDisplay, ExchangesTextWithOtherPrograms)
{
    // The octal numbers are the two UTF-8 bytes of "ü". The tab between the words arrives as a
    // blank, since the edit has a single line.
    ASSERT_TRUE(RunCommand("printf 'Gr\\303\\274n\\tzwei' | xclip -selection clipboard -i >/dev/null 2>&1"));
    // xclip goes on in the background, so this waits until it really answers for the clipboard.
    ASSERT_TRUE(
        RunCommand("timeout 15 sh -c 'until xclip -selection clipboard -o >/dev/null 2>&1; do sleep 0.05; done'"));
    Type({"ctrl+v"});
    Expect("Name Grün zwei");
    // Selects back to the start and then gives up the first letter, so "rün zwei" is copied and
    // replaced by the x, which leaves "Gx".
    Type({"shift+Home", "shift+Right", "ctrl+c", "x"});
    Expect("Name Gx");
    EXPECT_TRUE(RunCommand("test \"$(xclip -selection clipboard -o)\" = 'rün zwei'"));
}

SCENES_OF_PAGE(Values);

TEST_P(ValuesScene, KnobIsDraggedWheeledAndReset)
{
    const ZyPoint dial = AtStartOf(GetPlace("Knob"));
    // 25 pixels add 10 percent, or 0.4 for each pixel. With ctrl held a pixel is worth 0.1, so 30
    // pixels down take 3 percent away.
    Drag(dial, dial - ZyPoint{0, 25});
    ExpectNext("Knob 60.0%");
    m_hands->Hold("ctrl", true);
    Drag(dial, dial + ZyPoint{0, 30});
    m_hands->Hold("ctrl", false);
    ExpectNext("Knob 57.0%");
    m_hands->TurnWheel(1);
    ExpectNext("Knob 57.1%");

    // These 40 pixels would lead to 73.1 percent, but Escape takes the drag back while the button
    // is still down. The release must not bring it in again.
    m_hands->Press();
    m_hands->Move(dial - ZyPoint{0, 40});
    Type({"Escape"});
    m_hands->Release();
    ExpectNext("Knob 57.1%");
    Click(dial, ZyMouseButton::Right);
    ExpectNext("Knob 50.0%");
}

TEST_P(ValuesScene, DragGoesOnBeyondTheScreen)
{
    Type({"Home"});
    Expect("Knob 0.00%");
    const ZyPoint dial = AtStartOf(GetPlace("Knob"));
    m_hands->Hold("ctrl", true);
    m_hands->Move(dial);
    m_hands->Press();
    // With ctrl a pixel counts 0.1 percent, so 18 moves of 50 pixels make 90 percent. That is 900
    // pixels upwards, more than there is above the knob.
    for (int way = 50; way <= 900; way += 50)
    {
        // Starts from where the pointer is now, because the drag puts it back to gain room.
        m_hands->Move(GetMouse() - ZyPoint{0, 50});
        // Normalized times 1000 is the number of pixels so far. Waiting for it makes sure that the
        // move has been handled before the pointer is read again.
        WaitUntil([way] { return std::abs(Get<ZyKnob>("Knob").GetValue()->GetNormalized() * 1000 - way) < 0.5; });
        // Ends the test at the first step that fails, or each later one would wait in vain as
        // well.
        ASSERT_FALSE(HasFailure()) << way;
    }
    m_hands->Release();
    m_hands->Hold("ctrl", false);
    Expect("Knob 90.0%");
    WaitUntil([dial] { return GetMouse() == dial; });
}

TEST_P(ValuesScene, ValuesAreTypedAndChosen)
{
    Click("Frequency");
    WaitForWindow("EditDialog");
    // The "k" stands for thousand, so 2.5k becomes 2500 Hz.
    Type({"2", "period", "5", "k", "Return"});
    Expect("Frequency 2500 Hz");
    WaitForWindow("Gallery");
    Click("Families");
    Click("FamiliesMenu/12");
    Expect("Families Saw 3");
}

struct ValuesOnDisplay : ValuesScene
{};
INSTANTIATE_TEST_SUITE_P(On, ValuesOnDisplay, testing::Values("Xvfb"));

TEST_P(ValuesOnDisplay, DragEndsAndFreesThePointerThoughAnotherProgramTookTheFocus)
{
    const ZyRect slider = GetPlace("Slider");
    m_hands->Move(Find("Slider"));
    m_hands->Press();
    OtherProgram other;
    const auto window = other.CreateWindow(other.root, 0, 0, XCB_EVENT_MASK_BUTTON_PRESS);
    other.Synchronize();
    // The button is still held down here, so the window loses the focus in the middle of the drag.
    WaitUntil([this] { return !m_window->IsActive(); });
    // Lies 50 pixels beyond the slider, whose value stops at 100 percent.
    m_hands->Move({slider.x2 + 50, slider.y1});
    m_hands->Release();
    Expect("Slider 100.0%");
    // Had the toolkit kept the pointer to itself after the drag, this click would never reach the
    // other program, and the wait below would give null.
    ASSERT_TRUE(RunCommand("xdotool mousemove --window " + std::to_string(window) + " 150 100 click 1"));
    EXPECT_NE(other.WaitFor(XCB_BUTTON_PRESS), nullptr);
}

SCENES_OF_PAGE(Messages);

TEST_P(MessagesScene, AnswersComeBack)
{
    Click("Question");
    WaitForWindow("Message");
    // Escape does not close this question. The keys after it still reach the window and choose
    // "yes".
    Type({"Escape", "Left", "Return"});
    Expect("Question yes");
    WaitForWindow("Gallery");
    Click("Name");
    WaitForWindow("EditDialog");
    Type({"a", "space", "b", "Return"});
    Expect("Name a b");
}
