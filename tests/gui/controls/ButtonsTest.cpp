// Buttons, check boxes and the selector.

#include "Helpers.h"
#include "drawing/ZyContrastColor.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyRepeaterButton.h"
#include "gui/controls/ZySelector.h"
#include "gui/controls/ZyStaticSwitchButton.h"
#include "io/values/ZyValueList.h"

using testing::ElementsAre;

GUI_TEST(Button, ClicksOnlyWhenItsOwnPressEndsOnIt)
{
    TestDesktop ui;
    auto &button = ZyAddRow<ZyButton>(ui.window, "a", "A"), &other = ZyAddRow<ZyButton>(ui.window, "b", "B");
    ui.Open();
    const Counter clicks(button.OnClick), otherClicks(other.OnClick);

    ui.Move(button);
    ui.Press();
    EXPECT_TRUE(button.GetDrawState().isPressed);
    ui.Move(other);
    ui.Release();
    EXPECT_FALSE(button.IsDown());

    ui.Click(button, ZyMouseButton::Right);
    ui.desktop->ReleaseKey(ZyKeyEnter);

    ui.desktop->PressKey(ZyKeyEnter);
    EXPECT_TRUE(button.IsDown());
    other.SetFocus();
    EXPECT_FALSE(button.IsDown());
    ui.desktop->ReleaseKey(ZyKeyEnter);

    ui.Press();
    button.Show(false);
    button.Show(true);
    ui.Release();
    EXPECT_EQ(clicks.count + otherClicks.count, 0);

    ui.Click(button);
    ui.Key(ZyKeyEnter);
    ui.DoubleClick(button);
    EXPECT_EQ(clicks.count, 4);
}

GUI_TEST(Button, TellsWhoKnowsItAsAControlOfEachClickOnce)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyButton>("a", "A");
    const Counter clicks(static_cast<ZyControl&>(button).OnClick);
    ui.Click(button);
    EXPECT_EQ(clicks.count, 1);
    ui.Key(ZyKeyEnter);
    EXPECT_EQ(clicks.count, 2);
    button.Click();
    ui.Settle();
    EXPECT_EQ(clicks.count, 3);
}

GUI_TEST(Button, DefaultOneAnswersEnterAfterItsHandlersUnlessItIsDisabled)
{
    TestDesktop ui;
    ZyAddRow<ZySelector>(ui.window).AddItem("has the focus");
    auto& button = ZyAddRow<ZyButton>(ui.window);
    button.LoadFromXml(MakeItem({{"default", "1"}, {"modalvalue", "YES"}, {"text", "Go"}}));
    ui.Open();
    bool wasOpenForHandler = false;
    button.OnClick.Connect(button, [&] { wasOpenForHandler = ui.window.IsOpen(); });

    button.Enable(false);
    EXPECT_FALSE(ui.Key(ZyKeyEnter));
    button.Enable(true);
    EXPECT_TRUE(ui.window.IsOpen());

    ui.Key(ZyKeyEnter);
    EXPECT_TRUE(wasOpenForHandler);
    EXPECT_FALSE(ui.window.IsOpen());
    EXPECT_EQ(ui.window.GetResult(), ZyModalValue::Yes);
}

GUI_TEST(Button, NormalModeLeavesGroupAnswerAndEnter)
{
    TestDesktop ui;
    ZyAddRow<ZySelector>(ui.window).AddItem("has the focus");
    auto& button = ZyAddRow<ZyButton>(ui.window);
    button.LoadFromXml(MakeItem({{"default", "1"}, {"modalvalue", "ok"}}));
    int value = 0;
    ZyButtonGroup(&value).Add(button, 1);
    ui.Open();
    button.SetNormalMode();
    EXPECT_FALSE(ui.Key(ZyKeyEnter));
    ui.Click(button);
    EXPECT_EQ(value, 0);
    EXPECT_FALSE(button.IsSwitched());
    EXPECT_TRUE(ui.window.IsOpen());
}

GUI_TEST(Button, ClosesItsWindowOnlyAfterTheMessageOfItsHandler)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyButton>("ok", ZyButton::Kind::Ok);
    ZyWindow message("message");
    message.SetSavesState(false);
    button.OnClick.Connect(button, [&] { message.ShowModal(&ui.window); });
    ui.WhenModal([&](ZyWindow& dialog) {
        ui.Settle();
        EXPECT_TRUE(dialog.IsOpen());
        dialog.Close();
    });
    ui.Click(button);
    EXPECT_EQ(ui.window.GetResult(), ZyModalValue::Ok);
}

