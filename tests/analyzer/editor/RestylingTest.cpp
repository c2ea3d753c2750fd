// The user colours tracks and restyles the product, with two editors open.

#include "analyzer/editor/Channel.h"
#include "colors/ZyColorButton.h"
#include "core/text/ZyFormatter.h"
#include "dialogs/ZyEditTextDialog.h"
#include "dialogs/ZyFileDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "dialogs/ZyNoteWindow.h"
#include "dialogs/ZyProgressWindow.h"
#include "dialogs/ZyViewerWindow.h"
#include "drawing/ZyTextLayouter.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyFindControl.h"
#include "gui/lists/ZyMenu.h"
#include "gui/lists/ZyTabSet.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/style/ZyTexturedStyle.h"
#include "gui/values/ZyKnob.h"
#include "gui/values/ZyTracker.h"
#include "plugin/ZyAudioPluginAdapter.h"
#include "plugin/ZyPluginSettings.h"
#include "support/DeafHost.h"
#include "support/FindCaptionButton.h"
#include "support/Snapshot.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"

#include <gmock/gmock.h>

#include <set>
#include <thread>

namespace
{
// Opens two plug-in instances on a desktop in memory, changes track colours, main colours and size
// factors in one of them and checks what both show. The style belongs to the whole process, so a
// change made through one editor has to reach the other, and TwoEditors resets it at the end.
// Modal dialogs are driven by handlers that are registered before the click that opens them;
// nested handlers keep several dialogs open at once. The helpers in front of the tests measure
// painted pixels and the rectangles of controls. This colour is the one that EnterRed types.
constexpr ZyColor red = ZyColor::FromRGB(0xFF0000);

/// A channel with its editor open, in a host that gives the editor any size.
struct OpenChannel final : Channel, DeafHost
{
    explicit OpenChannel(ZySize size) : window(OpenEditor(size)) { plugin->SetHostAdapter(this); }
    // The plug-in lives in the base Channel, which is destroyed after this object's own part and
    // after DeafHost. Without the reset it would still point to a host that is gone while its
    // editor is being torn down.
    ~OpenChannel() { plugin->SetHostAdapter(nullptr); }

    void ChangeEditorSize(ZyHostSize size) override
    {
        // Posted, so the caller gets control back before the size changes. Tests therefore settle
        // or tick before they read the new size.
        ZyGuiThread::Post([this, size] { editor->SetSize(size); });
    }

    const ZyMemoryDesktop::Window& GetScreen() const
    {
        return static_cast<ZyMemoryDesktop::Window&>(*window.GetNativeWindow());
    }
    ZySize GetSize() const { return {GetScreen().GetBounds().width, GetScreen().GetBounds().height}; }
    /// Of the window's border, as it is on the screen.
    std::uint32_t GetGround() const
    {
        // Row 100, column 3: in a window 1280 pixels wide that is index 128003. The window has to
        // be more than 100 rows high, or at() throws.
        return GetScreen().GetPixels().at(static_cast<std::size_t>(100 * GetSize().x + 3));
    }
    ZyColor GetColor() const { return analyzer.GetTrack().GetLook().color; }

    ZyWindow& window;
};

struct TwoEditors : TestDesktop
{
    TwoEditors() { Tick(); }
    // The body of a destructor runs before the members are destroyed, so the style is replaced
    // while the editors still exist.
    ~TwoEditors() { ForgetStyle(); }

    void Tick() const
    {
        Advance(50ms);
        Settle();
    }

    /// As the end of the process does.
    static void ForgetStyle()
    {
        ZyWindowSystem::Get().SetDefaultStyle(std::make_unique<ZyStyle>());
        Settle();
    }

    void Enlarge(double factor) const
    {
        ZyStartStyle().SetSettings({ZyStartStyle().GetSettings().mainColors, {factor, factor}});
        Tick();
    }

    static void OpenStyleWindow(const OpenChannel& channel) { ChooseInMenu(channel, 2); }

