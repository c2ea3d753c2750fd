#include "dialogs/ZyDialogWindow.h"

#include "gui/base/ZyWindowSystem.h"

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

ZyDialogWindow::ZyDialogWindow(ZyString name, ZyString caption) : ZyWindow(std::move(name), Kind::Dialog)
{
    const bool hasTitleBar = !caption.IsEmpty();
    SetCaption(std::move(caption), hasTitleBar ? ZyCaptionType::Large : ZyCaptionType::None);
    SetDraggedByCaption(hasTitleBar);
}

ZyModalValue ZyDialogWindow::ShowModal(ZyControl* owner)
{
    const OwnCursorsScope cursors;
    return ZyWindow::ShowModal(owner);
}
