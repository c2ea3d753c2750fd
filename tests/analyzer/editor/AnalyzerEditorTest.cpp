/*
 * Drives analyzer editors on an in-memory desktop as a host and a user would, and checks mainly
 * what they paint. A Studio holds the channels; its Play() feeds them audio and moves the
 * desktop's time on in the same steps. Open() returns an Editor, which finds controls by name and
 * reads pixels back as levels, rows of a colour or lit meter segments. After a change, the tests
 * mostly play a little before they read, so that the editor can take it up and paint.
 */
#include "analyzer/editor/Channel.h"
#include "analyzer/editor/ZyLookControls.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/ZyFindControl.h"
#include "gui/controls/ZyBarMeter.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyScrollBar.h"
#include "gui/controls/ZyScroller.h"
#include "gui/controls/ZySelector.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "io/ZyXMLItem.h"
#include "support/DeafHost.h"
#include "support/FindCaptionButton.h"
#include "support/Noise.h"
#include "support/Snapshot.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"

#include <gmock/gmock.h>

#include <bit>
#include <list>
#include <numbers>
#include <set>
#include <thread>

using testing::ElementsAre;
using testing::MatchesRegex;

namespace
{
using Analyzer = ZyQuorlithAudioEffectPlugin;
using Mode = ZyAnalyzerMode;

// The plot runs logarithmically from 20 Hz to 20 kHz, three decades, so a frequency f lies at
// log10(f / 20) / 3. For 1 kHz that is 1.699 / 3 = 0.566; other places in the tests follow
// likewise, 0.233 for 100 Hz, 0.6667 for 2 kHz and 0.7993 for 5 kHz.
constexpr double oneKilohertz = 0.566; ///< Of the plot's width.

// Makes a sine as a function of the time in seconds. The decibels are those of its peak: -6
// becomes an amplitude of 10^(-6 / 20) = 0.501. The result holds copies of both values, so it may
// outlive the call.
auto Tone(double frequency = 1'000, double decibels = -6)
{
    return [=, amplitude = std::pow(10, decibels / 20)](double time) {
        return static_cast<float>(amplitude * std::sin(2 * std::numbers::pi * frequency * time));
    };
}

// Silence that is still played, unlike an empty signal, with which a channel gets no audio.
float Zeros(double) { return 0; }

void SetStyleSize(double factor)
{
    ZyStartStyle().SetSettings({ZyStartStyle().GetSettings().mainColors, {factor, factor}});
}

// The largest difference in one of the three channels: (10, 20, 30) and (15, 20, 130) are 100
// apart.
int GetDistance(ZyColor a, ZyColor b)
{
    return std::max({std::abs(a.red - b.red), std::abs(a.green - b.green), std::abs(a.blue - b.blue)});
}

/// An open editor, and what it has put on the screen.
struct Editor
{
    template <typename T = ZyControl>
    T& Find(const char* name) const
    {
        return ZyFindControl<T>(window, name);
    }

    ZyButton& GetGlobalDisable() const
    {
        // The button is the first item in the list's caption. If another kind of control took that
        // place, the cast to a reference would throw.
        return dynamic_cast<ZyButton&>(*Find("GraphList").GetCaptionItems().at(0)->GetControl());
    }
    ZyGraphEditor& GetGraph() const { return Find<ZyGraphEditor>("Graph"); }
    const ZyMemoryDesktop::Window& GetScreen() const
    {
        return static_cast<ZyMemoryDesktop::Window&>(*window.GetNativeWindow());
    }

    ZyColor GetPixel(const ZyControl& control, ZyPoint point) const
    {
        // The pixels lie row by row over the whole window, so the control's place is added first.
        // In a window 1280 wide, (10, 2) is entry 2 * 1280 + 10 = 2570. The point has to lie
        // inside the window, as an x beyond its right edge would mean the next row.
        const ZyPoint place = control.GetWindowPosition() + point;
        return std::bit_cast<ZyColor>(
            GetScreen().GetPixels().at(static_cast<std::size_t>(place.y * window.GetSize().x + place.x)));
    }

    /// Shares of the plot, from its top left corner.
    ZyPoint InPlot(double x, double y) const
    {
        // Both ends belong to the plot: 0 gives x1 or y1 and 1 gives x2 or y2, so a y of 1 is the
        // floor. In a plot from 40 to 1040, an x of 0.566 gives 606.
        const ZyRect& plot = GetGraph().GetPlotRect();
        return {plot.x1 + ZyRoundPixel(x * (plot.x2 - plot.x1)), plot.y1 + ZyRoundPixel(y * (plot.y2 - plot.y1))};
    }

    ZyColor GetPlotPixel(double x, double y) const { return GetPixel(GetGraph(), InPlot(x, y)); }

    /// The rows of a column of the plot that have about that colour, counted from its top.
    std::vector<int> FindRows(double x, ZyColor color, int tolerance = 70) const
    {
        const ZyGraphEditor& graph = GetGraph();
        const ZyPoint top = InPlot(x, 0);
        // Filled from the top down, so front() is the highest row and back() the lowest, on which
        // the callers rely.
        std::vector<int> rows;
        for (int row = 0; row < graph.GetPlotRect().GetHeight(); ++row)
            if (GetDistance(GetPixel(graph, top + ZyPoint{0, row}), color) <= tolerance)
                rows.push_back(row);
        return rows;
    }

    /// Of a curve, in dB at the default resolution.
    double GetLevel(double x, ZyColor color) const
    {
        const std::vector<int> rows = FindRows(x, color);
        // A line may be several rows thick, so the level is that of the middle between its
        // outermost rows, on a height of 60 dB. With 601 rows and a line from 99 to 101 it is -30
        // * 200 / 600 = -10 dB. The -999 for a curve not found lies far below the floor at -60.
        return rows.empty() ? -999 : -30.0 * (rows.front() + rows.back()) / (GetGraph().GetPlotRect().GetHeight() - 1);
    }

    /// The rows of the list "GraphList", or of "Meters".
    const auto& GetRows(const char* list) const { return ZyFindControl<ZyControl>(Find(list), "Tracks").GetChildren(); }

    template <typename T = ZyControl>
    T& FindInRow(const char* list, std::size_t row, const char* name) const
    {
        return ZyFindControl<T>(*GetRows(list).at(row), name);
    }

    std::vector<std::string> GetTexts(const char* list, const char* name) const
    {
        std::vector<std::string> texts;
        for (const auto& row : GetRows(list))
            texts.push_back(ZyFindControl<ZyControlContent>(*row, name).GetContent().GetText().ToUTF8());
        return texts;
    }

    // From the top row down. The numbers are relative to -23, so a 1 kHz tone of -6 dB reads 17.0;
    // a track without sound reads as a word, not as a number.
    std::vector<std::string> GetLoudness() const { return GetTexts("Meters", "text"); }

    /// Whether a meter's bar is lit at a level.
    bool IsLit(std::size_t meter, double level) const
    {
        const auto& bar = FindInRow<ZyBarMeter>("Meters", meter, "Channel0");
        // The bar has segments 6 pixels apart for the levels from -36 to +18. With 325 pixels
        // there are 54 of them, one for each unit, and level 17 is segment 53. Whole segments are
        // counted first, by integer division, so that the point lies on their grid.
        const int segment = ZyRoundPixel((bar.GetSize().x - 1) / 6 * (level + 36) / 54);
        return GetDistance(GetPixel(bar, {6 * segment, bar.GetSize().y / 2}), {}) > 150;
    }

    /// As a host does with the window around it.
    void Hide() const { window.OfferEvent({ZyNativeEvent::Type::Hide}); }
    void Show() const { window.OfferEvent({ZyNativeEvent::Type::Show}); }

    ZyWindow& window;
};

/// A host with its channels, and the user in front of it.
struct Studio : TestDesktop
{
    /// Its curve is a thin line.
    Channel& Add(std::function<float(double)> signal = Tone(), int sampleRate = 48'000)
    {
        // A list leaves its elements in place when others come or go, so the references given out
        // here stay valid while tests add channels or remove other ones.
        Channel& channel = channels.emplace_back(sampleRate);
        channel.signal = std::move(signal);
        // Without the area and the thick line, a column of the plot holds the colour in the rows
        // of the curve alone, which is what GetLevel() measures.
        ChangeLook(channel, [](ZyTrackLook& look) { look.showArea = look.thickLine = false; });
        return channel;
    }

    static void ChangeLook(Channel& channel, const std::function<void(ZyTrackLook&)>& change)
    {
        // Changes a copy and hands it back whole, so the fields that the callback leaves alone
        // keep their values.
        ZyTrackLook look = channel.analyzer.GetTrack().GetLook();
        change(look);
        channel.analyzer.SetLook(look);
    }

    static ZyColor GetColor(const Channel& channel) { return channel.analyzer.GetTrack().GetLook().color; }

    /// The newest editor lies over the others.
    Editor Open(Channel& channel, Mode mode = Mode::Spectrum, ZySize size = {1280, 720})
    {
        const Editor editor{channel.OpenEditor(size)};
        Settle();
        ChooseTab(editor, mode);
        return editor;
    }

    void ChooseTab(const Editor& editor, Mode mode)
    {
        auto& tabs = editor.Find<ZyTabSet>("Tabs");
        // The values of Mode are the indices of the tabs, so both have to keep the same order.
        ClickIn(tabs, tabs.GetTabRect(static_cast<int>(mode)));
    }

    void Choose(const Editor& editor, const char* name, int item)
    {
        auto& selector = editor.Find<ZySelector>(name);
        ClickIn(selector, selector.GetItemRect(item));
    }

    void ClickIn(const ZyControl& control, const ZyRect& rect)
    {
        Click(control, {(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2});
    }

    void Play(std::chrono::milliseconds time)
    {
        // The steps are 50 ms long and a time between two of them is rounded up: 3050 ms takes 61
        // steps, 120 ms would take 3. With 0 ms nothing is played and no time is added, but the
        // desktop still settles.
        for (; time > 0ms; time -= 50ms)
        {
            // The channels take their turn before the desktop's time goes on, so at the end of a
            // step those with a signal have got equally much audio.
            for (Channel& channel : channels)
                channel.Play(50ms);
            Advance(50ms);
        }
        Settle();
    }

    // Declared before the channels, so that it is destroyed after them and the plugins live wholly
    // within the temporary settings.
    TemporarySettings m_settings;
    std::list<Channel> channels;
};
} // namespace

// Normalize is on at first and lifts the peak to the top, so the tone reads 0 dB. The click
// switches it off, and the same tone then lies at -15.2 dB.
GUI_TEST(AnalyzerEditor, SpectrumShowsAToneAtItsFrequencyAndLevel)
{
    Studio studio;
    Channel& channel = studio.Add();
    const ZyColor color = studio.GetColor(channel);
    const Editor editor = studio.Open(channel);
    studio.Play(1s);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz, color), 0, 0.15);
    // 0.02 of the width is a factor of 10^0.06 = 1.15, so the two sides are 871 Hz and 1148 Hz.
    // The peak has to fall off there, and about equally on both.
    EXPECT_LT(editor.GetLevel(oneKilohertz - 0.02, color), -3);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz - 0.02, color), editor.GetLevel(oneKilohertz + 0.02, color), 1.5);

    studio.Click(editor.Find("Normalize"));
    studio.Play(50ms);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz, color), -15.2, 0.15);

    channel.analyzer.slope.SetValue(0);
    channel.analyzer.smoothness.SetValue(0);
    // Item 2 draws octaves. The tone's band reaches from about 0.5 to 0.6 of the width, or 632 Hz
    // to 1262 Hz: its level is flat from 0.502 to 0.597, and there is next to nothing at 0.497 and
    // 0.602.
    studio.Choose(editor, "View", 2);
    studio.Play(50ms);
    for (const double x : {0.502, 0.55, 0.597})
        EXPECT_NEAR(editor.GetLevel(x, color), -12.8, 0.15) << x;
    for (const double x : {0.497, 0.602})
        EXPECT_LT(editor.GetLevel(x, color), -55) << x;
}

