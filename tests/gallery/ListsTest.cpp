// What a user does with lists, trees, menus and tabs.

#include "gallery/Scene.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/lists/ZyTreeControl.h"
#include "platform/ZyGuiThread.h"

namespace
{
struct RowsScene : Scene
{
    using Scene::Scene;

    /// The centre of a rectangle that a control answers, on the screen.
    template <typename T, typename GetRect>
    static ZyPoint FindIn(const char* name, GetRect getRect)
    {
        // Called for its effect alone; the place it returns isn't used, since the point is worked
        // out from the rectangle below.
        GetPlace(name);
        ZyPoint point;
        // The control is asked on the GUI thread, and the point is filled in by the time Call
        // returns. A rectangle from x 10 to 50 gives 30, before the change to screen coordinates.
        ZyGuiThread::Call([&] {
            const ZyRect rect = getRect(Get<T>(name));
            point = Get(name).ToScreen({(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2});
        });
        return point;
    }

    static ZyPoint FindRow(const char* name, int index)
    {
        return FindIn<ZyListBox>(name, [=](ZyListBox& list) { return list.GetItemRect(index); });
    }
};

struct ListsScene : RowsScene
{
    ListsScene() : RowsScene("Lists") {}

    // Lets go of the modifier at the end, so that later clicks and keys come without it.
    void ClickHolding(const char* modifier, ZyPoint point)
    {
        m_hands->Hold(modifier, true);
        Click(point);
        m_hands->Hold(modifier, false);
    }
};

struct MenusScene : RowsScene
{
    MenusScene() : RowsScene("Menus") {}

    static ZyPoint FindEntry(int index)
    {
        return FindIn<ZyMenuBar>("Bar", [=](ZyMenuBar& bar) { return bar.GetEntryRect(index); });
    }

    static ZyPoint FindTab(const char* name, int index)
    {
        return FindIn<ZyTabSet>(name, [=](ZyTabSet& tabs) { return tabs.GetTabRect(index); });
    }

    static void WaitForMenus(int count)
    {
        // Hidden menus don't count, and the number has to match exactly: 0 waits until the last
        // one has gone, and a leftover menu would keep a wait for 1 from ending.
        const auto isOpenMenu = [](ZyWindow* window) { return window->IsOnScreen() && dynamic_cast<ZyMenu*>(window); };
        WaitUntil([=] { return std::ranges::count_if(ZyWindowSystem::Get().GetWindows(), isOpenMenu) == count; });
    }

