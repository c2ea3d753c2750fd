/*
 * Uses the envelope and signal generator editors as a user would and checks the data behind them.
 * The scenes turn names, shares of a plot and list rows into screen points, the inherited hands
 * click or drag there, and WaitUntil then polls the envelope or generator until the change has
 * arrived. Many waits end in "true" and serve only to run a piece of code through WaitUntil.
 * Windows open and close along the way, so a test waits for the next window before it looks for
 * anything in it.
 */
#include "dialogs/ZyMessageDialogWindow.h"
#include "gallery/Scene.h"
#include "graphs/ZyGraphEditor.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyMenu.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"
#include "support/FindCaptionButton.h"
#include "support/TemporarySettings.h"

#include <fstream>
#include <numbers>

namespace
{
class ModulationScene : public Scene
{
protected:
    using Scene::Scene;

    static ZyPoint FindInCaption(const char* owner, const char* name)
    {
        ZyPoint place;
        // The comma drops the assigned value and yields true, so the first pass that gets through
        // ends the wait. The point is 8 pixels inside the button's corner.
        WaitUntil([&] { return place = FindCaptionButton(Get(owner), name).ToScreen({8, 8}), true; });
        return place;
    }

    /// A place in a graph editor's plot, as shares of its width and height.
    static ZyPoint FindInPlot(const char* name, double x, double y)
    {
        ZyPoint place;
        GetPlace(name);
        WaitUntil([&] {
            const auto& editor = Get<ZyGraphEditor>(name);
            const ZyPointF pixel = editor.Map({}).ToPixel({x, y});
            place = editor.ToScreen({ZyRoundPixel(pixel.x), ZyRoundPixel(pixel.y)});
            return true;
        });
        return place;
    }

    // Takes a function rather than a list, so that the list is looked up within the wait and not
    // before its window exists. The point is 10 pixels inside the item's top left corner.
    static ZyPoint FindItem(const std::function<ZyListBox&()>& getList, int index)
    {
        ZyPoint place;
        WaitUntil([&] {
            const ZyRect item = getList().GetItemRect(index);
            place = getList().ToScreen({item.x1 + 10, item.y1 + 10});
            return true;
        });
        return place;
    }

    // The button may be a name or a point, as Click takes both. Waiting for the next window keeps
    // later lookups from finding the one that is about to close.
    void Answer(auto button, const char* nextWindow)
    {
        Click(button);
        WaitForWindow(nextWindow);
    }

    TemporarySettings m_home;
};

struct EnvelopeScene : ModulationScene
{
    EnvelopeScene() : ModulationScene("Envelope") {}

    static ZyPoint At(double x, double y) { return FindInPlot("Envelope/Graph", x, y); }
    static ZyEnvelope& GetEnvelope() { return Get<ZyEnvelopeEditorControl>("Envelope").GetGraph().GetEnvelope(); }
    // The reference is into the vector of points, so it must not be kept while points are added or
    // removed. A missing index throws.
    static ZyEnvelope::Point& GetPoint(std::size_t index) { return GetEnvelope().points.at(index); }
    // The mouse moves in whole pixels, so a dragged point comes only close to the value aimed at.
    static bool IsNear(double value, double expected) { return std::abs(value - expected) < 0.01; }
};
RUN_ON_BOTH_DESKTOPS(EnvelopeScene);

struct GeneratorScene : ModulationScene
{
    GeneratorScene() : ModulationScene("Generator") {}

    static ZySignalGenerator& GetGenerator() { return Get<ZySignalGeneratorEditor>("Signal").GetGenerator(); }

    /// Does something, and waits for another waveform.
    static void ExpectNewWaveform(const std::function<void()>& action,
                                  std::source_location caller = std::source_location::current())
    {
        ZyWaveform before;
        // The old waveform has to be taken before the action. An action that changes no sample
        // lets the second wait fail.
        WaitUntil([&] { return before = GetGenerator().GetWaveform(), true; });
        action();
        WaitUntil([&] { return GetGenerator().GetWaveform().samples != before.samples; }, caller);
    }

