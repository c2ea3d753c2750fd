// Reads all help of the product, window by window.

#include "analyzer/editor/Channel.h"
#include "dialogs/ZyProgressWindow.h"
#include "parameters/editor/ZySelectParameter.h"
#include "plugin/editor/Frame.h"
#include "plugin/editor/ZySettingsWindow.h"
#include "presets/editor/ZySendPreset.h"
#include "support/Proofreader.h"

namespace
{
// Plays the user who opens the plug-in's windows and has their help proofread against the manual.
// The tests below reach a window in one of two ways. One that stays open beside the editor comes
// back from ChooseInSettings or GetNewest and goes straight to Check. A modal one blocks the call
// that opens it, so CheckNextDialog has to register its handler before that call, and the handler
// closes the dialog so that the test can go on.
class Reader : public User
{
public:
    void Check(ZyWindow& shown, const Words& wanted = {}) const { ProofreadWindow(shown, GetPath("manual"), wanted); }

    void CheckNextDialog(const Words& wanted = {})
    {
        // The handler runs after this method has returned, so it keeps a copy of the wanted words;
        // a reference could point to a temporary that is gone.
        WhenModal([this, wanted](ZyWindow& dialog) {
            Check(dialog, wanted);
            dialog.Close();
        });
    }

    // Proofreads the menu itself on the way. If the choice opens a modal dialog, this returns
    // after the dialog has closed, so such callers ignore the result.
    ZyWindow& ChooseInSettings(int id) const
    {
        Click(FindCaptionButton(editor, "settings"));
        Check(GetNewest());
        ChooseInMenu(id);
        return GetNewest();
    }

    Channel channel;
    // Must stay below the channel: members are initialised in the order of their declaration, and
    // this one needs a built channel.
    ZyWindow& editor = channel.OpenEditor();
};
} // namespace

GUI_TEST(ProductHelp, EditorExplainsItselfOnEveryTab)
{
    Reader ui;
    ui.Advance(100ms);
    ui.Check(ui.editor, {"ZyQuorlith",
                         "Presets button",
                         "Bypass button",
                         "! button",
                         "Channel mode button",
                         "Settings button",
                         "Averaging",
                         "Smoothness",
                         "Resolution",
                         "Gain",
                         "Slope",
                         "Decay",
                         "Deharmonize",
                         "This instance panel",
                         "Name",
                         "Color",
                         "Thick line",
                         "Fill the graph",
                         "Tracks panel",
                         "Global disable",
                         "Pause button",
                         "Normalize button",
                         "Super-resolution button",
                         "View type",
                         "Presets A to H",
                         "A/B button"});
    for (const ZyAnalyzerMode mode : {ZyAnalyzerMode::Sonogram, ZyAnalyzerMode::Collisions, ZyAnalyzerMode::Meters})
    {
        // The mode is changed in the effect, not by a click, so the editor gets 100 ms to follow
        // before it is read.
        ui.channel.analyzer.mode = mode;
        ui.Advance(100ms);
        ui.Check(ui.editor, {mode == ZyAnalyzerMode::Meters ? "Loudness meters" : "View type"});
    }
    // A control may be explained by the page of another: "Shown" leads to the GraphList, a caption
    // panel to the panel it belongs to, and "Channel0" to the Meters.
    EXPECT_EQ(ZyHelpPage::Compose(ZyFindControl(ui.editor, "Shown")).control.GetName(), ZyString("GraphList"));
    ZyControl& panel = ZyFindControl(ui.editor, "Visuals");
    EXPECT_EQ(&ZyHelpPage::Compose(*panel.GetCaptionPanel()).control, &panel);
    EXPECT_EQ(ZyHelpPage::Compose(ZyFindControl(ui.editor, "Channel0")).control.GetName(), ZyString("Meters"));
}

GUI_TEST(ProductHelp, EveryOtherWindowDoes)
{
    Reader ui;
    ui.Check(ui.ChooseInSettings(SettingsRow));
    ui.GetNewest().Close();
    ui.Check(ui.ChooseInSettings(MIDISettingsRow),
             {"MIDI settings", "Controllers panel", "Notes panel", "Preset switch trigger panel", "Learn", "Channel",
              "Controller", "Parameter button", "Range mode", "Value", "Max value", "Depth", "Invert", "Note", "Mode",
              "Min value"});
    EXPECT_TRUE(ui.GetNewest().GetHelp().Find(u"no parameters of its own"));
    ui.GetNewest().Close();
    // The windows from here to the colour editor are modal. A check registered after the opening
    // call would come too late, as that call waits for the dialog to close.
    ui.CheckNextDialog({"Color button"});
    ui.ChooseInSettings(StyleRow);
    ui.CheckNextDialog();
    ui.ChooseInSettings(ContactRow);
    ui.CheckNextDialog();
    ZySurroundSettingsWindow(*ui.channel.plugin).ShowModal(&ui.editor);
    ui.CheckNextDialog();
    ZySelectParameter(ui.channel.plugin->GetParameterList(), 0, &ui.editor);
    ui.CheckNextDialog({"Random button", "Presets button"});
    ui.Click(ZyFindControl(ui.editor, "Color"));

    ui.Click(FindCaptionButton(ui.editor, "presetbutton"));
    // Kept by reference, because the dialogs opened from its tree become the newest windows in
    // turn.
    ZyWindow& presets = ui.GetNewest();
    ui.Check(presets, {"Preset management window", "Folders tree", "Presets list"});
    for (const char* button : {"add", "import"})
    {
        ui.CheckNextDialog();
        ui.Click(ZyFindControl(ZyFindControl(presets, "tree"), button));
    }
}

GUI_TEST(ProductHelp, FormsMessagesAndProgressDoToo)
{
    Reader ui;
    ui.CheckNextDialog();
    ZySendPreset(ui.channel.plugin->GetPresets(), ui.editor);
    for (const auto show : {ZyMessageDialogWindow::ShowInformation, ZyMessageDialogWindow::ShowError})
    {
        ui.CheckNextDialog();
        show("A <file> & more", &ui.editor, {});
    }
    ui.CheckNextDialog();
    ZyMessageDialogWindow::ShowQuestion("Sure?", &ui.editor);

    // Shown without Run, so it doesn't block and can be proofread directly instead of in a
    // handler.
    ZyProgressWindow progress({.info = "Sending"});
    progress.ShowAndPaint(&ui.editor);
    ui.Check(progress);
}

GUI_TEST(ProductHelp, QuestionMarkLeadsToTheManualInTheBrowser)
{
    Reader ui;
    ui.WhenModal([&](ZyWindow& help) {
        ui.Check(help, {"View in web browser button"});
        ui.Click(ZyFindControl(help, "Generate"));
    });
    ui.Click(ZyFindControl(*ui.editor.GetCaptionPanel(), "Help"));
    const auto path = ui.GetPath("config/Tarvelon/Documentations/ZyQuorlith/ZyQuorlith_documentation.htm");
    ui.WaitUntil([&] { return ui.GetOpened() == path.string(); });
    EXPECT_THAT(ReadManual(ManualPage(path)), testing::ContainsRegex("First what.*Find what masks what.*Here we will"));
}
