#include "graphs/ZyGraphEditor.h"
#include "gui/base/ZyFindControl.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "gui/style/ZyStyleConfiguration.h"
#include "gui/values/ZyTracker.h"
#include "modulation/editor/ZyEditorParts.h"
#include "plugin/ZyHostNotices.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/editor/ZyEditorWindow.h"
#include "support/DeafHost.h"
#include "support/FindCaptionButton.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"
#include "test-effect/ModulationView.h"

#include <gmock/gmock.h>

#include <map>

namespace
{
/// The editors of a generator and an envelope, a control of an ADSR, and a host that writes down what it hears.
struct Recording : DeafHost, TestDesktop
{
    Recording()
    {
        ZyStartStyle();
        plugin->SetHostAdapter(this);
        editor = std::make_unique<ZyEditorWindow>(plugin, ZySize{800, 450}, [this](ZyControl& root, auto&) {
            ZyBeginRow(root);
            effect->adsr.UpdateEdited();
            ZyAddToLayout<ZyTracker>(root, "Sustain", ZyMakePercents(effect->adsr.GetEdited().sustain, 0))
                .OnNotify.Connect(root, [this] { effect->adsr.CommitEdit(*plugin); });
            root.AddLayout<ZyLayoutClient>(ZyAxis::X);
            return &ZyAddToLayout<ModulationView>(root, *effect, *plugin);
        });
        editor->OpenIn(1);
    }
    ~Recording() override
    {
        plugin->SetHostAdapter(nullptr);
        editor->CloseEditor();
    }

    void SendAutomation(int index, double value) override
    {
        notices.AddEdit(index, value);
        Listen();
    }
    void SetParameterHeld(int index, bool isHeld) override
    {
        notices.SetHeld(index, isHeld);
        Listen();
    }
    void Listen()
    {
        while (const auto edit = notices.TakeEdit())
            heard[plugin->GetParameterID(edit->parameter)] +=
                std::string(edit->begins ? "(" : "") + (edit->value ? "*" : "") + (edit->ends ? ")" : "");
    }

    ZyControl& Find(const char* name) const { return ZyFindControl(*editor, name); }
    ZyGraphEditor& GetGraph() const { return ZyFindControl<ZyGraphEditor>(Find("Envelope"), "Graph"); }
    ZyPoint GetThirdPoint() const
    {
        auto& envelope = ZyFindControl<ZyEnvelopeEditorControl>(*editor, "Envelope");
        const ZyPointF place = envelope.GetGraph().GetMapping(GetGraph()).ToPixel({0.45, 0.5});
        return {ZyRoundPixel(place.x), ZyRoundPixel(place.y)};
    }

    TemporarySettings settings;
    ZyHostNotices notices;
    std::map<ZyString, std::string> heard; ///< Of each parameter. Brackets are a gesture, stars are changes.
    ModulationEffect* const effect = new ModulationEffect;
    const std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin = std::make_shared<ZyTarvelonAudioEffectPlugin>(
        "Test", std::unique_ptr<ModulationEffect>(effect), ZyTarvelonAudioEffectPlugin::Options{});
    std::unique_ptr<ZyEditorWindow> editor;
};
} // namespace

GUI_TEST(Gestures, ModulationIsHeldFromItsFirstChangeToTheRelease)
{
    Recording user;
    const auto drag = [&](const ZyControl& control, ZyPoint from, ZyPoint step, const char* id) {
        SCOPED_TRACE(id);
        user.Move(control, from);
        user.Press();
        for (const int steps : {1, 2, 3})
        {
            user.Move(control, {from.x + steps * step.x, from.y + steps * step.y});
            EXPECT_TRUE(user.heard[id].ends_with("*"));
        }
        user.Advance(1s);
        EXPECT_TRUE(user.heard[id].ends_with("*"));
        user.Release();
        EXPECT_THAT(user.heard[id], testing::MatchesRegex("\\(\\*+\\)"));
    };
    const ZyControl& tracker = user.Find("EnvelopeDepth");
    drag(tracker, {30, 8}, {5, 0}, "Generator - Custom morph");
    drag(user.Find("Viewer"), {60, 40}, {9, 0}, "Generator - Transformations - Phase");
    drag(user.Find("Sustain"), {30, 8}, {5, 0}, "ADSR - Sustain");
    drag(user.GetGraph(), user.GetThirdPoint(), {0, 9}, "Envelope - Point 3 Y");

    // In a window that an editor has opened.
    user.Click(user.Find("Advanced"));
    drag(ZyFindControl(*ZyWindowSystem::GetWindows().back(), "Skew"), {30, 8}, {5, 0},
         "Generator - Transformations - Skew");
}

