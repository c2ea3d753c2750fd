#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyFindControl.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZySelector.h"
#include "gui/edits/ZyEdit.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZySwitcher.h"
#include "gui/values/ZyTracker.h"
#include "gui/values/ZyValueButton.h"
#include "parameters/ZyPanelParameters.h"
#include "parameters/ZyParameterBool.h"
#include "parameters/ZyParameterEnum.h"
#include "parameters/ZyParameterFloat.h"
#include "parameters/ZyParameterInt.h"
#include "parameters/editor/ZyPluginParameters.h"
#include "support/TestDesktop.h"

namespace
{
using Look = ZyParameterLook;

/// Parameters with a panel, and what the panel tells of the user's edits.
struct Source final : ZyParameterSource, ZyEditReceiver
{
    template <typename T, typename... Arguments>
    T& Add(ZyParameterInfo info, Arguments... arguments)
    {
        const auto parameter = std::make_shared<T>(std::move(info), arguments...);
        parameters.push_back(parameter);
        return *parameter;
    }
    ZyParameterFloat& AddNumber(ZyParameterInfo info) { return Add<ZyParameterFloat>(info, ZyFloatRange{0, 10, 5}); }

    ZyPluginParameters& Show(ZyEditorMode mode = ZyEditorMode::Knobs, bool scrolls = false)
    {
        return ui.Show<ZyPluginParameters>("panel", *this, *this,
                                           ZyPluginParameters::Options{.grids = {.mode = mode}, .scrolls = scrolls});
    }
    ZyPoint Locate(const char* name) const { return ZyFindControl(ui.window, name).GetWindowPosition(); }

    Parameters ListParameters() const override { return parameters; }
    bool IsParameterUsed(const ZyParameter& parameter) const override { return &parameter != unused; }
    ZyPanelArrangement GetArrangement() const override { return arrangement; }
    void BeginEdit(const ZyAutomationAdapter&) override { edits += "("; }
    void SendEdit(const ZyAutomationAdapter&) override { edits += "*"; }
    void EndEdit(const ZyAutomationAdapter&) override { edits += ")"; }

    Parameters parameters;
    const ZyParameter* unused = nullptr;
    ZyPanelArrangement arrangement = ZyPanelArrangement::Plain;
    std::string edits;
    TestDesktop ui;
};

template <typename T = ZyControl>
bool Has(const ZyControl& root, const char* name)
try
{
    ZyFindControl<T>(root, name);
    return true;
}
catch (const ZyException&)
{
    return false;
}
} // namespace

GUI_TEST(ParameterPanel, KindAndModeChooseTheControl)
{
    for (const ZyEditorMode mode : {ZyEditorMode::Sliders, ZyEditorMode::Knobs, ZyEditorMode::Buttons})
    {
        Source source;
        const std::vector<ZyString> items{"Low", "High"};
        source.AddNumber({.name = "Level"});
        source.Add<ZyParameterInt>({.name = "Voices", .look = {.control = Look::Control::Switcher}}, 1, 8, 4);
        source.Add<ZyParameterEnum>({.name = "Kind"}, items, 0);
        source.Add<ZyParameterEnum>({.name = "Side", .look = {.control = Look::Control::Selector}}, items, 0);
        source.Add<ZyParameterBool>({.name = "Mute", .look = {.control = Look::Control::CaptionButton}});
        source.Add<ZyParameterBool>({.name = "Solo", .look = {.control = Look::Control::Button}});
        const auto& panel = source.Show(mode);

        EXPECT_EQ(Has<ZyTracker>(panel, "Level"), mode == ZyEditorMode::Sliders);
        EXPECT_EQ(Has<ZyKnob>(panel, "Level"), mode == ZyEditorMode::Knobs);
        EXPECT_EQ(Has<ZyValueButton>(panel, "Level"), mode == ZyEditorMode::Buttons);
        EXPECT_EQ(Has(panel, "LevelLabel"), mode != ZyEditorMode::Knobs);
        EXPECT_TRUE(Has<ZySwitcher>(panel, "Voices") && Has<ZySwitcher>(panel, "Kind"));
        EXPECT_EQ(source.edits, "");

        const auto& side = ZyFindControl<ZySelector>(panel, "Side");
        source.ui.Click(side, {side.GetSize().x - 3, 5});
        source.ui.Click(ZyFindControl<ZyCheckBox>(panel, "Mute"));
        source.ui.Click(ZyFindControl<ZyButton>(panel, "Solo"));
        for (const std::size_t index : {3, 4, 5})
            EXPECT_EQ(source.parameters[index]->GetValue(), 1) << index;
        EXPECT_EQ(source.edits, "***");
    }
}