    /// The newest menu's list is the one that is found by the name "list".
    void OpenThreeMenus()
    {
        Click("Menu");
        // Level 1 waits for the first menu and hovers over its row 0, level 2 waits for the second
        // and hovers over its row 1. Without these waits "list" could still be the previous
        // menu's.
        for (const int level : {1, 2})
        {
            WaitForMenus(level);
            m_hands->Move(FindRow("list", level - 1));
        }
        WaitForMenus(3);
    }
};
} // namespace

RUN_ON_BOTH_DESKTOPS(ListsScene);
RUN_ON_BOTH_DESKTOPS(MenusScene);

TEST_P(ListsScene, ControlAndShiftSelectWhatIsThenDragged)
{
    Click(FindRow("Movable", 1));
    ExpectNext("Movable selected 1");
    ClickHolding("shift", FindRow("Movable", 3));
    ExpectNext("Movable selected 1 2 3");
    ClickHolding("ctrl", FindRow("Movable", 2));
    ExpectNext("Movable selected 1 3");
    ClickHolding("ctrl", FindRow("Movable", 4));
    Drag(FindRow("Movable", 4), FindRow("Movable", 2));
    // The grabbed row 4 lands at position 2, where it was dropped, with the selected 1 and 3 kept
    // in front of it. The unselected 0 and 2 move behind the three.
    Expect("Movable order 1 3 4 0 2 5 6 7 8 9 10 11");
}

TEST_P(ListsScene, ChecksAreSetByMouseAndSpaceAndReturnWithTheWindow)
{
    Click(FindIn<ZyListBox>("Checks", [](ZyListBox& list) { return list.GetCheckBoxRect(2); }));
    ExpectNext("Checks check 2 is 1");
    // Space acts on row 0, which shows that the click on the box of row 2 has not moved the
    // selection there.
    Type({"space"});
    ExpectNext("Checks check 0 is 0");
    Reopen();
    WaitUntil([] {
        const auto getCheck = [](int index) { return static_cast<int>(Get<ZyListBox>("Checks").GetItem(index).check); };
        // Row 3 was not touched: its 2 checks that the third state returns as well.
        return getCheck(0) == 0 && getCheck(2) == 1 && getCheck(3) == 2;
    });
}

TEST_P(ListsScene, EveryNavigationKeyMovesThroughColumns)
{
    Click(FindRow("Columns", 4));
    const auto walk = [this](std::initializer_list<std::pair<const char*, int>> steps) {
        for (const auto& [key, index] : steps)
        {
            Type({key});
            Expect("Columns selected " + std::to_string(index));
        }
    };
    // The list has three columns, so Right and Left step by 1 and Down and Up by 3: 4, 5, 8, 7, 4.
    // End goes to 99, the last item.
    walk({{"Right", 5}, {"Down", 8}, {"Left", 7}, {"Up", 4}, {"End", 99}, {"Home", 0}});
    Type({"Next"});
    WaitUntil([] { return Get<ZyListBox>("Columns").GetFirstVisible() > 0; });
    walk({{"Prior", 0}});
    Type({"Return"});
    Expect("Columns entered 0");
    m_hands->TurnWheel(-2);
    // Two notches down make item 6 the first visible one, which is one row of three for each
    // notch.
    WaitUntil([] { return Get<ZyListBox>("Columns").GetFirstVisible() == 6; });
}

TEST_P(ListsScene, TreeReopensItsBranches)
{
    Click(FindIn<ZyTreeControl>("Tree",
                                [](ZyTreeControl& tree) { return tree.GetExpanderZone(*tree.GetItemAtIndex(1)); }));
    ExpectNext("Tree closed Vocals");
    // Item 2 is looked up only after Vocals has reported its closing, because that changes which
    // item has which index.
    m_hands->Move(
        FindIn<ZyTreeControl>("Tree", [](ZyTreeControl& tree) { return tree.GetItemRect(*tree.GetItemAtIndex(2)); }));
    m_hands->DoubleClick();
    Expect("Tree opened Drums");
    Type({"Down", "Return", "Down"});
    Expect("Tree selected Close");
    Reopen();
    WaitUntil([] {
        const auto& tree = Get<ZyTreeControl>("Tree");
        // Drums is at row 2, and the two Down keys lead over row 3 to row 4. The same row has to
        // be selected after reopening, with the same branches open.
        return tree.GetRowCount() == 9 && tree.GetVisibleIndex(tree.GetSelectedItem()) == 4;
    });
}

TEST_P(MenusScene, MenusThreeDeepOpenOnHover)
{
    OpenThreeMenus();
    Click(FindRow("list", 1));
    ExpectNext("Menu item 21");
    WaitForMenus(0);
}

TEST_P(MenusScene, EscapeAndAClickOutsideCloseAllMenus)
{
    OpenThreeMenus();
    // One Escape has to close all three levels: OpenThreeMenus starts by waiting for exactly one
    // menu.
    Type({"Escape"});
    ExpectNext("Menu cancelled");
    OpenThreeMenus();
    Click(ZyPoint{2, 2});
    ExpectNext("Menu cancelled");
    WaitForMenus(0);
}

TEST_P(MenusScene, MenuBarFollowsMouseAndKeys)
{
    Click(FindEntry(0));
    WaitForMenus(1);
    m_hands->Move(FindEntry(1));
    // Hovering is enough to switch menus while one is open. The new menu is recognised by its
    // having more than one column.
    WaitUntil([] { return Get<ZyListBox>("list").GetColumnCount() > 1; }); // The screen is too low for the controllers.
    // The keys start in the menu of entry 1 and end with an item of entry 0, so they must have
    // crossed the bar.
    Type({"Home", "Left", "Right", "Down", "Right", "Return"});
    ExpectNext("Bar entry 0 item 20");
    Click(FindEntry(2));
    // This entry reports itself without a chosen item, hence -1.
    ExpectNext("Bar entry 2 item -1");
}

TEST_P(MenusScene, TabsAreSelectedAndReturnWithTheWindow)
{
    Click(FindTab("Views", 3));
    ExpectNext("Views is 3");
    Type({"Left"});
    ExpectNext("Views is 2");
    Click(FindTab("Many", 1), ZyMouseButton::Right);
    WaitForMenus(1);
    Type({"End", "Return"});
    ExpectNext("Many is 23");
    Reopen();
    GetPlace("Collisions");
    // Tab 23 touches the right edge of the control, so the tabs are scrolled to their end again.
    WaitUntil([] { return Get<ZyTabSet>("Many").GetTabRect(23).x2 == Get("Many").GetClientRect().x2; });
}
