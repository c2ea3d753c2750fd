// Menus, and the controls that open them: the menu bar and the tab set.

#include "ListsTest.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/lists/ZyTabSet.h"

namespace
{
constexpr char threeDeep[] = R"(<item text="Deep" id="1"><item text="Plain" id="11"/>
    <item text="Deeper" id="12"><item text="Deepest" icon="ok" id="121"/></item></item><item text="&lt; 0" id="2"/>)";

struct TestMenu : TestDesktop
{
    explicit TestMenu(ZyPoint position = {300, 300})
    {
        Open();
        menu->LoadFromXml(ParseXml(std::string("<menu>") + threeDeep + "</menu>"));
        menu->AddSeparator();
        menu->AddItem("Disabled", 3).isEnabled = false;
        menu->AddItem("Last", 4);
        MoveOnScreen(position);
        menu->ShowModeless(&window);
    }

    void Hover(const ZyMenu& open, int index) const
    {
        Move(open.GetList(), ::GetCentre(open.GetList().GetItemRect(index)));
    }
    void Choose(const ZyMenu& open, int index) const
    {
        Click(open.GetList(), ::GetCentre(open.GetList().GetItemRect(index)));
    }
    int CountOpenMenus() const { return static_cast<int>(desktop->GetWindows().size()) - 1; }

    std::unique_ptr<ZyMenu> menu = std::make_unique<ZyMenu>();
};

/// Tabs with ends of 10 pixels that overlap by 6.
struct TabStyle final : ZyStyle
{
    int GetMetric(ZyStyleMetric metric) const override
    {
        const bool isEnd = metric == ZyStyleMetric::TabSetLeftSize || metric == ZyStyleMetric::TabSetRightSize;
        return isEnd ? 10 : metric == ZyStyleMetric::TabSetOverlapSize ? 6 : ZyStyle::GetMetric(metric);
    }
    ZySize GetBorders(const ZyControl&) const override { return {0, 0}; }
};

template <typename Control>
Control& AddAtTop(TestDesktop& ui)
{
    auto& control = ui.window.AddChild<Control>("top");
    ui.window.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(control);
    ui.window.SetMinimalClientSize({300, 100});
    return control;
}
} // namespace

GUI_TEST(Menu, HoverOpensAndClosesSubmenus)
{
    TestMenu ui;
    Counter notified(ui.menu->OnNotify);
    EXPECT_EQ(ui.menu->GetPosition(), (ZyPoint{300, 300}));
    ui.Hover(*ui.menu, 0);
    ZyMenu& second = *ui.menu->GetItem(0).GetSubmenu();
    ZyMenu& third = *second.GetItem(1).GetSubmenu();
    Counter itemNotified(third.GetItem(0).OnNotify);
    EXPECT_EQ(second.GetPosition(), (ZyPoint{300 + ui.menu->GetSize().x, 300}));
    ui.Hover(second, 1);
    EXPECT_EQ(ui.CountOpenMenus(), 3);
    ui.Hover(*ui.menu, 1);
    EXPECT_EQ(ui.CountOpenMenus(), 1);

    ui.Choose(*ui.menu, 0);
    ui.Choose(second, 1);
    ui.Choose(third, 0);
    EXPECT_EQ(ui.CountOpenMenus(), 0);
    EXPECT_EQ(ui.menu->GetChosenId(), 121);
    EXPECT_EQ(ui.menu->GetChosenItem(), &third.GetItem(0));
    EXPECT_EQ(notified.Take(), 1);
    EXPECT_EQ(itemNotified.Take(), 1);
}