    // Works on the menu directly instead of with the mouse. The menu has to be the newest window,
    // or the cast throws. The choice is posted and the menu closed before Settle carries it out.
    // If the choice opens a modal dialog, that Settle lasts until the dialog is closed, so its
    // handler must be registered before this call.
    static void ChooseInMenu(const OpenChannel& channel, int row)
    {
        FindCaptionButton(channel.window, "settings").Click();
        Settle();
        auto& menu = dynamic_cast<ZyMenu&>(*ZyWindowSystem::Get().GetWindows().back());
        menu.GetItem(row).OnNotify.Post({&menu});
        menu.Close();
        // A handler that runs in here may delete the channel, so nothing after this line may use
        // it.
        Settle();
    }

    static void SetSizeFactors(ZyWindow& styleWindow, ZyPointF factors)
    {
        // The trackers run from 0 to 1 for factors from 0.8 to 2: 0.8 gives 0, 1.4 gives 0.5 and 2
        // gives 1.
        ZyFindControl<ZyTracker>(styleWindow, "resizex").SetNormalizedValue((factors.x - 0.8) / 1.2);
        ZyFindControl<ZyTracker>(styleWindow, "resizey").SetNormalizedValue((factors.y - 0.8) / 1.2);
        Settle();
    }

    // Needs an open colour editor that takes the keys. Enter applies the text but the dialog stays
    // open, so the handler still has to end it.
    void EnterRed() const
    {
        Type("FF0000");
        Key(ZyKeyEnter);
        Tick();
    }

    // Declared before the channels, so the temporary settings are in place when the editors open
    // and last until both are gone.
    TemporarySettings settings;
    OpenChannel first{{1280, 720}};
    std::unique_ptr<OpenChannel> second = std::make_unique<OpenChannel>(ZySize{800, 450});
};

/// The names of the controls whose content or caption needs more room than it has.
void FindCutTexts(ZyControl& control, std::vector<std::string>& names)
{
    if (!control.IsShowing())
        return;
    const ZyRect& room = control.GetClientRect();
    const bool scrolls = !control.GetWindow()->GetContentView().IsEmpty(); // What the user can bring into view.
    if (!scrolls && control.GetVisibleRect() != control.GetBounds())
        names.push_back("part of " + control.GetQualifiedName(30).ToUTF8());
    const int emptyAtEnd = control.GetStyle().GetMetric(ZyStyleMetric::XBorderInContent);
    // The second condition finds a knob whose inner room reaches past its own edge. The empty
    // border at the end may do so, as it holds no text: with a border of 4 and an edge at 100,
    // room up to 104 passes and 105 is reported.
    if (dynamic_cast<ZyKnob*>(&control) &&
        (control.ComputeMinimalSize().x > room.GetWidth() || room.x2 - emptyAtEnd > control.GetBounds().x2))
        names.push_back("label of " + control.GetQualifiedName(30).ToUTF8());
    if (const auto* graph = dynamic_cast<ZyGraphEditor*>(&control))
        if (const int margin = graph->GetPlotRect().x1 - room.x1;
            ZyTextLayouter::MeasureText(control.GetStyle().GetStdFont(ZyStdFont::Small), "-60 dB").x > margin)
            names.push_back("axis of " + control.GetQualifiedName(30).ToUTF8());
    if (const auto* shows = dynamic_cast<ZyControlContent*>(&control); shows && !shows->GetContent().IsEmpty())
        if (const ZySize need = shows->GetContent().Measure(control.GetDrawStyle(), room.GetWidth());
            need.x > room.GetWidth() || need.y > room.GetHeight())
            names.push_back(control.GetQualifiedName(30).ToUTF8());
    if (control.GetStyle().GetCaptionHeight(control) > 0)
    {
        const ZyControl* buttons = control.GetCaptionPanel();
        // With a caption panel the caption has just the width of that panel's layout rectangle,
        // otherwise the width of the control.
        const int free = buttons ? buttons->GetLayoutRect().GetWidth() : control.GetSize().x;
        const ZyStdFont font = control.IsWindow() ? ZyStdFont::Large1 : ZyStdFont::Bold;
        if (control.GetCaptionContent().SetFont(font).SetBorders({0, 0}).ComputeSize(control.GetDrawStyle()).x > free)
            names.push_back("caption of " + control.GetQualifiedName(30).ToUTF8());
    }
    for (const auto& child : control.GetChildren())
        FindCutTexts(*child, names);
}

/// What a control that shows a number has painted.
struct NumberInk
{
    // Takes the corner pixel as the background and counts a pixel as ink if its red is more than
    // 60 above that, so it needs light text on a darker ground. Columns are scanned from the
    // bottom up, so the last hit leaves the topmost ink in tops; a column without ink keeps the
    // height of the control.
    explicit NumberInk(const ZyControl& control)
    {
        const Snapshot picture(control);
        const ZySize size = control.GetSize();
        std::vector<int> tops(static_cast<std::size_t>(size.x), size.y);
        for (int x = 0; x < size.x; ++x)
            for (int y = size.y - 1; y >= 0; --y)
                if (picture(x, y).red > picture(0, 0).red + 60)
                {
                    area = ZyUnite(area, {x, y, x, y});
                    tops[static_cast<std::size_t>(x)] = y;
                }
        // A column belongs to the point if its ink stays within the lowest quarter of the number.
        // With ink down to row 50 and a height of 40 the limit is row 40: a column that starts at
        // 45 counts, a digit's at 20 doesn't, nor does a minus sign at mid-height.
        const auto isPoint = [&](int top) { return top < size.y && top > area.y2 - area.GetHeight() / 4; };
        // Without such a column this is the width of the control.
        point = static_cast<int>(std::ranges::find_if(tops, isPoint) - tops.begin());
    }

