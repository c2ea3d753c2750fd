#include "core/ZyException.h"
#include "dialogs/ZyFileDialog.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZySelector.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "io/ZyXMLItem.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"
#include "modulation/editor/ZyStepSequencerEditor.h"
#include "presets/PresetHome.h"
#include "support/ComesTrue.h"
#include "support/DoubledStyle.h"
#include "support/ErrorReports.h"
#include "support/FindCaptionButton.h"
#include "support/GuiTest.h"
#include "support/Snapshot.h"
#include "support/TemporaryFolder.h"
#include "support/TestData.h"
#include "support/TestDesktop.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

#include <map>
#include <random>
#include <set>

using enum ZyEnvelope::Flag;
using enum ZyEnvelope::PointType;
using testing::Contains;
using testing::DoubleNear;
using testing::ElementsAre;
using testing::ElementsAreArray;
using testing::IsSupersetOf;
using testing::Not;
using testing::Pointwise;

namespace
{
constexpr double pixel = 0.01; ///< More than one of them is in a graph.

/// An envelope in its editor. Places are values.
struct Edited : TestDesktop
{
    explicit Edited(std::vector<ZyEnvelope::Point> first)
        : envelope(std::make_shared<ZyEnvelope>(ZyEnvelope{.points = std::move(first)}))
    {
        window.PaintNow();
        control.OnNotify.Connect(control, [this] { ++changes; });
    }

    ZyPoint At(double x, double y) const
    {
        const ZyPointF place = graph.GetMapping(editor).ToPixel({x, y});
        return {ZyRoundPixel(place.x), ZyRoundPixel(place.y)};
    }

    void Pull(ZyPoint from, ZyPoint to) const { Drag(editor, from, to); }

    void UseMenu(ZyPoint place, std::vector<const char*> names)
    {
        WhenModal([this, names](ZyWindow& menu) {
            title = menu.GetCaption();
            for (const char* name : names)
                Click(ZyFindControl(menu, name));
            menu.Close();
        });
        Click(editor, place, ZyMouseButton::Right);
    }

    std::vector<double> Get(double ZyEnvelope::Point::*member) const
    {
        std::vector<double> values;
        for (const ZyEnvelope::Point& point : points)
            values.push_back(point.*member);
        return values;
    }
    std::vector<double> GetXs() const { return Get(&ZyEnvelope::Point::x); }
    std::vector<double> GetYs() const { return Get(&ZyEnvelope::Point::y); }

    std::shared_ptr<ZyEnvelope> envelope;
    std::vector<ZyEnvelope::Point>& points = envelope->points;
    ZyEnvelopeEditorControl& control = Show<ZyEnvelopeEditorControl>("envelope", envelope);
    ZyEnvelopeGraph& graph = control.GetGraph();
    ZyGraphEditor& editor = *graph.GetEditor();
    int changes = 0;
    ZyString title;
};

auto AreNear(std::vector<double> values, double tolerance = pixel) { return Pointwise(DoubleNear(tolerance), values); }

std::string MakeNote(const TemporaryFolder& folder)
{
    const std::string file = folder.GetPath() / "note.wav";
    EXPECT_EQ(std::system(("sox -n -r 44100 -b 16 " + file + " synth 1 sawtooth 220").c_str()), 0);
    return file;
}

auto ChooseNote(const TemporaryFolder& folder)
{
    return [&folder](ZyWindow& opened) {
        auto& dialog = dynamic_cast<ZyFileDialog&>(opened);
        dialog.GoToFolder(folder.GetPath().string());
        dialog.SetFileName("note.wav");
        dialog.Close(ZyModalValue::Ok);
    };
}
} // namespace

GUI_TEST(EnvelopeGraph, APointStopsAtItsNeighboursAndInsideTheRange)
{
    Edited ui({{0.2, 0.2}, {0.5, 0.5}, {0.8, 0.2}});
    ui.Pull(ui.At(0.5, 0.5), ui.At(0.05, 1.3));
    EXPECT_THAT(ui.GetXs(), AreNear({0.2, 0.2 + 1e-10, 0.8}, 1e-13));
    EXPECT_THAT(ui.GetYs(), ElementsAre(0.2, 1, 0.2));
    ui.Pull(ui.At(0.8, 0.2), ui.At(1.2, 0.2));
    EXPECT_THAT(ui.GetXs(), AreNear({0.2, 0.2, 1}, 1e-9));
    EXPECT_EQ(ui.changes, 2);

    ui.Hold(ZySystemEvent::Shift);
    ui.Pull(ui.At(0.2, 0.2), ui.At(0.2, 0.2) - ZyPoint{10, 20});
    EXPECT_NEAR(ui.points[0].x, 0.199, 1e-9);
    EXPECT_NEAR(ui.points[0].y, 0.202, 1e-9);
}

GUI_TEST(EnvelopeGraph, ASelectionMovesTogetherButForWhatIsLocked)
{
    Edited ui({{0.1, 0.3}, {0.3, 0.4}, {0.6, 0.3, Locked}, {0.9, 0.3}});
    ui.Pull(ui.At(0.02, 0.9), ui.At(0.4, 0.1));
    EXPECT_THAT(ui.graph.GetSelection(), ElementsAre(0, 1));
    ui.Hold(ZySystemEvent::Shift);
    ui.Pull(ui.At(0.7, 0.9), ui.At(0.5, 0.1));
    ui.Hold(0);
    EXPECT_THAT(ui.graph.GetSelection(), ElementsAre(0, 1, 2));
    EXPECT_EQ(ui.changes, 0);

    ui.Pull(ui.At(0.1, 0.3), ui.At(0.8, 0.5));
    EXPECT_THAT(ui.GetXs(), AreNear({0.4, 0.6, 0.6, 0.9}));
    EXPECT_THAT(ui.GetYs(), AreNear({0.5, 0.6, 0.3, 0.3}));

    ui.points[3].Set(FixedY, true);
    ui.Key('A', ZySystemEvent::Control);
    ui.Key(ZyKeyDelete);
    EXPECT_THAT(ui.GetXs(), ElementsAre(0.9));
}

GUI_TEST(EnvelopeGraph, ASelectionKeepsItsShapeAtTheEdgesOfTheRange)
{
    Edited ui({{0.2, 0.3, Selected}, {0.4, 0.5, Selected}, {0.6, 0.2, Selected}, {0.8, 0.9, Selected | Locked}});
    for (const auto& [height, heights] : {std::pair(1.5, std::vector{0.8, 1.0, 0.7, 0.9}), {-0.5, {0.1, 0.3, 0, 0.9}}})
    {
        ui.Pull(ui.At(0.2, ui.points[0].y), ui.At(0.2, height));
        EXPECT_THAT(ui.GetYs(), AreNear(heights, 1e-9));
    }
}

GUI_TEST(EnvelopeGraph, ALineGetsItsShapeBackWhereverTheMouseWas)
{
    for (const std::uint8_t flags : {0, +FixedY})
    {
        Edited ui({{0.2, 0.9}, {0.8, 0.5, flags}});
        const ZyPoint grip = ui.At(0.3, ui.envelope->GetValueAt(0.3));
        ui.Move(ui.editor, grip);
        ui.Press();
        for (const double edge : {1, 0})
        {
            for (const double x : {0.3, 0.4, 0.5})
                ui.Move(ui.editor, ui.At(x, 3 * edge - 1));
            EXPECT_THAT(ui.GetYs(), AreNear({edge, flags ? 0.5 : edge}));
            ui.Move(ui.editor, grip);
            EXPECT_THAT(ui.GetYs(), AreNear({0.9, 0.5}));
        }
        ui.Move(ui.editor, ui.At(0.3, 0.9));
        EXPECT_NEAR(ui.envelope->GetValueAt(0.3), 0.9, pixel) << "also with one end at the edge";
        ui.Release();
    }
}