GUI_TEST(Menu, KeysEnterAndLeaveSubmenusAndPassOverDisabledItems)
{
    const std::pair<std::vector<std::uint32_t>, int> walks[] = {
        {{ZyKeyRight, ZyKeyDown, ZyKeyRight, ZyKeyEnter}, 121},
        {{ZyKeyRight, ZyKeyDown, ZyKeyRight, ZyKeyLeft, ZyKeyUp, ZyKeySpace}, 11},
        {{ZyKeyEnter, ZyKeyDown, ZyKeyEnter}, 2},
        {{ZyKeyDown, ZyKeyDown, ZyKeyEnter}, 4},
        {{ZyKeyEnd, ZyKeyUp, ZyKeyEnter}, 2},
        {{ZyKeyRight, ZyKeyDown, ZyKeyRight, ZyKeyEscape}, -1}};
    for (const auto& [keys, id] : walks)
    {
        TestMenu ui;
        for (const std::uint32_t key : keys)
            ui.Key(key);
        EXPECT_EQ(ui.menu->GetChosenId(), id);
        EXPECT_EQ(ui.CountOpenMenus(), 0) << id;
    }
}

GUI_TEST(Menu, KeysGoOnFromWhereTheMouseIs)
{
    TestMenu ui;
    ui.Hover(*ui.menu, 0);
    ui.Hover(*ui.menu->GetOpenSubmenu(), 1);
    ui.Hover(*ui.menu->GetOpenSubmenu()->GetOpenSubmenu(), 0);
    ui.Hover(*ui.menu, 0);
    for (const std::uint32_t key : {ZyKeyRight, ZyKeyUp, ZyKeyEnter})
        ui.Key(key);
    EXPECT_EQ(ui.menu->GetChosenId(), 11);
}

GUI_TEST(Menu, OnlyAClickOutsideClosesItWithoutAChoice)
{
    TestMenu ui;
    Counter notified(ui.menu->OnNotify);
    ui.Choose(*ui.menu, 2);
    ui.Choose(*ui.menu, 3);
    ui.Hover(*ui.menu, 0);
    ui.Hover(*ui.menu->GetOpenSubmenu(), 1);
    EXPECT_EQ(ui.CountOpenMenus(), 3);
    ui.Click(ZyPoint{5, 5});
    ui.Settle();
    EXPECT_EQ(ui.CountOpenMenus(), 0);
    EXPECT_EQ(notified.Take(), 0);
}

GUI_TEST(Menu, ClickOnACheckBoxChecksAndChoosesItsItem)
{
    TestMenu ui;
    ZyListBox& list = ui.menu->GetList();
    list.SetItemChecks(true);
    EXPECT_TRUE(list.GetCheckBoxRect(2).IsEmpty()) << "The separator.";
    ui.Click(list, GetCentre(list.GetCheckBoxRect(1)));
    EXPECT_EQ(ui.menu->GetItem(1).check, ZyCheckBoxState::On);
    EXPECT_EQ(ui.menu->GetChosenId(), 2);
}

GUI_TEST(Menu, ModalAnswerTellsWhetherSomethingWasChosen)
{
    TestMenu ui;
    ui.Key(ZyKeyEscape);
    ui.menu->AddItem("Close", -1);
    ui.WhenModal([&](ZyWindow&) { ui.Choose(*ui.menu, 5); });
    EXPECT_EQ(ui.menu->ShowModal(&ui.window), ZyModalValue::Ok);
    ui.WhenModal([&](ZyWindow&) { ui.Key(ZyKeyEscape); });
    EXPECT_EQ(ui.menu->ShowModal(&ui.window), ZyModalValue::Cancel);
    EXPECT_EQ(ui.menu->GetChosenItem(), nullptr);
}

GUI_TEST(Menu, HandlerMayReplaceTheMenu)
{
    TestMenu ui;
    ZyMenu& first = *ui.menu;
    std::int64_t id = 0;
    first.GetItem(1).OnNotify.Connect(ui.window, [&] {
        ui.menu = std::make_unique<ZyMenu>();
        ui.menu->ShowModeless(&ui.window);
        id = first.GetChosenId();
    });
    ui.Choose(first, 1);
    EXPECT_EQ(id, 2);
    EXPECT_EQ(ui.CountOpenMenus(), 1);
}

