// A button for each message box and text prompt, which tells the answer.

#include "dialogs/ZyEditTextDialog.h"
#include "dialogs/ZyMessageDialogWindow.h"
#include "gallery/Pages.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"

void FillMessagesPage(ZyControl& page, const ZyGalleryLog& log)
{
    page.SetMinimalClientSize({400, 0});
    const auto add = [&](const char* name, std::function<ZyString()> ask) {
        auto& button = page.AddChild<ZyButton>(name, name);
        page.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top).AddControl(button);
        button.OnClick.Connect(button, [=](const auto&) { log(ZyString(name) + " " + ask()); });
    };
    const auto addPrompt = [&](const char* name, const ZyTextPrompt& prompt) {
        add(name, [&page, prompt] { return ZyEditTextDialog::AskForText(prompt, &page).value_or("cancelled"); });
    };

    add("Information", [&page] {
        ZyMessageDialogWindow::ShowInformation("No new updates have been found.", &page);
        return "closed";
    });
    add("Error", [&page] {
        ZyMessageDialogWindow::ShowError("Couldn't connect to Tarvelon server.", &page);
        return "closed";
    });
    add("Question", [&page] {
        const char* question = "Are you sure you want to reset the default editor size and style?";
        return ZyMessageDialogWindow::ShowQuestion(question, &page, ZyModalValue::No) ? "yes" : "no";
    });
    addPrompt("Name", {.info = "Enter a name for the preset", .text = "Unnamed preset", .caption = "Rename"});
    addPrompt("Password", {.info = "Enter your password", .isPassword = true});
    addPrompt("Notes", {.info = "What should others know?", .caption = "Notes", .isMultiLine = true});
}
