#pragma once

#include "gui/base/ZyControl.h"
#include "gui/base/layouts/ZyLayoutSide.h"

// Short ways to fill a window from the top down.

/// What is added to the parent next stands in a new row, below the rows before it.
inline void ZyBeginRow(ZyControl& parent) { parent.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top); }

/// Makes a child, and adds it to its parent's last layout. Without any, it begins the first row.
template <typename T, typename... Arguments>
T& ZyAddToLayout(ZyControl& parent, Arguments&&... arguments)
{
    if (!parent.GetLastLayout())
        ZyBeginRow(parent);
    T& control = parent.AddChild<T>(std::forward<Arguments>(arguments)...);
    parent.GetLastLayout()->AddControl(control);
    return control;
}

/// Makes a child in a new row.
template <typename T, typename... Arguments>
T& ZyAddRow(ZyControl& parent, Arguments&&... arguments)
{
    ZyBeginRow(parent);
    return ZyAddToLayout<T>(parent, std::forward<Arguments>(arguments)...);
}