GUI_TEST(EnvelopeGraph, ALineWithAFixedEndGetsItsShapeBackWhateverItsCurve)
{
    for (int type = 0; type < ZyEnvelope::pointTypeCount; ++type)
        for (const double x : {0.35, 0.5, 0.7})
        {
            Edited ui({{.x = 0.2, .y = 0.6, .cx = 0.3, .c = 0.6, .type = static_cast<ZyEnvelope::PointType>(type)},
                       {0.8, 0.4, FixedY}});
            const ZyPoint grip = ui.At(x, ui.envelope->GetValueAt(x));
            ui.Move(ui.editor, grip);
            ui.Press();
            ui.Move(ui.editor, grip);
            const std::vector<double> first = ui.GetYs(); // The mouse is less than a pixel beside the curve.
            for (const double y : {0.9, 0.2, 1.2, 0.5})
                ui.Move(ui.editor, ui.At(x, y));
            ui.Move(ui.editor, grip);
            EXPECT_THAT(ui.GetYs(), AreNear(first)) << type << " at " << x;
            ui.Release();
        }
}

GUI_TEST(EnvelopeGraph, HandlesAreDraggedAndReset)
{
    Edited ui({{0, 0.8}, {0.4, 0.2}, {.x = 0.6, .y = 0.2, .type = Free1}, {1, 0.8, FixedY}});
    ui.Pull(ui.At(0.2, 0.5), ui.At(0.2, 0.5) - ZyPoint{0, 40});
    EXPECT_NEAR(ui.points[0].c, 0.2, 1e-9);
    ui.DoubleClick(ui.editor, ui.At(0.2, ui.envelope->GetValueAt(0.2)));
    EXPECT_EQ(ui.points[0].c, 0);

    ui.Pull(ui.At(0.8, 0.5), ui.At(1, 0.2));
    EXPECT_NEAR(ui.points[2].cx, 1, 0.03);
    EXPECT_NEAR(ui.points[2].c, -1, 0.03);

    ui.Pull(ui.At(0.4, 0.2) - ZyPoint{7, 0}, ui.At(0.35, 0.2));
    EXPECT_NEAR(ui.points[1].smoothX1, 0.5, 0.05);
    EXPECT_EQ(ui.points[1].smoothX2, ui.points[1].smoothX1);
    ui.Wheel(ui.editor, ui.At(0.4, 0.2), -20);
    ui.Wheel(ui.editor, ui.At(0.4, 0.2), 2);
    EXPECT_NEAR(ui.points[1].smoothX2, 0.1, 1e-9);
    EXPECT_EQ(ui.editor.GetView(), ZyGraphRanges{});

    ui.Pull(ui.At(0.1, 0.65), ui.At(0.1, 0.75));
    EXPECT_THAT(ui.GetYs(), AreNear({0.9, 0.3, 0.2, 0.8}));
}

GUI_TEST(EnvelopeGraph, ShiftDragsEachHandleFinely)
{
    for (const auto& [grip, member] : {std::pair(ZyPointF{0.2, 0.5}, &ZyEnvelope::Point::c),
                                       {{0.1, 0.35}, &ZyEnvelope::Point::y},
                                       {{0.7, 0.5}, &ZyEnvelope::Point::c},
                                       {{0.4, 0.8}, &ZyEnvelope::Point::x},
                                       {{0.4, 0.8}, &ZyEnvelope::Point::smoothX2}})
    {
        Edited ui({{0, 0.2}, {.x = 0.4, .y = 0.8, .smoothX1 = 0.5, .smoothX2 = 0.5, .type = Free1}, {1, 0.2}});
        const ZyPoint start = ui.At(grip.x, grip.y) + ZyPoint{member == &ZyEnvelope::Point::smoothX2 ? 15 : 0, 0};
        const std::vector<double> before = ui.Get(member);
        ui.Hold(ZySystemEvent::Shift);
        ui.Pull(start, start + ZyPoint{10, -10});
        EXPECT_NE(ui.Get(member), before);
        EXPECT_THAT(ui.Get(member), AreNear(before, 0.011));
        ui.Pull(start, start + ZyPoint{-10, 10});
        EXPECT_THAT(ui.Get(member), AreNear(before, 1e-9)) << "and the way back is as long";

        ui.Move(ui.editor, start);
        ui.Press();
        ui.Move(ui.editor, start + ZyPoint{60, 60});
        const std::vector<double> fine = ui.Get(member);
        ui.Hold(0);
        ui.Move(ui.editor, start + ZyPoint{61, 61});
        EXPECT_THAT(ui.Get(member), AreNear(fine, 0.05)) << "when the key is let go before the button";
        ui.Release();
    }
}

GUI_TEST(EnvelopeGraph, TheNearestOfClosePointsIsDragged)
{
    std::vector<ZyEnvelope::Point> close;
    for (int i = 0; i < 101; ++i)
        close.push_back({.x = i / 100.0, .y = 0.5});
    for (const std::size_t index : {7u, 50u, 93u})
    {
        Edited ui(close);
        const ZyPoint place = ui.At(ui.points[index].x, 0.5);
        ui.Pull(place, place - ZyPoint{0, 50});
        EXPECT_GT(ui.points[index].y, 0.6);
        EXPECT_EQ(std::ranges::count(ui.GetYs(), 0.5), 100);
    }
}

GUI_TEST(EnvelopeGraph, APointComesOffTheOneThatItLiesOn)
{
    for (const double end : {0.2, 0.8})
    {
        Edited ui({{0.3, 0.3}, {0.5, 0.5}});
        ui.Pull(ui.At(0.3, 0.3), ui.At(0.5, 0.5));
        ui.Pull(ui.At(0.5, 0.5), ui.At(end, 0.5));
        EXPECT_THAT(ui.GetXs(), AreNear({std::min(0.5, end), std::max(0.5, end)}));
    }
    Edited ui({{0.5, 0.5, Locked}, {0.8, 0.3}});
    ui.Pull(ui.At(0.8, 0.3), ui.At(0.5, 0.5));
    ui.Pull(ui.At(0.5, 0.5), ui.At(0.6, 0.7));
    EXPECT_THAT(ui.GetXs(), AreNear({0.5, 0.6}));
}

GUI_TEST(EnvelopeGraph, HandlesGrowWithTheStyle)
{
    const DoubledStyleScope doubled;
    Edited ui({{0.3, 0.3}, {0.7, 0.3}});
    const ZyPoint edge = ui.At(0.3, 0.3) + ZyPoint{-9, 9};
    ui.Pull(edge, edge - ZyPoint{0, 60});
    EXPECT_GT(ui.points[0].y, 0.35);
}

GUI_TEST(EnvelopeEditor, TheArrowsPassOverPresetsOfOtherRanges)
{
    const PresetHome home;
    Edited ui({{0, 0.5}, {1, 0.5}});
    ZyPresetManager& presets = ui.control.GetPresets();
    const auto add = [&](const ZyString& name) {
        presets.GetList().AddPreset(*presets.GetList().Read(), presets.MakePreset(name));
    };
    ui.envelope->minY = -1;
    ui.points[0].y = -0.8;
    add("Bipolar");
    ui.envelope->minY = 0;
    const auto ys = {0.25, 0.5};
    {
        const ExpectedError none("There are only presets for envelopes with other ranges.");
        ui.points[0].y = 0.25;
        ClickCaptionButton(ui.control, "presetnext");
        ui.Settle();
    }
    EXPECT_THAT(ui.GetYs(), ElementsAreArray(ys));
    add("Unipolar");
    ui.points[0].y = 0.75;
    for (const char* const arrow : {"presetnext", "presetnext", "presetprevious"})
    {
        ClickCaptionButton(ui.control, arrow);
        ui.Settle();
        EXPECT_THAT(ui.GetYs(), ElementsAreArray(ys));
    }
}

GUI_TEST(EnvelopeGraph, DoubleClicksInsertAndDeleteWithinTheLimits)
{
    Edited ui({{.x = 0, .y = 0, .flags = FixedX, .type = Saw}, {1, 0}});
    ui.graph.maxPointCount = 3;
    ui.DoubleClick(ui.editor, ui.At(0.3, 0.8));
    ui.DoubleClick(ui.editor, ui.At(0.8, 0.9));
    ASSERT_THAT(ui.GetXs(), AreNear({0, 0.3, 1}));
    EXPECT_EQ(ui.points[1].type, Saw);
    EXPECT_EQ(ui.points[1].flags, 0);

    ui.DoubleClick(ui.editor, ui.At(0, 0));
    ui.DoubleClick(ui.editor, ui.At(0.3, 0.8));
    ui.graph.minPointCount = 2;
    ui.DoubleClick(ui.editor, ui.At(1, 0));
    EXPECT_THAT(ui.GetXs(), ElementsAre(0, 1));
}

