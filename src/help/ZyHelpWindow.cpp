#include "help/ZyHelpWindow.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "dialogs/ZyFileDialog.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyViewer.h"
#include "help/ZyHelpPage.h"
#include "help/ZyManual.h"
#include "io/ZyConfigurationFile.h"
#include "io/desktop/ZyExecute.h"

namespace
{
constexpr const char* generateHelp =
    "<name>View in web browser button</name> generates the documentation as HTML and opens it in your web browser. "
    "This has a few advantages. First you can control the layout, font sizes etc., the same way you are used to in "
    "your browser. Second, you can browse it offline, thus without having the software open, on your mobile for "
    "instance.";

void SetUpViewer(ZyWindow& viewer)
{
    viewer.SetMinimalClientSize({400, 0});
    viewer.SetSavesState(false);
}

/// The control may have left its window while a dialog waited.
void Try(ZyControl& control, void (*action)(ZyControl&))
try
{
    if (control.GetWindow())
        action(control);
}
catch (const ZyException& failure)
{
    control.ShowError(failure.GetMessage());
}

void OpenInBrowser(const ZyString& path)
try
{
    ZyFile::OpenAddress(path);
}
catch (const ZyException&)
{
    throw ZyException(ZyFormat(ZyTranslate("Could not open your web browser. The address is {0}"), path));
}

void ViewManual(ZyControl& control)
{
    const ZyString documentations = ZyFile::GetSiblingPath(ZyGetOwnDataPath(), "Documentations");
    OpenInBrowser(ZyWriteManualInto(control, ZyFile::CombinePath(documentations, ZyGetManualName(control))));
}

void WriteManualToChosenFile(ZyControl& control)
{
    ZyFileDialog dialog({.name = "generatedocumentation",
                         .isSaving = true,
                         .title = ZyTranslate("Generate documentation"),
                         .filters = {{ZyTranslate("HTM files"), {"htm"}}}});
    dialog.GoToFolder(ZyFile::CombinePath(ZyFile::GetSystemPath(ZySystemFolder::Home), "Documentation"));
    if (dialog.ShowModal(&control) == ZyModalValue::Ok && control.GetWindow())
        ZyGenerateDocumentation(control, dialog.GetSelectedPath());
}

void ShowHelpOrApologize(ZyControl& control)
{
    if (ZyHelpWindow::ShowControlHelp(control))
        return;
    ZyViewerWindow notice("help", {ZyTranslate("Sorry, no help is defined for this control.")});
    SetUpViewer(notice);
    notice.ShowModal(&control);
}

void OnHelpButtonClick(ZyControl& owner, bool isRightClick)
{
    const ZyInputEvent keys = owner.GetHeldKeys();
    if (keys.HasControl() && keys.HasAlt() && keys.HasShift())
        Try(owner, isRightClick ? ZySaveWindowSnapshot : WriteManualToChosenFile);
    else if (!isRightClick)
        ShowHelpOrApologize(owner);
}

void OnHelpKey(ZyControl& target)
{
    // A key that is held down repeats into the new window, and would pile up help on help.
    if (!dynamic_cast<ZyHelpWindow*>(&target))
        ZyHelpWindow::ShowControlHelp(target);
}
} // namespace

ZyHelpWindow::ZyHelpWindow(const ZyString& markup) : ZyViewerWindow("help", ZyContentData::CreateFromSTML(markup))
{
    SetUpViewer(*this);
    GetViewer().SetLongestLine(640);
    auto& generate = AddChild<ZyButton>("Generate", ZyTranslate("View in web browser"));
    generate.SetModalValue(wantsManual);
    generate.SetHelp(ZyTranslate(generateHelp));

    ZyLayout& buttons = *GetLastLayout();
    buttons.AddControl(generate);
    buttons.MoveControl(generate, 0);
}

void ZyHelpWindow::InstallServices()
{
    ZyToolkitServices& services = ZyWindowSystem::Get().GetServices();
    services.showHelp = OnHelpKey;
    services.clickHelpButton = OnHelpButtonClick;
}

bool ZyHelpWindow::ShowControlHelp(ZyControl& target)
{
    const ZyHelpPage page = ZyHelpPage::Compose(target);
    if (page.markup.IsEmpty())
        return false;
    const ZyControlHold hold(page.control);
    const ZyModalValue answer = ZyHelpWindow(page.markup).ShowModal(&page.control);
    if (answer == wantsManual)
        Try(page.control, ViewManual);
    return true;
}
