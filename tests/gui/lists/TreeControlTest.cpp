#include "ListsTest.h"
#include "core/ZyException.h"
#include "gui/base/ZyFindControl.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyStringListBoxWithTreeWindow.h"
#include "gui/lists/ZyTreeControl.h"
#include "support/DoubledStyle.h"
#include "support/Snapshot.h"

#include <random>

namespace
{
constexpr char description[] = R"(<treecontrol><item text="root">
    <item text="a"><item text="a1"/><item text="a2"/></item>
    <item text="b" open="0"><item text="b1"><item text="b11"/></item><item text="b2" enabled="0"/></item>
    <item text="c" check="2"/></item></treecontrol>)";

struct TestTree : TestDesktop
{
    TestTree() { tree.LoadFromXml(ParseXml(description)); }

    ZyTreeControlItem& operator[](const ZyString& key) const
    {
        return *tree.GetRoot()->Find([&](const ZyTreeControlItem& item) { return item.GetKey() == key; });
    }

    /// The rows in view, the selected one in brackets.
    std::string Spell() const
    {
        ZyString text;
        for (int y = tree.GetClientRect().y1; y < tree.GetClientRect().y2 && tree.GetItemAt(y); y += 20)
            text +=
                ZyFormat(tree.GetItemAt(y) == tree.GetSelectedItem() ? "[{0}] " : "{0} ", tree.GetItemAt(y)->GetKey());
        return text.Trim().ToUTF8();
    }

    ZyTreeControl& tree = ShowFiveRows<ZyTreeControl>(*this);
};

/// Like a folder: it reads its children when they are needed, and forgets them when it closes.
struct EndlessItem final : ZyTreeControlItem
{
    explicit EndlessItem(const ZyString& name) : ZyTreeControlItem(name, false) {}

    bool HasChildren() override { return true; }
    void OnClosed() override { DeleteChildren(); }
    void LoadChildren() override
    {
        for (const char* name : {"x", "y"})
            AddChild(std::make_unique<EndlessItem>(GetKey() + name));
    }
};
} // namespace

GUI_TEST(TreeControl, KeysWalkOpenAndClose)
{
    TestTree ui;
    const std::pair<std::uint32_t, const char*> steps[] = {
        {ZyKeyUp, "[root] a a1 a2 b"},    {ZyKeyEnd, "a a1 a2 b [c]"},        {ZyKeyUp, "a a1 a2 [b] c"},
        {ZyKeyEnter, "a2 [b] b1 b11 b2"}, {ZyKeyPageDown, "b b1 b11 b2 [c]"}, {ZyKeyPageUp, "[a2] b b1 b11 b2"},
        {ZyKeyHome, "[root] a a1 a2 b"},  {ZyKeyDown, "root [a] a1 a2 b"},    {ZyKeySpace, "root [a] b b1 b11"}};
    for (const auto& [key, expected] : steps)
    {
        EXPECT_TRUE(ui.Key(key));
        EXPECT_EQ(ui.Spell(), expected);
    }
    ui.tree.SetShowRoot(false);
    ui.Key(ZyKeyUp);
    EXPECT_EQ(ui.Spell(), "[a] b b1 b11 b2");

    Counter selected(ui.tree.OnSelectionChanged);
    for (const auto& [key, events] : {std::pair(ZyKeyUp, 0), std::pair(ZyKeyPageUp, 1), std::pair(ZyKeyPageDown, 1)})
    {
        ui.Key(key);
        EXPECT_EQ(selected.Take(), events) << key;
    }
    ui.tree.SelectItem(&ui["b11"]);
    ui["b"].SetOpen(false);
    ui.Key(ZyKeyDown);
    EXPECT_EQ(ui.tree.GetSelectedItem(), &ui["c"]);
    ui.tree.SelectItem(ui.tree.GetRoot());
    ui.Key(ZyKeyDown);
    EXPECT_EQ(ui.tree.GetSelectedItem(), &ui["a"]);
}

GUI_TEST(TreeControl, BranchesGrowWithTheStyle)
{
    const DoubledStyleScope doubled;
    TestTree ui;
    const ZyRect rows = ui.tree.GetClientRect();
    constexpr int indent = 28;
    ui.Click(ui.tree, {rows.x1 + indent + indent / 2, rows.y1 + 4 * 40 + 20});
    EXPECT_TRUE(ui["b"].IsOpen());
}