GUI_TEST(Menu, HandlerOfASubmenusEndMayReplaceTheNextOne)
{
    TestMenu ui;
    ui.menu->GetItem(1).MakeSubmenu();
    ui.Hover(*ui.menu, 0);
    ui.menu->GetOpenSubmenu()->OnClose.Connect(ui.window,
                                               [&] { ui.menu->GetItem(1).MakeSubmenu().AddItem("New", 21); });
    ui.menu->GetList().SetCurrentIndex(1);
    ui.Key(ZyKeyRight);
    ui.Choose(*ui.menu->GetOpenSubmenu(), 0);
    EXPECT_EQ(ui.menu->GetChosenId(), 21);
}

GUI_TEST(Menu, OpensOnTheScreenOfItsButton)
{
    TestDesktop ui;
    ui.desktop->AddScreen({1920, 0, 1920, 1080});
    ZyControl& shown = ui.Show<ZyControl>("button");
    const ZySize size = ui.window.GetSize();
    ui.window.SetRect(ZyRect::FromSize(1930 - size.x / 2, 300, size.x, size.y));
    ZyCaptionButton button("button", ZyString("button"));
    button.SetControl(shown);
    const auto menu = std::make_unique<ZyMenu>();
    menu->AddItem("An item that is much wider than its button", 1);
    menu->OpenBelow(button, &ui.window);
    EXPECT_EQ(menu->GetPosition().x, 1920);
}

GUI_TEST(Menu, StaysOnTheScreenWithMoreColumnsOrAScrollBar)
{
    TestMenu ui({1910, 1070});
    const auto getRect = [](const ZyMenu& menu) { return ZyMove(menu.GetBounds(), menu.GetPosition()); };
    const auto reopen = [&](int count, const std::string& name = "Item") {
        ui.Key(ZyKeyEscape);
        ui.menu->RemoveAllItems();
        for (int id = 0; id < count; ++id)
            ui.menu->AddItem(ZyFormat("{0} {1}", name, id), id);
        ui.menu->OpenAt({1910, 1070}, &ui.window);
        EXPECT_EQ(ZyIntersect(getRect(*ui.menu), ui.menu->GetWorkArea()), getRect(*ui.menu));
    };
    ui.Hover(*ui.menu, 0);
    EXPECT_EQ(getRect(*ui.menu->GetOpenSubmenu()).x2 + 1, getRect(*ui.menu).x1);

    const ZyListBox& list = ui.menu->GetList();
    reopen(3);
    reopen(1080 / list.GetItemHeight() + 1);
    EXPECT_EQ(list.GetColumnCount(), 2);
    ui.Key(ZyKeyRight);
    EXPECT_EQ(list.GetCurrentIndex(), 1);
    reopen(3);
    EXPECT_EQ(list.GetColumnCount(), 1);
    for (std::size_t width = 10; width < 100; ++width) // Some leave no room beside the columns.
        reopen(500, std::string(width, 'm'));
    reopen(4000);
    EXPECT_TRUE(list.GetScrollBar().IsShowing());
    ui.Key(ZyKeyEnd);
    ui.Choose(*ui.menu, 3999);
    EXPECT_EQ(ui.menu->GetChosenId(), 3999);
}

GUI_TEST(Menu, SeparatorsTakeHalfARowInAsManyColumnsAsFit)
{
    TestMenu ui;
    const ZyListBox& list = ui.menu->GetList();
    const int row = list.GetItemRect(0).GetHeight();
    EXPECT_EQ(list.GetItemRect(2).GetHeight(), row / 2);
    EXPECT_EQ(list.GetSize().y - list.GetClientRect().GetHeight() + 4 * row + row / 2, ui.menu->GetSize().y);

    for (int id = 0; id < 1080 / row; ++id)
    {
        ui.menu->AddItem("One more", 100 + id);
        ui.menu->AddSeparator();
    }
    ui.menu->OpenAt({0, 0}, &ui.window);
    EXPECT_EQ(list.GetColumnCount(), 2);
    EXPECT_FALSE(list.GetScrollBar().IsShowing());
    const int last = ui.menu->GetItemCount() - 2;
    EXPECT_EQ(ZyIntersect(list.GetItemRect(last), list.GetClientRect()), list.GetItemRect(last));
    ui.Choose(*ui.menu, last);
    EXPECT_EQ(ui.menu->GetChosenId(), 100 + 1080 / row - 1);
}

