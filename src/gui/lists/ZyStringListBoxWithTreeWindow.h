#pragma once

#include "gui/base/windows/ZyWindow.h"
#include "gui/lists/ZyStringListBoxWithTree.h"

/// A dialog that asks for one of many grouped entries. A double click on one answers like the OK button, which is
/// disabled while there is none to choose.
class ZyStringListBoxWithTreeWindow : public ZyWindow
{
public:
    ZyStringListBoxWithTreeWindow(ZyString name, ZyString title, const ZyString& rootCaption);

    ZyStringListBoxWithTree& GetEntries() const { return m_entries; }

private:
    ZyStringListBoxWithTree& m_entries;
};