GUI_TEST(Button, StandardOnesHaveTheirCaptionsAndAnswers)
{
    using enum ZyButton::Kind;
    std::string all;
    for (const ZyButton::Kind kind : {Ok, Cancel, Close, Yes, No, Process})
    {
        const ZyButton button("", kind);
        all += button.GetContent().GetText().ToUTF8() + std::to_string(static_cast<int>(button.GetModalValue())) + " ";
    }
    EXPECT_EQ(all, "Ok1 Cancel2 Close2 Yes3 No4 Process0 ");
}

GUI_TEST(Button, SwitchableOneTogglesItsVariableAndStoresIt)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyButton>("pause", "Pause");
    EXPECT_EQ(GetStored(button), "");
    bool isPaused = false;
    button.BindCheck(&isPaused);
    const Counter changes(button.OnNotify);
    for (const bool expected : {true, false, true})
    {
        ui.Click(button);
        EXPECT_EQ(isPaused, expected);
    }
    EXPECT_EQ(GetStored(button), "switched=1 ");
    button.LoadState(MakeItem({}));
    EXPECT_TRUE(isPaused);
    button.LoadState(MakeItem({{"switched", "0"}}));
    ui.Settle();
    EXPECT_FALSE(isPaused);
    EXPECT_EQ(changes.count, 3);
}

GUI_TEST(Button, GroupSharesOneValue)
{
    TestDesktop ui;
    int value = 0;
    auto &first = ZyAddRow<ZyButton>(ui.window, "a", "A"), &second = ZyAddRow<ZyButton>(ui.window, "b", "B");
    ZyButtonGroup group(&value);
    group.Add(first, 0);
    group.Add(second, 2);
    ui.Open();
    const Counter firstPainted(first.GetOnPainted());
    second.Click();
    ui.Settle();
    EXPECT_EQ(value, 2);
    EXPECT_EQ(firstPainted.count, 1);
    ui.Click(second);
    EXPECT_EQ(value, 2);

    second.SetCanSwitchOff(true);
    second.LoadState(MakeItem({{"switched", "1"}}));
    second.LoadState(MakeItem({{"switched", "0"}}));
    EXPECT_EQ(value, 2);
    ui.Click(second);
    EXPECT_EQ(value, -1);

    ui.window.RemoveChild(first);
    ui.Click(second);
    EXPECT_EQ(value, 2);
}

GUI_TEST(RepeaterButton, ClicksEverFasterUntilItIsLetGo)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyRepeaterButton>("more", "More");
    std::vector<long> waits;
    ZyClock::Time last;
    button.OnClick.Connect(button, [&] {
        waits.push_back((ZyClock::Now() - last) / 1ms);
        last = ZyClock::Now();
    });
    ui.Move(button);
    last = ZyClock::Now();
    ui.Press();
    ui.Advance(1650ms);
    ui.Release();
    ui.Advance(1s);
    EXPECT_THAT(waits, ElementsAre(0, 200, 180, 162, 145, 130, 117, 105, 94, 84, 75, 67, 60, 54, 48, 43, 40, 40));
}

GUI_TEST(RepeaterButton, IgnoresTheKeyboardsOwnRepeatAndStopsWhenDisabled)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyRepeaterButton>("more", "More");
    const Counter clicks(button.OnClick);
    for (int repeat = 0; repeat < 3; ++repeat)
        ui.desktop->PressKey(ZyKeyEnter);
    ui.Advance(200ms);
    EXPECT_EQ(clicks.count, 2);
    button.Enable(false);
    ui.Advance(1s);
    EXPECT_EQ(clicks.count, 2);
    EXPECT_FALSE(button.IsDown());
}

GUI_TEST(RepeaterButton, StopsWhenAnotherProgramGetsTheKeyboard)
{
    TestDesktop ui;
    auto& button = ui.Show<ZyRepeaterButton>("more", "More");
    const Counter clicks(button.OnClick);
    ui.desktop->PressKey(ZyKeyEnter);
    ui.window.OfferEvent({ZyNativeEvent::Type::Focus});
    ui.Advance(1s);
    EXPECT_EQ(clicks.count, 1);
    EXPECT_FALSE(button.IsDown());
}

