#include "dialogs/ZyDialogWindow.h"

#include "core/text/ZyTranslate.h"
#include "gui/base/windows/ZyWindowSystem.h"

namespace
{
class OwnCursorsScope
{
public:
    OwnCursorsScope() { ZyWindowSystem::Get().SetGlobalCursor(std::nullopt); }
    ~OwnCursorsScope() { ZyWindowSystem::Get().SetGlobalCursor(m_previous); }
    OwnCursorsScope(const OwnCursorsScope&) = delete;
    OwnCursorsScope& operator=(const OwnCursorsScope&) = delete;

private:
    std::optional<ZyStdCursor> m_previous = ZyWindowSystem::Get().GetGlobalCursor();
};
} // namespace

ZyDialogWindow::ZyDialogWindow(ZyString name, ZyString caption, Kind kind) : ZyWindow(std::move(name), kind)
{
    const bool hasTitleBar = !caption.IsEmpty();
    SetCaption(std::move(caption), hasTitleBar ? ZyCaptionType::Large : ZyCaptionType::None);
    SetDraggedByCaption(hasTitleBar);
}

ZyString ZyDialogWindow::ChooseCaption(const ZyString& caption, const char* usual)
{
    return caption.IsEmpty() ? ZyTranslate(usual) : caption;
}

ZyModalValue ZyDialogWindow::ShowModal(ZyControl* owner)
{
    const OwnCursorsScope cursors;
    return ZyWindow::ShowModal(owner);
}
