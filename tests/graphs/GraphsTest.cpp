#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "drawing/ZyDrawer.h"
#include "drawing/ZyTextLayouter.h"
#include "graphs/ZyAudioImageGraph.h"
#include "graphs/ZyBarGraph.h"
#include "graphs/ZyGraphEditor.h"
#include "graphs/ZyGraphMarks.h"
#include "graphs/ZyLineGraphVertical.h"
#include "graphs/ZyRenderWaveform.h"
#include "graphs/ZyStaticAxis.h"
#include "gui/base/ZyHelpDescription.h"
#include "io/ZyXMLItem.h"
#include "support/RecordingDrawer.h"
#include "support/Snapshot.h"
#include "support/TestDesktop.h"

#include <gmock/gmock.h>
#include <set>

using testing::ElementsAre;
using testing::FloatNear;
using testing::Pointwise;

namespace
{
/// An editor in a window. Places in its plot are shares, from the bottom left corner.
struct Plot : TestDesktop
{
    Plot() : editor((window.SetSize({560, 360}), Show<ZyGraphEditor>("graph"))) {}

    ZyPoint At(double x, double y) const
    {
        const ZyRect& plot = editor.GetPlotRect();
        return {plot.x1 + ZyRoundPixel(x * (plot.x2 - plot.x1)), plot.y2 - ZyRoundPixel(y * (plot.y2 - plot.y1))};
    }

    ZyColor GetPixel(ZyPoint point) const { return Snapshot(editor)(point); }

    void ExpectView(ZyGraphRange x, ZyGraphRange y) const
    {
        EXPECT_NEAR(editor.GetView().x.from, x.from, 0.004);
        EXPECT_NEAR(editor.GetView().x.to, x.to, 0.004);
        EXPECT_NEAR(editor.GetView().y.from, y.from, 0.004);
        EXPECT_NEAR(editor.GetView().y.to, y.to, 0.004);
    }

    ZyGraphEditor& editor;
};

/// Fills the plot, and keeps a number as its state.
struct Area final : ZyGraph
{
    explicit Area(std::uint32_t rgb) { color = ZyColor::FromRGB(rgb); }

    void Draw(ZyGraphEditor& editor, ZyDrawer& drawer) override
    {
        ++drawings;
        drawer.FillRectangle(editor.GetPlotRect(), GetColor(drawer), ZyColorOp::Alphablend);
    }
    bool OnPress(ZyGraphEditor&, const ZyMouseEvent&) override { return ++presses > 0; }
    void OnMouseLeave(ZyGraphEditor&) override { ++leaves; }
    void GetHelpText(ZyHelpDescription& help) const override { help.AddItems({"Press."}); }
    bool StoreToXml(ZyXMLItem& item) const override
    {
        item.SetAttributeInt("presses", presses);
        return true;
    }
    void LoadFromXml(const ZyXMLItem& item) override { presses = item.GetAttributeInt("presses", 0); }

    int drawings = 0, presses = 0, leaves = 0;
};

std::string ListLabels(const ZyAxisLayout& layout)
{
    std::string texts;
    for (const ZyAxisLayout::Label& label : layout.labels)
        texts += label.text.ToUTF8() + ";";
    return texts;
}
} // namespace