GUI_TEST(StaticSwitchButton, FlipsOnThePressAndDimsAtOnce)
{
    TestDesktop ui;
    std::uint8_t isOn = 2;
    auto& word = ui.Show<ZyStaticSwitchButton>("fill", "Fill", &isOn);
    const Counter changes(word.OnNotify);
    const auto measureInk = [&word] {
        const Snapshot picture(word);
        int ink = 0;
        for (int x = 0; x < word.GetSize().x; ++x)
            ink += std::abs(picture(x, word.GetSize().y / 2).red - picture(0, 0).red);
        return ink;
    };
    const int bright = measureInk();
    ui.Move(word);
    ui.Press();
    EXPECT_EQ(isOn, 0);
    EXPECT_EQ(changes.count, 1);
    EXPECT_NEAR(measureInk(), 0.55 * bright, 0.02 * bright) << "not as dim as what is disabled";
}

GUI_TEST(CheckBox, GoesThroughItsStatesOnThePress)
{
    TestDesktop ui;
    int state = 2;
    auto& box = ui.Show<ZyCheckBox>("box", "Box", &state);
    const Counter changes(box.OnNotify);
    ui.Move(box);
    ui.Press();
    EXPECT_EQ(state, 0);
    ui.Release();

    box.LoadFromXml(MakeItem({{"threestate", "1"}}));
    for (const int expected : {1, 2, 0})
    {
        ui.Key(ZyKeyEnter);
        EXPECT_EQ(state, expected);
    }
    EXPECT_EQ(changes.count, 4);
}

GUI_TEST(CheckBox, StoredStateIsLimitedAndDefaulted)
{
    TestDesktop ui;
    auto& box = ui.Show<ZyCheckBox>("box", "Box", ZyCheckBoxState::On);
    for (const auto& [stored, loaded] : {std::pair{"7", "check=2 "}, {"256", "check=2 "}, {"-3", "check=0 "}})
    {
        box.LoadState(MakeItem({{"check", stored}}));
        ui.Settle();
        EXPECT_EQ(GetStored(box), loaded);
    }
    box.LoadState(MakeItem({}));
    EXPECT_TRUE(box.IsChecked());
}

GUI_TEST(CheckBox, GroupKeepsOneOn)
{
    TestDesktop ui;
    ZyCheckBoxGroup group;
    std::array<bool, 3> areOn{false, true, true};
    std::vector<ZyCheckBox*> boxes;
    for (bool& isOn : areOn)
        group.Add(*boxes.emplace_back(&ZyAddRow<ZyCheckBox>(ui.window, "", "Box", &isOn)));
    ui.Open();
    EXPECT_THAT(areOn, ElementsAre(false, true, false));
    EXPECT_TRUE(boxes[0]->GetCheckMark().isRadio);

    ui.Click(*boxes[0]);
    ui.Click(*boxes[0]);
    EXPECT_THAT(areOn, ElementsAre(true, false, false));

    for (ZyCheckBox* box : boxes)
        box->LoadState(MakeItem({{"check", box == boxes[2] ? "1" : "0"}}));
    EXPECT_THAT(areOn, ElementsAre(false, false, true));
    EXPECT_EQ(group.GetCurrent(), boxes[2]);

    std::array<bool, 3> next{false, true, false};
    for (std::size_t i = 0; i < boxes.size(); ++i)
        boxes[i]->BindState(&next[i]);
    EXPECT_THAT(areOn, ElementsAre(false, false, true));
    EXPECT_THAT(next, ElementsAre(false, true, false));
}

GUI_TEST(CheckBox, OwnerMayExchangeTheBoxesOfAGroupThatChanges)
{
    ZyControl panel;
    ZyCheckBoxGroup group;
    const auto add = [&](ZyValueRef<ZyCheckBoxState> state) -> ZyCheckBox& {
        auto& box = panel.AddChild<ZyCheckBox>("", "", std::move(state));
        group.Add(box);
        return box;
    };
    add({[] { return ZyCheckBoxState::On; },
         [&](ZyCheckBoxState) {
             panel.DeleteChildren();
             for (int box = 0; box < 9; ++box)
                 add({});
         }});
    add({}).SetCheck(true);
    EXPECT_EQ(panel.GetChildren().size(), 9u);
}

