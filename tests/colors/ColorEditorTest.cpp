/*
 * Drives the color widgets with simulated clicks and keys and compares colors, sliders, hex text
 * and pictures afterwards. An editor or button can be bound to a ZyColor that the caller owns, so
 * many tests hold that variable and read it back after the input. Editing bundles a desktop,
 * temporary settings and an editor. Tests of the dialog hand WhenModal a callback before the click
 * that opens it, since the callback has to act while the dialog is open.
 */
#include "colors/ZyColorButton.h"
#include "colors/ZyColorEditor.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyClipboard.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/edits/ZyEdit.h"
#include "gui/lists/ZyListBox.h"
#include "gui/values/ZyTracker.h"
#include "presets/ZyPresetElements.h"
#include "support/DoubledStyle.h"
#include "support/FindCaptionButton.h"
#include "support/Snapshot.h"
#include "support/TemporarySettings.h"
#include "support/TestDesktop.h"

#include <array>
#include <set>

namespace
{
std::string ToText(ZyColor color) { return color.ToHexString().ToUTF8(); }

// Members are initialized in the order of their declaration: color has to come before editor,
// which is given its address, and editor before field, which is looked up inside it.
struct Editing : TestDesktop
{
    explicit Editing(const char* hex = "20BCB2") : color(ZyColor::ParseHex(hex)) {}

    // A space follows each value, the last one too, so expected texts end with a space.
    std::string GetSliders(std::initializer_list<const char*> names) const
    {
        std::string texts;
        for (const char* name : names)
            texts += ZyFindControl<ZyTracker>(editor, name).GetValue()->GetText().ToUTF8() + " ";
        return texts;
    }
    std::string GetHsv() const { return GetSliders({"Hue", "Saturation", "Value"}); }

    void EnterHex(const char* text)
    {
        auto& hex = ZyFindControl<ZyEdit>(editor, "hex");
        Click(hex);
        // Selecting the old text makes the typed one replace it. Enter then commits it; tests of
        // text that was not entered must type without this helper.
        hex.SelectAll();
        Type(text);
        Key(ZyKeyEnter);
    }

    /// The plain style shows no buttons there.
    void ClickInCaption(const ZyString& name) const
    {
        ClickCaptionButton(editor, name);
        Settle();
    }

    TemporarySettings settings;
    ZyColor color;
    ZyColorEditor& editor = Show<ZyColorEditor>("editor", &color);
    ZyColorEditorField& field = ZyFindControl<ZyColorEditorField>(editor, "field");
};
} // namespace

GUI_TEST(ColorEditor, HexTextReachesVariableAndSliders)
{
    Editing ui;
    // One editor takes the cases in turn, and their order matters: black and grey keep the hue 170
    // of the blue before them. Hue runs to 255 around the circle, so green, at a third, is 85 and
    // blue 170. Six digits get the alpha FF.
    const std::array<const char*, 3> cases[] = {
        {"FF00FF", "FF00FFFF", "214 255 255 "}, {"0000ff40", "0000FF40", "170 255 255 "},
        {"000000", "000000FF", "170 255 0 "}, // Black keeps hue and saturation,
        {"808080", "808080FF", "170 0 128 "}, // and a grey the hue.
        {"#00ff00", "00FF00FF", "85 255 255 "}, {"0xFF8800", "FF8800FF", "22 255 255 "},
    };
    for (const auto& [typed, color, hsv] : cases)
    {
        ui.EnterHex(typed);
        EXPECT_EQ(ToText(ui.color), color);
        EXPECT_EQ(ui.GetHsv(), hsv) << typed;
        EXPECT_EQ(ZyFindControl<ZyEdit>(ui.editor, "hex").GetText(), color);
    }
    EXPECT_EQ(ui.GetSliders({"Red", "Green", "Blue", "Alpha"}), "255 136 0 255 ");
}

GUI_TEST(ColorEditor, TextThatIsNoColorKeepsTheColor)
{
    Editing ui;
    // Covers blanks, other letters, five, seven and nine digits, a doubled or bare prefix and a
    // sign. A parser that stops at the first bad character or accepts signed numbers would let
    // some of them through.
    for (const char* typed : {" ", "orange", "FF00zz", "12345", "1234567", "##123456", "-123456", "#", "0x123456789"})
    {
        ui.EnterHex(typed);
        EXPECT_EQ(ToText(ui.color), "20BCB2FF") << typed;
        EXPECT_EQ(ZyFindControl<ZyEdit>(ui.editor, "hex").GetText(), "20BCB2FF") << typed;
    }
}