GUI_TEST(EnvelopeGraph, KeepsStoredFlagsThatItDoesNotKnow)
{
    constexpr std::uint8_t unknown = 32;
    Edited ui({{0.2, 0.2, unknown}, {0.8, 0.2}});
    ui.DoubleClick(ui.editor, ui.At(0.5, 0.6));
    ASSERT_EQ(ui.points.size(), 3u);
    EXPECT_EQ(ui.points[0].flags, unknown);
}

GUI_TEST(EnvelopeGraph, AStraightStrokeLeavesOnlyItsEndsInBothDirections)
{
    for (const auto& [from, to] : {std::pair(0.2, 0.8), std::pair(0.8, 0.2)})
        for (const double steps : {20, 200})
            for (const double end : {0.7, 0.6})
            {
                Edited ui({{0, 0}, {0.5, 0.1}, {1, 0}});
                ui.Move(ui.editor, ui.At(from, 0.7));
                ui.Press(ZyMouseButton::Middle);
                for (int step = 1; step <= steps; ++step)
                    ui.Move(ui.editor, ui.At(std::lerp(from, to, step / steps), std::lerp(0.7, end, step / steps)));
                ui.Release(ZyMouseButton::Middle);
                EXPECT_THAT(ui.GetXs(), AreNear({0, 0.2, 0.8, 1}));
                EXPECT_THAT(ui.GetYs(), AreNear({0, from < to ? 0.7 : end, from < to ? end : 0.7, 0}));
            }
}

GUI_TEST(EnvelopeGraph, AStrokeFromCornerToCornerKeepsBothEnds)
{
    Edited ui({});
    ui.Move(ui.editor, ui.At(0, 0));
    ui.Press(ZyMouseButton::Middle);
    for (int step = 1; step <= 200; ++step)
        ui.Move(ui.editor, ui.At(step / 200.0, step / 200.0));
    ui.Release(ZyMouseButton::Middle);
    EXPECT_THAT(ui.GetXs(), AreNear({0, 1}, 1e-9));
    EXPECT_THAT(ui.GetYs(), AreNear({0, 1}, 1e-9));
}

GUI_TEST(EnvelopeGraph, AStrokeKeepsTheLastHeightOfTheHandInEachColumn)
{
    for (const ZyEnvelope::PointType type : {Mode2, Smooth2, Stairs})
        for (const int pace : {1, 4, 30})
        {
            Edited ui({{.x = 0, .y = 0.5, .flags = FixedX, .type = type},
                       {.x = 0.313, .y = 0.1, .flags = Locked, .c = 0.8, .type = type},
                       {0.6, 0.9}});
            ZyPoint last = ui.At(0.5, 0.9);
            std::map<int, double> hand{{last.x, last.y}};
            ui.Move(ui.editor, last);
            ui.Press(ZyMouseButton::Middle);
            int trembles = 0;
            for (const auto& [x, y] : std::vector<ZyPointF>{
                     {0.5, 0.2}, {0.4, 0.9}, {0.4, 0.2}, {0.2, 0.7}, {0.2, 0.4}, {0.9, 0.5}, {0.9, 0.8}, {0.7, 0.1}})
            {
                const ZyPoint corner = ui.At(x, y), from = last;
                const int moves = std::max(std::abs(corner.x - from.x), std::abs(corner.y - from.y)) / pace + 1;
                for (int move = 1; move <= moves; ++move)
                {
                    const ZyPoint place{from.x + (corner.x - from.x) * move / moves + ++trembles % 2,
                                        from.y + (corner.y - from.y) * move / moves};
                    ui.Move(ui.editor, place);
                    const int columns = std::max(1, std::abs(place.x - last.x));
                    for (int column = 1; column <= columns; ++column)
                        hand[last.x + (place.x - last.x) * column / columns] =
                            std::lerp(last.y, place.y, static_cast<double>(column) / columns);
                    last = place;
                }
            }
            ui.Release(ZyMouseButton::Middle);
            const ZyGraphMapping mapping = ui.graph.GetMapping(ui.editor);
            for (const auto& [column, height] : hand)
            {
                std::set<double> near;
                for (const double beside : {-2, -1, 0, 1, 2})
                    near.insert(mapping.y.ToPixel(ui.envelope->GetValueAt(mapping.x.ToValue(column + beside))));
                EXPECT_GT(height, *near.begin() - 2.01) << "in column " << column << " at a pace of " << pace;
                EXPECT_LT(height, *near.rbegin() + 2.01) << "in column " << column << " at a pace of " << pace;
            }
        }
}

GUI_TEST(EnvelopeGraph, ATremblingHandLeavesFewPoints)
{
    Edited ui({{0, 0}, {1, 0}});
    std::mt19937 random(1);
    const std::vector<ZyPoint> corners{ui.At(0.1, 0.1), ui.At(0.3, 0.9), ui.At(0.5, 0.1), ui.At(0.9, 0.1)};
    ui.Move(ui.editor, corners.front());
    ui.Press(ZyMouseButton::Middle);
    for (std::size_t corner = 1; corner < corners.size(); ++corner)
        for (int step = 1; step <= 100; ++step)
        {
            const ZyPoint from = corners[corner - 1], way = corners[corner] - from;
            const ZyPoint tremble{static_cast<int>(random() % 3) - 1, static_cast<int>(random() % 3) - 1};
            ui.Move(ui.editor, from + ZyPoint{way.x * step / 100, way.y * step / 100} + tremble);
        }
    ui.Release(ZyMouseButton::Middle);
    EXPECT_LT(ui.points.size(), 30);
}

GUI_TEST(EnvelopeGraph, AStrokeGoesOverWhatItDrewBeforeTheViewWasZoomedOut)
{
    Edited ui({{0, 0}, {1, 0}});
    ui.Key('8', 0, '8');
    const ZyGraphRange view = ui.editor.GetView().x;
    ui.Move(ui.editor, ui.At(view.from, 0.45));
    ui.Press(ZyMouseButton::Middle);
    for (int step = 1; step <= 100; ++step)
        ui.Move(ui.editor, ui.At(view.GetValueAt(step / 100.0), step % 2 ? 0.55 : 0.45));
    ui.Key('1', 0, '1');
    for (const double end : {view.to, view.from})
        ui.Move(ui.editor, ui.At(end, 0.5));
    ui.Release(ZyMouseButton::Middle);
    for (int step = 1; step < 100; ++step)
        EXPECT_NEAR(ui.envelope->GetValueAt(view.GetValueAt(step / 100.0)), 0.5, 2 * pixel) << step;
}

GUI_TEST(EnvelopeGraph, WhatStaysFollowsThePenBesideItInPlaceOfANewPoint)
{
    Edited ui({{0, 0}, {.x = 1, .y = 0, .flags = FixedX}});
    ui.Drag(ui.editor, ui.At(1, 0.7) - ZyPoint{2, 0}, ui.At(1, 0.3) - ZyPoint{2, 0}, ZyMouseButton::Middle);
    EXPECT_THAT(ui.GetXs(), AreNear({0, 1}));
    EXPECT_NEAR(ui.points.back().y, 0.3, pixel);
}

GUI_TEST(EnvelopeGraph, AFastStrokeReachesEachLineOfTheGrid)
{
    Edited ui({{0.27, 0.9}, {0.51, 0.1}});
    ui.envelope->snapsToGridX = true;
    ui.Move(ui.editor, ui.At(0, 0));
    ui.Press(ZyMouseButton::Middle);
    ui.Move(ui.editor, ui.At(1, 1));
    ui.Release(ZyMouseButton::Middle);
    for (const double line : {0.0, 0.2, 0.4, 0.6, 0.8, 1.0})
        EXPECT_NEAR(ui.envelope->GetValueAt(line), line, 0.11);
    for (const ZyEnvelope::Point& point : ui.points)
        EXPECT_NEAR(point.y, point.x, 0.11);
}