GUI_TEST(Menu, ShowsItsWholeRowsWhateverColumnsItsDescriptionWants)
{
    TestMenu ui;
    const int width = ui.menu->GetList().GetItemRect(0).GetWidth();
    ui.menu->LoadFromXml(ParseXml(R"(<menu computecolumncount="1"/>)"));
    ui.menu->OpenAt({0, 0}, &ui.window);
    EXPECT_EQ(ui.menu->GetList().GetItemRect(0).GetWidth(), width);
}

GUI_TEST(Menu, MoreColumnsThanItemsCutNoRow)
{
    TestMenu ui;
    const ZyListBox& list = ui.menu->GetList();
    const int row = list.GetItemRect(0).GetHeight();
    for (const int columns : {ui.menu->GetItemCount() - 1, ui.menu->GetItemCount(), 2 * ui.menu->GetItemCount()})
    {
        ui.menu->GetList().SetColumnCount(columns);
        ui.menu->OpenAt({0, 0}, &ui.window);
        EXPECT_GE(list.GetClientRect().GetHeight(), row) << columns;
        ui.menu->Close();
    }
}

GUI_TEST(Menu, LeftAndRightLeadToTheNeighbourInTheNextColumnAndBack)
{
    TestMenu ui;
    const ZyListBox& list = ui.menu->GetList();
    const int row = list.GetItemRect(0).GetHeight();
    for (int id = 0; id < 2 * 1080 / row; ++id)
        ui.menu->AddItem("One more", 100 + id);
    ui.menu->OpenAt({0, 0}, &ui.window);
    ASSERT_EQ(list.GetColumnCount(), 3);
    const ZyRect last = list.GetItemRect(ui.menu->GetItemCount() - 1);
    const auto getRow = [&] { return list.GetItemRect(list.GetCurrentIndex()); };
    for (int index = 0; index < ui.menu->GetItemCount(); ++index)
    {
        if (!ui.menu->GetItem(index).isEnabled || ui.menu->GetItem(index).GetSubmenu())
            continue;
        ui.menu->GetList().SetCurrentIndex(index);
        const ZyRect from = getRow();
        ui.Key(ZyKeyRight);
        const int expected = from.x1 + (from.x2 < list.GetClientRect().x2 - row ? from.GetWidth() : 0);
        ASSERT_EQ(getRow().x1, expected) << index;
        if (from.x1 == last.x1)
            continue;
        if (expected == last.x1 && from.y1 > last.y1) // The last column is shorter.
        {
            EXPECT_EQ(getRow(), last) << index;
            continue;
        }
        EXPECT_LE(std::abs(getRow().y1 - from.y1), row / 2) << index;
        ui.Key(ZyKeyLeft);
        EXPECT_EQ(list.GetCurrentIndex(), index);
    }
}

GUI_TEST(MenuBar, MouseAndKeysLeadFromMenuToMenu)
{
    TestDesktop ui;
    auto& bar = AddAtTop<ZyMenuBar>(ui);
    bar.LoadFromXml(ParseXml(std::string(R"(<menubar><item text="One"><item id="5"/></item><item text="Two">)") +
                             threeDeep + R"(</item><item text="Action"/></menubar>)"));
    ui.Open();
    std::string heard;
    bar.OnMenu.Connect(bar, [&](const ZyOnMenuParams& params) {
        heard += ZyFormat("{0}:{1} ", params.entry, params.item ? params.item->GetId() : 0).ToUTF8();
    });
    const auto at = [&](int index) { return GetCentre(bar.GetEntryRect(index)); };
    const ZyMenu &one = *bar.GetEntry(0).GetMenu(), &two = *bar.GetEntry(1).GetMenu();

    ui.Move(bar, at(1));
    EXPECT_FALSE(two.IsOpen());
    ui.Click(bar, at(0));
    EXPECT_EQ(one.GetPosition(), bar.ToScreen({bar.GetEntryRect(0).x1, bar.GetSize().y}));
    ui.Move(bar, at(1));
    EXPECT_TRUE(two.IsOpen() && !one.IsOpen());
    ui.Click(bar, at(1));
    ui.Move(bar, at(0));
    EXPECT_FALSE(two.IsOpen() || one.IsOpen());

    for (const std::uint32_t key : {ZyKeyEnter, ZyKeyRight, ZyKeyRight, ZyKeyEnter})
        ui.Key(key);
    EXPECT_EQ(bar.GetHighlight(), -1);
    ui.Click(bar, at(2));
    bar.GetEntry(2).isEnabled = false;
    ui.Click(bar, at(2));
    EXPECT_EQ(heard, "1:11 2:0 ");
}

