#pragma once

#include "dialogs/ZyDialogWindow.h"
#include "gui/base/ZyContentData.h"

class ZyViewer;

/// Shows a long text, a picture or a document that scrolls above an OK button. Modal or not.
class ZyViewerWindow : public ZyDialogWindow
{
public:
    /// An empty caption stands for "Information".
    ZyViewerWindow(ZyString name, ZyContentData content, const ZyString& caption = {}, Kind kind = Kind::Dialog);

protected:
    ZyViewer& GetViewer() const { return m_viewer; }

private:
    ZyViewer& m_viewer;
};
