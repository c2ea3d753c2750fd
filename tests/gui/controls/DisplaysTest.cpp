// Controls that only show something.

#include "Helpers.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/controls/ZyBarMeter.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanelGradient.h"
#include "gui/controls/ZyProgressBar.h"
#include "gui/controls/ZySplitter.h"
#include "gui/controls/ZyZoomer.h"

namespace
{
/// A letter for each row of an upright meter whose zones are red, green and blue; a dot where none is lit.
std::string ReadMeter(int height, int pitch, double from, double to)
{
    TestDesktop ui;
    auto& meter = ShowSized<ZyBarMeter>(ui, {10, height});
    auto& range = meter.AddRange();
    range.from = from;
    range.to = to;
    range.ownColors = {ZyColor::FromRGB(0xFF0000), ZyColor::FromRGB(0x00FF00), ZyColor::FromRGB(0x0000FF)};
    meter.SetSegmentPitch(pitch);
    const Snapshot picture(meter);
    std::string rows;
    for (int y = height - 1; y >= 0; --y)
    {
        const auto [blue, green, red, alpha] = picture(5, y);
        rows += red > green + 100 ? 'r' : green > blue + 100 ? 'g' : blue > red + 100 ? 'b' : '.';
    }
    return rows;
}
} // namespace

GUI_TEST(Static, LabelStandsBeforeItsControlAndSharesItsFate)
{
    TestDesktop ui;
    auto &gain = ui.window.AddChild<ZyButton>("Gain", "0 dB"), &slope = ui.window.AddChild<ZyButton>("Slope", "3 dB");
    const ZyStatic& label = ZyStatic::CreateLabel(ui.window, "Gain", gain);
    const ZyStatic& longer = ZyStatic::CreateLabel(ui.window, "A longer label", slope);
    ui.Open();
    EXPECT_EQ(label.GetName(), "GainLabel");
    EXPECT_EQ(gain.GetPosition().x, slope.GetPosition().x);
    EXPECT_GT(gain.GetPosition().x, longer.GetRectInParent().x2);
    gain.Enable(false);
    EXPECT_FALSE(label.IsEnabled());
}

GUI_TEST(Static, AndSpacerLeaveFreeRoomToWhatStretches)
{
    TestDesktop ui;
    auto& panel = ui.window.AddChild<ZyContainer>();
    panel.SetSize({400, 30});
    auto& row = panel.AddLayout<ZyLayoutClient>(ZyAxis::X);
    auto &fixed = panel.AddChild<ZyStatic>("", "Text"), &stretching = panel.AddChild<ZyStatic>("", "Text", true);
    auto& spacer = panel.AddChild<ZySpacer>("", ZySize{10, 0});
    for (ZyControl* control : std::initializer_list<ZyControl*>{&fixed, &spacer, &stretching})
        row.AddControl(*control);
    ui.Open();
    EXPECT_EQ(spacer.GetSize().x, 10);
    EXPECT_GT(stretching.GetSize().x, 2 * fixed.GetSize().x);
    EXPECT_EQ(stretching.GetRectInParent().x2, 399);
}

GUI_TEST(PanelGradient, PaintsItsColoursAndLinesAndReportsLeftPresses)
{
    TestDesktop ui;
    auto& panel = ShowSized<ZyPanelGradient>(ui, {60, 40}, "header", "");
    const ZyColor green = ZyColor::FromRGB(0x00FF00);
    panel.SetColors({ZyStdColor::Red, 100, ZyColor::FromRGB(0x0000FF, 0)}, {.own = ZyColor::FromRGB(0x0000FF, 1)});
    panel.SetEdgeLine(ZyPanelGradient::Edge::Bottom, {{.own = green}});
    const Snapshot picture(panel);
    EXPECT_GE(picture(30, 0).red, 250);
    EXPECT_GE(picture(30, 38).blue, 240);
    EXPECT_LT(picture(30, 38).green, 20);
    EXPECT_GE(picture(59, 39).green, 250);

    const Counter presses(panel.OnNotify);
    ui.Click(panel, ZyMouseButton::Right);
    ui.Click(panel);
    EXPECT_EQ(presses.count, 1);
}

GUI_TEST(ProgressBar, ShowsWholePercentAndKeepsItsBarInside)
{
    constexpr struct
    {
        const char *minimum, *maximum, *value, *text;
        double span;
    } cases[] = {{"0", "200", "50", "25%", 0.25},
                 {"0", "1", "0.125", "13%", 0.125},
                 {"0", "100", "150", "150%", 1},
                 {"7", "7", "0", "100%", 1},
                 {"10", "20", "5", "-50%", 0}};
    ZyProgressBar bar;
    for (const auto& each : cases)
    {
        bar.LoadFromXml(MakeItem({{"mmin", each.minimum}, {"mmax", each.maximum}, {"value", each.value}}));
        EXPECT_EQ(bar.GetText().ToUTF8(), each.text);
        EXPECT_EQ(bar.GetValueSpan().to, each.span);
    }
}