GUI_TEST(EnvelopeGraph, AStraightStrokeOnTheGridLeavesItsEndsAndWhatWasThere)
{
    Edited ui({{0, 0}, {0.4, 0.1}, {1, 0}});
    ui.envelope->snapsToGridX = true;
    ui.Drag(ui.editor, ui.At(0.2, 0.7), ui.At(0.8, 0.7), ZyMouseButton::Middle);
    EXPECT_THAT(ui.GetXs(), AreNear({0, 0.2, 0.4, 0.8, 1}));
    EXPECT_THAT(ui.GetYs(), AreNear({0, 0.7, 0.7, 0.7, 0}));
}

GUI_TEST(EnvelopeGraph, AStrokeEndsWhereItLeavesThePlot)
{
    for (const double end : {0, 1})
        for (const int moves : {1, 7, 1000})
        {
            Edited ui({{0, 0}, {1, 0}});
            const ZyPoint start = ui.At(0.5, 0.5), way = ui.At(end, 0.7) - start;
            ui.Move(ui.editor, start);
            ui.Press(ZyMouseButton::Middle);
            for (int move = 1; move <= moves; ++move)
                ui.Move(ui.editor, start + ZyPoint{2 * way.x * move / moves, 2 * way.y * move / moves});
            ui.Move(ui.editor, ui.At(2 * end - 0.5, 0.1));
            ui.Release(ZyMouseButton::Middle);
            EXPECT_NEAR(ui.envelope->GetValueAt(end), 0.7, 2 * pixel) << end << " in " << moves << " moves";
        }
}

GUI_TEST(EnvelopeGraph, PointsOutOfViewStayWhenAStrokeLeavesThePlot)
{
    for (const auto& [button, key] :
         {std::pair(ZyMouseButton::Middle, 0), {ZyMouseButton::Right, ZySystemEvent::Control}})
    {
        Edited ui({{0, 0}, {0.2, 0.9}, {0.45, 0.9}, {0.8, 0.9}, {1, 0}});
        ui.editor.SetView({{0.4, 0.6}, {0, 1}});
        ui.Hold(key);
        ui.Move(ui.editor, ui.At(0.5, 0.5));
        ui.Press(button);
        for (const double x : {1.1, -0.1, 0.5})
            ui.Move(ui.editor, ui.At(x, 0.5));
        ui.Release(button);
        EXPECT_THAT(ui.GetXs(), IsSupersetOf({0.2, 0.8}));
        EXPECT_THAT(ui.GetXs(), Not(Contains(0.45)));
    }
}

GUI_TEST(EnvelopeGraph, ThePenReachesNoPointJustOutOfView)
{
    for (const bool snaps : {false, true})
    {
        Edited ui({{0, 0}, {0.398, 0.9}, {0.602, 0.9}, {1, 0}});
        ui.envelope->snapsToGridX = snaps;
        ui.editor.SetView({{0.4, 0.6}, {0, 1}});
        ui.Drag(ui.editor, ui.At(0.4, 0.5), ui.At(0.6, 0.5), ZyMouseButton::Middle);
        for (const double x : {0.398, 0.602})
            EXPECT_EQ(ui.envelope->GetValueAt(x), 0.9);
    }
}

GUI_TEST(EnvelopeGraph, AtTheEdgeOfTheViewThePenMovesTheLineOfTheGridThatIsNearest)
{
    Edited ui({{0, 0.5}, {0.0500001, 0.5}, {1, 0.5}}); // Stored points are rounded.
    ui.envelope->snapsToGridX = true;
    ui.editor.SetView({{0.06, 0.36}, {0, 1}});
    ui.Click(ui.editor, ui.At(0.06, 0.8), ZyMouseButton::Middle);
    EXPECT_THAT(ui.GetYs(), AreNear({0.5, 0.8, 0.5}));
}

GUI_TEST(EnvelopeGraph, AStrokeFromBesideThePlotBringsBackNothingOfTheOneBefore)
{
    Edited ui({});
    ui.envelope->isDrawingMode = true;
    ui.Drag(ui.editor, ui.At(0.3, 0.7), ui.At(0.6, 0.7));
    ui.points = {{0, 0}, {1, 0}};
    ui.Drag(ui.editor, ui.At(0, 0.3) - ZyPoint{9, 0}, ui.At(0.2, 0.3));
    EXPECT_THAT(ui.GetXs(), AreNear({0, 0.2, 1}));
}

GUI_TEST(EnvelopeGraph, AStrokeFromBesideThePlotBeginsWhereItWasPressed)
{
    Edited ui({});
    ui.envelope->isDrawingMode = true;
    ui.Hold(ZySystemEvent::Alt);
    ui.Drag(ui.editor, ui.At(0.9, 0.5), ui.At(0, 0.5) - ZyPoint{9, 0}); // The graph hears nothing of a zoom gesture.
    ui.Hold(0);
    ui.editor.SetView({});
    ui.Press();
    ui.Move(ui.editor, ui.At(0.2, 0.5));
    ui.Release();
    EXPECT_THAT(ui.GetXs(), AreNear({0, 0.2}));
}

GUI_TEST(EnvelopeGraph, NoMenuFollowsErasingWhicheverIsLetGoFirst)
{
    Edited ui({{0.3, 0.5}, {0.6, 0.5}, {0.9, 0.5}});
    ui.WhenModal([&](ZyWindow& menu) {
        ui.title = menu.GetCaption();
        menu.Close();
    });
    ui.Hold(ZySystemEvent::Control);
    ui.Move(ui.editor, ui.At(0.2, 0.5));
    ui.Press(ZyMouseButton::Right);
    ui.Move(ui.editor, ui.At(0.7, 0.5));
    ui.Hold(0);
    ui.Release(ZyMouseButton::Right);
    EXPECT_THAT(ui.GetXs(), ElementsAre(0.9));
    EXPECT_EQ(ui.title, "");
    ui.Click(ui.editor, ui.At(0.7, 0.9), ZyMouseButton::Right);
    EXPECT_EQ(ui.title, "Properties of all points");
}

GUI_TEST(EnvelopeGraph, AWholeGestureMayCountAsOneChange)
{
    Edited ui({{0.1, 0.5}, {0.9, 0.5}});
    ui.graph.notifiesImmediately = false;
    for (const ZyMouseButton button : {ZyMouseButton::Left, ZyMouseButton::Middle})
    {
        ui.Move(ui.editor, ui.At(0.1, 0.5));
        ui.Press(button);
        ui.Move(ui.editor, ui.At(0.2, 0.7));
        ui.Move(ui.editor, ui.At(0.3, 0.8));
        EXPECT_EQ(ui.changes, 0);
        ui.Release(button);
        EXPECT_EQ(std::exchange(ui.changes, 0), 1);
    }
    ui.UseMenu(ui.At(0.7, 0.1), {"Insert"});
    EXPECT_EQ(ui.changes, 1) << "no release follows the menu";
}

GUI_TEST(EnvelopeGraph, TheFillRunsToItsReferenceOrIsLeftOut)
{
    Edited ui({{0, 0.5}, {1, 0.5}});
    const auto look = [&] {
        ui.graph.Refresh();
        const ZyBitmap picture = ui.window.CaptureImage();
        const auto getPixel = [&](double y) {
            const ZyPoint point = ui.editor.GetWindowPosition() + ui.At(0.33, y);
            return picture.GetRow(point.y)[point.x];
        };
        return std::pair(getPixel(0.27), getPixel(0.73));
    };
    const auto [belowAtFirst, aboveAtFirst] = look();
    ui.graph.fillReference = 1;
    const auto [below, above] = look();
    EXPECT_NE(below, belowAtFirst);
    EXPECT_NE(above, aboveAtFirst);
    ui.graph.isFilled = false;
    EXPECT_EQ(look(), std::pair(below, aboveAtFirst));
}

