#pragma once

#include "core/ZyObject.h"
#include "core/text/ZyString.h"
#include "core/threads/ZyEvent.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyWeakPointer.h"
#include "platform/ZyClock.h"
#include "platform/ZyDesktop.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

class ZyControl;
class ZyControlInvalidator;
class ZyStyle;
class ZyTimer;
class ZyWindow;

/// What windows and controls ask of the rooms above them, which set it when they start. Until then nothing happens, and
/// every window may close.
struct ZyToolkitServices
{
    std::function<bool(ZyWindow&)> confirmClose;
    std::function<void(ZyControl&)> showHelp; ///< For F1.
    std::function<void(ZyControl& owner, bool isRightClick)> clickHelpButton;
    /// The owner may be null. Controls call ZyControl::ShowError, which only reports the message while this is not set.
    std::function<void(ZyControl* owner, const ZyString& message)> showError;
};

/// What all windows of the process share: the desktop, the default style and the beat of the redraws.
///
/// Made on first use on the GUI thread, and gone with it.
class ZyWindowSystem final : public ZyObject
{
public:
    ZyWindowSystem();
    ~ZyWindowSystem() override;

    static ZyWindowSystem& Get();

    ZyStyle& GetDefaultStyle() { return *m_defaultStyle; }
    /// All windows without a style of their own take it at once. Null brings back the plain one.
    void SetDefaultStyle(std::unique_ptr<ZyStyle> style);
    /// For a style whose fonts, measures or colours have changed: all windows are measured and painted again.
    void NotifyStyleChanged();

    /// Also those that are closed; the oldest first.
    static const std::vector<ZyWindow*>& GetWindows();
    /// The open window that has the user's attention, or null: of menus and editors in hosts the newest one.
    static ZyWindow* GetActiveWindow();

    /// Connects on first use: hosts create editors that nobody ever sees. Throws when there is no desktop.
    ZyDesktop& GetDesktop();
    /// For a new window: connects again when the desktop has cut us off, as it does to kill one window.
    ZyDesktop& GetLivingDesktop();
    bool HasDesktop() const { return m_desktop != nullptr; }
    /// Takes the place of the user's desktop, before any window is shown.
    void SetDesktop(std::unique_ptr<ZyDesktop> desktop) { m_desktop = std::move(desktop); }

    ZyToolkitServices& GetServices() { return m_services; }

    /// One mouse pointer over all windows, while the whole program is busy. It shows at once.
    void SetGlobalCursor(std::optional<ZyStdCursor> cursor);
    std::optional<ZyStdCursor> GetGlobalCursor() const { return m_globalCursor; }

    /// Off keeps the mouse, or the keys, from the controls of all windows. The cursor still follows the mouse.
    void SetInputEnabled(bool isMouseEnabled, bool isKeyboardEnabled);
    bool IsMouseEnabled() const { return m_isMouseEnabled; }
    bool IsKeyboardEnabled() const { return m_isKeyboardEnabled; }

    /// Whether the user holds a mouse button that was pressed in one of the windows.
    bool IsMouseHeld() const { return m_isMouseHeld; }
    /// Fired when that changes: before the controls hear of the press, and after they have heard of the release.
    ZyEvent<ZyEventParams> OnMouseHeld;

    /// For pens and touch screens: no control moves the mouse pointer.
    void SetTabletMode(bool isOn) { m_isTabletMode = isOn; }
    bool IsTabletMode() const { return m_isTabletMode; }

    /// Where windows keep their places and sizes between runs. Without a folder they forget them.
    void SetStateFolder(ZyString folder) { m_stateFolder = std::move(folder); }
    const ZyString& GetStateFolder() const { return m_stateFolder; }

    /// The click that closes a window must not hit what lies below it: for a moment only moves of the mouse count.
    void GuardClicks();
    bool AreClicksGuarded() const;

private:
    friend ZyControlInvalidator;
    void Add(ZyControlInvalidator& invalidator);
    void Remove(ZyControlInvalidator& invalidator);
    friend ZyWindow;
    static void Add(ZyWindow& window);
    static void Remove(ZyWindow& window);
    void RedrawMarked();
    void SetMouseHeld(bool isHeld);
    void NoteRelease(); ///< Unless another window still has a press.

    std::unique_ptr<ZyStyle> m_defaultStyle;
    std::unique_ptr<ZyDesktop> m_desktop;
    std::vector<std::unique_ptr<ZyDesktop>> m_lostDesktops; ///< One may still be in the middle of an event.
    std::unique_ptr<ZyTimer> m_redrawTimer;
    std::vector<ZyControlInvalidator*> m_invalidators;
    ZyToolkitServices m_services;
    std::optional<ZyStdCursor> m_globalCursor;
    ZyString m_stateFolder;
    ZyClock::Time m_clickGuardEnd{};
    bool m_isTabletMode = false, m_isMouseEnabled = true, m_isKeyboardEnabled = true, m_isMouseHeld = false;
    ZyWeakPointer<ZyControl> m_pressedKeyTarget; ///< Who had the keyboard when a key last went down.
};