GUI_TEST(ColorEditor, FieldGivesTheColorThatItShowsInEachMode)
{
    // The chosen box puts its component on the strip and the other two on the plane, which is 256
    // pixels wide and high. Values grow upwards: y = 50 gives 255 - 50 = 205, and y = 200 on the
    // strip gives 55.
    const std::array<const char*, 3> cases[] = {{"Huelabel", "85 40 205 ", "55 40 205 "},
                                                {"Saturationlabel", "40 255 205 ", "40 55 205 "},
                                                {"Valuelabel", "40 205 255 ", "40 205 55 "}};
    for (const auto& [box, afterPlane, afterStrip] : cases)
    {
        Editing ui("00FF0080");
        ui.Click(ZyFindControl(ui.editor, box));
        // Taken before the click, to compare what the user saw with what the click gives. The
        // picture doesn't carry the color's alpha, so that is filled in by hand.
        ZyColor shown = Snapshot(ui.field)({40, 50});
        shown.alpha = 0x80;
        ui.Click(ui.field, {40, 50});
        EXPECT_EQ(ui.GetHsv(), afterPlane);
        EXPECT_EQ(ToText(ui.color), ToText(shown)) << box;
        ui.Click(ui.field, {280, 200});
        EXPECT_EQ(ui.GetHsv(), afterStrip);
        // The strip has changed the whole plane, and the point chosen there must now show the new
        // color. The first six digits leave out the alpha.
        EXPECT_EQ(ToText(Snapshot(ui.field)({40, 50})).substr(0, 6), ToText(ui.color).substr(0, 6)) << box;
    }
}

GUI_TEST(ColorEditor, FieldGrowsWithTheStyle)
{
    Editing ui("00FF00");
    // The editor exists before the style doubles, so it has to adapt afterwards. A step of a
    // component then covers two pixels: 80 and 81 both give 40, 100 and 101 both give 50.
    const DoubledStyleScope doubled;
    ui.Click(ui.field, {80, 100});
    EXPECT_EQ(ui.GetHsv(), "85 40 205 ");
    EXPECT_EQ(Snapshot(ui.field)({81, 101}), ui.color);
    ui.Click(ui.field, {560, 400});
    EXPECT_EQ(ui.GetHsv(), "55 40 205 ");
}

GUI_TEST(ColorEditor, DragFromThePlaneAcrossTheStripKeepsTheHue)
{
    Editing ui("00FF00");
    // The drag ends at the x of the strip and above the field. It still belongs to the plane where
    // it began, so saturation and value stop at 255 and the hue stays 85.
    ui.Drag(ui.field, {10, 10}, {285, -20});
    EXPECT_EQ(ui.GetHsv(), "85 255 255 ");
}

GUI_TEST(ColorEditor, HueOfAPaleColorMovesStepByStep)
{
    Editing ui("807C7C");
    // Red exceeds the other channels by just 4, so a hue step moves a channel by about 4 * 6 / 255
    // = 0.09, which rounds to nothing. The hue would fall back to 0 each time if it were computed
    // anew from the channels.
    for (int step = 0; step < 3; ++step)
        ZyFindControl<ZyTracker>(ui.editor, "Hue").StepValue(1);
    EXPECT_EQ(ui.GetHsv(), "3 7 128 ");
}

GUI_TEST(ColorEditor, PasteTakesNothingButACopiedColor)
{
    Editing ui;
    // Plain text is refused even if it reads as a color; the paste below works because CopyColor
    // puts a color item on the clipboard.
    ZyClipboard::SetText("FF0000");
    ui.ClickInCaption("paste");
    EXPECT_EQ(ToText(ui.color), "20BCB2FF");

    ui.editor.CopyColor();
    // Moves the editor off the copied color, so that a paste without effect would be noticed.
    ui.editor.SetColor({});
    ui.ClickInCaption("paste");
    EXPECT_EQ(ToText(ui.color), "20BCB2FF");
}