GUI_TEST(MenuBar, EntryWidensWithTheHeightThatItGets)
{
    struct Square final : ZyContentObject
    {
        void Draw(ZyDrawer&, const ZyRect&) const override {}
        bool CanWrap() const override { return true; }
        ZySize ComputeSize(const ZyDrawStyle&) const override { return {8, 8}; }
        int ComputeWidth(const ZyDrawStyle&, int height) const override { return height; }
    };
    TestDesktop ui;
    auto& bar = AddAtTop<ZyMenuBar>(ui);
    bar.AddEntry(ZyContentData().SetObject(std::make_shared<Square>()).SetBorders({0, 0}));
    bar.SetMinimalClientSize({0, 50});
    ui.Open();
    EXPECT_EQ(bar.GetEntryRect(0).GetWidth(), 50);
}

GUI_TEST(TabSet, TextWrapsIntoTheHeightOfAnEarlierTab)
{
    TestDesktop ui;
    auto& tabs = AddAtTop<ZyTabSet>(ui);
    const ZyContentData wrapping("Left channel", ZyContentData::wrapped);
    for (const ZyContentData& content : {wrapping, {"Two\nlines", ZyContentData::wrapped}, wrapping, {"Left channel"}})
        tabs.AddTab(content);
    ui.Open();
    const auto getWidth = [&](int index) { return tabs.GetTabRect(index).GetWidth(); };
    EXPECT_LT(getWidth(2), getWidth(0));
    EXPECT_EQ(getWidth(3), getWidth(0));
}

GUI_TEST(TabSet, ACheckStandsBesideTheText)
{
    TestDesktop ui;
    auto& tabs = AddAtTop<ZyTabSet>(ui);
    for (const char* text : {"Compressor", "Compressor"})
        tabs.AddTab(text);
    tabs.SetTabCheck(1, true);
    ui.Open();
    EXPECT_GE(tabs.GetTabCheckRect(1).x1 - tabs.GetTabRect(1).x1, tabs.GetTabRect(0).GetWidth());
}

GUI_TEST(TabSet, TabsOverlapOrShareTheWidth)
{
    TabStyle style;
    TestDesktop ui;
    ui.window.SetStyle(&style);
    auto& tabs = AddAtTop<ZyTabSet>(ui);
    tabs.LoadFromXml(
        ParseXml(R"(<tabset><items><item size="40"/><item size="60"/><item size="50"/></items></tabset>)"));
    ui.Open();
    ASSERT_EQ(tabs.GetClientRect().GetWidth(), 300);
    const auto spell = [&] {
        ZyString text;
        for (int index = 0; index < 3; ++index)
            text += ZyFormat("{0}-{1} ", tabs.GetTabRect(index).x1, tabs.GetTabRect(index).x2);
        return text.ToUTF8();
    };
    EXPECT_EQ(spell(), "0-59 54-133 128-197 ");
    EXPECT_EQ(tabs.TabFromPoint({56, 5}), 0);
    tabs.SetFitAllButtons(true);
    EXPECT_EQ(spell(), "0-103 97-201 195-299 ");
    tabs.SetEqualWidths(false);
    EXPECT_EQ(spell(), "0-95 89-204 198-303 ");
}

