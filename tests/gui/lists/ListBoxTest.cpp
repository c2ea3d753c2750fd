#include "ListsTest.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/lists/ZyListBox.h"
#include "support/Snapshot.h"

#include <random>

namespace
{
/// Its items are named "a", "b" and so on.
struct TestList : TestDesktop
{
    explicit TestList(int count)
    {
        for (int index = 0; index < count; ++index)
            list.AddItem(ZyString(static_cast<char16_t>(u'a' + index)), index);
        Settle();
    }

    ZyPoint At(int index) const { return ::GetCentre(list.GetItemRect(index)); }
    void ClickItem(int index, int modifiers = 0)
    {
        Hold(modifiers);
        Click(list, At(index));
        Hold(0);
    }

    /// The items in their order, the selected ones as capitals.
    std::string Spell() const
    {
        ZyString text;
        for (int index = 0; index < list.GetItemCount(); ++index)
            text += list.IsItemSelected(index) ? list.GetItem(index).GetKey().ToUpper() : list.GetItem(index).GetKey();
        return text.ToUTF8();
    }

    std::string SpellChecks() const
    {
        std::string text;
        for (int index = 0; index < list.GetItemCount(); ++index)
            text += std::to_string(static_cast<int>(list.GetItem(index).check));
        return text;
    }

    ZyListBox& list = ShowFiveRows<ZyListBox>(*this);
};

constexpr int shift = ZySystemEvent::Shift, control = ZySystemEvent::Control;
} // namespace

GUI_TEST(ListBox, KeysMoveTheCurrentItemAndKeepItInView)
{
    struct Step
    {
        std::uint32_t key;
        int current, first;
    };
    const std::vector<Step> oneColumn{{ZyKeyUp, 0, 0},       {ZyKeyDown, 1, 0},  {ZyKeyRight, 1, 0},
                                      {ZyKeyPageDown, 6, 2}, {ZyKeyEnd, 19, 15}, {ZyKeyDown, 19, 15},
                                      {ZyKeyPageUp, 14, 14}, {ZyKeyHome, 0, 0}};
    const std::vector<Step> threeColumns{{ZyKeyRight, 1, 0}, {ZyKeyDown, 4, 0}, {ZyKeyPageDown, 19, 6},
                                         {ZyKeyLeft, 18, 6}, {ZyKeyUp, 15, 6},  {ZyKeyHome, 0, 0}};
    for (const auto& [columns, steps] : {std::pair{1, oneColumn}, std::pair{3, threeColumns}})
    {
        TestList ui(20);
        ui.list.SetColumnCount(columns);
        for (const Step& step : steps)
        {
            EXPECT_TRUE(ui.Key(step.key));
            EXPECT_EQ(ui.list.GetCurrentIndex(), step.current) << columns << " columns, key " << step.key;
            EXPECT_EQ(ui.list.GetFirstVisible(), step.first) << columns << " columns, key " << step.key;
        }
    }
}

GUI_TEST(ListBox, ColumnsHaveTheirOwnWidthOrFillIt)
{
    TestList ui(5);
    const int width = ui.list.GetClientRect().GetWidth();
    ui.list.SetColumnCount(3);
    EXPECT_EQ(ui.list.GetItemRect(0).GetWidth(), width / 3);
    ui.list.SetComputeColumnCount(true);
    for (const auto& [chosen, columns] : {std::pair(width * 2 / 5, 2), {width / 2, 2}, {width + 1, 1}})
    {
        ui.list.SetColumnWidth(chosen);
        EXPECT_EQ(ui.list.GetColumnCount(), columns);
        EXPECT_EQ(ui.list.GetItemRect(0).GetWidth(), std::min(chosen, width));
    }
}

