#pragma once

#include "gui/base/windows/ZyModalValue.h"

#include <memory>

class ZyButton;
class ZyContentData;
class ZyControl;
class ZyLayout;
class ZyString;

/// Builds the row of buttons at the very bottom of a window, below all that its other layouts place. The window owns
/// row and buttons; this object is only needed while they are added.
class ZyButtonRow
{
public:
    explicit ZyButtonRow(ZyControl& window);

    /// A button at the right of the others, which closes the window with that answer.
    ZyButton& Add(ZyString name, ZyContentData content, ZyModalValue answer);

    /// "Ok", the default button, which is returned, and perhaps "Cancel".
    static ZyButton& AddOkCancelBar(ZyControl& window, bool hasCancel = true);
    /// "Close" as the default button; it answers Cancel.
    static void AddCloseBar(ZyControl& window);
    /// OK and Cancel as icons without a text. Neither is the default button.
    static void AddOkCancelButtons(ZyControl& window);

private:
    ZyButton& Add(std::unique_ptr<ZyButton> button);

    ZyControl& m_window;
    ZyLayout& m_layout;
};