GUI_TEST(TabSet, SelectionShowsItsPageAndReturnsWithTheState)
{
    TestDesktop ui;
    auto& tabs = AddAtTop<ZyTabSet>(ui);
    auto& pages = ui.window.AddLayout<ZyLayoutSwitch>();
    ZyControl &shared = ui.window.AddChild<ZyControl>(), &own = ui.window.AddChild<ZyControl>();
    pages.AddControl(shared);
    pages.AddControl(own);
    for (ZyControl* page : {&shared, &shared, &own})
        tabs.AddTab("Tab", page, 60);
    int selection = 7;
    bool isChecked = false;
    tabs.BindSelection(&selection);
    tabs.SetTabCheck(0, &isChecked);
    ui.Open();
    Counter notified(tabs.OnNotify), switched(tabs.OnItem), shortcut(own.OnNotify);
    own.OnKeyboardShortcut.Connect({'K'}, own, [&] { own.Notify(); });
    EXPECT_EQ(selection, 2);
    EXPECT_TRUE(own.IsShowing() && !shared.IsShowing());

    ui.Click(tabs, GetCentre(tabs.GetTabCheckRect(0)));
    EXPECT_TRUE(isChecked);
    EXPECT_EQ(switched.Take(), 1);
    ui.Key('K');
    ui.Key(ZyKeyRight);
    ui.Click(tabs, GetCentre(tabs.GetTabRect(1)));
    ui.Key(ZyKeyLeft);
    ui.Key('K');
    EXPECT_EQ(selection, 0);
    EXPECT_EQ(notified.Take(), 2);
    EXPECT_EQ(shortcut.Take(), 1);
    EXPECT_TRUE(shared.IsShowing() && !own.IsShowing());

    ZyXMLItem state("state");
    tabs.StoreState(state);
    tabs.LoadState(ParseXml(R"(<state selected="9"/>)"));
    EXPECT_EQ(selection, 2);
    tabs.LoadState(state);
    ui.Settle();
    EXPECT_EQ(selection, 0);
    EXPECT_EQ(notified.Take(), 0);
}

GUI_TEST(TabSet, HiddenTabsAreReachedByButtonsAndMenu)
{
    TestDesktop ui;
    auto& tabs = AddAtTop<ZyTabSet>(ui);
    const ZyControl &left = *tabs.GetChildren()[0], &right = *tabs.GetChildren()[1];
    tabs.AddTab("First", nullptr, 80);
    ui.Open();
    EXPECT_FALSE(left.IsShowing() || right.IsShowing());
    for (int count = 1; count < 8; ++count)
        tabs.AddTab("More", nullptr, 80);
    EXPECT_TRUE(left.IsShowing() && !left.IsEnabled());
    for (int clicks = 0; clicks < 8 && right.IsEnabled(); ++clicks)
        ui.Click(right);
    EXPECT_EQ(tabs.GetTabRect(7).x2, tabs.GetClientRect().x2);
    EXPECT_TRUE(left.IsEnabled() && !right.IsEnabled());

    Counter notified(tabs.OnNotify);
    ui.Click(tabs, ZyMouseButton::Right);
    ui.Key(ZyKeyDown);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(tabs.GetSelection(), 1);
    EXPECT_EQ(tabs.GetTabRect(1).x1, tabs.GetClientRect().x1);
    EXPECT_EQ(notified.Take(), 1);

    for (const bool fitsAll : {false, true})
    {
        tabs.SetFitAllButtons(fitsAll);
        ui.Click(tabs, ZyMouseButton::Right);
        ZyHelpDescription help;
        tabs.GetHelpText(help);
        EXPECT_EQ(ui.desktop->GetWindows().size(), fitsAll ? 1u : 2u);
        EXPECT_EQ(help.items.size(), fitsAll ? 2u : 4u) << "The help speaks of the menu where it opens.";
        ui.Key(ZyKeyEscape);
    }
}