// The area of the loud track reaches down over the line of the quiet one, which lies 12 dB or a
// fifth of the plot lower. A tolerance of 3 instead of the default 70 makes sure that this line
// has kept its pure colour.
GUI_TEST(AnalyzerEditor, NoAreaTintsTheLineOfAnotherTrack)
{
    Studio studio;
    Channel &loud = studio.Add(), &quiet = studio.Add(Tone(1'000, -18));
    studio.ChangeLook(loud, [](ZyTrackLook& look) { look.showArea = true; });
    studio.ChangeLook(quiet, [](ZyTrackLook& look) { look.thickLine = true; });
    const Editor editor = studio.Open(loud);
    studio.Click(editor.Find("Normalize"));
    studio.Play(1s);
    EXPECT_FALSE(editor.FindRows(oneKilohertz, studio.GetColor(quiet), 3).empty());
}

GUI_TEST(AnalyzerEditor, AnAreaIsStrongestAtItsOwnPeakAndFadesTowardsTheFloor)
{
    Studio studio;
    Channel& own = studio.Add();
    own.analyzer.viewType = ZyCurveBands::Octaves; // Level all around the tone.
    const Editor editor = studio.Open(own);
    const ZyColor color = studio.GetColor(own);
    for (const bool isNormalized : {true, false})
    {
        // Normalized, the peak is at the top, otherwise a quarter down, at about -15 dB. The two
        // rounds together show that the strength follows the height below the track's own peak and
        // not the height in the plot.
        own.analyzer.normalize = isNormalized;
        studio.ChangeLook(own, [](ZyTrackLook& look) { look.showArea = false; });
        studio.Play(1s);
        // Paused, the curve stands still while the area is switched on, so that two looks at one
        // pixel differ by the area alone.
        studio.Click(editor.Find("Pause"));
        const double peak = editor.GetLevel(0.55, color) / -60;
        EXPECT_NEAR(peak, isNormalized ? 0 : 0.25, 0.05);
        // Turns a height, 0 at the floor and 1 at the peak, into a share of the plot from its top.
        // With the peak at 0.25, a height of 0.5 gives 1 - 0.5 * 0.75 = 0.625.
        const auto getRow = [&](double height) { return 1 - height * (1 - peak); };
        std::vector<ZyColor> before;
        constexpr std::array heights{0.97, 0.75, 0.5, 0.25, 0.0};
        for (const double height : heights)
            before.push_back(editor.GetPlotPixel(0.55, getRow(height)));
        studio.ChangeLook(own, [](ZyTrackLook& look) { look.showArea = true; });
        studio.Play(50ms);
        for (std::size_t i = 0; i < heights.size(); ++i)
        {
            // Blending moves a pixel from its old value towards the colour by the area's opacity,
            // so the quotient below is that opacity. It has to grow with the square of the height:
            // 0.03 at the floor, 0.1325 at half height.
            const double added = editor.GetPlotPixel(0.55, getRow(heights[i])).green - before[i].green;
            EXPECT_NEAR(added / (color.green - before[i].green), 0.03 + 0.41 * heights[i] * heights[i], 0.01)
                << heights[i] << ' ' << isNormalized;
        }
        studio.Click(editor.Find("Pause"));
    }
}

/// Its peak is held, so that nothing in view changes but the colours.
GUI_TEST(AnalyzerEditor, AnAreaFollowsAPeakThatIsOutOfView)
{
    Studio studio;
    Channel& own = studio.Add(Tone(200, -30));
    studio.ChangeLook(own, [](ZyTrackLook& look) { look.showArea = true; });
    own.analyzer.normalize = false;
    own.analyzer.decay.SetValue(1);
    const Editor editor = studio.Open(own);
    // The view reaches from 182 Hz to 224 Hz. It holds the 200 Hz tone, at 0.333, while the 5 kHz
    // tone to come, at 0.799, lies outside.
    editor.GetGraph().SetView({{0.32, 0.35}, {0, 1}});
    studio.Play(1s);
    own.signal = Zeros;
    studio.Play(1s);
    const ZyColor before = editor.GetPlotPixel(0.5, 0.9);
    // Louder by 24 dB than the held peak, so the track's highest peak is now out of view and the
    // area under the old one must change its strength. The curve in view stays, so the repaint has
    // to be caused by the peak itself.
    own.signal = Tone(5'000);
    studio.Play(1s);
    EXPECT_NE(editor.GetPlotPixel(0.5, 0.9), before);
    EXPECT_TRUE(IsUpToDate(editor.window));
}

// A silent track's curve lies on the floor along the whole plot. The floor's row must look the
// same with that track shown or hidden, although its area is switched on.
GUI_TEST(AnalyzerEditor, WhereACurveLiesAtTheFloorItHasNoLine)
{
    Studio studio;
    Channel &own = studio.Add(), &silent = studio.Add(Zeros);
    studio.ChangeLook(silent, [](ZyTrackLook& look) { look.showArea = true; });
    own.analyzer.slope.SetValue(0);
    own.analyzer.smoothness.SetValue(0);
    own.analyzer.viewType = ZyCurveBands::Octaves;
    const ZyColor color = studio.GetColor(own);
    const Editor editor = studio.Open(own);
    const ZyGraphEditor& graph = editor.GetGraph();
    // 0.6 is the upper edge of the octave that holds 1 kHz, where the curve drops straight to the
    // floor.
    const ZyPoint foot = editor.InPlot(0.6, 1);
    for (const bool isThick : {false, true})
    {
        for (Channel* channel : {&own, &silent})
            studio.ChangeLook(*channel, [&](ZyTrackLook& look) { look.thickLine = isThick; });
        own.signal = Tone();
        studio.Play(500ms);
        own.signal = nullptr; // So that its curve stays.
        // Well within the second or so after which a track without audio counts as silent.
        studio.Play(200ms);
        const Snapshot all(graph);
        studio.Click(editor.FindInRow("GraphList", 1, "Shown"), {6, 14});
        studio.Play(50ms);
        const Snapshot withoutSilent(graph);
        for (int x = graph.GetPlotRect().x1; x <= graph.GetPlotRect().x2; ++x)
            ASSERT_EQ(all(x, foot.y), withoutSilent(x, foot.y)) << "many silent tracks would make a strip";
        studio.Click(editor.FindInRow("GraphList", 1, "Shown"), {6, 14});

        // The tone's octave ends in a wall, which is as thick down to its foot and has nothing beside it.
        for (int y = editor.InPlot(0, 0.1).y; y < foot.y; ++y)
        {
            double width = 0;
            // The background is taken 9 pixels to the right, one beyond the pixels summed up
            // below. Each of those adds the share of the line's colour it has, so a line smoothed
            // over two pixels with 0.4 and 0.6 still counts as 1 wide.
            const int ground = all(foot.x + 9, y).green;
            for (int x = foot.x - 8; x <= foot.x + 8; ++x)
                width += static_cast<double>(all(x, y).green - ground) / (color.green - ground);
            EXPECT_NEAR(width, isThick ? 3 : 1, 0.5) << foot.y - y;
        }
    }
}

// A default ZyColor means that the track has no colour of its own, and the style's shape colour
// takes its place.
GUI_TEST(AnalyzerEditor, TracksWithoutAColorAreDrawnInTheStyles)
{
    Studio studio;
    Channel& own = studio.Add();
    studio.ChangeLook(own, [](ZyTrackLook& look) { look.color = ZyColor(); });
    const Editor editor = studio.Open(own);
    const ZyColor color = editor.GetGraph().GetDrawStyle().GetStdColor(ZyStdColor::Shape);
    for (const Mode mode : {Mode::Spectrum, Mode::Sonogram, Mode::Collisions})
    {
        studio.ChooseTab(editor, mode);
        studio.Play(500ms);
        EXPECT_FALSE(editor.FindRows(oneKilohertz, color).empty()) << static_cast<int>(mode);
    }
}

GUI_TEST(AnalyzerEditor, ReadsOutWhatIsUnderTheMouseAndZoomsTheCurves)
{
    Studio studio;
    Channel& channel = studio.Add();
    const Editor editor = studio.Open(channel);
    ZyGraphEditor& graph = editor.GetGraph();
    studio.Play(1s);
    studio.Click(editor.Find("Pause"));
    // 0.4475 is 20 * 10^1.3425 = 440 Hz, the A4. Whole pixels may put the mouse slightly beside
    // it, so the pattern leaves room for some hertz and cents. The foot of the plot reads -60 dB.
    studio.Move(graph, editor.InPlot(0.4475, 1));
    EXPECT_THAT(graph.GetReadout().ToUTF8(), MatchesRegex("4[34][0-9] Hz\nA4 \\([-+]?[0-9] cents\\)\n-60.00 dB"));

    studio.Hold(ZySystemEvent::Alt);
    // With Alt, a drag zooms into its rectangle. This one is centred on the tone, which therefore
    // moves to 0.5, and begins at the top, so the peak stays at 0 dB.
    studio.Drag(graph, editor.InPlot(oneKilohertz - 0.1, 0), editor.InPlot(oneKilohertz + 0.1, 0.5));
    EXPECT_NEAR(editor.GetLevel(0.5, studio.GetColor(channel)), 0, 0.3);
    // With Control as well, the drag moves the view instead: a quarter of the width to the left
    // takes the tone from 0.5 to 0.25.
    studio.Hold(ZySystemEvent::Alt | ZySystemEvent::Control);
    studio.Drag(graph, editor.InPlot(0.5, 0.9), editor.InPlot(0.25, 0.9));
    EXPECT_NEAR(editor.GetLevel(0.25, studio.GetColor(channel)), 0, 0.3);
    studio.Hold(0);
    studio.Click(ZyFindControl<ZyControl>(editor.Find("ZoomerX"), "ZoomDefault"));
    EXPECT_NEAR(editor.GetLevel(oneKilohertz, studio.GetColor(channel)), 0, 0.3);
    // One step of the wheel leaves 0.8 of the range in view and keeps the place under the mouse.
    // At the left edge that moves the tone from 0.566 to 0.566 / 0.8 = 0.7075.
    studio.Wheel(graph, editor.InPlot(0, 0), 1);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz / 0.8, studio.GetColor(channel)), 0, 0.3);
    // The click and Activate() bring the keyboard to the graph, where the key 1 shows the whole
    // range again.
    studio.Click(graph, editor.InPlot(0, 0));
    editor.window.GetNativeWindow()->Activate();
    studio.Type("1");
    EXPECT_EQ(graph.GetView(), ZyGraphRanges());

    for (const Mode mode : {Mode::Sonogram, Mode::Collisions})
    {
        studio.ChooseTab(editor, mode);
        studio.Move(graph, editor.InPlot(0, 0.5));
        // The left edge is 20 Hz. D#0 lies 54 semitones below the A4, at 440 / 2^4.5 = 19.45 Hz,
        // and 20 Hz is 49 cents above that.
        EXPECT_EQ(graph.GetReadout().ToUTF8(), "20.0 Hz\nD#0 (+49 cents)");
        EXPECT_FALSE(editor.Find("ZoomerY").IsVisible());
        EXPECT_EQ(editor.Find("Normalize").IsVisible(), mode == Mode::Collisions);
    }
}

GUI_TEST(AnalyzerEditor, PeaksDecayWithTimeButNeitherInPauseNorInCollisions)
{
    Studio studio;
    Channel& channel = studio.Add();
    const ZyColor color = studio.GetColor(channel);
    channel.analyzer.normalize = false;
    channel.analyzer.decay.SetValue(0.8); // 19.4 dB a second
    const Editor editor = studio.Open(channel);
    studio.Play(1s);
    channel.signal = Zeros;
    studio.Play(500ms);
    // Must be well above the floor: the last check expects the peak 19.4 dB lower, which would be
    // cut off at -60 if this were read too late.
    const double level = editor.GetLevel(oneKilohertz, color);
    studio.Click(editor.Find("Pause"));
    studio.Play(1s);
    studio.Click(editor.Find("Pause"));
    // Exactly equal, as the second in pause must take nothing from the peak.
    EXPECT_EQ(editor.GetLevel(oneKilohertz, color), level);
    studio.Play(1s);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz, color), level - 19.4, 0.3);

    // A decay of 1 holds the peaks in the spectrum. In the collisions the tone must be gone half a
    // second after it stopped all the same.
    channel.analyzer.decay.SetValue(1);
    channel.signal = Tone();
    studio.ChooseTab(editor, Mode::Collisions);
    studio.Play(500ms);
    EXPECT_LT(GetDistance(editor.GetPlotPixel(oneKilohertz, 0.1), color), 70);
    channel.signal = Zeros;
    studio.Play(500ms);
    EXPECT_GT(GetDistance(editor.GetPlotPixel(oneKilohertz, 0.1), color), 100);
}

