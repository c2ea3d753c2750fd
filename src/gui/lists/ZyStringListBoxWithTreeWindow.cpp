#include "gui/lists/ZyStringListBoxWithTreeWindow.h"

#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"

ZyStringListBoxWithTreeWindow::ZyStringListBoxWithTreeWindow(ZyString name, ZyString title, const ZyString& rootCaption)
    : ZyWindow(std::move(name), Kind::Dialog), m_entries(AddChild<ZyStringListBoxWithTree>("entries", rootCaption))
{
    SetCaption(std::move(title));
    SetCaptionButtons(GetCaptionButtons() & ~HelpButton);
    SetStoresChildrenState(false);
    SetOverlayControl(&m_entries);
    ZyButton& ok = ZyButtonRow::AddOkCancelBar(*this);
    ok.Enable(false);
    m_entries.OnListChanged.Connect(ok, [this, &ok] { ok.Enable(m_entries.GetCurrentKey().has_value()); });
    m_entries.OnEntryDoubleClick.Connect(*this, [this] { Close(ZyModalValue::Ok); });
}