GUI_TEST(ParameterPanel, HelpNamesTheRangeWithoutTouchingTheValue)
{
    Source source;
    const auto& level = source.AddNumber({.name = "Level", .help = "Loud."});
    source.Add<ZyParameterInt>(
        {.name = "Mix", .help = "Wet.", .text = {[](double value) { return ZyString(value ? "All" : "None"); }}}, 0, 1,
        1);
    source.AddNumber({.name = "Quiet"});
    const auto& panel = source.Show();
    EXPECT_EQ(ZyFindControl(panel, "Level").GetHelp(),
              "Loud.<p><range>Range: 0.000000 to 10.000000, default 5.000000</range>");
    EXPECT_EQ(ZyFindControl(panel, "Mix").GetHelp(), "Wet.<p><range>Range: None to All, default All</range>");
    EXPECT_EQ(ZyFindControl(panel, "Quiet").GetHelp(), "");
    EXPECT_EQ(level.GetRevision(), 0u);
}

GUI_TEST(ParameterPanel, ValuesStepReadAndResetAsTheirParameter)
{
    Source source;
    auto& level = source.AddNumber({.name = "Level", .format = "{0.1} dB"});
    level.SetValue(2);
    ZyValue& value = *ZyFindControl<ZyKnob>(source.Show(), "Level").GetValue();
    value.Step(1);
    EXPECT_DOUBLE_EQ(level.GetValue(), 2.005);
    value.SetText("7.5 dB");
    value.SetText("nonsense");
    value.SetText("x1");
    EXPECT_EQ(level.GetValue(), 7.5);
    value.SetDefault();
    EXPECT_EQ(level.GetValue(), 5);
}

GUI_TEST(ParameterPanel, WholeNumbersTurn)
{
    Source source;
    const auto& steps = source.Add<ZyParameterFloat>({.name = "Steps"}, ZyFloatRange{.maximum = 10, .isWhole = true});
    source.ui.Wheel(ZyFindControl(source.Show(), "Steps"), 1);
    EXPECT_EQ(steps.GetValue(), 1);
}

GUI_TEST(ParameterPanel, TypedTextIsReadByTheFormatOrByTheParameter)
{
    Source source;
    const auto& band = source.Add<ZyParameterInt>({.name = "Band", .format = "Band {0}"}, 1, 8, 4);
    const auto& gain = source.AddNumber({.name = "Gain", .format = "{+0.2} dB"});
    const auto& mix = source.AddNumber({.name = "Mix", .text = ZyParameterTextPercent});
    const auto& panel = source.Show();
    const auto getValue = [&](const char* name) { return ZyFindControl<ZyKnob>(panel, name).GetValue(); };

    getValue("Band")->SetText("Band 7");
    EXPECT_EQ(band.GetValue(), 7);
    for (const auto& [text, number] : {std::pair("+3.50 dB", 3.5), {"6", 6}, {"2dB", 2}})
    {
        getValue("Gain")->SetText(text);
        EXPECT_EQ(gain.GetValue(), number);
    }
    EXPECT_EQ(getValue("Gain")->GetCharFilter(), ZyCharFilter::AllFilter) << "or it would drop the unit";
    getValue("Mix")->SetText("50");
    getValue("Mix")->SetText("nonsense");
    EXPECT_EQ(mix.GetValue(), 0.5);
}

GUI_TEST(ParameterPanel, FollowsTheSourceWithoutTellingItBack)
{
    Source source;
    auto& level = source.AddNumber({.name = "Level", .format = "{0.1} dB"});
    auto& panel = source.Show(ZyEditorMode::Sliders);
    level.SetValue(8);
    source.unused = &level;
    panel.Refresh();
    EXPECT_EQ(ZyFindControl<ZyTracker>(panel, "Level").GetContent().GetText(), "8.0 dB");
    EXPECT_FALSE(ZyFindControl(panel, "Level").IsEnabled() || ZyFindControl(panel, "LevelLabel").IsEnabled());
    EXPECT_EQ(source.edits, "");
}

GUI_TEST(ParameterPanel, GroupStaysInUseWithoutItsFirstNumber)
{
    Source source;
    source.unused = &source.AddNumber({.name = "Depth", .startsGroup = true});
    source.AddNumber({.name = "Rate"});
    const auto& panel = source.Show();
    EXPECT_FALSE(ZyFindControl(panel, "Depth").IsEnabled());
    EXPECT_TRUE(ZyFindControl(panel, "Rate").IsEnabled());
}