    ZyRect area;
    int point; ///< The column where the decimal point begins.
};

/// Whether the text reaches neither the end of the knob nor its beginning, where it would be cut.
bool ShowsAllOfItsText(ZyKnob& knob)
{
    // Compares a picture with the text to one without it, so the knob's own frame and ground
    // cancel out. Text that touches the first or last column makes the two differ there. The text
    // is put back before the comparison, and a knob that paints no text at all fails too.
    const Snapshot shown(knob);
    const ZyString text = knob.GetContent().GetText();
    knob.SetContentText("");
    const Snapshot blank(knob);
    knob.SetContentText(text);
    const ZySize size = knob.GetSize();
    for (const int column : {0, size.x - 1})
        for (int row = 0; row < size.y; ++row)
            if (shown(column, row) != blank(column, row))
                return false;
    return !(shown == blank);
}

/// Returns how many.
int ExpectAllKnobsInView(ZyControl& control)
{
    auto* const knob = dynamic_cast<ZyKnob*>(&control);
    if (knob)
    {
        EXPECT_EQ(knob->GetVisibleRect(), knob->GetBounds()) << knob->GetName().ToUTF8();
        EXPECT_TRUE(ShowsAllOfItsText(*knob)) << knob->GetName().ToUTF8();
    }
    int count = knob != nullptr;
    for (const auto& child : control.GetChildren())
        count += ExpectAllKnobsInView(*child);
    return count;
}

void ListPlaces(const ZyControl& control, std::vector<std::string>& places)
{
    if (!control.IsShowing())
        return;
    const ZyRect rect = ZyMove(control.GetBounds(), control.GetWindowPosition());
    // Kept as text, so that a failed comparison names the control and shows where it was placed.
    places.push_back(
        ZyFormat("{0}: {1} {2} {3} {4}", control.GetQualifiedName(30), rect.x1, rect.y1, rect.x2, rect.y2).ToUTF8());
    for (const auto& child : control.GetChildren())
        ListPlaces(*child, places);
}
} // namespace