GUI_TEST(ListBox, ScrollBarComesAndGoesWithTheNeed)
{
    TestList ui(5);
    Counter scrolled(ui.list.OnScroll);
    const int fullWidth = ui.list.GetItemRect(0).GetWidth();
    EXPECT_FALSE(ui.list.GetScrollBar().IsShowing());
    ui.Wheel(ui.list, -2);
    EXPECT_EQ(ui.Spell(), "abCde");

    ui.list.AddItem("f");
    EXPECT_TRUE(ui.list.GetScrollBar().IsShowing());
    EXPECT_LT(ui.list.GetItemRect(0).GetWidth(), fullWidth);
    ui.Wheel(ui.list, -2);
    EXPECT_EQ(ui.Spell(), "abCdef");
    EXPECT_EQ(ui.list.GetFirstVisible(), 1);
    EXPECT_EQ(scrolled.Take(), 1);

    ui.list.RemoveItem(0);
    EXPECT_EQ(ui.list.GetFirstVisible(), 0);
    EXPECT_EQ(ui.list.GetItemRect(0).GetWidth(), fullWidth);
    ui.list.RemoveAllItems();
    EXPECT_EQ(ui.list.ItemFromPoint({10, 10}), -1);
    EXPECT_EQ(ui.list.GetSelectedItem(), nullptr);
}

GUI_TEST(ListBox, ControlAndShiftBuildASelection)
{
    TestList ui(5);
    ui.list.SetMultiSelect(true);
    Counter changed(ui.list.OnSelectionChanged);
    const std::tuple<int, int, const char*> clicks[] = {{1, 0, "aBcde"},       {3, shift, "aBCDe"},
                                                        {0, shift, "ABcde"},   {3, control, "ABcDe"},
                                                        {0, control, "aBcDe"}, {2, control | shift, "ABCDe"},
                                                        {2, 0, "ABCDe"},       {2, control, "ABcDe"},
                                                        {2, 0, "abCde"},       {4, 0, "abcdE"}};
    for (const auto& [index, modifiers, expected] : clicks)
    {
        ui.ClickItem(index, modifiers);
        EXPECT_EQ(ui.Spell(), expected);
        EXPECT_EQ(changed.Take(), 1);
    }
    ui.Key(ZyKeyUp, shift);
    EXPECT_EQ(ui.Spell(), "abcDE");
    ui.Key('A', control);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.Spell(), "ABCdE");
}

GUI_TEST(ListBox, ChecksFollowMouseSpaceAndEnter)
{
    TestList ui(4);
    ui.list.SetItemChecks(true);
    ui.list.GetItem(2).isEnabled = false;
    ui.list.SetItemCheck(3, ZyCheckBoxState::Grayed);
    Counter checked(ui.list.OnItemChecked);
    for (const int index : {1, 2, 3})
        ui.Click(ui.list, GetCentre(ui.list.GetCheckBoxRect(index)));
    EXPECT_EQ(ui.SpellChecks(), "0100");
    EXPECT_EQ(ui.Spell(), "Abcd");
    EXPECT_EQ(checked.Take(), 2);
    ui.Key(ZyKeySpace);
    EXPECT_EQ(ui.SpellChecks(), "1100");
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(ui.SpellChecks(), "0100");

    ui.list.SetMultiSelect(true);
    ui.list.SelectAll(true);
    ui.Key(ZyKeySpace);
    EXPECT_EQ(ui.SpellChecks(), "1101");
}

GUI_TEST(ListBox, EnterIsPassedOnUnlessSomebodyListens)
{
    TestList ui(2);
    EXPECT_FALSE(ui.Key(ZyKeyEnter));
    Counter entered(ui.list.OnEnterPressed);
    EXPECT_TRUE(ui.Key(ZyKeyEnter));
    EXPECT_EQ(entered.Take(), 1);
}

GUI_TEST(ListBox, WaitingEventLosesAnItemThatIsRemoved)
{
    TestList ui(2);
    std::string heard;
    ui.list.OnItemChecked.Connect(ui.window, [&](const ZyOnListItemParams& params) {
        heard += params.item ? params.item->GetKey().ToUTF8() : "-";
    });
    ui.list.ToggleCheck(0, ZyNotify::Yes);
    ui.list.ToggleCheck(1, ZyNotify::Yes);
    ui.list.RemoveItem(0);
    ui.Settle();
    EXPECT_EQ(heard, "-b");
}