GUI_TEST(ParameterPanel, GestureEndsAlsoWhenItsParameterLeavesTheList)
{
    Source source;
    source.AddNumber({.name = "Level"});
    auto& panel = source.Show(ZyEditorMode::Sliders);
    source.ui.Move(ZyFindControl(panel, "Level"), {3, 5});
    source.ui.Press();
    EXPECT_EQ(source.edits, "(*");

    source.parameters.clear();
    source.AddNumber({.name = "Other"});
    panel.Refresh();
    source.ui.Release();
    EXPECT_EQ(source.edits, "(*)");
    EXPECT_TRUE(Has(panel, "Other") && !Has(panel, "Level"));
}

GUI_TEST(ParameterPanel, GestureEndsAlsoWhenTheEffectFails)
{
    struct Effect final : ZyParameterListener
    {
        void ParameterChanged(const ZyParameter&) override { throw ZyException("No level."); }
    } effect;
    Source source;
    source.AddNumber({.name = "Level"}).SetListener(&effect);
    const ExpectedError error("No level.");
    source.ui.Wheel(ZyFindControl(source.Show(), "Level"), 1);
    EXPECT_EQ(source.edits, "(*)");
}

/// What the user drags may decide how many there are.
GUI_TEST(ParameterPanel, DragAndAdvancedWindowGoOnWhenTheListChanges)
{
    Source source;
    const auto& count = source.AddNumber({.name = "Count", .look = {.panels = Look::Panels::Advanced}});
    auto& panel = source.Show(ZyEditorMode::Sliders);
    source.ui.Click(ZyFindControl(panel, "AdvancedButton"));
    const ZyWeakPointer advanced(ZyWindowSystem::GetWindows().back());
    EXPECT_GT(ZyFindControl(*advanced, "Count").GetSize().x, 100) << "long enough to be dragged";
    source.ui.Move(ZyFindControl(*advanced, "Count"), {3, 5});
    source.ui.Press();
    source.AddNumber({.name = "Added", .look = {.panels = Look::Panels::Both}});
    panel.Refresh();
    ASSERT_TRUE(advanced);
    const double before = count.GetValue();
    source.ui.Move(ZyFindControl(*advanced, "Count"), {60, 5});
    source.ui.Release();
    EXPECT_GT(count.GetValue(), before);
    panel.Refresh();
    ASSERT_TRUE(advanced && advanced->IsOpen());
    EXPECT_TRUE(Has(panel, "Added") && Has(*advanced, "Added"));
}

GUI_TEST(ParameterPanel, GroupsStayCollapsedWhenTheListChanges)
{
    Source source;
    for (const char* const name : {"First", "Second"})
    {
        source.Add<ZyParameterGroup>({.name = name, .startsGroup = true, .look = {.isCollapsable = true}});
        source.AddNumber({.name = "Level"});
    }
    auto& panel = source.Show();
    ZyFindControl(panel, "Group2").SetCollapsed(true);
    source.parameters.erase(source.parameters.begin(), source.parameters.begin() + 2);
    source.Add<ZyParameterGroup>({.name = "Third", .startsGroup = true, .look = {.isCollapsable = true}});
    panel.Refresh();
    EXPECT_TRUE(ZyFindControl(panel, "Group0").IsCollapsed());
    EXPECT_FALSE(ZyFindControl(panel, "Group2").IsCollapsed());
}

GUI_TEST(ParameterPanel, GroupOfANumberStaysCollapsed)
{
    Source source;
    source.AddNumber({.name = "Level", .startsGroup = true, .look = {.isCollapsable = true}});
    auto& panel = source.Show();
    ZyFindControl(panel, "Group0").SetCollapsed(true);
    source.AddNumber({.name = "More"});
    panel.Refresh();
    EXPECT_TRUE(ZyFindControl(panel, "Group0").IsCollapsed());
}

GUI_TEST(ParameterPanel, ActionLastsUntilItEndsThoughItsParameterGoes)
{
    Source source;
    auto life = std::make_shared<int>();
    const std::weak_ptr lasting = life;
    std::function<void()> openDialog;
    source.Add<ZyParameterAction>({.name = "Remove"}, [&openDialog, life = std::move(life)] { openDialog(); });
    auto& panel = source.Show();
    openDialog = [&] {
        source.parameters.clear();
        source.AddNumber({.name = "Other"});
        panel.Refresh();
        EXPECT_FALSE(lasting.expired());
    };
    source.ui.Click(ZyFindControl(panel, "Button0"));
    EXPECT_TRUE(lasting.expired());
}

