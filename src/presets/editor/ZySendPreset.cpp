#include "presets/editor/ZySendPreset.h"

#include "core/text/ZyTranslate.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "dialogs/ZyNoteWindow.h"
#include "presets/ZyMakePresetSubmission.h"

void ZySendPreset(const ZyPresetManager& manager, ZyControl& owner)
{
    ZyNoteWindowWithAttachement window(
        "SendPreset", [&manager](const ZyPresetAuthor& author) { return ZyMakePresetSubmission(manager, author); });
    if (window.ShowModal(&owner) == ZyModalValue::Ok)
        ZyMessageDialogWindow::ShowInformation(ZyTranslate("Your preset has successfully been submitted."), &owner);
}
