#pragma once

#include "gui/base/windows/ZyWindow.h"

/// The base of the small windows that ask or tell something. While one waits for its answer, the program's busy cursor
/// is put aside.
class ZyDialogWindow : public ZyWindow
{
public:
    ZyModalValue ShowModal(ZyControl* owner) override;

protected:
    /// Without a caption it has no title bar, and is dragged by any free place.
    ZyDialogWindow(ZyString name, ZyString caption, Kind kind = Kind::Dialog);

    /// The usual one, translated, stands in for an empty caption.
    static ZyString ChooseCaption(const ZyString& caption, const char* usual);
};