GUI_TEST(ProgressBar, RepaintsAllOnlyForANewPercentage)
{
    TestDesktop ui;
    auto& bar = ShowSized<ZyProgressBar>(ui, {600, 20});
    const auto countPainted = [&](double value) {
        const std::size_t before = ui.desktop->GetActiveWindow()->GetPresentedPixelCount();
        bar.SetValue(value);
        ui.Settle();
        return ui.desktop->GetActiveWindow()->GetPresentedPixelCount() - before;
    };
    EXPECT_EQ(countPainted(10), 600u * 20);
    EXPECT_EQ(countPainted(10), 0u);
    EXPECT_THAT(countPainted(10.4), testing::AllOf(testing::Gt(0u), testing::Lt(600u)));
    EXPECT_EQ(countPainted(10.6), 600u * 20);
}

GUI_TEST(BarMeter, LightsSegmentsInTheColoursOfItsZones)
{
    EXPECT_EQ(ReadMeter(19, 2, 0, 0.9), "r.r.r.g.g.g.b.b.b..");
    EXPECT_EQ(ReadMeter(19, 2, 0.5, 0.6), "..........g........");
    EXPECT_EQ(ReadMeter(19, 3, -1, 7), "rr.rr.gg.gg.bb.bb.b");
    EXPECT_EQ(ReadMeter(19, 4, 0, 0.3), "rrr.rrr............");
    EXPECT_EQ(ReadMeter(100, 3, 0, 0.5).rfind('g'), 3u * 17 + 1);
    EXPECT_EQ(ReadMeter(100, 4, 0, 0.5).rfind('g'), 4u * 12 + 2);
    for (const auto& [from, to] : {std::pair{0.0, 0.0},
                                   {0.6, 0.5},
                                   {-2.0, -1.0},
                                   {1.5, 2.0},
                                   {static_cast<double>(NAN), static_cast<double>(NAN)}})
        EXPECT_EQ(ReadMeter(19, 2, from, to), std::string(19, '.')) << from;
    EXPECT_EQ(ReadMeter(19, 0, 0, 1), std::string(19, '.'));
}

GUI_TEST(BarMeter, SegmentsGrowWithTheStyle)
{
    struct RoomyStyle final : ZyStyle
    {
        ZySize Scale(ZySize size) const override { return size + size; }
    };
    ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<RoomyStyle>());
    EXPECT_EQ(ReadMeter(19, 3, 0, 1), "rrrrr.ggggg.bbbbb.b");
    ZyWindowSystem::Get().SetDefaultStyle(nullptr);
}

GUI_TEST(BarMeter, GivesRoomToItsButtonAndPassesItsClicksOn)
{
    TestDesktop ui;
    auto& meter = ui.window.AddChild<ZyBarMeter>();
    meter.SetSize({300, 20});
    meter.SetScale(1, 1);
    const ZyButton& button = meter.AddButton(ZyBarMeter::ButtonPlace::Right, 80, ZyStdFont::Small);
    ui.Open();
    EXPECT_LT(meter.GetClientRect().x2, 220);
    const Counter clicks(meter.OnNotify);
    ui.Click(meter, {10, 10});
    ui.Click(button);
    EXPECT_EQ(clicks.count, 1);
}

GUI_TEST(Controls, TellWhatKindTheyAreBesideTheirOwnHelp)
{
    const auto describe = [](ZyControl&& control) {
        control.SetHelp("own");
        ZyHelpDescription help;
        control.GetHelpText(help);
        return (help.info + " " + help.controlName).ToUTF8() + " " + std::to_string(help.items.size());
    };
    EXPECT_EQ(describe(ZyProgressBar()), "own Progress-bar 0");
    EXPECT_EQ(describe(ZyZoomer()), "own Zoomer 3");
    EXPECT_EQ(describe(ZySplitter()), "own Splitter 2");
    EXPECT_EQ(describe(ZyButton()), "own  0");
}

GUI_TEST(Controls, ContainersAndSplittersPassOnTheHelpOfWhatIsInThem)
{
    ZyPanel root;
    auto& splitter = root.AddChild<ZyContainer>().AddChild<ZySplitter>();
    splitter.AddChild<ZyButton>().SetHelp("button");
    splitter.AddChild<ZyZoomer>().SetHelp("zoomer");
    splitter.AddChild<ZyPanel>().AddChild<ZyButton>().SetHelp("has a help page of its own");
    EXPECT_THAT(root.CollectHelpTexts().ToUTF8(), testing::MatchesRegex("(<[^>]*>)+button(<[^>]*>)+zoomer"));

    ZyPanel empty;
    empty.AddChild<ZySpacer>("", ZySize{1, 1});
    EXPECT_FALSE(empty.HasHelp());
}