GUI_TEST(ColorEditor, CopiesAndStoresHexTextThatWasNotEntered)
{
    Editing ui;
    ui.editor.FocusHexText();
    // Without Enter the text is still pending. Copying and storing both have to take it over
    // first, or they would use the old 20BCB2FF.
    ui.Type("FF8800");
    ui.ClickInCaption("copy");
    EXPECT_EQ(ZyClipboard::GetItem("TarvelonColor").GetText(), "FF8800FF");
    ui.ClickInCaption("presetbutton");
    // The list of presets opens in a window of its own, the last one in the window system.
    ui.Click(ZyFindControl(ZyFindControl(*ZyWindowSystem::Get().GetWindows().back(), "listbox"), "add"));
    const ZyListedItem stored = ZyPresetList("zycolor").Read();
    EXPECT_EQ(ZyGetPresetContent(stored->GetRequiredSubItem("preset")).GetAttribute("value"), "FF8800FF");
}

GUI_TEST(ColorEditor, AttributeAndStateHoldTheColor)
{
    ZyXMLItem item, editorState, buttonState;
    item.SetAttribute("color", "11223344");
    ZyColorEditor editor;
    editor.LoadFromXml(item);
    EXPECT_TRUE(editor.StoreState(editorState));
    ZyColorButton button;
    // Editor and button share one format of state, so either can load what the other stored. A
    // state without a color leaves the present one, as the empty item shows.
    button.LoadState(editorState);
    button.LoadState(ZyXMLItem());
    EXPECT_TRUE(button.StoreState(buttonState));
    EXPECT_EQ(buttonState.GetAttribute("color"), "11223344");
}

GUI_TEST(ColorEditor, PresetsAreShownAsColorsSteppedAndMixed)
{
    Editing ui;
    const auto openList = [&]() -> ZyListBox& {
        ui.ClickInCaption("presetbutton");
        return ZyFindControl<ZyListBox>(*ZyWindowSystem::Get().GetWindows().back(), "listbox");
    };
    for (const std::uint32_t rgb : {0x102030u, 0xD0E0F0u})
    {
        ui.editor.SetColor(ZyColor::FromRGB(rgb));
        ui.Click(ZyFindControl(openList(), "add"));
    }
    const ZyListBox& list = openList();
    ZyWindow& presets = *list.GetWindow();
    // The captured image covers the whole window, so the place in the row is shifted by the
    // position of the list. The limit of 12 is for the three channels together.
    const ZyPoint inFirstRow =
        list.GetWindowPosition() + ZyPoint{list.GetItemRect(0).x1 + 24, list.GetItemRect(0).y1 + 12};
    const ZyColor shown = presets.CaptureImage().GetRow(inFirstRow.y)[inFirstRow.x];
    EXPECT_LT(std::abs(shown.red - 0x10) + std::abs(shown.green - 0x20) + std::abs(shown.blue - 0x30), 12);
    presets.Close();
    const ZyListedItem stored = ZyPresetList("zycolor").Read();
    EXPECT_EQ(ZyGetPresetContent(stored->GetRequiredSubItem("preset")).GetAttribute("value"), "102030FF");

    int notifications = 0;
    // Connected before the loops, whose SetColor calls must not notify: 2 buttons with 40 clicks
    // each give exactly 80.
    ui.editor.OnNotify.Connect(ui.editor, [&] { ++notifications; });
    for (const char* button : {"presetnext", "Random"})
    {
        std::set<std::string> seen;
        for (int click = 0; click < 40; ++click)
        {
            // Resetting makes a click without effect put the empty color into the set and fail the
            // test. It also shows that stepping doesn't depend on the present color, as both
            // presets are still reached.
            ui.editor.SetColor({});
            ui.ClickInCaption(button);
            seen.insert(ToText(ui.color));
        }
        EXPECT_EQ(seen, (std::set<std::string>{"102030FF", "D0E0F0FF"})) << button;
    }
    EXPECT_EQ(notifications, 80);
}

GUI_TEST(ColorSelectButton, OkTakesHexTextThatWasNotEntered)
{
    TemporarySettings settings;
    TestDesktop ui;
    auto& button = ui.Show<ZyColorSelectButton>("Color");
    // Has to be registered before the click, which opens the dialog. The hex text has the focus
    // from the start, so typing needs no click.
    ui.WhenModal([&](ZyWindow& dialog) {
        EXPECT_EQ(dialog.GetName(), "ColorEditor");
        ui.Type("12345678");
        ui.Click(ZyFindControl(dialog, "buttonok"));
    });
    ui.Click(button);
    EXPECT_EQ(ToText(button.GetColor()), "12345678");
}