GUI_TEST(ListBox, DraggingMovesTheSelectionAndPacksItAtTheEnds)
{
    const std::tuple<bool, int, const char*> drags[] = {
        {false, 2, "abcefDghij"}, {true, 4, "abefgiCDjH"}, {true, -3, "CDabHefgij"}};
    for (const auto& [isMultiSelect, rows, expected] : drags)
    {
        TestList ui(10);
        ui.list.SetItemsMovable(true);
        ui.list.SetMultiSelect(isMultiSelect);
        ui.ClickItem(3);
        for (const int index : {2, 7})
            ui.list.SetItemSelected(index, true);
        Counter finished(ui.list.OnMoveFinished);
        ui.Drag(ui.list, ui.At(3), ui.At(3) + ZyPoint{0, 20 * rows});
        EXPECT_EQ(ui.Spell(), expected);
        EXPECT_EQ(ui.list.GetCurrentIndex(), 3 + rows);
        ui.ClickItem(3);
        EXPECT_EQ(finished.Take(), 1);
    }
}

GUI_TEST(ListBox, LowItemIsDraggedPastAHighOneInOneMove)
{
    TestList ui(2);
    ui.list.SetItemHeight(0);
    ui.list.SetItemsMovable(true);
    ui.list.GetItem(0).SetContent({"\n\n\n", ZyContentData::wrapped});
    ui.list.Refresh();
    Counter moved(ui.list.OnItemsMoved);
    const ZyPoint from = ui.At(1);
    ui.Move(ui.list, from);
    ui.Press();
    for (int y = from.y; y >= 0; --y)
        ui.Move(ui.list, {from.x, y});
    EXPECT_EQ(moved.Take(), 1);
    ui.Release();

    ui.list.GetItem(1).SetContent({ZyString(std::string(100, '\n')), ZyContentData::wrapped});
    ui.list.Refresh();
    ui.Drag(ui.list, ui.At(0), {from.x, ui.list.GetClientRect().y2});
    EXPECT_EQ(ui.list.GetCurrentIndex(), 1) << "Past one that is cut off.";
}

GUI_TEST(ListBox, SortingKeepsSelectionAndCurrentItem)
{
    TestList ui(4);
    ui.list.SetMultiSelect(true);
    ui.ClickItem(1, control);
    ui.list.SortItems([](const auto& a, const auto& b) { return a.GetId() > b.GetId(); });
    EXPECT_EQ(ui.Spell(), "dcBA");
    EXPECT_EQ(ui.list.GetSelectedText(), "b");
}

