#include "dialogs/ZyViewerWindow.h"

#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZyViewer.h"

ZyViewerWindow::ZyViewerWindow(ZyString name, ZyContentData content, const ZyString& caption, Kind kind)
    : ZyDialogWindow(std::move(name), ChooseCaption(caption, "Information"), kind),
      m_viewer(AddChild<ZyViewer>("viewer", std::move(content), true))
{
    m_viewer.SetControlType(ZyControlType::NoBackground);
    SetOverlayControl(&m_viewer);
    ZyButtonRow::AddOkCancelBar(*this, false);
}
