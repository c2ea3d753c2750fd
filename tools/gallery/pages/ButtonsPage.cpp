// Buttons, check boxes and selectors.

#include "gallery/PageParts.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/controls/ZyCheckBox.h"
#include "gui/controls/ZyRepeaterButton.h"
#include "gui/controls/ZySelector.h"
#include "gui/controls/ZyStaticSwitchButton.h"

namespace
{
// The dialog is a local variable and lives just as long as the question. ShowModal returns when it
// is answered, and only then is the line logged, with the modal value as a number because an
// enumeration has no text of its own.
void AskInDialog(ZyControl& owner, const ZyGalleryLog& log)
{
    ZyWindow dialog("Question", ZyWindow::Kind::Dialog);
    dialog.SetCaption("Keep the changes?");
    ZyBeginRow(dialog);
    ZyAddToLayout<ZySelector>(dialog, "What").AddItem("Enter says yes, wherever the focus is.");
    ZyBeginRow(dialog);
    // Makes Yes the answer to Enter, which is what the text above promises.
    ZyAddToLayout<ZyButton>(dialog, "Yes", ZyButton::Kind::Yes).SetDefaultButton();
    ZyAddToLayout<ZyButton>(dialog, "No", ZyButton::Kind::No);
    log("Question answered " + ZyString::FromInteger(static_cast<int>(dialog.ShowModal(&owner))));
}

// LogClicks returns the control it was given, which lets a line create a button, connect it and
// then change it. Where the buttons differ, the change is at the end of the line.
void AddPushButtons(ZyControl& panel, const ZyGalleryLog& log)
{
    ZyBeginRow(panel);
    LogClicks(ZyAddToLayout<ZyButton>(panel, "Push", "Push"), log);
    LogClicks(ZyAddToLayout<ZyRepeaterButton>(panel, "Hold", "Hold"), log);
    // The click comes long after this function has returned, so the handler holds its own copy of
    // the log. The panel is held by reference and is also the handler's target and the owner of
    // the dialog.
    ZyAddToLayout<ZyButton>(panel, "Ask", "Ask...").OnClick.Connect(panel, [&panel, log] { AskInDialog(panel, log); });
    ZyBeginRow(panel);
    LogClicks(ZyAddToLayout<ZyButton>(panel, "Process", ZyButton::Kind::Process), log);
    LogClicks(ZyAddToLayout<ZyButton>(panel, "Copy", ZyStdIcon::ClipboardCopy), log).GetPlacement().ratio.x = 0;
    LogClicks(ZyAddToLayout<ZyButton>(panel, "Flat", "Flat"), log).SetControlType(ZyControlType::NoBackground);
    LogClicks(ZyAddToLayout<ZyButton>(panel, "Disabled", "Disabled"), log).Enable(false);
    ZyBeginRow(panel);
    LogClicks(ZyAddToLayout<ZyButtonWithInfo>(panel, "Info", "Save", "Keeps the settings in a file.", ZyStdIcon::Save),
              log);
}

// Like LogClicks, LogChanges returns its control. The getter passed along says which value belongs
// in the log, here whether the button is switched on.
void AddSwitches(ZyControl& panel, const ZyGalleryLog& log)
{
    ZyBeginRow(panel);
    auto& pause = ZyAddToLayout<ZyButton>(panel, "Pause", ZyContentData("Pause").SetImage(ZyStdIcon::Pause));
    LogChanges(pause, log, &ZyButton::IsSwitched).SetSwitchable(true);
    // The content for the switched state. "Pause" is shown while the button is off and "Play"
    // while it is on.
    pause.SetSwitchedContent(ZyContentData("Play").SetImage(ZyStdIcon::Play));
    auto& flat = ZyAddToLayout<ZyButton>(panel, "FlatSwitch", "Flat and on");
    LogChanges(flat, log, &ZyButton::IsSwitched).BindCheck(true);
    flat.SetControlType(ZyControlType::NoBackground);
    LogChanges(ZyAddToLayout<ZyStaticSwitchButton>(panel, "Thick", "Thick", true), log,
               &ZyStaticSwitchButton::IsSwitched);
    LogChanges(ZyAddToLayout<ZyStaticSwitchButton>(panel, "Fill", "Fill", false), log,
               &ZyStaticSwitchButton::IsSwitched);

    ZyBeginRow(panel);
    ZyButtonGroup speeds(0);
    // Counts up with the names, so Slow has the value 0, Medium 1 and Fast 2. A name put in the
    // middle would shift the values after it.
    int value = 0;
    for (const char* name : {"Slow", "Medium", "Fast"})
        speeds.Add(LogChanges(ZyAddToLayout<ZyButton>(panel, name, name), log, &ZyButton::IsSwitched), value++);
}

void AddCheckBoxes(ZyControl& panel, const ZyGalleryLog& log)
{
    // The return type must be written out: without it the lambda would return a copy of the check
    // box instead of the one in the panel, and the calls chained to it would miss their target.
    // The name serves as the caption too.
    const auto add = [&](const char* name, ZyCheckBoxState state) -> ZyCheckBox& {
        return LogChanges(ZyAddToLayout<ZyCheckBox>(panel, name, name, state), log, &ZyCheckBox::GetState);
    };
    ZyBeginRow(panel);
    add("Two states", ZyCheckBoxState::On);
    // Starts in the grayed state, the third one, next to a box that has only on and off.
    add("Three states", ZyCheckBoxState::Grayed).SetThreeState(true);
    add("Unavailable", ZyCheckBoxState::On).Enable(false);
    ZyBeginRow(panel);
    // All three boxes start as on and are then handed to one group, in the order in which they
    // appear.
    ZyCheckBoxGroup channels;
    for (const char* name : {"Left", "Right", "Left + Right"})
        channels.Add(add(name, ZyCheckBoxState::On));
    ZyBeginRow(panel);
    LogChanges(ZyAddToLayout<ZyCheckBoxWithInfo>(panel, "Tablet", "Tablet mode", "The pointer stays under the pen."),
               log, &ZyCheckBox::GetState);
}

void AddSelectors(ZyControl& panel, const ZyGalleryLog& log)
{
    // Each selector gets a row of its own. The return type is a reference for the same reason as
    // in AddCheckBoxes: SetShaded and its like must reach the selector in the panel.
    const auto add = [&](const char* name, std::initializer_list<const char*> items) -> ZySelector& {
        ZyBeginRow(panel);
        auto& selector = ZyAddToLayout<ZySelector>(panel, name);
        for (const char* item : items)
            selector.AddItem(item);
        // Set before LogChanges is called, so this first selection is not logged as if the user
        // had made it.
        selector.SetSelection(1);
        return LogChanges(selector, log, &ZySelector::GetSelection);
    };
    add("Slots", {"A", "B", "C", "D"}).SetShaded(true);
    add("Band", {"Normal", "1/3 oct", "1 oct"}).SetBandMarker(true);
    add("Column", {"Momentary", "Short-term", "Integrated"}).SetOrientation(ZyAxis::Y);
}
} // namespace

// Two rows of two titled panels. Each Add function fills the panel it is given and begins its own
// rows in there, so the groups can be moved without touching their content.
void FillButtonsPage(ZyControl& page, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    AddPushButtons(AddTitledPanel(page, "Push buttons"), log);
    AddSwitches(AddTitledPanel(page, "Switches"), log);
    ZyBeginRow(page);
    AddCheckBoxes(AddTitledPanel(page, "Check boxes"), log);
    AddSelectors(AddTitledPanel(page, "Selectors"), log);
}