GUI_TEST(EnvelopeGraph, TheLineStepsToItsEndsUnlessTheyAreRounded)
{
    Edited ui({});
    ui.graph.isFilled = false;
    const auto isLineAt = [&](double x, double y) {
        const ZyPoint place = ui.At(x, y), inside = place + ZyPoint{x < 0.5 ? 1 : -1, 0};
        const auto look = [&](bool isVisible) {
            ui.graph.isVisible = isVisible;
            const Snapshot picture(ui.editor);
            return std::pair(picture(place), picture(inside));
        };
        return look(true) != look(false);
    };
    for (int width = 400; width < 430; ++width)
    {
        ui.window.SetSize({width, 300});
        for (const double margin : {0.0, 0.1})
        {
            ui.points = {{.x = margin, .y = 0.1, .c = 0.5, .type = Pulses},
                         {.x = 0.5, .y = 0.9, .c = 0.25, .type = Stairs},
                         {1 - margin, 0.1}};
            EXPECT_TRUE(isLineAt(margin, 0.55)) << width;
            EXPECT_TRUE(isLineAt(1 - margin, 0.25)) << width;
        }
        ui.points = {{.x = 0.1, .smoothX1 = 1}, {0.5, 1}, {.x = 0.9, .smoothX1 = 1}};
        EXPECT_FALSE(isLineAt(0.1, 0.07) || isLineAt(0.9, 0.07)) << width;
    }
}

GUI_TEST(EnvelopeGraph, ItsOwnerMayNameTheDraggedPoint)
{
    Edited ui({{0, 0}, {0.5, 0.25}, {1, 0}});
    std::optional<ZyPointF> named;
    ui.graph.getPointText = [&](ZyPointF value) {
        named = value;
        return ZyString("Peak");
    };
    ui.Move(ui.editor, ui.At(0.5, 0.25));
    ui.Press();
    ui.window.PaintNow();
    EXPECT_EQ(named, (ZyPointF{0.5, 0.25}));
}

GUI_TEST(EnvelopeGraph, ABandOutlastsOtherButtons)
{
    Edited ui({{0, 0}, {0.4, 0.5}, {1, 0}});
    ui.Move(ui.editor, ui.At(0.2, 0.9));
    ui.Press();
    ui.Move(ui.editor, ui.At(0.6, 0.6));
    for (const ZyMouseButton button : {ZyMouseButton::Right, ZyMouseButton::Middle})
    {
        ui.Press(button);
        ui.Release(button);
    }
    ui.Move(ui.editor, ui.At(0.6, 0.2));
    ui.Release();
    ASSERT_EQ(ui.points.size(), 3u);
    EXPECT_TRUE(ui.points[1].Has(ZyEnvelope::Selected));
}

GUI_TEST(EnvelopeEditor, ItsAxesFollowRangesOfAnySize)
{
    Edited ui({});
    ui.envelope->maxY = 1e50;
    ui.control.Refresh();
    EXPECT_EQ(ui.editor.GetAxis(ZyAxis::Y).range, (ZyGraphRange{0, 1e50}));
}

GUI_TEST(EnvelopeEditor, HasAxesOnlyWithAnEnvelope)
{
    Edited ui({});
    ui.control.SetEnvelope(nullptr);
    ui.window.PaintNow();
    EXPECT_FALSE(ui.editor.HasGridLines(ZyAxis::X));
    ui.control.SetEnvelope(ui.envelope);
    ui.window.PaintNow();
    EXPECT_TRUE(ui.editor.HasGridLines(ZyAxis::X));
}

GUI_TEST(EnvelopeEditor, CancelTakesBackOnlyWhatWasDoneSinceItOpened)
{
    TestDesktop ui;
    const auto envelope = std::make_shared<ZyEnvelope>();
    ZyEnvelopeEditor window("envelope", "Envelope", envelope);
    window.SetSavesState(false);
    for (const char* const button : {"okbutton", "cancelbutton"})
    {
        window.ShowModeless(nullptr);
        ui.Settle();
        ui.Click(ZyFindControl(window, "graph"), {envelope->points.empty() ? 100 : 200, 100}, ZyMouseButton::Middle);
        ui.Click(ZyFindControl(window, button));
        ui.LetClickGuardPass();
        EXPECT_EQ(envelope->points.size(), 1u) << button;
    }
}

GUI_TEST(EnvelopeGraph, PointsMayVanishUnderADragAndUnderTheMenu)
{
    for (const ZyPointF grip : {ZyPointF{0.9, 0.5}, {0.7, 0.5}, {0.62, 0.5}, {0.875, 0.5}})
    {
        Edited ui({{0.1, 0.5}, {0.5, 0.5}, {0.9, 0.5}});
        ui.Move(ui.editor, ui.At(grip.x, grip.y));
        ui.Press();
        ui.points.resize(1);
        ui.Move(ui.editor, ui.At(0.3, 0.9));
        ui.window.PaintNow();
        ui.Release();
        EXPECT_THAT(ui.GetYs(), ElementsAre(0.5));
    }
    Edited ui({{0.1, 0.5}, {0.5, 0.5}, {0.9, 0.5}});
    ui.WhenModal([&](ZyWindow& menu) {
        ui.points = {{0.3, 0.3}};
        for (const char* name : {"Distribute", "Randomize", "Clear"})
            ui.Click(ZyFindControl(menu, name));
    });
    ui.Click(ui.editor, ui.At(0.5, 0.9), ZyMouseButton::Right);
    EXPECT_TRUE(ui.points.empty());
}

GUI_TEST(EnvelopeGraph, NeitherPressNorMenuEditsACurveThatIsLoadedMeanwhile)
{
    const ZyEnvelope loaded{.points = {{0.1, 0.2}, {0.5, 0.3}, {0.9, 0.2}}};
    for (const ZyMouseButton button : {ZyMouseButton::Left, ZyMouseButton::Middle})
        for (const double grip : {0.1, 0.2, 0.3, 0.5})
        {
            Edited ui({{0.1, 0.6}, {0.5, 0.6}, {0.9, 0.6}});
            ui.Move(ui.editor, ui.At(grip, 0.6));
            ui.Press(button);
            ui.Move(ui.editor, ui.At(grip, 0.7));
            *ui.envelope = loaded;
            ui.control.Refresh();
            ui.Move(ui.editor, ui.At(grip + 0.1, 0.8));
            ui.Release(button);
            EXPECT_EQ(*ui.envelope, loaded) << grip;

            ui.Pull(ui.At(0.5, 0.3), ui.At(0.5, 0.5));
            EXPECT_THAT(ui.GetYs(), AreNear({0.2, 0.5, 0.2})) << "and the next one edits it";
        }
    Edited ui({{0.1, 0.6}, {0.5, 0.6}});
    *ui.envelope = loaded;
    ui.Pull(ui.At(0.5, 0.3), ui.At(0.5, 0.5));
    EXPECT_THAT(ui.GetYs(), AreNear({0.2, 0.5, 0.2})) << "nor does one from before the press break it off";
    for (const char* const name : {"Randomize", "Clear"})
    {
        ui.WhenModal([&](ZyWindow& menu) {
            *ui.envelope = loaded;
            ui.Click(ZyFindControl(menu, name));
            menu.Close();
        });
        ui.Click(ui.editor, ui.At(ui.points[1].x, ui.points[1].y), ZyMouseButton::Right);
        EXPECT_EQ(*ui.envelope, loaded) << name;
    }
}

GUI_TEST(EnvelopeGraph, AStrokeDoesNotGoOnInAnotherCurve)
{
    Edited ui({{0.1, 0.6}, {0.9, 0.6}});
    ui.Move(ui.editor, ui.At(0.3, 0.7));
    ui.Press(ZyMouseButton::Middle);
    const ZyEnvelope first{.points = {{0.1, 0.2}, {0.9, 0.2}}};
    const auto another = std::make_shared<ZyEnvelope>(first);
    ui.control.SetEnvelope(another);
    ui.Move(ui.editor, ui.At(0.6, 0.8));
    ui.Release(ZyMouseButton::Middle);
    EXPECT_EQ(*another, first);
}