/// The last change is still on its way through the controls.
GUI_TEST(Gestures, AQuickReleaseEndsAGestureAndBeginsNone)
{
    Recording user;
    const ZyPoint point = user.GetThirdPoint(), end = user.GetGraph().ToScreen(point);
    user.Move(user.GetGraph(), point);
    user.Press();
    user.Move(user.GetGraph(), {point.x, point.y + 15});
    user.desktop->MoveMouse(end.x, end.y + 30);
    user.desktop->ReleaseButton(ZyNativeEvent::LeftButton);
    user.Settle();
    EXPECT_EQ(user.heard["Envelope - Point 3 Y"], "(**)");
}

GUI_TEST(Gestures, KeysNotchesChoicesAndPresetsAreGesturesOfTheirOwn)
{
    Recording user;
    auto& generator = ZyFindControl<ZySignalGeneratorEditor>(*user.editor, "Generator");
    ZyPresetManager& presets = generator.GetPresets();
    for (const double shape : {3, 9, ZySignalShapes::sine})
    {
        generator.GetGenerator().shape = shape;
        presets.GetList().AddPreset(*presets.GetList().Read(), presets.MakePreset("Preset"));
    }
    const auto expectGesture = [&](const char* id, const std::function<void()>& act) {
        const std::string before = user.heard[id];
        act();
        EXPECT_EQ(user.heard[id], before + "(*)");
    };
    const ZyControl& tracker = user.Find("EnvelopeDepth");
    expectGesture("Generator - Custom morph", [&] { user.Wheel(tracker, 1); });
    expectGesture("Generator - Custom morph", [&] { user.Click(tracker); });
    for (int press = 0; press < 2; ++press)
        expectGesture("Generator - Custom morph", [&] {
            user.editor->OfferEvent({.type = ZyNativeEvent::Type::KeyDown, .key = ZyKeyUp});
            user.Settle();
        });
    expectGesture("Generator - Shape", [&] { user.Click(FindCaptionButton(generator, "presetnext")); });
    expectGesture("Generator - Shape", [&] {
        user.Click(user.Find("Viewer"), ZyMouseButton::Right);
        const ZyListBox& list = dynamic_cast<ZyMenu&>(*ZyWindowSystem::GetWindows().back()).GetList();
        const ZyRect row = list.GetItemRect(list.FindItemById(7));
        user.Click(list, {row.x1 + 20, (row.y1 + row.y2) / 2});
    });
}

GUI_TEST(ModulationWindows, CancelTakesBackOnlyWhatWasDoneInThem)
{
    Recording user;
    ZyParameterSignalGenerator& parameter = user.effect->generator;
    const ZySignalGenerator &shown = parameter.GetEdited(), first = shown;
    ZySignalGenerator other = first;
    other.envelope.points = {{0, 0.25}, {1, 0.5}};
    other.steps.values.fill(0.25f);
    other.steps.values[7] = -1; // As in the window, by chance.
    parameter.SetModel(other);
    const std::vector<std::byte> project = user.plugin->StoreState();
    const auto start = [&] {
        parameter.SetModel(first);
        user.Advance(1s);
    };

    for (const bool isLoading : {false, true})
    {
        const auto load = [&] {
            if (isLoading)
                user.plugin->LoadState(project);
            user.Advance(1s);
        };
        start();
        user.WhenModal([&](ZyWindow& window) {
            user.Click(ZyFindControl(window, "graph"), {100, 80}, ZyMouseButton::Middle);
            EXPECT_NE(shown.envelope, first.envelope);
            load();
            user.Click(ZyFindControl(window, "cancelbutton"));
        });
        user.Click(user.Find("EditEnvelopeDepth"));
        EXPECT_EQ(shown.envelope, isLoading ? other.envelope : first.envelope);

        start();
        user.Click(user.Find("EditStepDepth"));
        const ZyWindow& steps = *ZyWindowSystem::GetWindows().back();
        const auto& graph = ZyFindControl<ZyGraphEditor>(steps, "graph");
        user.Click(graph, {graph.GetPlotRect().x2 - 2, graph.GetPlotRect().y2}); // The last one in use, the eighth.
        user.Click(graph, {graph.GetPlotRect().x1 + 2, graph.GetPlotRect().y2});
        EXPECT_NE(shown.steps, first.steps);
        load();
        ZyStepSequence expected = isLoading ? other.steps : first.steps;
        expected.values[1] = 0.5f;
        user.plugin->SetParameter(*user.plugin->GetParameterList().Match("Generator - Step sequencer - Value 2"), 0.75);
        parameter.GetModel(); // Does at once what a worker is about to do.
        user.Advance(1s);
        user.Click(ZyFindControl(steps, "cancelbutton"));
        EXPECT_EQ(shown.steps, expected);
    }
}
