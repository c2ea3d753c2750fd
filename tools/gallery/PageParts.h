#pragma once

#include "gallery/Pages.h"
#include "gui/base/layouts/ZyLayoutBuilding.h"
#include "gui/base/layouts/ZyLayoutClient.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyPanel.h"

// What pages are put together from.

inline ZyPanel& AddTitledPanel(ZyControl& parent, const char* title)
{
    auto& panel = ZyAddToLayout<ZyPanel>(parent, title);
    panel.SetCaption(title);
    return panel;
}

/// Logs "<name> clicked".
inline ZyButton& LogClicks(ZyButton& button, const ZyGalleryLog& log)
{
    button.OnClick.Connect(button, [&button, log] { log(button.GetName() + " clicked"); });
    return button;
}

/// Logs "<name> is <number>" whenever the control notifies.
template <typename T, typename Getter>
T& LogChanges(T& control, const ZyGalleryLog& log, Getter getNumber)
{
    control.OnNotify.Connect(control, [&control, log, getNumber] {
        log(control.GetName() + " is " + ZyString::FromInteger(static_cast<int>(std::invoke(getNumber, control))));
    });
    return control;
}

/// A button in a row of its own, which calls the function and logs "<name> <answer>".
inline void AddAskingButton(ZyControl& page, const ZyGalleryLog& log, const char* name, std::function<ZyString()> ask)
{
    auto& button = ZyAddRow<ZyButton>(page, name, name);
    button.OnClick.Connect(button, [=] { log(ZyString(name) + " " + ask()); });
}