GUI_TEST(AnalyzerEditor, NoiseOfAPauseIsNotLiftedToTheTop)
{
    Studio studio;
    for (unsigned i = 0; i < 2; ++i)
        studio.Add([noise = MakeNoise(9'973, i), place = 0u](double) mutable {
            // The signal ignores the time and counts its own samples, starting over at the end of
            // the noise. Rounding leaves whole steps of 1 / 32768, one of which is about -90 dB.
            return std::round(0.9f * noise[place++ % noise.size()]) / 32'768; // As 16-bit files have it.
        });
    const Editor editor = studio.Open(studio.channels.front());
    for (const Mode mode : {Mode::Spectrum, Mode::Collisions})
    {
        studio.ChooseTab(editor, mode);
        // Taken at one place and compared with sixteen others, so the background has to be about
        // even; the margin of 30 allows for grid lines and the like.
        const ZyColor background = editor.GetPlotPixel(0.3, 0.5);
        studio.Play(1s);
        for (const double x : {0.1, 0.5, 0.9, 0.98})
            for (const double y : {0.05, 0.3, 0.5, 0.95})
                EXPECT_LT(GetDistance(editor.GetPlotPixel(x, y), background), 30) << x << ' ' << y;
    }
}

GUI_TEST(AnalyzerEditor, SonogramRisesAlikeForAllSampleRatesAndKeepsItsRows)
{
    Studio studio;
    Channel &own = studio.Add(), &fast = studio.Add(Tone(5'000), 96'000);
    const Editor editor = studio.Open(own, Mode::Sonogram);
    // ASSERT_FALSE leaves just this lambda, before back() could be called on an empty band. The
    // bottom row must have the colour, as new rows come in there and both tones still sound.
    const auto expectBands = [&](int rows) {
        for (const auto& [x, channel] : {std::pair(oneKilohertz, &own), {0.7993, &fast}})
        {
            const std::vector<int> band = editor.FindRows(x, studio.GetColor(*channel));
            ASSERT_FALSE(band.empty()) << x;
            EXPECT_NEAR(static_cast<double>(band.size()), rows, 3) << x;
            EXPECT_EQ(band.back(), editor.GetGraph().GetPlotRect().GetHeight() - 1);
        }
    };
    studio.Play(1s);
    const int first = static_cast<int>(editor.FindRows(oneKilohertz, studio.GetColor(own)).size());
    studio.Play(4s);
    // About 47 rows come in a second, one for 1024 samples at 48 kHz, so four seconds add 187.5.
    // The track at 96 kHz must get just as many, though its samples come twice as fast.
    expectBands(first + 188);

    own.editor->SetSize({1000, 600});
    studio.Play(100ms);
    // A new size may not drop the rows that are there. The 100 ms add about 4.7 more, which the
    // tolerance of 3 covers.
    expectBands(first + 192);

    EXPECT_TRUE(editor.FindRows(0.52, studio.GetColor(own)).empty());
    // 0.52 is 726 Hz, beside the tone but in its octave. More than 200 rows can't have come in
    // within 50 ms, so the old ones must have been drawn anew.
    studio.Choose(editor, "View", 2);
    studio.Play(50ms);
    EXPECT_GT(editor.FindRows(0.52, studio.GetColor(own)).size(), 200u) << "old rows are drawn as octaves too";
}

GUI_TEST(AnalyzerEditor, SonogramRisesByOneForEachSpectrumAtAnySampleRate)
{
    // One row for 1024 samples makes 94 rows in two seconds at 48 kHz and 188 at 96 kHz. At 192
    // kHz it is 188 again, so a row spans 2048 samples there.
    for (const auto& [sampleRate, rows] : {std::pair(48'000, 94), {96'000, 188}, {192'000, 188}})
    {
        Studio studio;
        Channel& own = studio.Add(Tone(), sampleRate);
        const Editor editor = studio.Open(own, Mode::Sonogram);
        studio.Play(500ms);
        const std::size_t before = editor.FindRows(oneKilohertz, studio.GetColor(own)).size();
        studio.Play(2s);
        const std::size_t after = editor.FindRows(oneKilohertz, studio.GetColor(own)).size();
        EXPECT_NEAR(static_cast<double>(after - before), rows, 3) << sampleRate;
    }
}

GUI_TEST(AnalyzerEditor, SonogramGoesOnWithoutASuspendedTrack)
{
    Studio studio;
    Channel& own = studio.Add();
    studio.Add(Tone(100));
    const Editor editor = studio.Open(own, Mode::Sonogram);
    // How far the end of the band has risen from the bottom; 0 while the tone still sounds.
    const auto countRowsBelowBand = [&] {
        return editor.GetGraph().GetPlotRect().GetHeight() - 1 -
               editor.FindRows(oneKilohertz, studio.GetColor(own)).back();
    };
    studio.Play(1s);
    own.signal = nullptr;
    studio.Play(3s);
    // Three seconds would be 141 rows, but it takes about a second without audio until a track
    // counts as silent. That leaves two seconds, or 94 rows, without the band.
    EXPECT_NEAR(countRowsBelowBand(), 94, 2);
    own.signal = Tone();
    studio.Play(100ms);
    EXPECT_EQ(countRowsBelowBand(), 0);
}

GUI_TEST(AnalyzerEditor, SonogramShowsWhatSoundsTogetherInTheSameRowWheneverItIsOpened)
{
    // Ends a tone after two seconds of signal time. The last row of its band then marks one
    // moment, which can be compared between tracks.
    const auto end = [](auto tone) { return [tone](double time) { return time < 2 ? tone(time) : 0; }; };
    for (const bool isHostBetweenTracks : {false, true})
    {
        Studio studio;
        Channel &own = studio.Add(end(Tone(1'000))), &other = studio.Add(end(Tone(2'000, -7.5)));
        studio.Play(200ms);
        // The channels are played by hand here, so that the editor opens either when both have got
        // this block or while the second still waits for it. Their bands must end in the same row
        // in both cases.
        own.Play(50ms);
        if (!isHostBetweenTracks)
            other.Play(50ms);
        const Editor editor = studio.Open(own, Mode::Sonogram);
        studio.Advance(50ms);
        if (isHostBetweenTracks)
            other.Play(50ms);
        studio.Play(3s);
        const std::vector<int> rows = editor.FindRows(oneKilohertz, studio.GetColor(own));
        const std::vector<int> otherRows = editor.FindRows(0.6667, studio.GetColor(other));
        ASSERT_FALSE(rows.empty() || otherRows.empty());
        EXPECT_EQ(rows.back(), otherRows.back()) << isHostBetweenTracks;
    }
}

GUI_TEST(AnalyzerEditor, SonogramRisesOnWhereverTheSongBeginsAnew)
{
    Studio studio;
    Channel &own = studio.Add(), &other = studio.Add(Tone(2'000, -7.5));
    const Editor editor = studio.Open(own, Mode::Sonogram);
    studio.Play(1s);
    // Demands that both bands fill the same rows without a gap. Rows 3, 4 and 5 pass, as 5 - 3 + 1
    // is their number; without the 4 there would be 2 rows instead of 3.
    const auto countRows = [&] {
        const std::vector<int> rows = editor.FindRows(oneKilohertz, studio.GetColor(own));
        const std::vector<int> otherRows = editor.FindRows(0.6667, studio.GetColor(other));
        EXPECT_EQ(rows, otherRows);
        EXPECT_EQ(rows.back() - rows.front() + 1, std::ssize(rows)) << "there is no gap";
        return static_cast<double>(rows.size());
    };
    const double before = countRows();
    int played = 0;
    // Far ahead, back to the beginning and a little ahead, with an unknown position in between.
    // Whatever the position, half a second must add 0.5 * 46.9 = 23.4 rows.
    for (const std::optional<std::int64_t> start : {std::optional<std::int64_t>(9'999'999), {}, {0}, {}, {5'000}})
    {
        own.songPosition = other.songPosition = start;
        studio.Play(500ms);
        EXPECT_NEAR(countRows(), before + ++played * 23.4, 2) << start.value_or(-1);
    }
}

/// As after a new slot or preset, which make the audio ready anew.
GUI_TEST(AnalyzerEditor, SonogramShowsWhatSoundsTogetherInTheSameRowsAfterABreakOfOneTrack)
{
    Studio studio;
    const auto end = [](auto tone) { return [tone](double time) { return time < 2 ? tone(time) : 0; }; };
    Channel &own = studio.Add(end(Tone())), &other = studio.Add(end(Tone(5'000)));
    const Editor editor = studio.Open(own, Mode::Sonogram);
    studio.Play(1s);
    // Interrupts the measurement of one track alone, a second before the tones end. Both end at
    // the same time, so their last rows tell whether the tracks are still in step afterwards.
    own.analyzer.GetTrack().measured.Interrupt();
    studio.Play(3s);
    const std::vector<int> rows = editor.FindRows(oneKilohertz, studio.GetColor(own));
    const std::vector<int> otherRows = editor.FindRows(0.7993, studio.GetColor(other));
    ASSERT_FALSE(rows.empty() || otherRows.empty());
    EXPECT_NEAR(rows.back(), otherRows.back(), 1);
}

GUI_TEST(AnalyzerEditor, TwoTracksCollideWhereBothAreLoud)
{
    Studio studio;
    Channel &own = studio.Add(), &other = studio.Add();
    const Editor editor = studio.Open(own, Mode::Collisions);
    // A collision is red near the bottom of the plot, at 0.9, while a track's own colour is looked
    // up further up, at 0.3.
    const auto collides = [&](double x = oneKilohertz) { return editor.GetPlotPixel(x, 0.9).red > 60; };
    studio.Play(500ms);
    EXPECT_GT(editor.GetPlotPixel(oneKilohertz, 0.9).red, 240);
    EXPECT_FALSE(collides(0.45));
    EXPECT_LT(GetDistance(editor.GetPlotPixel(oneKilohertz, 0.3), studio.GetColor(other)), 5);

    // Row 1 is the other track. The first click hides it, which must end the collision, and the
    // second brings both back.
    for (const bool isShown : {false, true})
    {
        studio.Click(editor.FindInRow("GraphList", 1, "Shown"), {6, 14});
        studio.Play(50ms);
        EXPECT_EQ(collides(), isShown);
    }

    // After 900 ms without audio the track still counts with its last sound, after 1100 ms it
    // doesn't, so the limit lies at about a second.
    other.signal = nullptr;
    studio.Play(900ms);
    EXPECT_TRUE(collides());
    studio.Play(200ms);
    EXPECT_FALSE(collides()) << "a track that gets no audio is silent";

    // Both tracks sound again, but 1 kHz belongs to one and 100 Hz, at 0.233, to the other, so
    // neither place may collide.
    other.signal = Tone(100);
    studio.Play(500ms);
    EXPECT_FALSE(collides());
    EXPECT_FALSE(collides(0.233));
}

// A steady tone is equally loud whatever mode measures it, so the numbers must agree after 3.5 s,
// also at 96 kHz. The second track's bar ends at 0, hence lit at -1 and dark at 1.
GUI_TEST(AnalyzerEditor, LoudnessReadsAlikeInAllModes)
{
    Studio studio;
    Channel& own = studio.Add();
    studio.Add(Tone(1'000, -23), 96'000);
    studio.Add(Zeros);
    const Editor editor = studio.Open(own, Mode::Meters);
    for (const int mode : {1, 0, 2})
    {
        studio.Choose(editor, "LoudnessMode", mode);
        studio.Play(3500ms);
        EXPECT_THAT(editor.GetLoudness(), ElementsAre("17.0", "0.0", "silence")) << mode;
        EXPECT_TRUE(editor.IsLit(1, -1));
        EXPECT_FALSE(editor.IsLit(1, 1));
    }
}

GUI_TEST(AnalyzerEditor, MarksKeepTheMaximumUntilANumberIsClicked)
{
    Studio studio;
    for (int i = 0; i < 3; ++i)
        studio.Add().analyzer.loudnessMode = ZyLoudnessMode::Momentary;
    const Editor editor = studio.Open(studio.channels.front(), Mode::Meters);
    // 17 is the loudness of the first second. Once the tones have fallen to -23 dB the bars end at
    // 0, so a light at 17 with none at 16 is the mark alone.
    const auto getMarks = [&] { return std::array{editor.IsLit(0, 17), editor.IsLit(1, 17), editor.IsLit(2, 17)}; };
    studio.Play(1s);
    for (Channel& channel : studio.channels)
        channel.signal = Tone(1'000, -23);
    studio.Play(1s);
    EXPECT_THAT(getMarks(), ElementsAre(true, true, true));
    EXPECT_FALSE(editor.IsLit(0, 16));

    // With Control, the click clears the mark of this meter; without it, further down, those of
    // the three. The track added in between must not disturb the marks that are left.
    studio.Hold(ZySystemEvent::Control);
    studio.Click(editor.FindInRow("Meters", 1, "text"));
    studio.Hold(0);
    studio.Add();
    studio.Play(50ms);
    EXPECT_THAT(getMarks(), ElementsAre(true, false, true));
    studio.Click(editor.FindInRow("Meters", 1, "text"));
    EXPECT_THAT(getMarks(), ElementsAre(false, false, false));
}

GUI_TEST(AnalyzerEditor, LoudnessIsMeasuredFromClickToClickWhateverTheUserLooksAt)
{
    Studio studio;
    Channel& own = studio.Add(Tone(1'000, -23));
    const Editor editor = studio.Open(own, Mode::Meters);
    // std::stod throws if the meter shows a word instead of a number, so a lost measurement can't
    // pass as 0.
    const auto getLoudness = [&] { return std::stod(editor.GetLoudness().front()); };
    // The tone is at -6 dB for the length of a visit and at -23 dB around it, so audio missed
    // during a visit would be missing from the integrated loudness.
    const std::pair<const char*, std::function<void()>> visits[] = {
        {"another tab",
         [&] {
             studio.ChooseTab(editor, Mode::Spectrum);
             studio.Play(1s);
             studio.ChooseTab(editor, Mode::Meters);
         }},
        {"another mode",
         [&] {
             studio.Choose(editor, "LoudnessMode", 1);
             studio.Play(1s);
         }},
        {"hidden by the host",
         [&] {
             editor.Hide();
             studio.Play(1s);
             editor.Show();
         }},
        {"closed",
         [&] {
             own.editor->Close();
             studio.Play(100s);
             own.editor->Open(1);
         }},
    };
    for (const auto& [name, visit] : visits)
    {
        studio.Choose(editor, "LoudnessMode", 2);
        studio.Play(1s);
        // The click on the number starts the measurement anew, so the second at -23 dB that
        // follows reads exactly 0.
        studio.Click(editor.FindInRow("Meters", 0, "text"));
        studio.Play(1s);
        EXPECT_EQ(getLoudness(), 0) << name;
        own.signal = Tone();
        visit();
        own.signal = Tone(1'000, -23);
        studio.Choose(editor, "LoudnessMode", 2);
        studio.Play(1s);
        // The quiet seconds before and after must hardly count. A plain mean of one second at 17
        // and two at 0 would be 10 * log10((50.1 + 2) / 3) = 12.4, well below the 15.8 that is
        // still allowed.
        EXPECT_NEAR(getLoudness(), 16.5, 0.7) << name; // Its first and last blocks aren't quite as loud.
        // In mode 0 the number is back at the present 0, while the mark still shows the 17 of the
        // visit.
        studio.Choose(editor, "LoudnessMode", 0);
        studio.Play(1s);
        EXPECT_EQ(getLoudness(), 0) << name;
        EXPECT_TRUE(editor.IsLit(0, 17)) << name;
    }
}

GUI_TEST(AnalyzerEditor, AMeasurementThatBeginsWhileTheHostDoesNotCallHoldsNothingOfBefore)
{
    for (const int mode : {0, 1, 2})
    {
        Studio studio;
        Channel& own = studio.Add(Tone(1'000, 0));
        const Editor editor = studio.Open(own, Mode::Meters);
        studio.Choose(editor, "LoudnessMode", mode);
        studio.Play(3050ms); // To the middle of a hop.
        own.signal = nullptr;
        studio.Play(300ms);
        // The new measurement begins while no audio comes in and a hop of the loud tone is
        // unfinished. That rest must not be counted with the quiet tone, which reads -33 + 23 =
        // -10.
        studio.Click(editor.FindInRow("Meters", 0, "text"));
        own.signal = Tone(1'000, -33);
        studio.Play(4s);
        EXPECT_EQ(editor.GetLoudness().front(), "-10.0") << mode;
        EXPECT_FALSE(editor.IsLit(0, -8) || editor.IsLit(0, 5) || editor.IsLit(0, 13)) << mode;
    }
}

GUI_TEST(AnalyzerEditor, ALoneTrackFallsSilentWhenTheHostNoLongerCallsIt)
{
    Studio studio;
    Channel& own = studio.Add();
    const Editor editor = studio.Open(own, Mode::Meters);
    studio.Play(3s);
    EXPECT_EQ(editor.GetLoudness().front(), "17.0");
    own.signal = nullptr;
    // No other track plays on whose audio could show that this one has stopped, so the passing
    // time alone must tell.
    studio.Play(1100ms);
    EXPECT_EQ(editor.GetLoudness().front(), "silence");
    studio.ChooseTab(editor, Mode::Spectrum);
    studio.Play(50ms);
    EXPECT_LT(editor.GetLevel(oneKilohertz, studio.GetColor(own)), -59);
}

GUI_TEST(AnalyzerEditor, EveryEditorFollowsTheTracksAndKeepsTheirHistory)
{
    Studio studio;
    studio.Add(Zeros);
    Channel &first = studio.Add(), &second = studio.Add(Tone(100));
    const Editor sonogram = studio.Open(first, Mode::Sonogram), meters = studio.Open(second, Mode::Meters);
    studio.Play(2s);

    studio.Click(meters.Find<ZyEdit>("Name"));
    meters.window.GetNativeWindow()->Activate();
    meters.Find<ZyEdit>("Name").SelectAll();
    studio.Type("Tuba");
    // OfferEvent() tells whether the window wants the key. Playing 0 ms lets the desktop settle,
    // so that the next key meets the result of this one.
    const auto isKeptFromHost = [&](std::uint32_t key) {
        const bool isWanted = meters.window.OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = key});
        studio.Play(0ms);
        return isWanted;
    };
    EXPECT_TRUE(isKeptFromHost(ZyKeyEscape));
    // The order counts: after Escape the space is left to the host, although the name was being
    // typed just before.
    EXPECT_FALSE(isKeptFromHost(ZyKeySpace));
    EXPECT_TRUE(isKeptFromHost(ZyKeyTab));
    EXPECT_TRUE(meters.Find("Color").HasFocus()) << "Who types a name chooses the color next";
    // Row 1 is the track of first, as the silent one still stands in row 0. ChangeLook() starts
    // from the look this click has made, so the area must survive the new name and colour.
    studio.Click(meters.FindInRow("GraphList", 1, "ShowArea"));
    studio.ChangeLook(first, [](ZyTrackLook& look) { look.name = "", look.color = ZyColor::FromRGB(0xFF0000); });
    studio.Add();
    studio.channels.pop_front();
    studio.Play(50ms);

    // The silent track is gone, so first is now in row 0. Its empty name shows as a default one in
    // the lists, while the field itself stays empty.
    EXPECT_THAT(sonogram.GetTexts("GraphList", "Name"), ElementsAre("Drumset", "Tuba", "Guitar"));
    EXPECT_THAT(meters.GetTexts("Meters", "name"), ElementsAre("Drumset", "Tuba", "Guitar"));
    EXPECT_EQ(sonogram.Find<ZyEdit>("Name").GetText(), "");
    EXPECT_TRUE(first.analyzer.GetTrack().GetLook().showArea);
    // Two seconds had made about 94 rows before the colour changed, so more than 85 red ones mean
    // that the history was recoloured.
    EXPECT_GT(sonogram.FindRows(oneKilohertz, ZyColor::FromRGB(0xFF0000)).size(), 85u);
    const ZyControl& swatch = meters.FindInRow("GraphList", 0, "Color");
    EXPECT_LT(GetDistance(meters.GetPixel(swatch, studio.GetCentre(swatch)), ZyColor::FromRGB(0xFF0000)), 30);
}

GUI_TEST(AnalyzerEditor, PauseFreezesAllGraphsAndGlobalDisableTheMetersToo)
{
    Studio studio;
    Channel &first = studio.Add(), &second = studio.Add(), &third = studio.Add();
    first.analyzer.loudnessMode = ZyLoudnessMode::Momentary;
    const Editor meters = studio.Open(first, Mode::Meters), sonogram = studio.Open(second, Mode::Sonogram);
    const Editor spectrum = studio.Open(third);
    // Both graphs are counted together, as a pause clicked in one editor must hold in the other as
    // well.
    const auto countPainted = [&] {
        return sonogram.GetScreen().GetPresentedPixelCount() + spectrum.GetScreen().GetPresentedPixelCount();
    };
    const auto playWithoutPainting = [&](double decibels) {
        // The click itself repaints a button, so 50 ms pass before the count is taken. The level
        // of the first track may change afterwards without a pixel being presented.
        studio.Play(50ms);
        const std::size_t painted = countPainted();
        first.signal = Tone(1'000, decibels);
        studio.Play(1s);
        EXPECT_EQ(countPainted(), painted);
    };
    studio.Play(1s);
    studio.Click(spectrum.Find("Pause"));
    playWithoutPainting(-23);
    EXPECT_TRUE(sonogram.Find<ZyButton>("Pause").IsSwitched());
    // In pause the meters go on and follow the first track down to -23 dB.
    EXPECT_EQ(meters.GetLoudness().front(), "0.0");

    studio.Click(spectrum.Find("Pause"));
    studio.Click(spectrum.GetGlobalDisable());
    playWithoutPainting(-6);
    EXPECT_TRUE(meters.GetGlobalDisable().IsSwitched());
    // Would be 17.0 if the meters still followed the tone, which is at -6 dB again.
    EXPECT_EQ(meters.GetLoudness().front(), "0.0");
}

GUI_TEST(AnalyzerEditor, PaintsNothingWhileAllTracksPlaySilence)
{
    Studio studio;
    const Editor editor = studio.Open(studio.Add(Zeros));
    for (const Mode mode : {Mode::Spectrum, Mode::Sonogram, Mode::Collisions, Mode::Meters})
    {
        studio.ChooseTab(editor, mode);
        // The first 300 ms are for painting the new tab; from then on not one more pixel may be
        // presented.
        studio.Play(300ms);
        const std::size_t painted = editor.GetScreen().GetPresentedPixelCount();
        studio.Play(300ms);
        EXPECT_EQ(editor.GetScreen().GetPresentedPixelCount(), painted) << static_cast<int>(mode);
    }
}

GUI_TEST(AnalyzerEditor, WhatIsPaintedInPiecesEqualsTheWhole)
{
    Studio studio;
    // Swings between -37 dB and -9 dB, so that curve, area and bar shrink as well as grow and old
    // pixels have to be cleared.
    const auto swell = [](double time) { return Tone(700, -23 + 14 * std::sin(time * 7))(time); };
    Channel& own = studio.Add(swell);
    own.analyzer.loudnessMode = ZyLoudnessMode::Momentary;
    studio.ChangeLook(own, [](ZyTrackLook& look) { look.showArea = look.thickLine = true; });
    const Editor editor = studio.Open(own, Mode::Spectrum, {800, 450});
    for (const Mode mode : {Mode::Spectrum, Mode::Sonogram, Mode::Collisions, Mode::Meters})
    {
        studio.ChooseTab(editor, mode);
        for (int step = 0; step < 12; ++step)
        {
            studio.Play(100ms);
            // The mouse wanders down the plot and, with 11 * 0.1 = 1.1, is below it in the last
            // step, so the readout has to be painted and removed too.
            studio.Move(editor.GetGraph(), editor.InPlot(0.3 + step * 0.05, step * 0.1));
            // A copy of what partial paints have built up, to be compared pixel by pixel with one
            // full Redraw().
            const std::vector<std::uint32_t> pieces = editor.GetScreen().GetPixels();
            editor.window.Redraw();
            ASSERT_TRUE(pieces == editor.GetScreen().GetPixels()) << static_cast<int>(mode) << ' ' << step;
        }
    }
}

GUI_TEST(AnalyzerEditor, SeventyTracksScrollInTheSmallestEditor)
{
    Studio studio;
    for (int i = 0; i < 70; ++i)
        studio.Add(nullptr);
    Channel& own = studio.channels.front();
    const Editor editor = studio.Open(own, Mode::Meters, {800, 450});
    const ZyHostSize least = own.editor->GetMinimumSize();
    EXPECT_EQ(editor.GetRows("GraphList").size(), 70u);
    EXPECT_EQ(editor.GetRows("Meters").size(), 70u);

    for (const char* list : {"GraphList", "Meters"})
        editor.Find<ZyScroller>(list).GetScrollBar(ZyAxis::Y).ToEnd();
    studio.Settle();
    // Both lists are at their end when a very long name and a 71st track arrive. Row 69, the last
    // of the old ones, must stay wholly in view, and the least size may not grow.
    studio.ChangeLook(own, [](ZyTrackLook& look) { look.name = std::u16string(200, u'w'); });
    studio.Add(nullptr);
    studio.Play(50ms);
    for (const char* list : {"GraphList", "Meters"})
        EXPECT_TRUE(editor.GetRows(list)[69]->GetVisibleRect() == editor.GetRows(list)[69]->GetBounds()) << list;
    EXPECT_EQ(own.editor->GetMinimumSize(), least);
}

GUI_TEST(AnalyzerEditor, ItsListsStayWhereTheyWereWhileTheyAreOutOfView)
{
    for (const double factor : {0.8, 2.0, 1.0})
    {
        Studio studio;
        SetStyleSize(factor);
        for (int i = 0; i < 42; ++i)
            studio.Add(nullptr);
        Channel& own = studio.channels.front();
        const Editor editor = studio.Open(own, Mode::Meters, {800, 450});
        const ZyHostSize least = own.editor->GetMinimumSize();
        const auto getPlaces = [&] {
            std::vector<int> places;
            for (const char* list : {"GraphList", "Meters"})
                places.push_back(editor.Find<ZyScroller>(list).GetScrollBar(ZyAxis::Y).GetScrollPosition());
            return places;
        };
        for (const char* list : {"GraphList", "Meters"})
            editor.Find<ZyScroller>(list).GetScrollBar(ZyAxis::Y).ToEnd();
        studio.Settle();
        const std::vector<int> places = getPlaces();
        // Far from 0, so that a list which jumped back to its start would be noticed.
        EXPECT_THAT(places, testing::Each(testing::Gt(500)));

        studio.ChooseTab(editor, Mode::Sonogram);
        studio.ChooseTab(editor, Mode::Meters);
        EXPECT_EQ(getPlaces(), places) << "behind another tab at " << factor;
        // Set in the analyzer and not by a click, so the editor has to notice it by itself.
        own.analyzer.loudnessMode = ZyLoudnessMode::Integrated;
        studio.Play(50ms);
        EXPECT_EQ(getPlaces(), places) << "in another mode at " << factor;
        editor.Hide();
        studio.Play(50ms);
        editor.Show();
        studio.Play(50ms);
        EXPECT_EQ(getPlaces(), places) << "hidden at " << factor;
        own.editor->Close();
        EXPECT_EQ(own.editor->GetMinimumSize(), least) << factor;
        own.editor->Open(1);
        // Read right after opening, with no time played, so the places must be there from the
        // start.
        EXPECT_EQ(getPlaces(), places) << "closed at " << factor;
    }
}

GUI_TEST(AnalyzerEditor, TheLoudnessListStaysAtItsEndWhenTheStyleShrinksMeanwhile)
{
    Studio studio;
    SetStyleSize(2);
    for (int i = 0; i < 42; ++i)
        studio.Add(nullptr);
    const Editor editor = studio.Open(studio.channels.front(), Mode::Meters, {800, 450});
    ZyScrollBar& bar = editor.Find<ZyScroller>("Meters").GetScrollBar(ZyAxis::Y);
    bar.ToEnd();
    studio.ChooseTab(editor, Mode::Sonogram);
    SetStyleSize(1);
    studio.Settle();
    studio.ChooseTab(editor, Mode::Meters);
    // The maximum is itself a valid place, so at the end the position and the page add up to one
    // more, as in 800 + 200 = 999 + 1. The content shrank behind another tab, so the old position
    // must have been moved to the new end.
    EXPECT_EQ(bar.GetScrollPosition() + bar.GetPageSize(), bar.GetMaximum() + 1);
}

GUI_TEST(AnalyzerEditor, ClosedItKeepsNoTrackAliveAndReturnsWhereItsListWas)
{
    Studio studio;
    for (int i = 0; i < 30; ++i)
        studio.Add(nullptr);
    Channel& own = studio.channels.front();
    const Editor editor = studio.Open(own, Mode::Sonogram, {800, 450});
    ZyScrollBar& bar = editor.Find<ZyScroller>("GraphList").GetScrollBar(ZyAxis::Y);
    bar.SetScrollPosition(100);
    // Watches the last track without owning it. The editor is closed but lives on with its
    // channel, so a shared pointer left in it would keep the track alive after pop_back().
    const std::weak_ptr<ZyTrack> last = own.analyzer.GetTracks().GetTracks().back();
    own.editor->Close();
    studio.Settle();
    studio.channels.pop_back();
    EXPECT_TRUE(last.expired());

    own.editor->Open(1);
    studio.Settle();
    EXPECT_EQ(editor.GetRows("GraphList").size(), 29u);
    EXPECT_EQ(bar.GetScrollPosition(), 100);
}

GUI_TEST(AnalyzerEditor, TheHostHearsOfEveryEditOfTheUserAndOfNothingElse)
{
    struct Host : DeafHost
    {
        void ReportStateChange() override { isTold = true; }
        // Atomic, so that the report may come from another thread than the test's.
        std::atomic<bool> isTold = false;
    } host;
    Studio studio;
    Channel &channel = studio.Add(), &other = studio.Add();
    channel.plugin->SetHostAdapter(&host);
    const Editor editor = studio.Open(channel);
    const auto check = [&](const char* what, bool isEdit, const std::function<void()>& act) {
        // An edit has to change a stored state too, that of this plugin or of the other one, since
        // the list also edits other tracks. The flag is cleared after storing, so that storing
        // itself isn't counted.
        const auto state = channel.plugin->StoreState(), otherState = other.plugin->StoreState();
        host.isTold = false;
        act();
        studio.Play(500ms);
        EXPECT_EQ(host.isTold, isEdit) << what;
        EXPECT_TRUE(!isEdit || channel.plugin->StoreState() != state || other.plugin->StoreState() != otherState)
            << what;
    };
    for (const char* const button : {"Normalize", "SuperResolution", "ThickLine", "ShowArea"})
        check(button, true, [&] { studio.Click(editor.Find(button)); });
    check("View", true, [&] { studio.Choose(editor, "View", 1); });
    check("Average", true, [&] { studio.Wheel(editor.Find("Average"), {10, 10}, 1); });
    check("disabled", true, [&] { studio.Click(editor.GetGlobalDisable()); });
    check("name", true, [&] {
        studio.Click(editor.Find<ZyEdit>("Name"));
        editor.window.GetNativeWindow()->Activate();
        studio.Type("x");
    });
    check("tab", true, [&] { studio.ChooseTab(editor, Mode::Meters); });
    check("LoudnessMode", true, [&] { studio.Choose(editor, "LoudnessMode", 2); });
    for (const char* const part : {"Shown", "ThickLine"})
        check(part, true, [&] { studio.Click(editor.FindInRow("GraphList", 1, part)); });

    // From here on the user does nothing: time passes, a parameter is set from outside and a state
    // is loaded, and none of this may be reported as an edit.
    check("nothing", false, [] {});
    check("automation", false, [&] { channel.plugin->SetParameter(3, 0.7); });
    check("loading", false, [&] { channel.plugin->LoadState(other.plugin->StoreState()); });
    // The host must not be called any more while the studio is torn down.
    channel.plugin->SetHostAdapter(nullptr);
}

GUI_TEST(AnalyzerEditor, FollowsLoadedSettingsAndReturnsAsItWasLeft)
{
    Studio studio;
    Channel &own = studio.Add(), &other = studio.Add(Tone(100));
    const Editor editor = studio.Open(own, Mode::Collisions);
    // Stored with the collisions open and both tracks shown. The clicks then hide one and leave
    // for the meters, so loading has to undo both.
    const std::vector<std::byte> state = own.plugin->StoreState();
    studio.Click(editor.FindInRow("GraphList", 1, "Shown"), {6, 14});
    studio.ChooseTab(editor, Mode::Meters);

    ASSERT_TRUE(own.plugin->LoadState(state));
    studio.Play(500ms);
    own.editor->Close();
    own.editor->Open(1);
    studio.Settle();
    // 2 is the tab of the collisions. The hidden track must show again as well, with its colour at
    // 0.233, the place of its 100 Hz.
    EXPECT_EQ(editor.Find<ZyTabSet>("Tabs").GetSelection(), 2);
    EXPECT_LT(GetDistance(editor.GetPlotPixel(0.233, 0.3), studio.GetColor(other)), 15);
}

GUI_TEST(AnalyzerEditor, HiddenByTheHostItDropsItsGraphButGoesOnIntegrating)
{
    Studio studio;
    Channel &first = studio.Add(), &second = studio.Add(Zeros);
    second.analyzer.loudnessMode = ZyLoudnessMode::Integrated;
    const Editor meters = studio.Open(second, Mode::Meters), sonogram = studio.Open(first, Mode::Sonogram);
    meters.Hide();
    sonogram.Hide();
    // Both are hidden for these two seconds. The meter must have counted them, while the sonogram
    // would show about 94 rows if it had; the 200 ms after Show() make about 9.
    studio.Play(2s);
    meters.Show();
    sonogram.Show();
    studio.Play(200ms);
    EXPECT_THAT(meters.GetLoudness(), ElementsAre("17.0", "silence"));
    EXPECT_NEAR(static_cast<double>(sonogram.FindRows(oneKilohertz, studio.GetColor(first)).size()), 6, 4);
}

GUI_TEST(AnalyzerEditor, PaintsAgainWhenItWasHiddenBeforeItWasClosed)
{
    Studio studio;
    Channel& own = studio.Add();
    const Editor editor = studio.Open(own);
    // No Show() follows before the editor is closed, so opening it must itself end the hiding.
    editor.Hide();
    own.editor->Close();
    own.editor->Open(1);
    studio.Play(500ms);
    ASSERT_GT(editor.GetScreen().GetPresentedPixelCount(), 0u);
    EXPECT_NEAR(editor.GetLevel(oneKilohertz, studio.GetColor(own)), 0, 0.15);
}

GUI_TEST(AnalyzerEditor, LongNamesDifferWhereverTheyStand)
{
    Studio studio;
    // The names differ at their ends, the part that a plain cut would remove where room is short.
    for (const char* name : {"Lead vocal double left", "Lead vocal double right"})
        studio.ChangeLook(studio.Add(), [&](ZyTrackLook& look) { look.name = name; });
    const Editor editor = studio.Open(studio.channels.front(), Mode::Meters, {800, 450});
    for (const auto& [list, name] : {std::pair("GraphList", "Name"), {"Meters", "name"}})
    {
        const ZyControl &first = editor.FindInRow(list, 0, name), &second = editor.FindInRow(list, 1, name);
        bool differ = false;
        // Goes over the first control pixel by pixel, in coordinates that count from each
        // control's own corner; one difference is enough.
        for (ZyPoint point; point.x < first.GetSize().x; ++point.x)
            for (point.y = 0; point.y < first.GetSize().y; ++point.y)
                differ |= editor.GetPixel(first, point) != editor.GetPixel(second, point);
        EXPECT_TRUE(differ) << list;
    }
}

GUI_TEST(AnalyzerEditor, LoudnessGivesLongNamesRoomWhereTheWindowHasSome)
{
    Studio studio;
    Channel& channel = studio.Add();
    studio.Add();
    const Editor editor = studio.Open(channel, Mode::Meters, {1900, 900});
    const auto getWidth = [&](std::size_t row) { return editor.FindInRow("Meters", row, "name").GetSize().x; };
    const int before = getWidth(0);
    studio.ChangeLook(channel, [](ZyTrackLook& look) { look.name = "Lead vocal double left (comp 3, tuned)"; });
    studio.Play(100ms);
    auto& name = editor.FindInRow<ZyTrackName>("Meters", 0, "name");
    EXPECT_GT(getWidth(0), before);
    EXPECT_GE(getWidth(0), name.GetTextWidth());
    EXPECT_EQ(getWidth(0), getWidth(1)) << "all bars begin in line";

    const int minimal = editor.window.GetMinimalSize().x;
    // In the small window the name no longer fits, and the least width must be the same as in the
    // wide one.
    channel.editor->SetSize({800, 450});
    studio.Play(100ms);
    EXPECT_LT(getWidth(0), name.GetTextWidth());
    EXPECT_EQ(editor.window.GetMinimalSize().x, minimal);
}

GUI_TEST(AnalyzerEditor, LoudnessMetersGrowWithTheWindowUpToASensibleHeight)
{
    Studio studio;
    const Editor editor = studio.Open(studio.Add(), Mode::Meters);
    const auto getHeight = [&] { return editor.GetRows("Meters").front()->GetSize().y; };
    EXPECT_EQ(getHeight(), 44);
    // Starts at 1, as one track is there already; this loop makes it 16 and the next one 40.
    for (int count = 1; count < 16; ++count)
        studio.Add();
    studio.Play(100ms);
    const int shared = getHeight(), all = editor.GetRows("Meters").front()->GetParent()->GetSize().y;
    EXPECT_LT(shared, 44);
    // A meter takes its height and 4 pixels of gap, so heights of 40 would need 16 * 44 = 704. The
    // tolerance of 20 is for the rest that whole pixels can't share out among 16.
    EXPECT_NEAR(16 * (shared + 4), all, 20) << "they fill the window";
    for (int count = 16; count < 40; ++count)
        studio.Add();
    studio.Play(100ms);
    EXPECT_EQ(getHeight(), editor.GetRows("Meters").front()->GetMinimalSize().y) << "and scroll when they are too many";
}

GUI_TEST(AnalyzerEditor, LeavesTheLoudnessAxisRoomInTheSmallestEditor)
{
    Studio studio;
    const Editor editor = studio.Open(studio.Add(), Mode::Meters, {800, 450});
    EXPECT_EQ(editor.Find("GraphList").GetSize().x, 178);
}

// An editor that learnt of the change too early would keep the old flags until the next one.
TEST(AnalyzerEditor, LoadedShownFlagsAreThereWhenTheRevisionRises)
{
    Analyzer analyzer;
    for (int round = 0; round < 50; ++round)
    {
        // Alternates from round to round, so that a flag left over from the last load is noticed.
        const bool isShown = round % 2 != 0;
        ZyXMLItem settings;
        settings.SetAttribute("EnableDefaults", std::u16string(ZyTrackLook::nameCount, isShown ? u'1' : u'0'));
        // Read before the thread starts; read later it might be the new value already, and the
        // loop below would wait without end.
        const unsigned before = analyzer.GetTracks().GetRevision();
        // Declared after the settings it reads, and so joined before they are destroyed at the end
        // of the round.
        const std::jthread host([&] { analyzer.LoadSettings(settings); });
        // Spins without a pause, to look at the flag as soon as the revision rises, when
        // LoadSettings() may still be running.
        while (analyzer.GetTracks().GetRevision() == before)
        {}
        ASSERT_EQ(analyzer.IsShown(analyzer.GetTrack()), isShown) << round;
    }
}

GUI_TEST(AnalyzerEditor, InstancesComeAndGoOnOtherThreads)
{
    Studio studio;
    const Editor first = studio.Open(studio.Add(), Mode::Sonogram, {800, 450});
    const Editor second = studio.Open(studio.Add(), Mode::Sonogram, {800, 450});
    std::atomic<int> visits = 0;
    // A guest's channel is made, played, renamed and destroyed within one pass, while the editors
    // go on in the test's thread. ChangeLook() is static and touches no Studio, so it can be used
    // from here.
    const auto visit = [&](const std::stop_token& stop) {
        for (; !stop.stop_requested(); ++visits)
        {
            Channel channel;
            channel.signal = Tone(300);
            channel.Play(300ms);
            Studio::ChangeLook(channel, [](ZyTrackLook& look) { look.name = "Guest"; });
            channel.Play(300ms);
        }
    };
    {
        // At the end of this block both threads are asked to stop and joined, so no guest is left
        // when the rows are counted.
        const std::jthread one(visit), another(visit);
        // At least 40 rounds, and more until there were 20 visits, since the speed of the threads
        // isn't known. The tab changes after five rounds, through the four modes in turn.
        for (int round = 0; round < 40 || visits < 20; ++round)
        {
            studio.ChooseTab(second, static_cast<Mode>(round / 5 % 4));
            studio.Play(50ms);
        }
    }
    studio.Play(50ms);
    EXPECT_EQ(first.GetRows("GraphList").size(), 2u);
    EXPECT_EQ(second.GetRows("GraphList").size(), 2u);
}

GUI_TEST(AnalyzerEditor, EffectInterfaceBuildsTheViewInAControlOfItsHost)
{
    TestDesktop ui;
    auto* const instance = reinterpret_cast<ZyAnalyzerInterface*>(ZyAnalyzerInterface::Call(nullptr, 7, nullptr));
    ZyControl& parent = ui.Show<ZyControl>("parent");
    ZyPluginArguments arguments;
    // The arguments travel as numbers, so the pointer to the parent is passed as a 64-bit integer.
    arguments.entries[0] = {ZyPluginArguments::Mode::Value, reinterpret_cast<std::int64_t>(&parent)};
    const auto request = [&](int number) {
        ZyAnalyzerInterface::Call(instance, number, &arguments, ZyCreateAnalyzerView);
    };
    constexpr int destroy = 1, createEditor = 5, destroyEditor = 6, update = 106;

    request(createEditor);
    request(update);
    EXPECT_EQ(ZyFindControl<ZyEdit>(parent, "Name").GetText(), "Lead vocal");
    request(destroyEditor);
    EXPECT_TRUE(parent.GetChildren().empty());

    // This time the host deletes the children itself, without the request for it. The update and
    // the destruction that follow must cope with a view that is gone.
    request(createEditor);
    parent.DeleteChildren();
    request(update);
    request(destroy);
}

GUI_TEST(AnalyzerEditor, AVisualPresetGivesItsLookToAnotherTrack)
{
    Studio studio;
    Channel &first = studio.Add(), &second = studio.Add();
    Studio::ChangeLook(first, [](ZyTrackLook& look) {
        look = {0, "7 strings", ZyColor::FromRGB(0x123456), true, true};
    });
    ZyPresetManager& presets = first.analyzer.GetVisualPresets();
    EXPECT_EQ(presets.GetList().AddPreset(ZyXMLItem(), presets.MakePreset())->GetAttribute("name"), "7 strings");

    const Editor editor = studio.Open(second);
    studio.Click(ZyFindControl(editor.Find("Visuals"), "presetnext"));
    studio.Play(50ms);
    ZyTrackLook expected = first.analyzer.GetTrack().GetLook();
    // The preset gives the whole look but for the index of the default name: the second track
    // keeps its own, 1.
    expected.nameIndex = 1;
    EXPECT_EQ(second.analyzer.GetTrack().GetLook(), expected);
    EXPECT_EQ(editor.Find<ZyEdit>("Name").GetText(), "7 strings");
}

GUI_TEST(AnalyzerEditor, ATrackIsCalledWhatItsNameFieldShows)
{
    Studio studio;
    Channel& own = studio.Add();
    const Editor editor = studio.Open(own);
    auto& edit = editor.Find<ZyEdit>("Name");
    edit.SelectAll();
    // Twice as long as allowed, so the field must cut it, and the track must get the cut text and
    // not the pasted one.
    ZyClipboard::SetText(std::string(2 * ZyTrackLook::longestName, 'x'));
    edit.Paste();
    studio.Play(50ms);
    EXPECT_EQ(edit.GetText().GetLength(), ZyTrackLook::longestName);
    EXPECT_EQ(own.analyzer.GetTrack().GetLook().name, edit.GetText());
}

GUI_TEST(AnalyzerEditor, EveryStopOfTheKeyboardIsSeen)
{
    Studio studio;
    studio.Add({});
    studio.Add({});
    for (const Mode mode : {Mode::Spectrum, Mode::Sonogram, Mode::Collisions, Mode::Meters})
    {
        const Editor editor = studio.Open(studio.channels.front(), mode);
        editor.window.GetNativeWindow()->Activate();
        std::set<const ZyControl*> passed;
        studio.Key(ZyKeyTab);
        // Follows the Tab key until a control comes up a second time, which insert() reports, so
        // the number of stops needn't be known.
        for (const ZyControl* stop = editor.window.GetFocusControl(); passed.insert(stop).second;
             stop = editor.window.GetFocusControl())
        {
            const ZyRect bounds = stop->GetBounds();
            EXPECT_EQ(stop->GetVisibleRect(), bounds) << stop->GetName().ToUTF8();
            // Two pictures of one control, with the focus and after Tab has moved it on. More than
            // 20 pixels must differ by more than 40, so a faint change or a few dots don't pass.
            const Snapshot focused(*stop);
            studio.Key(ZyKeyTab);
            const Snapshot left(*stop);
            int changes = 0;
            for (int y = 0; y <= bounds.y2; ++y)
                for (int x = 0; x <= bounds.x2; ++x)
                    changes += GetDistance(focused(x, y), left(x, y)) > 40;
            EXPECT_GT(changes, 20) << stop->GetName().ToUTF8();
        }
        // Guards the loop itself, which would pass with few checks if the focus ran in a small
        // circle.
        EXPECT_GT(passed.size(), 20u);
        EXPECT_TRUE(passed.contains(&FindCaptionButton(editor.window, "settings")));
    }
}