// The colour dialog is opened from the track list of the second editor but edits the track of the
// first. The preview has to arrive in that track and in its own panel while the dialog is open,
// and Cancel has to take it back.
GUI_TEST(Restyling, TrackFollowsTheColorEditorUntilItIsCancelled)
{
    TwoEditors ui;
    const ZyColor before = ui.first.GetColor();
    auto& inOwnPanel = ZyFindControl<ZyColorButton>(ZyFindControl(ui.first.window, "Visuals"), "Color");
    ui.WhenModal([&](ZyWindow& dialog) {
        ui.EnterRed();
        EXPECT_EQ(ui.first.GetColor(), red);
        EXPECT_EQ(inOwnPanel.GetColor(), red);
        ui.Click(ZyFindControl(dialog, "buttoncancel"));
    });
    ui.Click(ZyFindControl(ZyFindControl(ui.second->window, "GraphList"), "Color"));
    EXPECT_EQ(ui.first.GetColor(), before);
}

GUI_TEST(Restyling, ShowsInBothEditorsAndCancelRestoresThem)
{
    TwoEditors ui;
    const std::uint32_t ground = ui.first.GetGround();
    ui.WhenModal([&](ZyWindow& styleWindow) {
        ui.WhenModal([&](ZyWindow& dialog) {
            ui.EnterRed();
            EXPECT_NE(ui.first.GetGround(), ground);
            EXPECT_EQ(ui.second->GetGround(), ui.first.GetGround());
            ui.Click(ZyFindControl(dialog, "buttonok"));
        });
        ui.Click(ZyFindControl(styleWindow, "maincoloreditor0"));
        ui.SetSizeFactors(styleWindow, {2, 2});
        // Both editors end at twice 800 by 450, although the first one started at 1280 by 720.
        // Cancel then has to bring back two different sizes.
        EXPECT_EQ(ui.first.GetSize(), (ZySize{1600, 900}));
        EXPECT_EQ(ui.second->GetSize(), (ZySize{1600, 900}));
        ZyFindControl<ZyButton>(styleWindow, "cancel").Click();
    });
    ui.OpenStyleWindow(*ui.second);
    ui.Tick();
    EXPECT_EQ(ui.first.GetSize(), (ZySize{1280, 720}));
    EXPECT_EQ(ui.second->GetSize(), (ZySize{800, 450}));
    EXPECT_EQ(ui.first.GetGround(), ground);
}

GUI_TEST(Restyling, OkSurvivesARestart)
{
    TwoEditors ui;
    ui.WhenModal([&](ZyWindow& styleWindow) {
        ZyFindControl<ZyColorButton>(styleWindow, "maincoloreditor3").SetColor(red);
        ui.SetSizeFactors(styleWindow, {0.8, 0.8});
        ui.OpenStyleWindow(ui.first); // Finds the one that is open.
        ui.Click(ZyFindControl(styleWindow, "ok"));
    });
    ui.OpenStyleWindow(*ui.second);
    // Stands in for the restart: the style in memory is dropped, so the values below have to come
    // from what OK has saved.
    ui.ForgetStyle();
    EXPECT_EQ(ZyStartStyle().GetSettings().mainColors[3], red);
    EXPECT_EQ(ZyStartStyle().Scale({100, 100}), (ZySize{80, 80}));
    ui.Settle();
}

GUI_TEST(Restyling, CutsNoTextOffAtAnySize)
{
    for (const ZyPointF factors : {ZyPointF{0.8, 0.8}, {1, 1}, {2, 2}, {2, 0.8}, {0.8, 2}, {1, 2}})
    {
        TwoEditors ui;
        ui.ChooseInMenu(ui.first, 0); // The windows for the settings and for MIDI.
        ui.ChooseInMenu(ui.first, 1);
        std::vector<std::string> cut;
        // The dialogs are nested so that the editors, the settings windows, the style window and
        // the colour editor are open together when the loop looks for cut texts. The factors are
        // set first, so the colour editor already opens in the new size.
        ui.WhenModal([&](ZyWindow& styleWindow) {
            ui.SetSizeFactors(styleWindow, factors);
            ui.WhenModal([&](ZyWindow& dialog) {
                for (ZyWindow* window : ZyWindowSystem::GetWindows())
                    FindCutTexts(*window, cut);
                dialog.Close();
            });
            ZyFindControl<ZyButton>(styleWindow, "maincoloreditor0").Click();
            styleWindow.Close();
        });
        ui.OpenStyleWindow(*ui.second);
        EXPECT_THAT(cut, testing::IsEmpty()) << factors.x << " by " << factors.y;
    }
}