GUI_TEST(ParameterPanel, KeepsTheKeyboardWhenItsListChanges)
{
    Source source;
    source.AddNumber({.name = "Level"});
    source.AddNumber({.name = "Pan"});
    auto& panel = source.Show();
    ZyFindControl(panel, "Pan").SetFocus();
    source.AddNumber({.name = "Width"});
    std::ranges::rotate(source.parameters, source.parameters.end() - 1);
    panel.Refresh();
    EXPECT_TRUE(ZyFindControl(panel, "Pan").HasFocus());
    source.parameters.pop_back();
    panel.Refresh();
    EXPECT_TRUE(ZyFindControl(panel, "Width").HasFocus());
}

GUI_TEST(ParameterPanel, ParametersMoveAndFillTheirColumns)
{
    Source source;
    source.AddNumber({.name = "A", .look = {.move = {.knobs = 2}}});
    source.AddNumber({.name = "B"});
    source.AddNumber({.name = "C"});
    source.AddNumber({.name = "D", .look = {.columns = {.knobs = 3}, .move = {.knobs = -5}}});
    source.AddNumber({.name = "E", .look = {.panels = Look::Panels::None}});
    const auto& panel = source.Show(ZyEditorMode::Knobs, true);
    EXPECT_TRUE(source.Locate("D").x < source.Locate("B").x && source.Locate("B").x < source.Locate("C").x);
    EXPECT_EQ(source.Locate("D").y, source.Locate("C").y);
    EXPECT_GT(source.Locate("A").y, source.Locate("C").y);
    EXPECT_FALSE(Has(panel, "E"));
}

GUI_TEST(ParameterPanel, ShowsEachValueInFullWhereTheScreenIsTooNarrowForItsRow)
{
    for (const ZyEditorMode mode : {ZyEditorMode::Sliders, ZyEditorMode::Knobs, ZyEditorMode::Buttons})
        for (const int screen : {2500, 600, 400})
        {
            Source source;
            source.ui.desktop->AddScreen({5000, 0, screen, 700});
            for (const char* const name : {"A", "B", "C", "D", "E", "F", "A rather long name"})
            {
                const int columns = source.parameters.empty() ? 7 : 0;
                source.Add<ZyParameterFloat>(
                    {.name = name, .format = "{0.2} units", .look = {.columns = {columns, columns, columns}}},
                    ZyFloatRange{-1000, 0, 0});
            }
            auto& panel = source.Show(mode);
            source.ui.window.SetRect(ZyRect::FromSize(5000 + screen / 2 - 800, 0, 1600, 200)); // In its middle.
            source.ui.window.MeasureAgain();
            source.ui.window.SetRect(ZyRect::FromSize(5000, 0, screen, 200));
            const ZyControl& user = panel.GetUserArea();
            EXPECT_LE(source.ui.window.GetSize().x, screen);
            EXPECT_EQ(source.Locate("A").y == source.Locate("F").y, screen == 2500);
            for (const auto& parameter : source.parameters)
            {
                parameter->SetValue(-1000);
                panel.Refresh();
                auto& control = ZyFindControl<ZyControlValue>(panel, parameter->GetInfo().name);
                EXPECT_GE(control.GetClientRect().GetWidth(), control.MeasureText(control.GetContent().GetText()).x);
                EXPECT_GE(user.GetWindowPosition().y, control.GetWindowPosition().y + control.GetSize().y);
            }
        }
}