GUI_TEST(EnvelopeGraph, RandomGesturesKeepTheOrderAndTheFixedEnds)
{
    Edited ui({{0, 0, FixedX}, {0.4, 0.5, Locked}, {0.6, 0.7}, {1, 1, FixedX | FixedY}});
    std::minstd_rand random;
    const auto pick = [&] {
        const ZyEnvelope::Point& point = ui.points[random() % ui.points.size()];
        const auto anywhere = [&] { return static_cast<double>(random() % 120) / 100 - 0.1; };
        return random() % 2 ? ui.At(point.x, point.y) : ui.At(anywhere(), anywhere());
    };
    for (int round = 0; round < 300; ++round)
    {
        ui.envelope->snapsToGridX = random() % 4 == 0;
        const int keys = std::array<int, 4>{0, 0, ZySystemEvent::Shift, ZySystemEvent::Control}[random() % 4];
        ui.Hold(keys);
        if (random() % 4 == 0)
            ui.DoubleClick(ui.editor, pick());
        else
            ui.Drag(ui.editor, pick(), pick(), keys && random() % 2 ? ZyMouseButton::Right : ZyMouseButton::Left);
        ASSERT_TRUE(std::ranges::is_sorted(ui.GetXs())) << round;
        ASSERT_THAT(ui.GetYs(), testing::Each(DoubleNear(0.5, 0.5))) << round;
        ASSERT_EQ(ui.points.front().x, 0) << round;
        ASSERT_EQ(ui.points.back().y, 1) << round;
        ASSERT_THAT(ui.GetXs(), testing::Contains(0.4)) << round;
    }
}

GUI_TEST(EnvelopeMenu, ActsOnWhatWasClicked)
{
    Edited ui({{0.1, 0.5}, {0.5, 0.5}, {0.9, 0.5}});
    ui.UseMenu(ui.At(0.5, 0.5), {"FasterSmoothness", "Locked"});
    EXPECT_EQ(ui.title, "Point properties");
    EXPECT_TRUE(ui.points[1].Has(Locked) && !ui.points[0].Has(Locked));
    EXPECT_EQ(ui.points[1].smoothingType, ZyEnvelope::SmoothingType::Mode2);
    ui.UseMenu(ui.At(0.2, 0.5), {"LockSides"});
    EXPECT_EQ(ui.title, "Properties of 2 points");
    EXPECT_TRUE(!ui.points[0].Has(LockSides) && !ui.points[1].Has(LockSides) && ui.points[2].Has(LockSides));
    ui.UseMenu(ui.At(0.7, 0.9), {"Insert"});
    EXPECT_EQ(ui.title, "Properties of all points");
    EXPECT_THAT(ui.GetXs(), AreNear({0.1, 0.5, 0.7, 0.9}));
    EXPECT_EQ(ui.changes, 4);
}

GUI_TEST(EnvelopeMenu, LetsGoOfAnEnvelopeThatIsReplaced)
{
    Edited ui({{0.1, 0.5}});
    const auto other = std::make_shared<ZyEnvelope>(*ui.envelope);
    ui.WhenModal([&](ZyWindow& menu) {
        ui.control.SetEnvelope(other);
        for (const char* name : {"DrawingMode", "Locked", "okbutton"})
            ui.Click(ZyFindControl(menu, name));
    });
    ui.Click(ui.editor, ui.At(0.5, 0.9), ZyMouseButton::Right);
    EXPECT_TRUE(other->isDrawingMode && other->points[0].Has(Locked));
    EXPECT_FALSE(ui.envelope->isDrawingMode || ui.points[0].Has(Locked));
}

GUI_TEST(EnvelopeMenu, FollowsItsTargetsPastOtherPoints)
{
    Edited ui({{0.1, 0.1, Selected}, {0.2, 0.2, Selected}, {0.3, 0.3}, {0.9, 0.4, Selected}});
    ui.UseMenu(ui.At(0.5, 0.9), {"Distribute", "Clear"});
    EXPECT_THAT(ui.GetXs(), ElementsAre(0.3));

    ui.points = {{0.1, 0.1, Selected}, {0.2, 0.2, Selected}, {0.3, 0.3}, {0.9, 0.4, Selected}};
    ui.UseMenu(ui.At(0.5, 0.9), {"Distribute"});
    EXPECT_THAT(ui.GetXs(), AreNear({0.1, 0.3, 0.5, 0.9}, 1e-12));
    EXPECT_THAT(ui.GetYs(), ElementsAre(0.1, 0.3, 0.2, 0.4));
}

GUI_TEST(EnvelopeMenu, OwnUnitsChangeTheGridThatPointsSnapTo)
{
    Edited ui({{0.1, 0.5}});
    ui.WhenModal([&](ZyWindow& menu) {
        ui.Click(ZyFindControl(menu, "SnaptogridX"), {8, 8});
        ui.WhenModal([&](ZyWindow& units) {
            ZyListBox& list = static_cast<ZyMenu&>(units).GetList();
            ui.Click(list, {20, list.GetItemRect(1).y1 + 5});
        });
        ui.Click(ZyFindControl(ZyFindControl(menu, "SnaptogridX"), "Menu"));
        ui.Click(ZyFindControl(menu, "okbutton"));
    });
    ui.Click(ui.editor, ui.At(0.5, 0.9), ZyMouseButton::Right);
    EXPECT_EQ(ui.envelope->overrideUnitsX, 3);
    EXPECT_EQ(ui.changes, 2) << "or the project would not hold them";
    ui.window.PaintNow();
    ui.Pull(ui.At(0.1, 0.5), ui.At(0.39, 0.33));
    EXPECT_NEAR(ui.points[0].x, 3 / 8.0, 1e-3);
    EXPECT_NEAR(ui.points[0].y, 0.33, pixel);
}

GUI_TEST(EnvelopeGraph, PointsSnapEvenlyWhicheverUnitsHaveRoom)
{
    Edited ui({{0.5, 0.5}});
    for (const int units : {5, 16, 23, 100})
    {
        ui.envelope->overrideUnitsX = units;
        ui.graph.Refresh();
        ui.window.PaintNow();
        std::set<int> places;
        for (int share = 0; share <= 1000; ++share)
            places.insert(ZyRoundPixel(1e6 * ui.editor.Snap(ZyAxis::X, share / 1000.0)));
        const int step = *std::next(places.begin());
        places.erase(std::prev(places.end())); // The end of the axis needn't be a step.
        for (const int place : places)
            EXPECT_NEAR(std::remainder(place, step), 0, 100) << units << " units";
    }
}

GUI_TEST(EnvelopeMenu, StepsBecomeStairsOnlyWithOk)
{
    Edited ui({{0.1, 0.5}});
    for (const char* answer : {"cancelbutton", "okbutton"})
    {
        ui.WhenModal([&](ZyWindow& menu) {
            EXPECT_EQ(ui.points.size(), 1u);
            ui.Click(ZyFindControl(menu, "StepSequencer"));
        });
        ui.WhenModal([&, answer](ZyWindow& steps) {
            const auto& graph = ZyFindControl<ZyGraphEditor>(steps, "graph");
            ui.Click(graph, {graph.GetPlotRect().x1 + 2, graph.GetPlotRect().y1 - 2});
            ui.Click(ZyFindControl(steps, answer));
        });
    }
    ui.Click(ui.editor, ui.At(0.5, 0.9), ZyMouseButton::Right);
    EXPECT_THAT(ui.GetXs(), ElementsAre(0, 0.125, 0.25, 0.375, 0.5, 0.625, 0.75, 0.875));
    EXPECT_THAT(ui.GetYs(), ElementsAre(1, 0, 0, 0, 0, 0, 0, 0));
    EXPECT_EQ(ui.points[7].type, Stairs);
}