GUI_TEST(TreeControl, MouseSelectsOpensAndChecks)
{
    TestTree ui;
    ui.tree.SetItemChecks(true);
    Counter selected(ui.tree.OnSelectionChanged), opened(ui.tree.OnItemOpened), checked(ui.tree.OnItemChecked);
    ui.Click(ui.tree, GetCentre(ui.tree.GetItemRect(ui["a2"])));
    ui.Click(ui.tree, GetCentre(ui.tree.GetExpanderZone(ui["a"])));
    EXPECT_EQ(ui.Spell(), "root [a] b c");
    EXPECT_EQ(selected.Take(), 1);
    EXPECT_FALSE(ui.tree.GetScrollBar().IsShowing());
    ui.Wheel(ui.tree, -3);
    EXPECT_EQ(ui.Spell(), "root a [b] c");

    ui.DoubleClick(ui.tree, GetCentre(ui.tree.GetItemRect(ui["b"])));
    EXPECT_EQ(ui.Spell(), "a [b] b1 b11 b2");
    EXPECT_EQ(opened.Take(), 2);
    for (const char* key : {"b1", "b2"})
        ui.Click(ui.tree, GetCentre(ui.tree.GetCheckBoxRect(ui[key])));
    EXPECT_EQ(ui["b1"].check, ZyCheckBoxState::On);
    EXPECT_EQ(ui["b2"].check, ZyCheckBoxState::Off);
    EXPECT_EQ(checked.Take(), 1);
    ui.Wheel(ui.tree, -1);
    EXPECT_EQ(ui.Spell(), "[b] b1 b11 b2 c");
}

GUI_TEST(TreeControl, ShowingAHiddenItemOpensItsBranches)
{
    TestTree ui;
    ui.tree.MakeItemVisible(ui["b11"]);
    EXPECT_EQ(ui.Spell(), "a1 a2 b b1 b11");
    ui.tree.SetFirstVisibleItem(ui["c"]);
    EXPECT_EQ(ui.Spell(), "b b1 b11 b2 c");
}

GUI_TEST(TreeControl, ScrollsWithoutASelection)
{
    TestTree ui;
    ui.tree.SelectItem(nullptr);
    ui.window.PaintNow();
    ui.tree.MakeItemVisible(ui["a"]);
    EXPECT_TRUE(IsUpToDate(ui.window));
    ui.tree.MakeItemVisible(ui["c"]);
    EXPECT_EQ(ui.Spell(), "a a1 a2 b c");
}

GUI_TEST(TreeControl, StateReopensBranchesWhateverTheirCase)
{
    TestTree ui;
    ui.tree.SetItemChecks(true);
    ui.tree.ToggleItemOpen(ui["a"]);
    ui.tree.ToggleItemOpen(ui["b"]);
    ui.tree.SelectItem(&ui["b11"]);
    ZyXMLItem state("state");
    EXPECT_TRUE(ui.tree.StoreState(state));

    ui.tree.LoadFromXml(ParseXml(description));
    ui["b"].SetContent("B");
    ui["c"].check = ZyCheckBoxState::Off;
    ui.tree.LoadState(state);
    EXPECT_EQ(ui.Spell(), "a B b1 [b11] b2");
    EXPECT_EQ(ui["c"].check, ZyCheckBoxState::Grayed);

    ui["b1"].DeleteChildren();
    ui.tree.LoadState(state);
    EXPECT_EQ(ui.tree.GetSelectedItem(), &ui["b1"]);
}

GUI_TEST(TreeControl, BranchesThatLoadOnDemandAreStoredAndForgotten)
{
    TestTree ui;
    ui.tree.SetRoot(std::make_unique<EndlessItem>("r"));
    for (const std::uint32_t key : {ZyKeyEnter, ZyKeyDown, ZyKeyEnter, ZyKeyDown})
        ui.Key(key);
    EXPECT_EQ(ui.Spell(), "r rx [rxx] rxy ry");
    ZyXMLItem state("state");
    ui.tree.StoreState(state);

    bool isGone = false;
    ui.tree.OnItemChecked.Connect(ui.window, [&](const ZyOnTreeItemParams& params) { isGone = !params.item; });
    ui.tree.ToggleItemCheck(ui["rxx"]);
    ui.tree.ToggleItemOpen(ui["r"]);
    ui.Settle();
    EXPECT_TRUE(isGone);
    EXPECT_EQ(ui.Spell(), "[r]");
    ui.tree.LoadState(state);
    EXPECT_EQ(ui.Spell(), "r rx [rxx] rxy ry");
}