GUI_TEST(ListBox, StateFindsItsItemsByTextInAnyCase)
{
    TestList ui(0);
    ui.list.LoadFromXml(ParseXml(R"(<listbox multiselect="1" itemchecks="1" selected="2">
        <item text="a" check="5"/><ITEM text="b" check="2" selected="1"/><other/><item text="c"/><item check="1"/></listbox>)"));
    EXPECT_EQ(ui.Spell(), "aBc");
    EXPECT_EQ(ui.SpellChecks(), "1201");
    ZyXMLItem state("state");
    for (int round = 0; round < 2; ++round)
        EXPECT_TRUE(ui.list.StoreState(state));
    EXPECT_EQ(state.GetAttribute("selected"), "c");
    EXPECT_EQ(std::ranges::distance(state.GetSubItems("item")), 2);

    ui.list.RemoveAllItems();
    for (const char* text : {"C", "new", "B", "A"})
        ui.list.AddItem(text).check = ZyCheckBoxState::On;
    ui.list.SetCurrentIndex(1);
    ui.list.LoadState(state);
    EXPECT_EQ(ui.SpellChecks(), "0021");
    EXPECT_EQ(ui.list.GetFirstSelectedIndex(), 2);
    EXPECT_EQ(ui.list.GetCurrentIndex(), 0);
}

GUI_TEST(ListBox, AbsurdMeasuresDoNoHarm)
{
    for (const std::string attributes :
         {R"(columncount="0")", R"(columncount="2147483647" itemheight="99999999999")",
          R"(itemheight="-4" columncount="500")", R"(columnwidth="0" computecolumncount="1")",
          R"(columnwidth="2147483647" computecolumncount="1")"})
    {
        TestList ui(7);
        ui.list.LoadFromXml(ParseXml("<listbox " + attributes + "/>"));
        ui.Click(ui.list);
        ui.Key(ZyKeyRight);
        ui.Key(ZyKeyEnd);
        ui.window.CaptureImage();
        EXPECT_EQ(ui.list.GetCurrentIndex(), 6) << attributes;
    }
}

GUI_TEST(ListBox, OwnHeightsAreMeasuredOnceAndOnlyInView)
{
    struct Block final : ZyContentObject
    {
        void Draw(ZyDrawer&, const ZyRect&) const override {}
        ZySize ComputeSize(const ZyDrawStyle&) const override { return ++measurements, ZySize{10, 30}; }
        mutable int measurements = 0;
    };
    TestList ui(0);
    ui.list.SetItemHeight(0);
    EXPECT_GT(ui.list.ComputeMinimalSize().y, 0);
    const auto block = std::make_shared<Block>();
    for (int index = 0; index < 1000; ++index)
        ui.list.AddItem(ZyContentData().SetObject(block).SetBorders({0, 0}));
    EXPECT_LT(std::exchange(block->measurements, 0), 10);
    ui.Click(ui.list, {20, ui.list.GetClientRect().y1 + 70});
    ui.window.CaptureImage();
    EXPECT_EQ(ui.list.GetCurrentIndex(), 2);
    EXPECT_EQ(block->measurements, 0);
}

GUI_TEST(ListBox, HelpNamesOnlyWhatTheListCanDo)
{
    ZyListBox list;
    ZyHelpDescription plain, full;
    list.GetHelpText(plain);
    list.SetMultiSelect(true);
    list.SetItemsMovable(true);
    list.SetItemChecks(true);
    list.GetHelpText(full);
    EXPECT_EQ(plain.controlName, "Listbox");
    EXPECT_EQ(plain.items.size(), 4u);
    EXPECT_EQ(full.controlName, "Multi-selection listbox");
    EXPECT_EQ(full.items.size(), 8u);
}

TEST(ListRows, WhatIsPaintedAtAPointIsHitThere)
{
    std::mt19937 random(1);
    const auto upTo = [&](int most) { return std::uniform_int_distribution(1, most)(random); };
    for (int round = 0; round < 2000; ++round)
    {
        std::vector<int> heights(static_cast<std::size_t>(upTo(40)));
        std::ranges::generate(heights, [&] { return upTo(50); });
        const int count = static_cast<int>(heights.size()), columns = upTo(3), wanted = upTo(count) - 1;
        const ZyRect area = ZyRect::FromSize(3, 5, columns * 10, 50 + upTo(100));
        ZyListRows rows;
        rows.Arrange({area, count, columns, 10, round % 2 * upTo(50),
                      [&](int index) { return heights.at(static_cast<std::size_t>(index)); }},
                     upTo(60));
        rows.BringIntoView(wanted);
        ASSERT_FALSE(rows.GetRect(wanted).IsEmpty());
        ASSERT_EQ(ZyIntersect(rows.GetRect(wanted), area), rows.GetRect(wanted));
        ASSERT_EQ(rows.GetFirst() % rows.GetStepDown(), 0) << "Items keep their columns.";
        ASSERT_LE(rows.GetFirst(), std::max(0, rows.GetPlaceCount() - rows.GetPageCount())) << "The bar reaches it.";
        for (int index = 0; index < count; ++index)
            if (const ZyRect seen = ZyIntersect(rows.GetRect(index), area); !seen.IsEmpty())
            {
                ASSERT_EQ(rows.FindItem({seen.x1, seen.y1}), index);
                ASSERT_EQ(rows.FindItem({seen.x2, seen.y2}), index);
            }
    }
}

GUI_TEST(ListBox, LongNamesThatDifferAtTheirEndsLookDifferent)
{
    TestList ui(1);
    const auto paint = [&ui](const char* take) {
        ui.list.GetItem(0).SetContent(ZyString("Übergang der zweiten Strophe mit allen Gitarren, ") + take);
        ui.list.Refresh();
        return Snapshot(ui.list);
    };
    EXPECT_FALSE(paint("Take 17") == paint("Take 18"));
}
