#pragma once

#include "gallery/Pages.h"
#include "gui/base/ZyLayoutClient.h"
#include "gui/base/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanel.h"

// What pages are put together from.

/// Makes a child, and adds it to its parent's last layout.
template <typename T, typename... Arguments>
T& AddToLayout(ZyControl& parent, Arguments&&... arguments)
{
    T& control = parent.AddChild<T>(std::forward<Arguments>(arguments)...);
    parent.GetLastLayout()->AddControl(control);
    return control;
}

/// What is added to the parent next stands in a new row, below the rows before it.
inline void BeginRow(ZyControl& parent) { parent.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Top); }

inline ZyPanel& AddTitledPanel(ZyControl& parent, const char* title)
{
    auto& panel = AddToLayout<ZyPanel>(parent, title);
    panel.SetCaption(title);
    return panel;
}

/// Logs "<name> clicked".
inline ZyButton& LogClicks(ZyButton& button, const ZyGalleryLog& log)
{
    button.OnClick.Connect(button, [&button, log](const ZyOnClickParams&) { log(button.GetName() + " clicked"); });
    return button;
}

/// Logs "<name> is <number>" whenever the control notifies.
template <typename T, typename Getter>
T& LogChanges(T& control, const ZyGalleryLog& log, Getter getNumber)
{
    control.OnNotify.Connect(control, [&control, log, getNumber](const ZyEventParams&) {
        log(control.GetName() + " is " + ZyString::FromInteger(static_cast<int>(std::invoke(getNumber, control))));
    });
    return control;
}
