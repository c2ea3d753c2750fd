// Reads the help of the windows that the product itself doesn't have.

#include "gui/base/ZyFindControl.h"
#include "modulation/editor/ZyEnvelopeEditor.h"
#include "modulation/editor/ZySignalGeneratorEditor.h"
#include "support/Proofreader.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"

namespace
{
// The settings are the first base, so they are in place before the desktop is built and are
// removed after it.
struct Reader : TemporarySettings, TestDesktop
{
    void CheckNewest(const Words& wanted) const
    {
        ProofreadWindow(*ZyWindowSystem::GetWindows().back(), GetPath() / "manual", wanted);
    }

    void CheckNextDialog(const Words& wanted)
    {
        // The words are copied because the check runs later, when the dialog opens. Closing the
        // dialog lets the call that opened it return.
        WhenModal([this, wanted](ZyWindow& dialog) {
            CheckNewest(wanted);
            dialog.Close();
        });
    }
};
} // namespace

GUI_TEST(ModulationHelp, GeneratorAndItsWindowsExplainThemselves)
{
    Reader ui;
    auto& editor = ui.Show<ZySignalGeneratorEditor>("Signal");
    editor.SetCaption("Signal generator");
    // The mode is set directly in the generator, so the editor shows it only after Refresh.
    for (const auto mode : {ZySignalGenerator::Mode::Normal, ZySignalGenerator::Mode::Harmonics})
    {
        editor.GetGenerator().mode = mode;
        editor.Refresh();
        ui.CheckNewest({"Shape button", "Harmonics button", "Randomize button", "Magnitudes graph", "Phases graph"});
    }
    // Each call from here opens another window, and CheckNewest reads the last in the list, so
    // each check has to follow its own call.
    editor.OpenAdvancedEditor();
    ui.CheckNewest({"Custom sample panel", "Shape panel", "Harmonics panel", "Shape transformation graph",
                    "Amplitude transformation graph"});
    editor.OpenHarmonicsGenerator();
    ui.CheckNewest({"Harmonics generator", "Generator panel", "Harmonicity", "Slope", "Fullness", "Fundamental minimum",
                    "Random seed button", "Post-processor panel", "Sharpen", "Noise", "Clean", "Compress", "Harmonize",
                    "Sample analyzer panel", "Sample ratio", "Load file button", "Sample graph", "Period graph"});
    editor.OpenStepSequencer();
    ui.CheckNewest({"Presets button"});
    // Has to be set up before EditEnvelope, which opens the dialog and gives the test no chance to
    // act until it is closed.
    ui.CheckNextDialog({"Presets button"});
    editor.EditEnvelope();
}

GUI_TEST(ModulationHelp, EnvelopeAddsItsUsageToThatOfTheGraphEditor)
{
    Reader ui;
    ui.window.SetMinimalClientSize({640, 380});
    auto& editor = ui.Show<ZyEnvelopeEditorControl>("Envelope", std::make_shared<ZyEnvelope>());
    ui.CheckNewest({});
    // The pattern also fixes the order: the graph editor's "Zoomers" come before the envelope's
    // own text about points.
    EXPECT_THAT(ZyHelpPage::Compose(ZyFindControl(editor, "Graph")).markup.ToUTF8(),
                testing::ContainsRegex("Zoomers.*can be used to select points.*deletes all selected points"));
}