    /// Half a second of 220 Hz with a third harmonic.
    std::string WriteSample() const
    {
        const std::string path = m_home.GetPath() / "tone.wav";
        std::ofstream file(path, std::ios::binary);
        // Writes each number's raw bytes, so its type decides the width of the field: 4 bytes for
        // int, 2 for short. WAV is little-endian, and so must the machine be.
        const auto write = [&](auto... numbers) {
            (file.write(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...);
        };
        constexpr int rate = 44100, length = rate / 2;
        file << "RIFF";
        // The size of all that follows: 36 bytes of header and 2 for each of the 22050 samples,
        // 44136 in all.
        write(36 + 2 * length);
        file << "WAVEfmt ";
        // PCM with one channel, 44100 samples and 88200 bytes a second, 2 bytes per sample, 16
        // bits.
        write(16, short{1}, short{1}, rate, 2 * rate, short{2}, short{16});
        file << "data";
        write(2 * length);
        for (int index = 0; index < length; ++index)
        {
            const double angle = 2 * std::numbers::pi * 220 * index / rate;
            // The peaks can add up to 24000 at most, which fits a short. The last factor fades the
            // tone evenly towards silence.
            write(
                static_cast<short>((16000 * std::sin(angle) + 8000 * std::sin(3 * angle)) * (length - index) / length));
        }
        return path;
    }

    void ChooseFile(auto button, const std::filesystem::path& path)
    {
        // Waits for no window after the final click, because the outcome differs: a good file
        // leads back to the editor, a bad one to a message.
        Answer(button, "AudioFileAnalysis");
        Click("path");
        // The text is set again on each pass until the edit has the focus, without which Return
        // would not reach it.
        WaitUntil([&] {
            auto& edit = Get<ZyEdit>("path");
            edit.SetText(path.parent_path().string());
            return edit.HasFocus();
        });
        Type({"Return"});
        // Takes the first row without looking at its name, so the file has to be the first in its
        // folder's list.
        Click(FindItem([]() -> ZyListBox& { return Get<ZyListBox>("FileList"); }, 0));
        Click("AudioFileAnalysis/ok");
    }
};
RUN_ON_BOTH_DESKTOPS(GeneratorScene);
} // namespace

TEST_P(EnvelopeScene, PointsCurvatureAndSmoothingAreDragged)
{
    Drag(At(0.7, 0.3), At(0.8, 0.1));
    WaitUntil([] { return IsNear(GetPoint(3).x, 0.8) && IsNear(GetPoint(3).y, 0.1); });
    // The handle for smoothing is 7 pixels to the left of the point. Dragging it far to the left,
    // to 0.5, brings the smoothing to exactly 1.
    Drag(At(0.8, 0.1) - ZyPoint{7, 0}, At(0.5, 0.1));
    WaitUntil([] { return GetPoint(3).smoothX1 == 1; });
    // Grabs the curve between point 3 and the next one, so the curvature changes and not a point.
    Drag(At(0.9, 0.475), At(0.9, 0.9));
    WaitUntil([] { return GetPoint(3).c == 1; });
}

TEST_P(EnvelopeScene, ACurveIsDrawnAndErased)
{
    m_hands->Hold("ctrl", true);
    Drag(At(0.1, 0.2), At(0.9, 0.2));
    // Both places lie within the drawn stretch from 0.1 to 0.9.
    WaitUntil([] { return IsNear(GetEnvelope().GetValueAt(0.2), 0.2) && IsNear(GetEnvelope().GetValueAt(0.85), 0.2); });
    // Erasing with the right button starts and ends beyond the drawn stretch, so that none of its
    // points remain.
    m_hands->Move(At(0.05, 0.5));
    m_hands->Press(ZyMouseButton::Right);
    m_hands->Move(At(0.95, 0.5));
    m_hands->Release(ZyMouseButton::Right);
    m_hands->Hold("ctrl", false);
    Expect("Envelope is 2");
}

TEST_P(EnvelopeScene, APointSnapsAndIsCancelled)
{
    Answer("Open", "EnvelopeWindow");
    Click(FindInPlot("graph", 0.05, 0.95), ZyMouseButton::Right);
    WaitForWindow("EnvelopeMenu");
    const ZyRect menu = GetPlace("EnvelopeMenu");
    // Grabs the menu near its top edge and moves it 30 pixels to the left, which the next line
    // checks exactly.
    Drag({menu.x2 - 20, menu.y1 + 12}, {menu.x2 - 50, menu.y1 + 12});
    WaitUntil([&] { return Get<ZyWindow>("EnvelopeMenu").GetScreenPosition().x == menu.x1 - 30; });
    Click("SnaptogridY");
    Answer("EnvelopeMenu/okbutton", "EnvelopeWindow");
    Drag(FindInPlot("graph", 0.7, 0.3), FindInPlot("graph", 0.7, 0.615));
    // The point was dropped at 0.615 and must be at 0.6. The tolerance is far below one pixel, so
    // only snapping can meet it.
    WaitUntil([] { return std::abs(GetPoint(3).y - 0.6) < 1e-9; });
    Click("cancelbutton");
    // Cancelling has to take back both the moved point and the setting from the menu.
    WaitUntil([] { return GetPoint(3).y == 0.3 && !GetEnvelope().snapsToGridY; });
}

TEST_P(EnvelopeScene, PresetsArePicturesOfTheSameRange)
{
    for (const double top : {1.0, 2.0})
    {
        WaitUntil([=] { return GetEnvelope().maxY = top, true; });
        Answer(FindInCaption("Envelope", "presetbutton"), "zyenvelopepresets");
        Click("listbox/add");
        WaitUntil([] { return std::ranges::count_if(ZyWindowSystem::GetWindows(), &ZyWindow::IsOpen) == 1; });
        // Removes a point after each save, so the envelope differs from the preset and loading has
        // something to bring back.
        WaitUntil([] { return GetEnvelope().points.pop_back(), true; });
    }
    Answer(FindInCaption("Envelope", "presetbutton"), "zyenvelopepresets");
    // Two presets were saved, but the range is still 2 and only the one saved with it may be
    // listed.
    WaitUntil([] { return Get<ZyListBox>("listbox").GetItemCount() == 1; });
    Click(FindItem([]() -> ZyListBox& { return Get<ZyListBox>("listbox"); }, 0));
    Click("listbox/load");
    Expect("Envelope is 4");
}

TEST_P(GeneratorScene, AWaveformIsMorphedAndGivenSteps)
{
    Click("Viewer", ZyMouseButton::Right);
    WaitForWindow("SignalTypeMenu");
    ExpectNewWaveform(
        [&] { Click(FindItem([]() -> ZyListBox& { return Get<ZyMenu>("SignalTypeMenu").GetList(); }, 3)); });
    WaitUntil([] { return GetGenerator().shape == 3; });
    WaitForWindow("Gallery");
    for (const char* name : {"Shape", "EnvelopeDepth", "StepDepth", "Smoothness"})
        ExpectNewWaveform([&] { Click(name); });

    Answer("EditStepDepth", "StepSequencerEditor");
    // The type is chosen first; the one click in the graph then sets both the shape and the level
    // of step 3.
    Click("Type5");
    ExpectNewWaveform([&] { Click(FindInPlot("graph", 0.45, 0.8)); });
    Expect("shape of step 3");
    Expect("level of step 3");
    WaitUntil([] { return GetGenerator().steps.types[3] == 5; });
    ExpectNewWaveform([&] { Click("cancelbutton"); });
    // Cancelling has to restore the whole default sequence, not just the step that was clicked.
    WaitUntil([] { return GetGenerator().steps == ZyStepSequence(); });
}

TEST_P(GeneratorScene, AWaveformIsBentAndGivenASample)
{
    Answer("Advanced", "AdvancedShapeEditor");
    const auto clickLeftOfCentre = [&](const char* name) {
        const ZyRect place = GetPlace(name);
        // Clicks at a quarter of the width. The click has to change the value, or the wait for a
        // new waveform would fail.
        ExpectNewWaveform([&] { Click(ZyPoint{place.x1 + place.GetWidth() / 4, place.y1 + 8}); });
    };
    clickLeftOfCentre("Skew");
    Expect("waveform bent");
    clickLeftOfCentre("Harmonics/5");
    Expect("level of shape harmonic 3");
    clickLeftOfCentre("5phase");
    Expect("phase of shape harmonic 3");
    Click(FindInCaption("Transform", "Enabled"));
    // Enabling one transformation must leave the other disabled.
    WaitUntil([] { return Get("Transform/Graph").IsEnabled() && !Get("AmplitudeTransform/Graph").IsEnabled(); });
    ExpectNewWaveform([&] { Click(FindInPlot("Transform/Graph", 0.3, 0.8), ZyMouseButton::Middle); });

    // The depth has no use without a sample, so it is disabled before the file is chosen and
    // enabled after.
    WaitUntil([] { return !Get("Depth").IsEnabled(); });
    ChooseFile(FindInCaption("CustomSample", "Load"), WriteSample());
    WaitUntil([] { return Get("Depth").IsEnabled(); });
    WaitForWindow("AdvancedShapeEditor");
    clickLeftOfCentre("Depth");
}

TEST_P(GeneratorScene, AWaveformBecomesHarmonicsAndAPreset)
{
    Click("Convert");
    WaitUntil([] { return GetGenerator().mode == ZySignalGenerator::Mode::Harmonics && !Get("Convert").IsEnabled(); });
    // The graph has 32 bars, and 4.5 / 32 is the middle of the one with index 4.
    ExpectNewWaveform([&] { Click(FindInPlot("Magnitudes", 4.5 / 32, 0.7)); });
    Expect("level of harmonic 4");

    Answer(FindInCaption("Signal", "presetbutton"), "ZySignalGeneratorpresets");
    Answer("listbox/add", "EditDialog");
    Type({"a", "Return"});
    WaitForWindow("Gallery");
    Answer(FindInCaption("Signal", "presetbutton"), "ZySignalGeneratorpresets");
    WaitUntil([] { return Get<ZyListBox>("listbox").GetItemCount() == 1; });
    // Resets the generator, so that a high level in the end can come only from the preset.
    WaitUntil([] { return GetGenerator() = {}, Get("Signal").Refresh(), true; });
    Click(FindItem([]() -> ZyListBox& { return Get<ZyListBox>("listbox"); }, 0));
    Click("listbox/load");
    GetPlace("Magnitudes");
    // The bar was clicked at 0.7; the lower limit leaves room for whole pixels.
    WaitUntil([] { return GetGenerator().harmonics.magnitudes[4] > 0.6f; });
}

TEST_P(GeneratorScene, HarmonicsComeFromASampleThatABadFileDoesNotDestroy)
{
    Click("ShowHarmonics");
    Answer("ModeHarmonics/Generator", "ZySignalGeneratorHarmonicsGenerator");
    ExpectNewWaveform([&] { Click("NewSeed"); });
    WaitUntil([] { return Get<ZyEdit>("Log").GetText() == "Sample not loaded or too short."; });
    const std::string path = WriteSample();
    ChooseFile("File", path);
    WaitUntil([] {
        const ZyHarmonics::List& levels = GetGenerator().harmonics.magnitudes;
        // The tone has a third harmonic but no second. The fundamental is index 0, so index 2 must
        // be high and index 1 low.
        return GetGenerator().harmonics.analysedPeriod && levels[2] > 0.6f && levels[1] < 0.3f;
    });
    WaitForWindow("ZySignalGeneratorHarmonicsGenerator");
    Drag(FindInPlot("Sample", 0.2, 0.5), FindInPlot("Sample", 0.5, 0.5));
    WaitUntil([] { return GetGenerator().harmonics.samplePosition > 0.49; });

    // Loaded settings name the same file, but come without its samples.
    WaitUntil([] { return GetGenerator().harmonics.loadedSample = nullptr, Get("Signal").Refresh(), true; });
    WaitUntil([] { return GetGenerator().harmonics.loadedSample != nullptr; });

    // The unnamed stream is destroyed at the end of the statement, so the file is overwritten and
    // closed before it is chosen.
    std::ofstream(path) << "noise";
    WaitUntil([] { return ZyMessageDialogWindow::InstallServices(), true; });
    ChooseFile("File", path);
    WaitForWindow("Message");
    // 22050 is the length that WriteSample gave the tone, half of 44100: the earlier sample is
    // still loaded after the failure.
    WaitUntil([] { return GetGenerator().harmonics.loadedSample->GetLength() == 22050; });
}
