#include "dialogs/ZyMessageDialogWindow.h"

#include "core/text/ZyTranslate.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyStatic.h"

namespace
{
ZyContentData MakeLabel(const char* text, ZyStdIcon icon) { return ZyContentData(ZyTranslate(text)).SetImage(icon); }
} // namespace

ZyMessageDialogWindow::ZyMessageDialogWindow(ZyString caption, ZyContentData message, ZyContentData picture,
                                             const std::vector<Answer>& answers, ZyModalValue defaultAnswer)
    : ZyDialogWindow("Message", std::move(caption))
{
    SetResizable(false);
    SetSavesState(false);
    SetCaptionButtons(0);
    AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Left).AddControl(AddChild<ZyStatic>("Image", std::move(picture)));
    AddMessage(std::move(message));

    ZyButtonRow row(*this);
    for (const Answer& answer : answers)
    {
        const ZyString name = "Answer" + ZyString::FromInteger(static_cast<int>(answer.result));
        ZyButton& button = row.Add(name, answer.content, answer.result);
        if (answer.result != defaultAnswer)
            continue;
        button.SetDefaultButton();
        button.SetFocus();
    }
}

void ZyMessageDialogWindow::AddMessage(ZyContentData message)
{
    message.SetAlignment(ZyAlignment::Center);
    if (message.GetTextPlacement() == ZyContentData::singleLine)
        message.SetTextPlacement(ZyContentData::wrapped | ZyTextCenter);
    auto& info = AddChild<ZyStatic>("Info", std::move(message));
    info.SetPlastic(true);
    info.GetMeasuring().fitsScreenAspect = true;
    info.SetMinimalClientSize({GetWorkArea().GetWidth() / 5, 0});
    info.GetPlacement().ratio = {100, 100};
    info.GetPlacement().border = {10, 10};
    SetOverlayControl(&info);
}

void ZyMessageDialogWindow::ShowInformation(const ZyContentData& message, ZyControl* owner, const ZyString& caption)
{
    ZyMessageDialogWindow(ChooseCaption(caption, "Information"), message, ZyStdBitmap::Notice,
                          {{ZyStdIcon::Ok, ZyModalValue::Ok}}, ZyModalValue::Ok)
        .ShowModal(owner);
}

void ZyMessageDialogWindow::ShowError(const ZyContentData& message, ZyControl* owner, const ZyString& caption)
{
    ZyMessageDialogWindow(ChooseCaption(caption, "Error"), message, ZyStdBitmap::Exclamation,
                          {{MakeLabel("Close", ZyStdIcon::Close), ZyModalValue::Ok}}, ZyModalValue::Ok)
        .ShowModal(owner);
}

bool ZyMessageDialogWindow::ShowQuestion(const ZyContentData& message, ZyControl* owner, ZyModalValue defaultAnswer,
                                         const ZyString& caption, const ZyContentData& picture)
{
    const std::vector<Answer> answers{{MakeLabel("Yes", ZyStdIcon::Ok), ZyModalValue::Yes},
                                      {MakeLabel("No", ZyStdIcon::Close), ZyModalValue::No}};
    ZyMessageDialogWindow box(ChooseCaption(caption, "Question"), message, picture, answers, defaultAnswer);
    box.SetClosesOnEscape(false);
    return box.ShowModal(owner) == ZyModalValue::Yes;
}

void ZyMessageDialogWindow::InstallServices()
{
    ZyToolkitServices& services = ZyWindowSystem::Get().GetServices();
    services.showError = [](ZyControl* owner, const ZyString& message) { ShowError(message, owner); };
    services.confirmClose = [](ZyWindow& window) {
        return ShowQuestion(ZyTranslate("Are you sure you want to close the application?"), &window);
    };
}
