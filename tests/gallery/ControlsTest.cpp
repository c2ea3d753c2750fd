// What a user does with the standard controls.

#include "gallery/Scene.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyScrollBar.h"

SCENES_OF_PAGE(Buttons);
SCENES_OF_PAGE(Scrolling);

TEST_P(ButtonsScene, ReleaseOutsideCancels)
{
    // Neither this release over another button nor the click on the disabled one may write a line,
    // so the next line has to be that of "Flat".
    Drag(Find("Push"), Find("Process"));
    Click("Disabled");
    Click("Flat");
    ExpectNext("Flat clicked");
    Click("Push");
    ExpectNext("Push clicked");
}

TEST_P(ButtonsScene, HeldButtonRepeatsEverFasterUntilItIsLetGo)
{
    m_hands->Move(Find("Hold"));
    m_hands->Press();
    // Takes the time in which five lines arrive from the button that is held down.
    const auto timeFiveClicks = [this] {
        const auto start = std::chrono::steady_clock::now();
        for (int click = 0; click < 5; ++click)
            ExpectNext("Hold clicked");
        return std::chrono::steady_clock::now() - start;
    };
    // The first five take more than this. A busy machine gets many tries to be quicker.
    bool hasSpedUp = false;
    // Up to 200 repeats are allowed. The loop ends with the first five that come in less than 500
    // ms, which is under 100 ms each.
    for (int round = 0; round < 40 && !hasSpedUp; ++round)
        hasSpedUp = timeFiveClicks() < std::chrono::milliseconds(500);
    EXPECT_TRUE(hasSpedUp);
    m_hands->Release();
    // Repeats from before the release may still be waiting to be read, so the line of "Push" need
    // not be the next one.
    Click("Push");
    Expect("Push clicked");
    // A dialog takes longer than several repeats would.
    Click("Ask");
    WaitForWindow("Question");
    Click("No");
    // A button that still repeated would have put its line before this answer.
    ExpectNext("Question answered 4");
}

TEST_P(ButtonsScene, GroupsKeepOneChoice)
{
    // "Medium" and "Left + Right" are clicked twice: a second click on the present choice must
    // report it again and not switch it off.
    for (const char* name : {"Fast", "Medium", "Medium", "Right", "Left + Right", "Left + Right"})
    {
        Click(name);
        ExpectNext(name + std::string(" is 1"));
    }
    // One choice is left in each group: "Medium" among the three speeds, and "Left + Right", which
    // has put out the "Right" clicked before it.
    const auto showsLastChoices = [] {
        const auto isOn = [](const char* name) { return Get<ZyButton>(name).IsSwitched(); };
        const auto isChecked = [](const char* name) { return Get<ZyCheckBox>(name).IsChecked(); };
        return !isOn("Slow") && isOn("Medium") && !isOn("Fast") && !isChecked("Left") && !isChecked("Right") &&
               isChecked("Left + Right");
    };
    WaitUntil(showsLastChoices);
    // The same must hold for a new window, which has only the stored state to go by.
    Reopen();
    WaitUntil(showsLastChoices);
}

TEST_P(ButtonsScene, EnterPressesTheDefaultButtonButNotByItsReleaseAlone)
{
    Click("Ask");
    WaitForWindow("Question");
    // The key that opened a dialog may be let go inside it. Were that release enough for the
    // default button, the answer would be 3 instead of the 2 that Escape gives.
    m_hands->ReleaseKey("Return");
    Type({"Escape"});
    ExpectNext("Question answered 2");

    WaitForWindow("Gallery");
    Type({"Return"});
    WaitForWindow("Question");
    Click("What");
    Type({"Return"});
    ExpectNext("Question answered 3");
}

// Each step starts at the control where the last one left the focus, so the numbers of Tabs follow
// the order of the page. From "Flat", for instance, the first Tab leads to "Info" and the second
// to "Pause". A control put in between changes the counts after it.
TEST_P(ButtonsScene, KeysReachAndWorkEachKind)
{
    Click("Info");
    ExpectNext("Info clicked");
    Type({"shift+Tab", "Return"});
    ExpectNext("Flat clicked");
    Type({"Tab", "Tab", "Return"});
    ExpectNext("Pause is 1");
    Type({"Tab", "Tab", "Tab", "Return"});
    ExpectNext("Medium is 1");
    Type({"Tab", "Tab", "Return", "Tab", "Return"});
    ExpectNext("Two states is 0");
    ExpectNext("Three states is 0");
    Type({"Tab", "Tab", "Return"});
    ExpectNext("Right is 1");
    Type({"Tab", "Tab", "Tab", "Right"});
    ExpectNext("Slots is 2");
    Type({"Tab", "Left"});
    ExpectNext("Band is 0");
}

TEST_P(ScrollingScene, WheelTrackAndThumbScroll)
{
    const auto waitForPosition = [](int position) {
        WaitUntil([=] { return Get<ZyScrollBar>("Tracks/vscrollbar").GetScrollPosition() == position; });
    };
    const ZyPoint first = Find("Solo1");
    m_hands->Move(first);
    // One notch scrolls by 16, so two lead to 32.
    m_hands->TurnWheel(-2);
    waitForPosition(32);
    // The top of the button starts above its middle, so after a move of 32 it lies higher than the
    // old middle less 32. This shows that the content has moved and not just the bar.
    WaitUntil([&] { return Get("Solo1").ToScreen({0, 0}).y < first.y - 32; });
    // Three notches up would lead from 32 to -16, but the position stops at 0.
    m_hands->TurnWheel(3);
    waitForPosition(0);

    const ZyRect bar = GetPlace("Tracks/vscrollbar");
    // Pulls the thumb from the top of the bar to its bottom, which brings the last buttons into
    // view.
    Drag({bar.x1 + 2, bar.y1 + 5}, {bar.x1 + 2, bar.y2});
    WaitUntil([] { return !Get("Solo60").GetVisibleRect().IsEmpty(); });
    Click("Solo60");
    ExpectNext("Solo60 clicked");

    Click("Bar");
    ExpectNext("Bar is 10");
    Click("Zoomer/ZoomIn");
    ExpectNext("Zoomer is 80");
    Click("Zoomer/ZoomDefault");
    ExpectNext("Zoomer is 100");
}

TEST_P(ScrollingScene, SplitterAndScrollerReturnWithTheirWindow)
{
    const ZyRect before = GetPlace("Tracks");
    // Just outside the lower right corner of "Tracks" two splitters meet, and a drag from there
    // moves both: the list gets 120 narrower and 50 taller.
    const ZyPoint crossing{before.x2 + 2, before.y2 + 2};
    Drag(crossing, crossing + ZyPoint{-120, 50});
    const ZySize dragged{before.GetWidth() - 120, before.GetHeight() + 50};
    WaitUntil([&] { return Get("Tracks").GetSize() == dragged; });
    m_hands->Move(Find("Tracks"));
    m_hands->TurnWheel(-5);
    // Five notches of 16 make 80, and the content's offset goes up, so it is negative.
    WaitUntil([] { return Get("Tracks/container").GetOffset().y == -80; });

    // The place of "Tracks" tells whether the splitters come back, and that of a row in it whether
    // the scrolling does. Both are taken before the window goes.
    const ZyRect tracks = GetPlace("Tracks"), row = GetPlace("Track9");
    Reopen();
    EXPECT_EQ(GetPlace("Tracks"), tracks);
    EXPECT_EQ(GetPlace("Track9"), row);
}