GUI_TEST(Restyling, KeepsTheNumbersOfTheLoudnessWholeAndTheirPointsInLine)
{
    for (const ZyPointF factors : {ZyPointF{0.8, 0.8}, {1, 1}, {1.5, 1.5}, {2, 2}, {2, 0.8}, {0.8, 2}})
    {
        TwoEditors ui;
        ZyStartStyle().SetSettings({ZyStartStyle().GetSettings().mainColors, factors});
        ui.Tick();
        ZyFindControl<ZyTabSet>(ui.first.window, "Tabs").SetSelection(3, ZyNotify::Yes);
        ui.Tick();
        auto& number = ZyFindControl<ZyControlContent>(ZyFindControl(ui.first.window, "Meters"), "text");
        const int ascent = number.GetStyle().GetStdFont(ZyStdFont::Large3).GetAscent();
        std::set<int> points;
        for (const char* text : {"silence", "-100.3", "-11.1", "17.0", "-4.4", "0.8"})
        {
            number.SetContentText(text);
            const NumberInk ink(number);
            EXPECT_GT(ink.area.GetHeight(), ascent * 2 / 3) << "read from across the room";
            // Ink in the first column or row, or in the last row, could be the rest of a cut
            // digit, so a free pixel is demanded there.
            EXPECT_GT(ink.area.x1, 0) << text << " at " << factors.x << " by " << factors.y;
            EXPECT_GT(ink.area.y1, 0) << text << " at " << factors.x << " by " << factors.y;
            EXPECT_LT(ink.area.y2, number.GetSize().y - 1) << text << " at " << factors.x << " by " << factors.y;
            if (text != std::string("silence"))
                points.insert(ink.point);
        }
        // The set holds the column of the point for each number. One entry means that "-100.3" and
        // "0.8" have it in the same place, so the display doesn't jump as the level changes.
        EXPECT_EQ(points.size(), 1u) << factors.x << " by " << factors.y;
    }
}

GUI_TEST(Restyling, SetsTheNumbersOfEightTracksAsLargeAsTheirRowsAllowAndAllAlike)
{
    TwoEditors ui;
    // Six channels without editors and the two of the fixture make eight tracks.
    const std::vector<Channel> others(6);
    for (const double factor : {0.8, 1.0, 2.0})
    {
        ZyStartStyle().SetSettings({ZyStartStyle().GetSettings().mainColors, {factor, factor}});
        ui.Tick();
        ZySize size = factor > 1 ? ZySize{1600, 900} : ZySize{800, 450};
        ui.second = std::make_unique<OpenChannel>(size);
        ui.Tick();
        ZyFindControl<ZyTabSet>(ui.second->window, "Tabs").SetSelection(3, ZyNotify::Yes);
        std::vector<int> heights; // Of the numbers, from the usual editor down to the one in which they must scroll.
        // Lowers the editor by 5 pixels at a time until a row no longer fits. The height at which
        // that happens isn't recorded, so the last entry belongs to the smallest editor tried that
        // still shows all rows.
        for (bool isInView = true; isInView; size.y -= 5)
        {
            ui.second->editor->SetSize({size.x, size.y});
            ui.Tick();
            std::set<int> inColumn;
            for (const auto& row : ZyFindControl(ZyFindControl(ui.second->window, "Meters"), "Tracks").GetChildren())
            {
                auto& number = ZyFindControl<ZyControlContent>(*row, "text");
                // The longest of the numbers, set in the rows alike, so that differing heights
                // can't come from differing texts.
                number.SetContentText("-100.3");
                isInView &= row->GetVisibleRect() == row->GetBounds();
                if (!isInView)
                    break;
                const NumberInk ink(number);
                EXPECT_TRUE(ink.area.x1 > 0 && ink.area.y1 > 0) << factor;
                inColumn.insert(ink.area.GetHeight());
            }
            EXPECT_TRUE(!isInView || inColumn.size() == 1) << factor << ' ' << size.y;
            if (isInView)
                heights.push_back(*inColumn.begin());
        }
        ASSERT_FALSE(heights.empty()) << factor;
        EXPECT_GT(heights.front(), 14 * factor) << "they are read from across the room";
        // Just before the list must scroll, the digits are down to about 12 pixels times the
        // factor: 23 to 25 at factor 2, and 9 or 10 at 0.8.
        EXPECT_NEAR(heights.back(), 12 * factor, 1) << factor;
    }
}

