// A button for each message box and text prompt, which tells the answer.

#include "dialogs/ZyEditTextDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gallery/PageParts.h"

void FillMessagesPage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({400, 0});
    // The button's action keeps a copy of the prompt, because the one passed in is a temporary
    // that ends with the call. Without a text from the dialog, the answer is "cancelled".
    const auto addPrompt = [&](const char* name, const ZyTextPrompt& prompt) {
        AddAskingButton(page, log, name,
                        [&page, prompt] { return ZyEditTextDialog::AskForText(prompt, &page).value_or("cancelled"); });
    };

    AddAskingButton(page, log, "Information", [&page] {
        ZyMessageDialogWindow::ShowInformation("No new updates have been found.", &page);
        // A plain message has no answer to tell, so a fixed word stands in once the box has
        // returned.
        return "closed";
    });
    AddAskingButton(page, log, "Error", [&page] {
        ZyMessageDialogWindow::ShowError("Couldn't connect to Tarvelon server.", &page);
        return "closed";
    });
    AddAskingButton(page, log, "Question", [&page] {
        const char* question = "Are you sure you want to reset the default editor size and style?";
        // The result is used as a bool, so whatever doesn't count as a yes is told as "no".
        return ZyMessageDialogWindow::ShowQuestion(question, &page, ZyModalValue::No) ? "yes" : "no";
    });
    // Fields left out of a prompt keep their defaults, so each of these names only what sets it
    // apart.
    addPrompt("Name", {.info = "Enter a name for the preset", .text = "Unnamed preset", .caption = "Rename"});
    addPrompt("Password", {.info = "Enter your password", .isPassword = true});
    addPrompt("Notes", {.info = "What should others know?", .caption = "Notes", .isMultiLine = true});
}
