// Edits of every kind. Each tells its text when the user has changed it.

#include "gallery/Pages.h"
#include "gui/controls/ZyStatic.h"
#include "gui/edits/ZyComboEdit.h"

namespace
{
// Returns the edit as its own type, so that a combo edit or a multi-line edit can be set up
// further with calls that a plain edit lacks. The text goes in through the constructor, before the
// handler is connected, and is therefore not logged as a change.
template <typename Edit = ZyEdit>
Edit& AddEdit(ZyControl& page, const ZyGalleryLog& log, const char* name, const ZyString& text = {},
              bool hasKeyboardButton = false)
{
    auto& edit = page.AddChild<Edit>(name, text, hasKeyboardButton);
    ZyStatic::CreateLabel(page, name, edit);
    edit.OnNotify.Connect(edit, [&edit, log] { log(edit.GetName() + " " + edit.GetText()); });
    return edit;
}
} // namespace

void FillEditsPage(ZyControl& page, const ZyGalleryLog& log)
{
    AddEdit(page, log, "Name").SetHint("The name of this track");
    AddEdit(page, log, "Track", "Lead vocal", true);
    AddEdit(page, log, "Centred", "Lead vocal").SetCenterText(true);
    AddEdit(page, log, "Password", "secret").SetShowCharacter(u'●');
    ZyEdit& number = AddEdit(page, log, "Number", "", true);
    number.SetHint("Four digits at most");
    // The filter decides which characters may be typed and the next line how many, which together
    // keep the promise of the hint.
    number.SetFilter(ZyCharFilter::IntegerFilter);
    number.SetMaxLength(4);
    AddEdit(page, log, "Read-only", "/home/engineer/presets").SetReadOnly(true);
    AddEdit(page, log, "Disabled", "Lead vocal").Enable(false);
    AddEdit<ZyComboEdit>(page, log, "Combo", "Drumset").SetItems({"Drumset", "Bass", "Guitar", "Lead vocal"});

    // Long enough to wrap, with an empty line inside, and used twice so that the wrapped and the
    // unwrapped edit can be compared on the same text.
    const ZyString notes = "The bass masks the kick below 80 Hz, and the guitars cover the voice between two and four "
                           "kilohertz, most of all in the last chorus, where the second pair comes in.\n\nTry a shelf.";
    AddEdit<ZyMultiLineEdit>(page, log, "Wrapped", notes, true).SetMinimalLines(3);
    auto& unwrapped = AddEdit<ZyMultiLineEdit>(page, log, "Unwrapped", notes);
    unwrapped.SetWrapLines(false);
    unwrapped.SetMinimalLines(3);
}