GUI_TEST(StepEditor, TheRightButtonGoesToTheBaseAndCancelTakesAllBack)
{
    const PresetHome home;
    TestDesktop ui;
    const auto steps = std::make_shared<ZyStepSequence>();
    steps->count = 1;
    const ZyStepSequence before = *steps;
    ZyStepSequencerEditor window("steps", "Steps", steps);
    window.SetSavesState(false);
    window.ShowModeless(nullptr);
    ui.Settle();
    ui.Click(ZyFindControl(window, "graph"), ZyMouseButton::Right);
    EXPECT_EQ(steps->values[0], -1);
    EXPECT_EQ(steps->count, 1);

    ui.Click(ZyFindControl(window, "RandomValues"));
    ui.Click(ZyFindControl(window, "RandomShapes"));
    EXPECT_NE(steps->values[0], -1);
    EXPECT_EQ(steps->values[1], before.values[1]);
    ui.Click(ZyFindControl(window, "Count"));
    EXPECT_GT(steps->count, 1);
    ZyPresetManager& presets = window.GetPresets();
    presets.GetList().AddPreset(*presets.GetList().Read(), presets.MakePreset("Steps"));
    ui.Click(ZyFindControl(window, "RandomValues"));
    ClickCaptionButton(window, "presetnext");
    ui.Settle();
    ui.Click(ZyFindControl(window, "cancelbutton"));
    EXPECT_EQ(*steps, before);

    ZyStepSequence accepted;
    for (const char* const button : {"okbutton", "cancelbutton"})
    {
        ui.LetClickGuardPass();
        accepted = *steps;
        window.ShowModeless(nullptr);
        ui.Click(ZyFindControl(window, "RandomValues"));
        ui.Click(ZyFindControl(window, button));
        EXPECT_EQ(*steps == accepted, button == ZyString("cancelbutton"));
    }
}

GUI_TEST(GeneratorEditor, CancellingTheCustomShapeBringsTheWaveformBack)
{
    TestDesktop ui;
    const auto generator = std::make_shared<ZySignalGenerator>();
    generator->envelopeDepth = 1;
    auto& editor = ui.Show<ZySignalGeneratorEditor>("signal", generator);
    const auto before = generator->GetWaveform().samples;
    ui.WhenModal([&](ZyWindow& window) {
        ui.Click(ZyFindControl(window, "graph"), {100, 150}, ZyMouseButton::Middle);
        EXPECT_NE(generator->GetWaveform().samples, before);
        ui.Click(ZyFindControl(window, "cancelbutton"));
    });
    ui.Click(ZyFindControl(editor, "EditEnvelopeDepth"));
    EXPECT_EQ(generator->GetWaveform().samples, before);
}

GUI_TEST(GeneratorEditor, OnlyPresetsOfGeneratorsAreImported)
{
    const PresetHome home;
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    const std::filesystem::path file = home.folder.GetPath() / "saved.zypresets";
    std::ofstream(file) << "<list><preset value='FF0000FF'/></list>";
    EXPECT_THROW(editor.GetPresets().ReadArchive(ZyFile::FromNative(file)), ZyException);
    EXPECT_THROW(editor.GetPresets().ReadArchive(GetTestData("settings-7.10/presets.xml")), ZyException);
    std::ofstream(file) << "<list><preset name='Old' value='3' Smoothness='0.5'/></list>";
    EXPECT_NO_THROW(editor.GetPresets().ReadArchive(ZyFile::FromNative(file)));
}

GUI_TEST(GeneratorEditor, AnAddedPresetStaysTheCurrentOne)
{
    const PresetHome home;
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    int changes = 0;
    editor.OnNotify.Connect(ui.window, [&] { ++changes; });
    for (const int index : {0, 1})
    {
        ClickCaptionButton(editor, "presetbutton");
        ui.Settle();
        ui.WhenModal([&](ZyWindow&) { ui.Key(ZyKeyEnter); });
        ui.Click(ZyFindControl(ZyFindControl(*ZyWindowSystem::GetWindows().back(), "listbox"), "add"));
        editor.Refresh();
        EXPECT_EQ(editor.GetPresets().GetCurrent().index, index);
        EXPECT_EQ(editor.GetGenerator().currentPreset.index, index);
        EXPECT_EQ(changes, index + 1) << "it belongs to the project";
    }
}

GUI_TEST(GeneratorEditor, LookingAtThePresetsIsNoEditAndRandomNeedsSome)
{
    const PresetHome home;
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    int changes = 0;
    editor.OnNotify.Connect(editor, [&] { ++changes; });
    ClickCaptionButton(editor, "presetbutton");
    ui.Settle();
    ZyWindowSystem::GetWindows().back()->Close();
    ui.Settle();
    for (const auto& [button, message] :
         {std::pair("Random", "there are less than two"), {"presetnext", "There are no presets yet."}})
    {
        const ExpectedError error(message);
        ClickCaptionButton(editor, button);
        ui.Settle();
    }
    EXPECT_EQ(changes, 0);
}

GUI_TEST(GeneratorEditor, TheArrowsGoOnWhateverRefreshesTheEditor)
{
    const PresetHome home;
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZyPresetManager& presets = editor.GetPresets();
    for (const char* const name : {"A", "B", "C"})
        presets.GetList().AddPreset(*presets.GetList().Read(), presets.MakePreset(name));
    for (const int index : {1, 2, 0})
    {
        presets.StepPreset(1);
        editor.Refresh();
        ui.Settle();
        EXPECT_EQ(editor.GetGenerator().currentPreset.index, index);
    }
}

GUI_TEST(GeneratorEditor, TheDetectedPitchIsInView)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    editor.GetGenerator().harmonics.analysisStatus = "Sample analyzed.\nDetected pitch";
    editor.OpenHarmonicsGenerator();
    ui.Settle();
    const auto& log = ZyFindControl<ZyMultiLineEdit>(*ZyWindowSystem::GetWindows().back(), "Log");
    const int margin = log.GetStyle().GetMetric(ZyStyleMetric::YBorderInContent);
    EXPECT_GE(log.GetClientRect().GetHeight() - 2 * margin, log.MeasureText("1\n2").y);
}

GUI_TEST(GeneratorEditor, ATimbreWhoseSampleIsGoneStaysUntilTheUserWantsAnother)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZyHarmonics& harmonics = editor.GetGenerator().harmonics;
    harmonics.LoadFromXml(ParseXml(R"(<Harmonics Count="32" X0="1" X5="0.5" SampleFilePath="/gone.wav"/>)"));
    const ZyHarmonics::List timbre = harmonics.magnitudes;
    harmonics.Generate();
    editor.OpenHarmonicsGenerator();
    ui.Settle();
    EXPECT_EQ(harmonics.magnitudes, timbre);
    ui.Click(ZyFindControl(*ZyWindowSystem::GetWindows().back(), "NewSeed"));
    while (harmonics.magnitudes == timbre) // The file is looked for beside the GUI thread.
        ui.Settle();
}

GUI_TEST(GeneratorEditor, WhatIsBeingReadArrivesThoughItsWindowIsOpenedAgain)
{
    TestDesktop ui;
    const TemporaryFolder folder;
    const std::string file = MakeNote(folder);
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZySignalGenerator& generator = editor.GetGenerator();
    ZyHarmonics& harmonics = generator.harmonics;
    const auto expectAfter = [&](void (ZySignalGeneratorEditor::*open)(), auto&& act, auto&& hasArrived) {
        (editor.*open)();
        ZyWindow& window = *ZyWindowSystem::GetActiveWindow();
        act(window);
        window.Close();
        (editor.*open)();
        EXPECT_TRUE(ComesTrue([&] { return ui.Settle(), hasArrived(); })); // Nobody hears before that it is read.
        ZyWindowSystem::GetActiveWindow()->Close();
    };
    const auto click = [](const char* button) {
        return [button](ZyWindow& window) { ZyFindControl<ZyButton>(window, button).OnClick.Fire({}); };
    };

    ui.WhenModal(ChooseNote(folder));
    expectAfter(&ZySignalGeneratorEditor::OpenHarmonicsGenerator, click("File"),
                [&] { return harmonics.sampleFilePath == file; });
    ui.WhenModal(ChooseNote(folder));
    expectAfter(
        &ZySignalGeneratorEditor::OpenAdvancedEditor,
        [](ZyWindow& window) { ClickCaptionButton(ZyFindControl(window, "CustomSample"), "Load"); },
        [&] { return generator.isCustomSampleEnabled; });

    const std::string gone = folder.GetPath() / "gone.wav";
    harmonics.LoadFromXml(ParseXml("<Harmonics X0=\"1\" X5=\"0.5\" SampleFilePath=\"" + gone + "\"/>"));
    const ZyHarmonics::List timbre = harmonics.magnitudes;
    expectAfter(&ZySignalGeneratorEditor::OpenHarmonicsGenerator, click("NewSeed"),
                [&] { return harmonics.magnitudes != timbre; });

    std::filesystem::rename(file, gone);
    editor.OpenHarmonicsGenerator();
    EXPECT_TRUE(ComesTrue([&] { return ui.Settle(), harmonics.loadedSample != nullptr; })) << "It is back.";
}