GUI_TEST(AxisRenderer, LabelsLevelsPercentsAndFrequencies)
{
    const ZyControl control;
    const auto render = [&](const ZyAxisRenderer& renderer) {
        return renderer.Render(control.GetOwnFont(), {0, 0, 1999, 20}, ZyAxis::X);
    };
    ZyAxisRendererVolumedBValues levels;
    levels.BuildLabels(-33.4, 0, 10);
    EXPECT_EQ(ListLabels(render(levels)), "-30 dB;-20 dB;-10 dB;0 dB;");
    EXPECT_NEAR(render(levels).labels.front().position, 3.4 / 33.4, 1e-9);
    EXPECT_EQ(render(levels).labels.back().rect.x2, 1999);

    ZyAxisRendererPercents percents;
    percents.BuildLabels(-100, 100, 50);
    EXPECT_EQ(ListLabels(render(percents)), "-100%;-50%;0%;50%;100%;");

    const ZyAxisLayout frequencies = render(ZyAxisRendererFrequencyLog({std::log10(20), std::log10(20'000)}));
    EXPECT_EQ(ListLabels(frequencies), "20;50;100;200;500;1k;2k;5k;10k;20k;");
    EXPECT_EQ(frequencies.labels.front().rect.x1, 0);
    ASSERT_EQ(frequencies.minorLines.size(), 18u);
    EXPECT_NEAR(frequencies.minorLines[2].position, std::log10(60 / 20.0) / 3, 1e-9);
}

GUI_TEST(AxisRenderer, KeepsBothEndsAndTurnsLabelsWithoutRoomIntoLines)
{
    const ZyControl control;
    const ZyAxisRendererFrequencyLog renderer({std::log10(20), std::log10(20'000)});
    const ZyAxisLayout layout = renderer.Render(control.GetOwnFont(), {0, 10, 40, 129}, ZyAxis::Y);
    ASSERT_LT(layout.labels.size(), 10u);
    EXPECT_EQ(layout.labels.size() + layout.minorLines.size(), 10u);
    EXPECT_EQ(layout.labels.front().rect.y2, 129);
    EXPECT_EQ(layout.labels.back().rect.y1, 10);
    for (std::size_t i = 1; i < layout.labels.size(); ++i)
        EXPECT_GT(layout.labels[i - 1].rect.y1 - layout.labels[i].rect.y2, 10);
    EXPECT_EQ(ListLabels(renderer.Render(control.GetOwnFont(), {0, 0, 40, 37}, ZyAxis::Y)), "20;20k;");
}

GUI_TEST(AxisRenderer, LeavesOutEverySecondLabelWhereStepsStayEven)
{
    const ZyControl control;
    ZyAxisRendererVolumedBValues levels;
    levels.BuildLabels(-36, 18, 6);
    levels.SetKeepsStepsEven(true);
    for (const auto& [width, labels] :
         {std::pair(900, "-36 dB;-30 dB;-24 dB;-18 dB;-12 dB;-6 dB;0 dB;6 dB;12 dB;18 dB;"),
          {330, "-36 dB;-24 dB;-12 dB;0 dB;12 dB;"},
          {200, "-24 dB;0 dB;"}, // What all levels are compared with stays.
          {10, "0 dB;"}})
        EXPECT_EQ(ListLabels(levels.Render(control.GetOwnFont(), {0, 0, width, 20}, ZyAxis::X)), labels);

    levels.BuildLabels(-50, 0, 10);
    EXPECT_EQ(ListLabels(levels.Render(control.GetOwnFont(), {0, 0, 200, 20}, ZyAxis::X)), "-40 dB;-20 dB;0 dB;");
}

namespace
{
/// How an axis of a spectrum is labelled at a zoom.
struct PaintedAxis
{
    PaintedAxis(CountingStyle& style, ZyAxis axis, double zoom, double place)
    {
        const ZyRect plot = ZyRect::FromSize(style.scale * 41, 0, 640 * style.scale, 300 * style.scale);
        const ZyRect strip = axis == ZyAxis::X
                                 ? ZyRect::FromSize(plot.x1, plot.y2 + 1, plot.GetWidth(), 17 * style.scale)
                                 : ZyRect::FromSize(0, plot.y1, 37 * style.scale, plot.GetHeight());
        ZyBitmap bitmap({plot.x2 + 1, strip.y2 + 1});
        RecordingDrawer drawer(bitmap, style);
        const ZyGraphRange logarithms{std::log10(20), std::log10(20'000)};
        const ZyAxisRendererFrequencyLog frequencies(logarithms);
        ZyAxisRendererVolumedBValues levels;
        levels.BuildLabels(-60, 0, 10);
        const ZyGraphAxis x{.range = logarithms,
                            .getText = ZyFormatLogFrequency,
                            .getLabel = [](double logarithm, int more,
                                           bool) { return ZyFormatFrequencyFinely(std::pow(10, logarithm), more); },
                            .renderer = &frequencies};
        const ZyGraphAxis y{
            .range = {-60, 0},
            .getText = [](double level) { return ZyFormat("{+0.2} dB", level); },
            .getLabel = [](double level, int more,
                           bool hasUnit) { return ZyString::FromDouble(level, 2 + more) + (hasUnit ? " dB" : ""); },
            .renderer = &levels};
        const double start = place * (1 - 1 / zoom);
        ZyGraphAxisPainter(drawer, plot, axis, strip).Paint(axis == ZyAxis::X ? x : y, {start, start + 1 / zoom});
        for (const RecordingDrawer::Text& text : drawer.texts)
        {
            labels.push_back(Locate(text, style.GetStdFont(ZyStdFont::Small)));
            texts.insert(text.text.ToUTF8());
        }
        room = strip;
    }

    static ZyRect Locate(const RecordingDrawer::Text& text, const ZyFont& font)
    {
        const ZySize size = ZyTextLayouter::MeasureText(font, text.text);
        const auto place = [&](int start, int space, bool isCentred, bool isAtEnd) {
            return start + (isCentred ? space / 2 : isAtEnd ? space : 0);
        };
        return ZyRect::FromSize(place(text.rect.x1, text.rect.GetWidth() - size.x, text.placement & ZyTextCenter,
                                      text.placement & ZyTextRight),
                                place(text.rect.y1, text.rect.GetHeight() - size.y, text.placement & ZyTextMiddle,
                                      text.placement & ZyTextBottom),
                                size.x, size.y);
    }

    std::vector<ZyRect> labels;
    std::set<std::string> texts;
    ZyRect room;
};
} // namespace

GUI_TEST(GraphAxis, CanBeReadAtEachNotchOfTheWheelAndInEachSize)
{
    CountingStyle style;
    for (const int scale : {1, 2})
    {
        style.scale = scale;
        style.fonts[static_cast<std::size_t>(ZyStdFont::Small)].SetSize(9 * scale);
        for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
            for (int notch = 0; notch < 40; ++notch)
            {
                SCOPED_TRACE(testing::Message() << (axis == ZyAxis::X ? 'x' : 'y') << notch << " at " << scale);
                const PaintedAxis painted(style, axis, std::pow(1.25, notch), notch % 2 == 0 ? 0.73 : 0.26);
                ASSERT_GE(painted.labels.size(), 2u);
                ASSERT_EQ(painted.labels.size(), painted.texts.size()) << "Two read the same.";
                for (std::size_t i = 0; i < painted.labels.size(); ++i)
                {
                    ASSERT_EQ(ZyIntersect(painted.labels[i], painted.room), painted.labels[i]);
                    for (std::size_t other = 0; other < i; ++other)
                        ASSERT_TRUE(ZyIntersect(painted.labels[other], painted.labels[i]).IsEmpty());
                }
            }
    }
}

GUI_TEST(GraphAxis, LabelsItsEndsAndItsMainLinesAtEachZoom)
{
    CountingStyle style;
    style.fonts[static_cast<std::size_t>(ZyStdFont::Small)].SetSize(22);
    const std::tuple<ZyAxis, double, double, const char*> cases[] = {{ZyAxis::X, 9, 0, "20.0 Hz"},
                                                                     {ZyAxis::Y, 9, 0, "-60.00"},
                                                                     {ZyAxis::Y, 9, 1, "0.00"},
                                                                     {ZyAxis::X, 4.77, 0.43, "500 Hz"}};
    for (const auto& [axis, zoom, place, label] : cases)
        EXPECT_THAT(PaintedAxis(style, axis, zoom, place).texts, testing::Contains(label));
}

GUI_TEST(GraphEditor, ZoomsAndPansWithMouseAndKeys)
{
    Plot ui;
    ui.Wheel(ui.editor, ui.At(0.25, 1), 3);
    ui.ExpectView({0.05, 0.85}, {0.2, 1});
    ui.Wheel(ui.editor, ui.At(0.25, 1), -1);
    ui.ExpectView({0, 1}, {0, 1});

    ui.Hold(ZySystemEvent::Alt);
    ui.Drag(ui.editor, ui.At(0.5, 0.5), ui.At(0.5, 0.5));
    ui.ExpectView({0, 1}, {0, 1});
    ui.Drag(ui.editor, ui.At(0.6, 0.3), ui.At(0.2, 0.8));
    ui.ExpectView({0.2, 0.6}, {0.3, 0.8});
    ui.Hold(ZySystemEvent::Alt | ZySystemEvent::Control);
    ui.Drag(ui.editor, ui.At(0.75, 0.5), ui.At(0.25, 0.7));
    ui.ExpectView({0.4, 0.8}, {0.2, 0.7});

    ui.Hold(0);
    ui.Key(ZyKeyLeft);
    ui.Key(ZyKeyUp);
    ui.ExpectView({0.34, 0.74}, {0.275, 0.775});
    ui.Type("1");
    ui.Type("3");
    ui.ExpectView({0.219, 0.781}, {0.219, 0.781});
    ui.Type("1");
    ui.Hold(ZySystemEvent::Alt);
    ui.DoubleClick(ui.editor, ui.At(0, 0), ZyMouseButton::Right);
    ui.ExpectView({0, 0.8}, {0, 0.8});
}

GUI_TEST(GraphEditor, AZoomFrameStaysInThePlot)
{
    Plot ui;
    const ZyPoint outside{ui.editor.GetSize().x - 1, 0}, besidePlot = ui.At(1, 0.8) + ZyPoint{3, 0};
    const ZyColor before = ui.GetPixel(besidePlot);
    ui.Hold(ZySystemEvent::Alt);
    ui.Move(ui.editor, ui.At(0.6, 0.3));
    ui.Press();
    ui.Move(ui.editor, outside + ZyPoint{200, -100});
    EXPECT_EQ(ui.GetPixel(besidePlot), before);
    ui.Release();
    ui.ExpectView({0.6, 1}, {0.3, 1});
    EXPECT_EQ(ui.editor.GetView().x.to, 1);
    EXPECT_EQ(ui.editor.GetView().y.to, 1);

    const ZyPoint start = ui.At(0.5, 0.5);
    for (const ZyPoint slip : {ZyPoint{3, -3}, {100, 2}, {-2, 80}})
        ui.Drag(ui.editor, start, start + slip);
    ui.ExpectView({0.6, 1}, {0.3, 1});
}

GUI_TEST(GraphEditor, AnAxisThatIsNotZoomableStays)
{
    Plot ui;
    ui.editor.SetAxis(ZyAxis::Y, {.isZoomable = false});
    ui.Hold(ZySystemEvent::Alt);
    ui.Drag(ui.editor, ui.At(0.2, 0.2), ui.At(0.6, 0.6));
    ui.Hold(0);
    ui.Wheel(ui.editor, ui.At(0, 0), 1);
    ui.ExpectView({0, 0.8}, {0, 1});

    ui.editor.SetView({{0.2, 0.6}, {0.2, 0.6}});
    for (const std::uint32_t key : {ZyKeyUp, ZyKeyRight, ZyKeyDown, ZyKeyDown})
        ui.Key(key);
    ui.ExpectView({0.26, 0.66}, {0.2, 0.6});
}

GUI_TEST(GraphEditor, ReadsOutTheValuesUnderTheMouse)
{
    Plot ui;
    ui.editor.SetShowsReadout(true);
    ui.editor.SetView({{0.5, 1}, {0, 0.5}});
    ui.Move(ui.editor, ui.At(0, 1));
    EXPECT_EQ(ui.editor.GetReadout(), "50.0%\n50.0%");
    ui.Move(ui.editor, ui.At(0, 1) - ZyPoint{1, 0});
    EXPECT_EQ(ui.editor.GetReadout(), "");

    const ZyFont& font = ui.editor.GetOwnFont();
    const int width = ZyTextLayouter::MeasureText(font, "text").x;
    const ZyRect box = ZyPlaceValueLabel({0, 0, 400, 300}, {390, 0}, font, "text");
    EXPECT_EQ(box.x2, 370);
    EXPECT_EQ(box.x1, 370 - width - 9);
    EXPECT_EQ(box.y1, 1);
}

GUI_TEST(GraphEditor, EarlierGraphsLieOnTopAndAreAskedFirst)
{
    Plot ui;
    Area red(0xFF0000), green(0x00FF00);
    auto blue = std::make_unique<Area>(0x0000FF);
    for (Area* graph : {&red, &green, blue.get()})
        ui.editor.AddGraph(*graph);
    EXPECT_EQ(ui.GetPixel(ui.At(0.5, 0.5)), red.color);
    blue->isOnTop = true;
    EXPECT_EQ(ui.GetPixel(ui.At(0.5, 0.5)), blue->color);
    blue.reset();
    red.isVisible = false;
    EXPECT_EQ(ui.GetPixel(ui.At(0.5, 0.5)), green.color);
    ui.Click(ui.editor, ui.At(0.5, 0.5));
    EXPECT_EQ(red.presses, 0);
    EXPECT_EQ(green.presses, 1);

    ZyHelpDescription help;
    ui.editor.GetHelpText(help);
    EXPECT_EQ(help.items.size(), 6u);
}

GUI_TEST(GraphEditor, DrawsALayerAgainWithoutTheOtherGraphs)
{
    Plot ui;
    ui.editor.SetCaption("Graph"); // Which the layer lies below.
    Area below(0xFF0000), layer(0x00FF00);
    layer.hasOwnLayer = true;
    ui.editor.AddGraph(below);
    ui.editor.AddGraph(layer);
    ui.Settle();
    EXPECT_EQ(ui.GetPixel(ui.At(0, 0)), layer.color);
    EXPECT_EQ(ui.GetPixel(ui.At(1, 1)), layer.color);
    ui.Settle();
    below.drawings = layer.drawings = 0;
    layer.Invalidate();
    ui.Settle();
    EXPECT_EQ(below.drawings, 0);
    EXPECT_EQ(layer.drawings, 1);
    ui.editor.RemoveGraph(layer);
    EXPECT_EQ(ui.GetPixel(ui.At(0, 0)), below.color);
}

GUI_TEST(GraphEditor, ALayerLeavesTheMouseToTheEditorAndHearsWhenItIsGone)
{
    Plot ui;
    Area layer(0x00FF00);
    layer.hasOwnLayer = true;
    ui.editor.AddGraph(layer);
    ui.Settle();
    const ZyControl* explained = nullptr;
    ZyWindowSystem::Get().GetServices().showHelp = [&](ZyControl& control) { explained = &control; };
    ui.Move(ui.editor, ui.At(0.5, 0.5));
    ui.Key(ZyKeyF1);
    EXPECT_EQ(explained, &ui.editor);
    ZyWindowSystem::Get().GetServices() = {};
    EXPECT_EQ(layer.leaves, 0);
    ui.MoveOnScreen({0, 0});
    EXPECT_EQ(layer.leaves, 1);
}

GUI_TEST(GraphEditor, StoresItsViewAndItsGraphs)
{
    Plot ui;
    Area graph(0xFF0000);
    ui.editor.AddGraph(graph);
    ui.editor.SetView({{0.25, 0.5}, {0.5, 1}});
    graph.presses = 7;
    ZyXMLItem state;
    ASSERT_TRUE(ui.editor.StoreState(state));
    EXPECT_TRUE(state.FindSubItem("graph0"));
    ui.editor.SetView({});
    graph.presses = 0;
    ui.editor.LoadState(state);
    ui.ExpectView({0.25, 0.5}, {0.5, 1});
    EXPECT_EQ(graph.presses, 7);
}

GUI_TEST(GraphEditor, SnapsToTheGridOfItsRenderer)
{
    Plot ui;
    ZyAxisRendererIntegers steps;
    steps.BuildLabels(0, 2, 1);
    ui.editor.SetAxis(ZyAxis::X, {.renderer = &steps});
    ui.Settle();
    for (const auto& [share, snapped] : {std::pair(0.3, 0.25), {0.0625, 0.125}, {-4, 0}, {0.99, 1}})
        EXPECT_EQ(ui.editor.Snap(ZyAxis::X, share), snapped);
    EXPECT_EQ(ui.editor.Snap(ZyAxis::Y, 0.3), 0.3);
}

GUI_TEST(GraphEditor, EvenStepsSnapEvenlyToTheEndWhateverLabelsFit)
{
    Plot ui;
    ZyAxisRendererPercents percents;
    percents.SetKeepsStepsEven(true);
    percents.BuildLabels(0, 100, 20);
    ui.editor.SetAxis(ZyAxis::X, {.renderer = &percents});
    for (const int width : {560, 200, 150})
    {
        ui.window.SetSize({width, 360});
        ui.Settle();
        std::set<int> places;
        for (int share = 0; share <= 1000; ++share)
            places.insert(ZyRoundPixel(1000 * ui.editor.Snap(ZyAxis::X, share / 1000.0)));
        const int step = *std::next(places.begin());
        for (const int place : places)
            EXPECT_EQ(place % step, 0) << "at a width of " << width;
        EXPECT_EQ(places.size(), static_cast<std::size_t>(1000 / step + 1));
    }
}

GUI_TEST(GraphEditor, SnapsToLinesThatAreDrawnAtEachNotchOfTheWheel)
{
    Plot ui;
    ZyAxisRendererPercents percents;
    percents.BuildLabels(0, 100, 20);
    ui.editor.SetAxis(ZyAxis::X, {.renderer = &percents});
    for (int notch = 0; notch < 14; ++notch)
    {
        const double span = std::pow(0.8, notch), start = 0.43 * (1 - span);
        ui.editor.SetView({{start, start + span}, {}});
        const Snapshot picture(ui.editor);
        for (double share = start + 0.01; share < start + span - 0.01; share += 0.001)
        {
            const double line = ui.editor.Snap(ZyAxis::X, share);
            if (line == share || line <= start || line >= start + span)
                continue;
            const ZyPoint place = ui.At((line - start) / span, 0.53);
            bool isDrawn = false; // Lines between labels stand at whole pixels from the last one.
            for (int x = place.x - 2; x <= place.x; ++x)
                isDrawn |= picture({x, place.y}) != picture({x + 1, place.y});
            ASSERT_TRUE(isDrawn) << line << " at notch " << notch;
        }
    }
}

GUI_TEST(LineGraph, IsDraggedWithinItsRange)
{
    Plot ui;
    double value = 0.5;
    int changes = 0;
    ZyLineGraphVertical line;
    line.SetValue(&value);
    line.OnChange.Connect(line, [&] { ++changes; });
    ui.editor.AddGraph(line);
    ui.Drag(ui.editor, ui.At(0.5, 0.5) + ZyPoint{5, 0}, ui.At(0.1, 0.5));
    EXPECT_EQ(changes, 0);
    ui.Drag(ui.editor, ui.At(0.5, 0.5) + ZyPoint{2, 0}, ui.At(1.2, 0.5));
    EXPECT_EQ(value, 1);
    EXPECT_EQ(changes, 1);
}

GUI_TEST(LineGraph, DoesNotGoOnWithADragDuringWhichItWasHiddenLockedOrTakenOut)
{
    Plot ui;
    double value = 0.5;
    ZyLineGraphVertical line;
    line.SetValue(&value);
    ui.editor.AddGraph(line);
    const std::function<void(bool)> changes[] = {
        [&](bool isBack) { line.isVisible = isBack; }, [&](bool isBack) { line.isEditable = isBack; },
        [&](bool isBack) { isBack ? ui.editor.AddGraph(line) : ui.editor.RemoveGraph(line); }};
    for (const auto& change : changes)
    {
        ui.Move(ui.editor, ui.At(0.5, 0.5));
        ui.Press();
        change(false);
        ui.Release();
        change(true);
        ui.Move(ui.editor, ui.At(0.8, 0.5));
        EXPECT_EQ(value, 0.5);
    }
}

/// A place that it asks for while it paints may lie outside of what is painted again.
GUI_TEST(LineGraph, NamesItsValueWhereTheEditorHasLastHeardOfTheMouse)
{
    Plot ui;
    double value = 0.5;
    ZyLineGraphVertical line;
    line.SetValue(&value);
    ui.editor.AddGraph(line);
    ui.Move(ui.editor, ui.At(0.5, 0.5));
    ui.Press();
    const Snapshot named(ui.editor);
    ZyWindowSystem::Get().SetInputEnabled(false, true);
    ui.Move(ui.editor, ui.At(0.2, 0.2));
    EXPECT_EQ(Snapshot(ui.editor), named);
    ZyWindowSystem::Get().SetInputEnabled(true, true);
    ui.Release();
}

GUI_TEST(BarGraph, LeftButtonSetsAndRightButtonResets)
{
    Plot ui;
    std::vector<float> values(4, 0.5f);
    ZyBarGraph bars;
    bars.getValues = [&] { return std::span(values); };
    bars.range = {-1, 1};
    ui.editor.AddGraph(bars);
    ui.Drag(ui.editor, ui.At(0.1, 0), ui.At(0.3, 1.2));
    ui.Click(ui.editor, ui.At(0.6, 0.9), ZyMouseButton::Right);
    EXPECT_THAT(values, ElementsAre(-1, 1, 0, 0.5f));
    ui.Click(ui.editor, ui.At(-0.01, 0.9));
    EXPECT_EQ(values[0], -1) << "Beside the plot there is no bar,";
    const ZyPoint inside = ui.At(0.1, 0.2) + ZyPoint{1, 1};
    const ZyColor withBar = ui.GetPixel(inside);
    ui.Click(ui.editor, ui.At(0.1, 0.8));
    EXPECT_NE(ui.GetPixel(inside), withBar);

    ui.Drag(ui.editor, ui.At(0.9, 0), ui.At(0.1, 1));
    EXPECT_THAT(values, Pointwise(FloatNear(0.02f), {1.f, 0.31f, -0.31f, -1.f})) << "a quick stroke leaves no gaps";
    ui.Drag(ui.editor, ui.At(0.6, 0), ui.At(1.5, 0), ZyMouseButton::Right);
    EXPECT_THAT(values, Pointwise(FloatNear(0.02f), {1.f, 0.31f, 0.f, 0.f})) << "nor one that leaves the plot";

    ui.editor.SetView({{0.75, 1}, {0, 0.5}});
    ui.Click(ui.editor, ui.At(0.1, 1));
    EXPECT_NEAR(values[3], 0, 0.01);
    ui.Drag(ui.editor, ui.At(0.1, 1), ui.At(-0.5, 0));
    EXPECT_NEAR(values[2], 0, 0.01) << "nor one to set where it is out of view.";
    ui.editor.SetView({{0, 0.55}, {0, 1}});
    ui.Drag(ui.editor, ui.At(0.7, 0.5), ui.At(1.1, 0.9));
    EXPECT_NEAR(values[2], 0.6, 0.02) << "A bar that begins at the edge gets what the hand had there.";

    ui.editor.SetView({});
    values.assign(static_cast<std::size_t>(2 * ui.editor.GetPlotRect().GetWidth()), 0);
    ui.editor.Invalidate();
    const ZyColor empty = ui.GetPixel(ui.At(0.5, 0.7));
    ui.Click(ui.editor, ui.At(0.5, 0.9));
    EXPECT_NEAR(std::ranges::max(values), 0.8, 0.01) << "Narrow bars are set,";
    EXPECT_NE(ui.GetPixel(ui.At(0.5, 0.7)), empty) << "and seen.";
}

TEST(Waveform, ShowsTheRangeOfEachColumnOrJoinsFewSamples)
{
    const auto print = [](const std::vector<float>& samples, const ZyWaveformLook& look) {
        ZyBitmap picture({4, 4});
        ZyRenderWaveform(picture, samples, look, ZyColor::FromRGB(0xFFFFFF));
        std::string text;
        for (int y = 0; y < 4; ++y, text += ' ')
            for (int x = 0; x < 4; ++x)
                text += picture.GetRow(y)[x].alpha > 128 ? '#' : '.';
        return text;
    };
    const std::vector<float> samples{0, 0, 0.9f, 0.9f, -0.9f, 0.4f, -0.9f, -0.9f};
    EXPECT_EQ(print(samples, {}), ".#.. .##. ###. ..## ");
    EXPECT_EQ(print({0.4f}, {}), ".... #### .... .... ");
    EXPECT_EQ(print({0.4f}, {.isVertical = true}), ".#.. .#.. .#.. .#.. ");
    EXPECT_EQ(print({-0.6f, 0.1f, -0.6f, 0.1f, -0.6f, 0.1f, -0.1f, 0.1f},
                    {.values = {0, 1}, .scale = ZyWaveformScale::Absolute}),
              ".... ###. ###. #### ");
    using enum ZyWaveformScale;
    EXPECT_EQ(print({-0.6f}, {.values = {0, 1}, .scale = Square}), ".... .... #### .... ");
    EXPECT_EQ(print({-0.002f}, {.values = {0, 1}, .scale = Decibels90}), ".... .... #### .... ");
    EXPECT_EQ(print({-0.002f}, {.values = {0, 1}, .scale = Decibels120}), ".... #### .... .... ");
    EXPECT_EQ(print({0}, {.scale = Decibels120}), ".... .... #### .... ") << "silence lies at 0, not endlessly below";
    ZyBitmap empty;
    EXPECT_THROW(ZyRenderWaveform(empty, samples, {}, {}), ZyException);
}

GUI_TEST(AudioImageGraph, FollowsTheView)
{
    Plot ui;
    std::vector<float> samples(20'000);
    for (std::size_t i = 10'000; i < samples.size(); ++i)
        samples[i] = i % 2 == 0 ? 0.9f : -0.9f;
    const ZyPoint point = ui.At(0.2, 0.7) + ZyPoint{1, 1};
    const ZyColor empty = ui.GetPixel(point);
    ZyAudioImageGraph image;
    ui.editor.AddGraph(image);
    image.SetSource({samples});
    EXPECT_EQ(ui.GetPixel(point), empty);
    ui.editor.SetView({{0.5, 1}, {0, 1}});
    EXPECT_NE(ui.GetPixel(point), empty);
    image.color = ZyColor::FromRGB(0x00FF00);
    ui.editor.Refresh();
    EXPECT_GT(ui.GetPixel(point).green, 200);
}

GUI_TEST(GraphEditor, EachGraphMayLabelAScaleWhileItIsThere)
{
    struct Units final : ZyGraph
    {
        explicit Units(Side labelled) : side(labelled) { labels.BuildLabels(1, 8, 1); }
        const ZyAxisRenderer* GetLabels(Side asked) override { return asked == side ? &labels : nullptr; }
        Side side;
        ZyAxisRendererIntegers labels;
    };
    std::set<char> asked;
    Plot ui;
    const auto makeAxis = [&](char name) {
        return ZyGraphAxis{.getText = [&asked, name](double) {
            asked.insert(name);
            return ZyString("own");
        }};
    };
    ui.editor.SetAxis(ZyAxis::X, makeAxis('x'));
    ui.editor.SetAxis(ZyAxis::Y, makeAxis('y'));
    ui.editor.SetSecondaryAxis(makeAxis('2'));
    const auto getOwnLabels = [&] {
        asked.clear();
        ui.window.CaptureImage();
        return std::string(asked.begin(), asked.end());
    };
    Units below(ZyGraph::Side::Below), left(ZyGraph::Side::Left), right(ZyGraph::Side::Right);
    for (Units* graph : {&below, &left, &right})
        ui.editor.AddGraph(*graph);
    for (const ZyGraphRange view : {ZyGraphRange{0.45, 0.5}, {0.4, 0.6}, {0, 1}})
    {
        ui.editor.SetView({view, view});
        EXPECT_EQ(getOwnLabels(), "") << view.from;
    }
    EXPECT_EQ(below.labels.GetTextAt(0.25), "2.75");
    EXPECT_EQ(below.labels.GetTextAt(0.45, 1), "4.15");
    ui.editor.RemoveGraph(left);
    EXPECT_EQ(getOwnLabels(), "y");
    below.isVisible = false;
    EXPECT_EQ(getOwnLabels(), "xy");
}

GUI_TEST(GraphEditor, CanBeEmptiedAndDoWithoutAxisLines)
{
    Plot ui;
    const Snapshot empty(ui.editor);
    Area red(0xFF0000), green(0x00FF00);
    ui.editor.AddGraph(red);
    ui.editor.AddGraph(green);
    ui.editor.RemoveAllGraphs();
    EXPECT_EQ(red.GetEditor(), nullptr);
    EXPECT_TRUE(Snapshot(ui.editor) == empty);
    ui.editor.SetShowsAxisLines(false);
    EXPECT_NE(ui.GetPixel(ui.At(0.33, 0)), empty(ui.At(0.33, 0)));
}

GUI_TEST(StaticAxis, TicksStandAtEitherEdgeAndLabelsBesideThem)
{
    const MemoryDesktop desktop;
    using enum ZyStaticAxis::Ticks;
    constexpr ZySize size{60, 200};
    ZyAxisRendererPercents percents;
    percents.BuildLabels(0, 100, 50);
    const auto paint = [&](ZyStaticAxis::Ticks ticks) {
        ZyWindow window("axis");
        auto& axis = window.AddChild<ZyStaticAxis>("percents", percents, ticks);
        axis.SetSize(size);
        window.UpdateWindowLayout();
        return std::pair(Snapshot(axis), axis.GetClientRect());
    };
    const auto listColumnsThatDiffer = [&](ZyStaticAxis::Ticks one, ZyStaticAxis::Ticks other) {
        const Snapshot a = paint(one).first, b = paint(other).first;
        std::set<int> columns;
        for (int y = 0; y < size.y; ++y)
            for (int x = 0; x < size.x; ++x)
                if (a(x, y) != b(x, y))
                    columns.insert(x);
        return columns;
    };
    const ZyRect client = paint(None).second;
    EXPECT_THAT(listColumnsThatDiffer(AtEnd, None), ElementsAre(client.x2 - 1, client.x2));
    EXPECT_THAT(listColumnsThatDiffer(AtStart, NoneAtStart), ElementsAre(client.x1, client.x1 + 1));
    EXPECT_GT(listColumnsThatDiffer(None, NoneAtStart).size(), 10u);
}