GUI_TEST(ParameterPanel, GroupsHoldSwitchesTextsAndActions)
{
    Source source;
    int runs = 0;
    auto& band = source.Add<ZyParameterBool>({.name = "Band", .startsGroup = true});
    const auto& solo = source.Add<ZyParameterBool>({.name = "Solo", .look = {.control = Look::Control::CaptionButton}});
    source.AddNumber({.name = "Level"});
    source.Add<ZyParameterGroup>({.name = "More", .help = "Other things.", .look = {.isStacked = {.knobs = true}}});
    const auto& label = source.Add<ZyParameterString>({.name = "Label"});
    source.Add<ZyParameterAction>({.name = "Run"}, [&runs] { ++runs; });
    auto& panel = source.Show();
    EXPECT_EQ(source.Locate("Group0").y, source.Locate("Group3").y);
    EXPECT_FALSE(ZyFindControl(panel, "Group0").GetCaptionButtons() & ZyControl::HelpButton);
    EXPECT_TRUE(ZyFindControl(panel, "Group3").GetCaptionButtons() & ZyControl::HelpButton);

    const auto& buttons = ZyFindControl(panel, "Group0").GetCaptionItems();
    ASSERT_EQ(buttons.size(), 2u);
    EXPECT_FALSE(ZyFindControl(panel, "Level").IsEnabled());
    buttons[0]->Click(true);
    buttons[1]->Click(true);
    panel.Refresh();
    EXPECT_TRUE(band.IsOn() && solo.IsOn() && ZyFindControl(panel, "Level").IsEnabled());

    source.ui.Click(ZyFindControl<ZyEdit>(panel, "Label"));
    source.ui.Type("kick");
    source.ui.Click(ZyFindControl(panel, "Button5"));
    EXPECT_EQ(label.GetText(), "kick");
    EXPECT_EQ(runs, 1);
}

GUI_TEST(ParameterPanel, AdvancedParametersHaveAWindowOfTheirOwn)
{
    Source source;
    source.AddNumber({.name = "Level"});
    const auto& deep = source.Add<ZyParameterBool>({.name = "Deep", .look = {.panels = Look::Panels::Advanced}});
    auto& panel = source.Show();
    int changed = -1;
    panel.OnPluginParameterChange.Connect(panel, [&changed](const auto& change) { changed = change.index; });
    EXPECT_FALSE(Has(panel, "Deep"));

    source.ui.Click(ZyFindControl(panel, "AdvancedButton"));
    const ZyWindow& advanced = *ZyWindowSystem::GetWindows().back();
    EXPECT_FALSE(Has(advanced, "Level") || Has(advanced, "AdvancedButton"));
    source.ui.Click(ZyFindControl(advanced, "Deep"));
    EXPECT_TRUE(deep.IsOn());
    EXPECT_EQ(changed, 1);
}

GUI_TEST(ParameterPanel, AdvancedWindowScrollsWhatTheScreenCannotShow)
{
    for (const int count : {3, 100})
    {
        Source source;
        for (int i = 1; i <= count; ++i)
            source.AddNumber({.name = i < count ? "Deep" : "Last", .look = {.panels = Look::Panels::Advanced}});
        source.ui.Click(ZyFindControl(source.Show(), "AdvancedButton"));
        const ZyWindow& advanced = *ZyWindowSystem::GetWindows().back();
        const ZyControl& last = ZyFindControl(advanced, "Last");
        EXPECT_LE(advanced.GetSize().y, advanced.GetWorkArea().GetHeight());
        EXPECT_EQ(last.GetVisibleRect() == last.GetBounds(), count == 3);
        EXPECT_EQ(ZyFindControl(advanced, "vscrollbar").IsEnabled(), count == 100);
    }
}

GUI_TEST(ParameterPanel, SplitArrangementsPutRightBesideTheOtherAreas)
{
    using enum ZyPanelArrangement;
    for (const ZyPanelArrangement arrangement : {TwoColumns, TwoColumnsFixed, DockedRight, DockedLeft})
    {
        Source source;
        source.arrangement = arrangement;
        source.AddNumber({.name = "Level"});
        const auto& panel = source.Show();
        panel.GetRightArea()->SetMinimalClientSize({50, 0});
        source.ui.window.MeasureAgain();
        const ZySize least = source.ui.window.GetMinimalSize();
        source.ui.window.MeasureAgain();
        EXPECT_EQ(source.ui.window.GetMinimalSize(), least);
        EXPECT_GT(panel.GetRightArea()->GetSize().y, 0);
        EXPECT_GE(source.Locate("right").x, source.Locate("Level").x + ZyFindControl(panel, "Level").GetSize().x);
        EXPECT_GT(source.Locate("user").y, source.Locate("Level").y);
    }
}

GUI_TEST(ParameterPanel, FixedArrangementOverrulesTheSource)
{
    Source source;
    source.arrangement = ZyPanelArrangement::DockedRight;
    source.AddNumber({.name = "Level"});
    const auto& panel = source.ui.Show<ZyPluginParameters>("panel", source, source,
                                                           ZyPluginParameters::Options{.hasFixedArrangement = true});
    EXPECT_EQ(panel.GetRightArea(), nullptr);
    EXPECT_GE(source.Locate("user").x, source.Locate("Level").x + ZyFindControl(panel, "Level").GetSize().x);
}