GUI_TEST(GeneratorEditor, ALoadedTimbreStaysThoughTheOneBeforeWaitedForItsSample)
{
    TestDesktop ui;
    const TemporaryFolder folder;
    const std::string file = MakeNote(folder);
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZyHarmonics& harmonics = editor.GetGenerator().harmonics;
    for (const std::string& awaited : {std::string("/gone.wav"), file})
    {
        harmonics = {};
        harmonics.LoadFromXml(ParseXml("<Harmonics X0=\"1\" SampleFilePath=\"" + awaited + "\"/>"));
        editor.OpenHarmonicsGenerator();
        ZyWindow& window = *ZyWindowSystem::GetActiveWindow();
        ZyFindControl<ZyButton>(window, "NewSeed").OnClick.Fire({});
        window.Close();
        harmonics.LoadFromXml(ParseXml("<Harmonics X0=\"1\" X5=\"0.5\" SampleFilePath=\"" + file + "\"/>"));
        const ZyHarmonics::List timbre = harmonics.magnitudes;
        editor.OpenHarmonicsGenerator();
        EXPECT_TRUE(ComesTrue([&] { return ui.Settle(), harmonics.loadedSample != nullptr; }));
        EXPECT_EQ(harmonics.magnitudes, timbre);
    }
}

GUI_TEST(GeneratorEditor, ALoadedPresetStaysThoughAFileWasChosenBefore)
{
    TestDesktop ui;
    const TemporaryFolder folder;
    const ZyXMLItem preset = ParseXml("<Preset Mode=\"Harmonics\"><Operations/><Harmonics X0=\"1\" X5=\"0.5\"" +
                                      (" SampleFilePath=\"" + MakeNote(folder)) + "\"/></Preset>");
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZySignalGenerator& generator = editor.GetGenerator();
    const auto expectPreset = [&](void (ZySignalGeneratorEditor::*open)(), auto&& choose) {
        generator = {};
        ui.WhenModal(ChooseNote(folder));
        (editor.*open)();
        choose(*ZyWindowSystem::GetActiveWindow());
        generator.LoadFromXml(preset);
        const ZyHarmonics::List timbre = generator.harmonics.magnitudes;
        editor.OpenHarmonicsGenerator(); // Reads the preset's own file after the one that was chosen.
        EXPECT_TRUE(ComesTrue([&] { return ui.Settle(), generator.harmonics.loadedSample != nullptr; }));
        EXPECT_EQ(generator.harmonics.magnitudes, timbre);
        EXPECT_FALSE(generator.isCustomSampleEnabled);
    };
    expectPreset(&ZySignalGeneratorEditor::OpenHarmonicsGenerator,
                 [](ZyWindow& window) { ZyFindControl<ZyButton>(window, "File").OnClick.Fire({}); });
    expectPreset(&ZySignalGeneratorEditor::OpenAdvancedEditor,
                 [](ZyWindow& window) { ClickCaptionButton(ZyFindControl(window, "CustomSample"), "Load"); });
}

GUI_TEST(GeneratorEditor, ANewSeedThatWaitsForASampleOutlivesItsEditor)
{
    TestDesktop ui;
    const auto generator = std::make_shared<ZySignalGenerator>();
    ZyHarmonics& harmonics = generator->harmonics;
    harmonics.LoadFromXml(ParseXml(R"(<Harmonics X0="1" X5="0.5" SampleFilePath="/gone.wav"/>)"));
    const ZyHarmonics::List timbre = harmonics.magnitudes;
    {
        ZySignalGeneratorEditor editor("knobs", generator);
        editor.OpenHarmonicsGenerator();
        ZyFindControl<ZyButton>(*ZyWindowSystem::GetActiveWindow(), "NewSeed").OnClick.Fire({});
    }
    ZySignalGeneratorEditor editor("sliders", generator);
    editor.OpenHarmonicsGenerator();
    EXPECT_TRUE(ComesTrue([&] { return ui.Settle(), harmonics.magnitudes != timbre; }));
}

GUI_TEST(GeneratorEditor, ControlVariesATimbreWhoseSampleIsGone)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZyHarmonics& harmonics = editor.GetGenerator().harmonics;
    harmonics.LoadFromXml(ParseXml(R"(<Harmonics X0="1" X5="0.5" SampleFilePath="/gone.wav"/>)"));
    editor.GetGenerator().mode = ZySignalGenerator::Mode::Harmonics;
    editor.Refresh();
    ui.Hold(ZySystemEvent::Control);
    for (int click = 0; click < 2; ++click)
    {
        const ZyHarmonics::List timbre = harmonics.magnitudes;
        ui.Click(ZyFindControl(editor, "Random"));
        while (harmonics.magnitudes == timbre)
            ui.Settle();
    }
}

/// Else the timbre would change when the harmonics generator is opened, which reads the file.
GUI_TEST(GeneratorEditor, ARandomTimbreGetsItsSampleAtOnce)
{
    TestDesktop ui;
    const TemporaryFolder folder;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ZySignalGenerator& generator = editor.GetGenerator();
    generator.harmonics.LoadFromXml(ParseXml("<Harmonics SampleFilePath=\"" + MakeNote(folder) + "\"/>"));
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    editor.Refresh();
    EXPECT_TRUE(ComesTrue([&] { // Half of them use no sample.
        ui.Click(ZyFindControl(editor, "Random"));
        return generator.harmonics.loadedSample != nullptr;
    }));
}

GUI_TEST(GeneratorEditor, TheMainShapeIsNotTyped)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    ui.Hold(ZySystemEvent::Shift);
    ui.Click(ZyFindControl(editor, "Shape"));
    EXPECT_NEAR(editor.GetGenerator().shape, 7.5, 0.2);
}

GUI_TEST(GeneratorEditor, ManyHarmonicsAreNumberedInEvenSteps)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    editor.GetGenerator().mode = ZySignalGenerator::Mode::Harmonics;
    editor.GetGenerator().harmonics.count = 127;
    editor.Refresh();
    ui.window.SetSize({640, 400});
    ui.window.PaintNow();
    const auto& graph = ZyFindControl<ZyGraphEditor>(editor, "Magnitudes");
    std::set<int> lines;
    for (int harmonic = 0; harmonic < 126; ++harmonic)
        lines.insert(ZyRoundPixel(127 * graph.Snap(ZyAxis::X, harmonic / 127.0)));
    lines.erase(127); // The end of the axis.
    const int step = *std::next(lines.begin());
    for (const int line : lines)
        EXPECT_EQ(line % step, 0);
}

GUI_TEST(GeneratorEditor, TheViewerShiftsThePhase)
{
    TestDesktop ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>();
    const ZyControl& viewer = ZyFindControl(editor, "Viewer");
    const double& phase = editor.GetGenerator().operations.phase;
    ui.Drag(viewer, {20, 20}, {50, 20});
    EXPECT_DOUBLE_EQ(phase, 30.0 / viewer.GetSize().x);
    ui.Wheel(viewer, 200);
    EXPECT_EQ(phase, 1);
    ui.DoubleClick(viewer);
    EXPECT_EQ(phase, 0);
}

GUI_TEST(GeneratorEditor, DescriptionAndStateReachTheGenerator)
{
    TestDesktop ui;
    ZySignalGeneratorEditor first, second({}, {}, ZyValueControlKind::ValueButton, true);
    ZyXMLItem description, state;
    description.SetAttribute("type", zySignalGeneratorShapeNames.GetName(3).ToLower());
    first.LoadFromXml(description);
    first.StoreState(state);
    second.LoadState(state);
    EXPECT_EQ(second.GetGenerator().shape, 3);
    EXPECT_EQ(second.GetGenerator().GetWaveform().samples, first.GetGenerator().GetWaveform().samples);

    description.SetAttribute("type", "Wobble");
    EXPECT_THROW(first.LoadFromXml(description), ZyException);
}
