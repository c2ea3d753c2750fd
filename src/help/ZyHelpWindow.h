#pragma once

#include "dialogs/ZyViewerWindow.h"

/// Shows a help page, and offers the same as a manual in the web browser.
class ZyHelpWindow final : public ZyViewerWindow
{
public:
    /// The answer of "View in web browser".
    static constexpr ZyModalValue wantsManual = ZyModalValue::Yes;

    explicit ZyHelpWindow(const ZyString& markup);

    /// Has F1 and the help buttons of all captions answered from now on.
    ///
    /// With Ctrl, Alt and Shift a help button serves developers: a click writes the manual into a file of their choice,
    /// a right click saves a picture of the window in their home folder.
    static void InstallServices();

    /// Returns when the user has read the control's page; false at once when there is none.
    static bool ShowControlHelp(ZyControl& target);
};