GUI_TEST(Restyling, KeepsAllKnobsAndTheToolBarInViewOnSmallScreens)
{
    const struct
    {
        ZySize screen;
        double factor;
        bool isBroken; ///< The tool bar, into two rows.
    } cases[] = {{{1366, 768}, 2, false},
                 {{1024, 768}, 1.5, false},
                 {{800, 600}, 1.25, false},
                 {{1024, 768}, 2, true},
                 {{1024, 768}, 1.75, true}};
    for (const auto& [screen, factor, isBroken] : cases)
    {
        const TwoEditors ui;
        ui.Enlarge(factor);
        ui.first.editor->SetSize({screen.x - 32, screen.y - 96});
        EXPECT_EQ(ExpectAllKnobsInView(ui.first.window), 7) << screen.x << " at " << factor;
        std::set<int> rows;
        for (const char* name : {"Pause", "Normalize", "SuperResolution", "View"})
        {
            const ZyControl& control = ZyFindControl(ui.first.window, name);
            rows.insert(control.GetPosition().y);
            EXPECT_EQ(control.GetVisibleRect(), control.GetBounds()) << name << ": " << screen.x << " at " << factor;
            EXPECT_GE(control.GetSize().x, control.GetReadableWidth()) << name << ": " << screen.x << " at " << factor;
        }
        // What counts is the width of the editor divided by the factor. 1366 less 32 at factor 2
        // leaves 667, and the next two cases 661 and 614, enough for one row; the last two leave
        // 496 and 567, and the bar breaks.
        EXPECT_EQ(rows.size(), isBroken ? 2 : 1) << screen.x << " at " << factor;
    }
}

GUI_TEST(Restyling, LeavesAWholeRowOfTheTrackListOnSmallScreens)
{
    for (const ZyEditorMode mode : {ZyEditorMode::Sliders, ZyEditorMode::Knobs, ZyEditorMode::Buttons})
    {
        TwoEditors ui;
        ui.Enlarge(2);
        ZyPluginSettings::SetEditorMode(mode);
        // Built anew after the mode is set, so that the editor opens in that mode. The references
        // below point into this window, which is resized but not replaced until the next mode.
        ui.second = std::make_unique<OpenChannel>(ZySize{1600, 900});
        const ZyControl& row = ZyFindControl(ZyFindControl(ui.second->window, "GraphList"), "Track");
        const ZyControl& fill = ZyFindControl(ZyFindControl(ui.second->window, "Visuals"), "ShowArea");
        int left = 0;
        for (const ZySize screen : {ZySize{1024, 768}, {1280, 720}, {800, 600}})
        {
            // The screens start at 5000, 10000 and 15000, so they don't overlap and the window
            // lies on one of them at a time.
            ui.desktop->AddScreen({left += 5000, 0, screen.x, screen.y});
            ui.second->window.SetPosition({left, 0});
            ui.second->editor->SetSize({screen.x - 32, screen.y - 96});
            ui.second->window.MeasureAgain();
            EXPECT_EQ(row.GetVisibleRect(), row.GetBounds()) << screen.x;
            EXPECT_FALSE(fill.IsShowing()) << screen.x << ": no part of it either";
        }
        // With the room back, the control has to return: it was hidden for lack of space, not
        // removed.
        ui.second->editor->SetSize({1600, 900});
        EXPECT_TRUE(fill.IsShowing());
        EXPECT_EQ(fill.GetVisibleRect(), fill.GetBounds());
    }
}

