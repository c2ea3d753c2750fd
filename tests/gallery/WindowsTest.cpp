// What a user does with windows.

#include "gallery/Scene.h"

SCENES_OF_PAGE(Windows);

TEST_P(WindowsScene, MouseAndKeysReachTheControls)
{
    Expect("Clock shows 1.0 s");
    Click("Two");
    Expect("Two clicked");
    Type({"Tab", "Return"});
    Expect("Three clicked");
    Type({"ctrl+s"});
    Expect("Ctrl+S");

    const ZyPoint pad = Find("Pad");
    Click(pad);
    m_hands->TurnWheel(1);
    Expect("Pad turned 1");
    m_hands->Press();
    m_hands->Move(Find("One"));
    m_hands->Release();
    const ZyPoint dot = Find("One") - ZyPoint{GetPlace("Pad").x1, GetPlace("Pad").y1};
    Expect("Pad dropped its dot at " + std::to_string(dot.x) + " " + std::to_string(dot.y));
    Click("One");
    Expect("One clicked");
}

TEST_P(WindowsScene, TextIsTypedCopiedAndPasted)
{
    Click("Edit");
    Type({"h", "i"});
    Expect("Edit holds \"hi\"");
    Type({"ctrl+a", "ctrl+c", "End", "ctrl+v"});
    Expect("Edit holds \"hihi\"");
    Type({"ctrl+a", "ctrl+c", "Delete"});
    Expect("Edit holds \"\"");
    Type({"ctrl+v"});
    Expect("Edit holds \"hihi\"");
}

TEST_P(WindowsScene, DialogBlocksTheWindowUntilItIsAnswered)
{
    Click("Dialog");
    WaitForWindow("Question");
    Click("One");
    Type({"a"});
    Expect("Reason holds \"a\"");
    Type({"Tab", "Return"});
    Expect("Yes clicked");
    Expect("Dialog answered 3");
    Click("Dialog");
    WaitForWindow("Question");
    Type({"Escape"});
    Expect("Dialog answered 2");
    Click("Three");
    Expect("Three clicked");
}

TEST_P(WindowsScene, MenuAnswersOrGoesWithAClickOutside)
{
    Click("Menu");
    WaitForWindow("Popup");
    Click("Cut");
    Expect("Menu answered 10");
    Click("Menu");
    WaitForWindow("Popup");
    Click("Pad");
    Expect("Menu answered 2");
}

TEST_P(WindowsScene, ComesBackAsItWasLeft)
{
    const ZyRect first = GetPlace("Gallery");
    const ZyPoint caption{first.x1 + 300, first.y1 + 10}, corner{first.x2 - 1, first.y2 - 1};
    Drag(corner, {corner.x + 60, corner.y + 40});
    Drag(caption, {caption.x - 50, caption.y + 30});
    WaitUntil([&] { return m_window->GetPosition() == ZyPoint{first.x1 - 50, first.y1 + 30}; });
    const ZyRect left = GetPlace("Gallery");
    EXPECT_NEAR(left.GetWidth(), first.GetWidth() + 60, 2);
    EXPECT_NEAR(left.GetHeight(), first.GetHeight() + 40, 2);
    Reopen();
    EXPECT_EQ(GetPlace("Gallery"), left);

    m_hands->Move({left.x1 + 300, left.y1 + 10});
    m_hands->DoubleClick();
    WaitUntil([&] { return m_window->GetSize().x > left.GetWidth(); });
    const ZyRect maximized = GetPlace("Gallery");
    Reopen();
    EXPECT_EQ(GetPlace("Gallery"), maximized);
}
