#pragma once

#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "support/Counter.h"
#include "support/Snapshot.h"
#include "support/TestDesktop.h"
#include "support/XmlItems.h"

#include <gmock/gmock.h>

/// What a control stores, as "a=1 b=2 ".
inline std::string GetStored(const ZyControl& control)
{
    ZyXMLItem item("state");
    control.StoreState(item);
    std::string text;
    for (const auto& [name, value] : item.GetAttributes())
        text += name.ToUTF8() + "=" + value.ToUTF8() + " ";
    return text;
}

/// Opens the window with one control of the given size.
template <typename T, typename... Arguments>
T& ShowSized(TestDesktop& ui, ZySize size, Arguments&&... arguments)
{
    T& control = ui.window.AddChild<T>(std::forward<Arguments>(arguments)...);
    control.SetSize(size);
    ui.Open();
    return control;
}