GUI_TEST(Restyling, PlacesAllControlsAsAFreshEditorDoes)
{
    TwoEditors ui;
    for (const double factor : {2.0, 0.8, 1.0})
    {
        ui.Enlarge(factor);
        std::vector<std::string> restyled, fresh;
        ListPlaces(ui.second->window, restyled);
        // The fresh editor takes over the size of the restyled one, so that differences can come
        // from the restyling alone. It then stays as the second editor and is itself restyled by
        // the next factor.
        ui.second = std::make_unique<OpenChannel>(ui.second->GetSize());
        ui.Tick();
        ListPlaces(ui.second->window, fresh);
        EXPECT_THAT(restyled, testing::ElementsAreArray(fresh)) << factor;
    }
}

GUI_TEST(Restyling, DeletingTheInstanceCancelsItsDialogs)
{
    TwoEditors ui;
    const ZyStyleSettings before = ZyStartStyle().GetSettings();
    ui.WhenModal([&](ZyWindow& styleWindow) {
        ui.WhenModal([&](ZyWindow&) {
            ui.EnterRed();
            // Deletes the instance from inside the inner handler, while the style window and the
            // colour editor are both open. The calls that opened them have to return as if
            // cancelled, with the typed red taken back.
            ui.second.reset();
        });
        ui.Click(ZyFindControl(styleWindow, "maincoloreditor1"));
    });
    ui.OpenStyleWindow(*ui.second);
    EXPECT_EQ(ZyStartStyle().GetSettings(), before);

    ui.second = std::make_unique<OpenChannel>(ZySize{800, 450});
    ui.Tick();
    const ZyColor color = ui.first.GetColor();
    ui.WhenModal([&](ZyWindow&) {
        ui.EnterRed();
        ui.second.reset();
    });
    // The colour editor belongs to the second instance but edits the track of the first, which
    // lives on and must get its old colour back.
    ui.Click(ZyFindControl(ZyFindControl(ui.second->window, "GraphList"), "Color"));
    EXPECT_EQ(ui.first.GetColor(), color);
}

GUI_TEST(Dialogs, EndWithoutAnAnswerWhenTheirInstanceIsDeleted)
{
    TwoEditors ui;
    const TemporaryFolder folder;
    const ZyFileRequest request{"Files", true, "Files", {{"Waves", {"wav"}}, {"All", {}}}, folder.GetPath().string()};
    const auto work = [](ZyProgress& progress) {
        // Has no end of its own. The loop can be left just by an exception from CheckCancelled, so
        // Run returns here only if deleting the instance cancels the work.
        for (;; std::this_thread::yield())
            progress.CheckCancelled();
    };
    // Each entry asks in its own way and returns true just for a real answer, so one loop can test
    // them alike.
    const std::function<bool(ZyControl*)> dialogs[] = {
        [](ZyControl* owner) { return ZyMessageDialogWindow::ShowQuestion("Sure?", owner); },
        [](ZyControl* owner) { return ZyEditTextDialog::AskForText({}, owner).has_value(); },
        [](ZyControl* owner) { return ZyNoteWindow("note", "Subject", {}).ShowModal(owner) == ZyModalValue::Ok; },
        [](ZyControl* owner) { return ZyViewerWindow("viewer", "Text").ShowModal(owner) == ZyModalValue::Ok; },
        [&](ZyControl* owner) { return ZyProgressWindow({}).Run(owner, work); },
        [&](ZyControl* owner) { return ZyFileDialog::AskForPath(request, owner).has_value(); }};
    for (const auto& ask : dialogs)
    {
        ui.WhenModal([&](ZyWindow& dialog) {
            if (dynamic_cast<ZyFileDialog*>(&dialog))
                ui.Click(ZyFindControl(dialog, "filter"));
            ui.second.reset();
        });
        // The owner is in the second editor, which the handler deletes before the question
        // returns. The lines below build a new one for the next dialog.
        EXPECT_FALSE(ask(&ZyFindControl(ui.second->window, "GraphList")));
        ui.second = std::make_unique<OpenChannel>(ZySize{800, 450});
        ui.Tick();
    }
}