GUI_TEST(Selector, SharesItsLengthAndTakesMouseAndKeys)
{
    TestDesktop ui;
    auto& selector = ShowSized<ZySelector>(ui, {103, 20});
    EXPECT_EQ(selector.ComputeMinimalSize(), (ZySize{0, 2}));
    std::vector<int> starts;
    for (const char* item : {"A", "B", "C", "D", "E"})
        selector.AddItem(item);
    for (int item = 0; item < 5; ++item)
        starts.push_back(selector.GetItemRect(item).x1);
    EXPECT_THAT(starts, ElementsAre(0, 20, 40, 61, 82));
    EXPECT_EQ(selector.GetItemRect(4).x2, 102);
    EXPECT_TRUE(selector.GetItemRect(5).IsEmpty());

    const Counter changes(selector.OnNotify);
    ui.Click(selector, {5, 5});
    ui.Key(ZyKeyLeft);
    EXPECT_EQ(changes.count, 0);
    ui.Click(selector, {81, 5});
    EXPECT_EQ(selector.GetSelection(), 3);
    ui.Key(ZyKeyRight);
    ui.Key(ZyKeyRight);
    EXPECT_EQ(GetStored(selector), "selected=4 ");
    selector.LoadState(MakeItem({{"selected", "-8"}}));
    ui.Settle();
    EXPECT_EQ(selector.GetSelection(), 0);
    EXPECT_EQ(changes.count, 2);
}

GUI_TEST(Selector, AndItsValueFollowEachOther)
{
    TestDesktop ui;
    int slot = 2;
    auto& selector =
        ui.Show<ZySelector>("slots", std::make_unique<ZyValueList>(&slot, std::vector<ZyString>{"A", "B", "C", "D"}));
    EXPECT_EQ(selector.GetItemCount(), 4);
    EXPECT_EQ(selector.GetSelection(), 2);
    ui.Key(ZyKeyRight);
    EXPECT_EQ(slot, 3);
    slot = 1;
    selector.Refresh();
    EXPECT_EQ(selector.GetSelection(), 1);
}

GUI_TEST(Selector, TakesTheItemNearestToItsValue)
{
    struct ValueAt final : ZyValueList
    {
        ValueAt(double at, int count)
            : ZyValueList(0, std::vector<ZyString>(static_cast<std::size_t>(count), "item")), position(at)
        {}
        double GetNormalized() const override { return position; }
        double position;
    };
    for (const auto& [position, count, item] : {std::tuple{0.5, 4, 2}, {0.49, 4, 1}, {0.9, 1, 0}, {0.9, 0, 0}})
        EXPECT_EQ(ZySelector("", std::make_shared<ValueAt>(position, count)).GetSelection(), item) << position;
}

TEST(ContrastColor, IsDarkerUnlessTheColorIsDark)
{
    const auto shade = [](std::uint32_t rgb, int step) {
        return ZyMakeContrastColor(ZyColor::FromRGB(rgb, 0x80), step).ToHexString().ToUTF8();
    };
    EXPECT_EQ(shade(0xC86400, 40), "A0500080");
    EXPECT_EQ(shade(0xC86400, 64), "88440080");
    EXPECT_EQ(shade(0x000000, 40), "28282880");
    EXPECT_EQ(shade(0xFFFFFF, 64), "BFBFBF80");
}

GUI_TEST(Button, SwitchedOffInAGroupLeavesItsUnswitchedValue)
{
    int value = 2;
    ZyButton button;
    button.LoadFromXml(MakeItem({{"switchedvalue", "2"}, {"unswitchable", "1"}}));
    ZyButtonGroup(&value).Add(button);
    button.SetUnswitchedValue(7);
    button.SetCheck(false);
    EXPECT_EQ(value, 7);
}

GUI_TEST(CheckBox, ShowsItsOwnPictureOnlyInThatState)
{
    TestDesktop ui;
    auto& box = ui.Show<ZyCheckBox>("box", "Box");
    const Snapshot usual(box);
    ZyBitmap picture({8, 8});
    std::fill_n(picture.GetRow(0), 64, ZyColor::FromRGB(0xFF0000));
    box.SetStateImage(ZyCheckBoxState::On, &picture);
    EXPECT_TRUE(Snapshot(box) == usual);
    box.SetCheck(true);
    EXPECT_EQ(Snapshot(box)(8, box.GetSize().y / 2), ZyColor::FromRGB(0xFF0000));
}
