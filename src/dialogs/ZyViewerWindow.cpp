#include "dialogs/ZyViewerWindow.h"

#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyViewer.h"

ZyViewerWindow::ZyViewerWindow(ZyString name, ZyContentData content, const ZyString& caption, Kind kind)
    : ZyDialogWindow(std::move(name), ChooseCaption(caption, "Information"), kind)
{
    auto& viewer = AddChild<ZyViewer>("viewer", std::move(content), true);
    viewer.SetControlType(ZyControlType::NoBackground);
    SetOverlayControl(&viewer);
    ZyButtonRow::AddOkCancelBar(*this, false);
}