GUI_TEST(TreeControl, RowsFollowRandomChangesOfTheItems)
{
    TestTree ui;
    std::mt19937 random(1);
    std::vector<ZyTreeControlItem*> expected;
    const std::function<void(ZyTreeControlItem&)> walk = [&](ZyTreeControlItem& item) {
        expected.push_back(&item);
        for (const auto& child : item.GetChildren())
            if (item.IsOpen())
                walk(*child);
    };
    for (int round = 0; round < 2000; ++round)
    {
        ZyTreeControlItem& item = *ui.tree.GetItemAtIndex(static_cast<int>(random() % 1000) % ui.tree.GetRowCount());
        if (const auto action = random() % 8; action == 0 && item.GetParent())
            item.GetParent()->RemoveChild(item);
        else if (action == 1)
            item.SetOpen(!item.IsOpen());
        else if (action < 5)
            item.AddChild("new");
        else
            ui.Key(action == 5 ? ZyKeyPageDown : action == 6 ? ZyKeyUp : ZyKeyEnter);
        expected.clear();
        walk(*ui.tree.GetRoot());
        ASSERT_EQ(ui.tree.GetRowCount(), std::ssize(expected));
        for (int row = 0; ZyTreeControlItem * shown : expected)
            ASSERT_EQ(ui.tree.GetVisibleIndex(shown), row++);
        ASSERT_TRUE(!ui.tree.GetSelectedItem() || ui.tree.GetRoot()->Contains(ui.tree.GetSelectedItem()));
    }
}

GUI_TEST(StringListBoxWithTree, ShowsTheTreeOnlyForGroups)
{
    TestDesktop ui;
    auto& entries = ui.Show<ZyStringListBoxWithTree>("entries", "Global");
    EXPECT_EQ(entries.GetCurrentKey(), std::nullopt);
    entries.AddEntry({"Gain"}, 1);
    EXPECT_FALSE(entries.GetTree().IsShowing());
    EXPECT_TRUE(entries.GetShownList().IsShowing());

    const std::vector<ZyString> paths[] = {{"a#b", "One"}, {"a", "b", "Two"}, {"A", "Three"}, {"a", "b", "Two"}};
    for (int key = 2; const auto& path : paths)
        entries.AddEntry(path, key++);
    EXPECT_TRUE(entries.GetTree().IsShowing());
    EXPECT_EQ(entries.GetTree().GetRowCount(), 5);
    EXPECT_EQ(entries.GetCurrentKey(), 1);
    for (const int key : {5, 2, 3, 4})
    {
        entries.SetCurrentByKey(key);
        EXPECT_EQ(entries.GetCurrentKey(), key);
        EXPECT_EQ(entries.GetShownList().GetItemCount(), key % 2 + 1);
    }
    EXPECT_THROW(entries.SetCurrentByKey(9), ZyException);
}

GUI_TEST(StringListBoxWithTree, DoubleClickOnAnEntryAnswersTheWindow)
{
    TestDesktop ui;
    ui.Open();
    ZyStringListBoxWithTreeWindow picker("picker", "Select", "Global");
    ZyStringListBoxWithTree& entries = picker.GetEntries();
    entries.AddEntry({"Band", "Gain"}, 7);
    entries.AddEntry({"Band", "Width"}, 8);
    ui.WhenModal([&](ZyWindow&) {
        ZyListBox& list = entries.GetShownList();
        ui.DoubleClick(list);
        ui.Key(ZyKeyEnter);
        ui.Click(ZyFindControl(picker, "okbutton"));
        EXPECT_TRUE(picker.IsOpen()) << "The root has no entries.";
        ui.Click(entries.GetTree(), GetCentre(entries.GetTree().GetItemRect(*entries.GetTree().GetItemAtIndex(1))));
        ui.DoubleClick(list, {20, list.GetItemRect(1).y2 + 10});
        EXPECT_TRUE(picker.IsOpen()) << "There is no entry.";
        EXPECT_TRUE(ZyFindControl(picker, "okbutton").IsEnabled());
        ui.DoubleClick(list, GetCentre(list.GetItemRect(1)));
    });
    EXPECT_EQ(picker.ShowModal(&ui.window), ZyModalValue::Ok);
    EXPECT_EQ(entries.GetCurrentKey(), 8);
}

GUI_TEST(TreeControl, WithoutLinesABranchStillOpensBesideItsText)
{
    TestTree ui;
    const Snapshot withLines(ui.tree);
    ui.tree.SetShowLines(false);
    EXPECT_FALSE(Snapshot(ui.tree) == withLines);
    ui.Click(ui.tree, GetCentre(ui.tree.GetExpanderZone(ui["b"])));
    EXPECT_TRUE(ui["b"].IsOpen());
}