GUI_TEST(ColorSelectButton, LeavesWhatAnotherEditorHasChosenMeanwhile)
{
    TemporarySettings settings;
    TestDesktop ui;
    ZyColor color;
    auto& button = ui.Show<ZyColorSelectButton>("Color", &color);
    struct Case
    {
        const char *typed, *chosenElsewhere, *answer, *result;
    };
    // OK writes just what was chosen in this dialog, and entering the unchanged text is no choice.
    // Cancel gives back 111111 if nobody else has changed the variable, but must not undo the
    // 222222 set elsewhere.
    for (const auto& [typed, chosenElsewhere, answer, result] :
         {Case{"", "222222FF", "buttoncancel", "222222FF"}, Case{"", "222222FF", "buttonok", "222222FF"},
          Case{"333333FF", "222222FF", "buttoncancel", "222222FF"},
          Case{"333333FF", "222222FF", "buttonok", "333333FF"}, Case{"333333FF", "", "buttoncancel", "111111FF"}})
    {
        SCOPED_TRACE(std::string(typed) + " " + chosenElsewhere + " " + answer);
        color = ZyColor::FromRGB(0x111111);
        ui.WhenModal([&](ZyWindow& dialog) {
            ui.Type(typed);
            ui.Key(ZyKeyEnter);
            if (*chosenElsewhere)
                color = ZyColor::ParseHex(chosenElsewhere);
            ui.Click(ZyFindControl(dialog, answer));
        });
        ui.Click(button);
        EXPECT_EQ(ToText(color), result);
    }
}

GUI_TEST(ColorButton, ShowsItsFocusWithoutAFace)
{
    TestDesktop ui;
    auto& other = ui.window.AddChild<ZyEdit>("other");
    auto& button = ui.Show<ZyColorSelectButton>("Color");
    button.SetBorderless(true);
    // Another control takes the focus first, so the first picture surely shows the button without
    // it.
    other.SetFocus();
    const Snapshot before(button);
    button.SetFocus();
    EXPECT_FALSE(Snapshot(button) == before);
}

GUI_TEST(ColorButton, LeavesItsFormerVariableAlone)
{
    ZyColor former, present;
    ZyColorButton button("Color", &former);
    button.BindColor(&present);
    // Binding alone must not write to the former variable, and later changes must reach the
    // present one only.
    button.SetColor(ZyColor::FromRGB(0x123456));
    EXPECT_EQ(present, ZyColor::FromRGB(0x123456));
    EXPECT_EQ(former, ZyColor());
}

GUI_TEST(ColorSelectButton, LeavesTheVariableAloneOnceItIsDeleted)
{
    TemporarySettings settings;
    TestDesktop ui;
    ZyColor color = ZyColor::FromRGB(0x123456);
    auto& button = ui.Show<ZyColorSelectButton>("Color", &color);
    ui.WhenModal([&](ZyWindow& dialog) {
        // Deletes the button while its dialog is still open. Neither the click in the field nor
        // Escape may write to the variable from then on. The reference to the button dangles
        // afterwards, so the test reads the color alone.
        ui.window.DeleteChildren();
        color = ZyColor::FromRGB(0xABCDEF);
        ui.Click(ZyFindControl(dialog, "field"));
        ui.Key(ZyKeyEscape);
    });
    ui.Click(button);
    EXPECT_EQ(ToText(color), "ABCDEFFF");
}

GUI_TEST(ColorEditor, FieldLeavesAsMuchRoomBehindTheStripAsBeforeIt)
{
    // The plane takes 256 of the 312 pixels, which leaves 56 for the strip and the equal gaps on
    // its two sides.
    EXPECT_EQ(ZyColorEditorField().ComputeMinimalSize(), ZySize(312, 256));
}

GUI_TEST(ColorEditor, ShowsAndEditsTheVariableThatItIsGivenLater)
{
    ZyColor first = ZyColor::FromRGB(0x111111), second = ZyColor::FromRGB(0x123456);
    ZyColorEditor editor("editor", &first);
    editor.BindColor(&second);
    // Binding refreshes the text at once, before any input.
    EXPECT_EQ(ZyFindControl<ZyEdit>(editor, "hex").GetText(), second.ToHexString());
    editor.SetColor(ZyColor::FromRGB(0xFF0000));
    EXPECT_EQ(first, ZyColor::FromRGB(0x111111));
    EXPECT_EQ(second, ZyColor::FromRGB(0xFF0000));
}
