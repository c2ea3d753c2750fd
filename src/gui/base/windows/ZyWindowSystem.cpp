#include "gui/base/windows/ZyWindowSystem.h"

#include "gui/base/ZyControlInvalidator.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyTimer.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace
{
std::unique_ptr<ZyWindowSystem> instance;
std::vector<ZyWindow*> allWindows; ///< Windows may outlive the instance.
} // namespace

ZyWindowSystem::ZyWindowSystem()
    : m_defaultStyle(std::make_unique<ZyStyle>()), m_redrawTimer(std::make_unique<ZyTimer>([this] { RedrawMarked(); }))
{}

ZyWindowSystem::~ZyWindowSystem() = default;

ZyWindowSystem& ZyWindowSystem::Get()
{
    if (!instance)
    {
        instance = std::make_unique<ZyWindowSystem>();
        ZyGuiThread::AtEnd([] { instance.reset(); });
    }
    return *instance;
}

void ZyWindowSystem::SetDefaultStyle(std::unique_ptr<ZyStyle> style)
{
    // Controls may keep parts of the previous one until they have heard of the change.
    const auto previous = std::exchange(m_defaultStyle, style ? std::move(style) : std::make_unique<ZyStyle>());
    NotifyStyleChanged();
}

void ZyWindowSystem::NotifyStyleChanged()
{
    const std::vector<ZyWeakPointer<ZyWindow>> windows(allWindows.begin(), allWindows.end());
    for (const auto& window : windows)
        if (window)
            window->TakeNewStyle();
}

const std::vector<ZyWindow*>& ZyWindowSystem::GetWindows() { return allWindows; }

void ZyWindowSystem::Add(ZyWindow& window) { allWindows.push_back(&window); }

void ZyWindowSystem::Remove(ZyWindow& window) { std::erase(allWindows, &window); }

ZyWindow* ZyWindowSystem::GetActiveWindow()
{
    // Menus and editors in hosts always count as active, so a window with the desktop's focus comes first.
    ZyWindow* active = nullptr;
    for (ZyWindow* window : allWindows)
        if (window->IsOpen() && window->IsActive() && !(active && active->m_isActive))
            active = window;
    ZyWindow* popup = active ? active->GetActivePopup() : nullptr;
    return popup ? popup : active;
}

void ZyWindowSystem::SetGlobalCursor(std::optional<ZyStdCursor> cursor)
{
    m_globalCursor = cursor;
    for (ZyWindow* window : allWindows)
    {
        const ZySize size = window->GetSize();
        window->ShowCursor(*window, {size.x / 2, size.y / 2}); // The mouse may come in while no events are handled.
        window->UpdateCursorAtMouse();
    }
}

void ZyWindowSystem::SetInputEnabled(bool isMouseEnabled, bool isKeyboardEnabled)
{
    m_isMouseEnabled = isMouseEnabled;
    m_isKeyboardEnabled = isKeyboardEnabled;
}

void ZyWindowSystem::SetMouseHeld(bool isHeld)
{
    if (std::exchange(m_isMouseHeld, isHeld) != isHeld)
        OnMouseHeld.Fire({this});
}

void ZyWindowSystem::NoteRelease()
{
    SetMouseHeld(m_isMouseHeld && std::ranges::any_of(GetWindows(), &ZyWindow::HoldsMouse));
}

ZyDesktop& ZyWindowSystem::GetDesktop()
{
    if (!m_desktop)
        m_desktop = ZyDesktop::Open();
    return *m_desktop;
}

ZyDesktop& ZyWindowSystem::GetLivingDesktop()
{
    if (GetDesktop().IsLost())
        m_lostDesktops.push_back(std::exchange(m_desktop, ZyDesktop::Open()));
    return *m_desktop;
}

void ZyWindowSystem::GuardClicks() { m_clickGuardEnd = ZyClock::Now() + 100ms; }

bool ZyWindowSystem::AreClicksGuarded() const { return ZyClock::Now() < m_clickGuardEnd; }

void ZyWindowSystem::Add(ZyControlInvalidator& invalidator)
{
    m_invalidators.push_back(&invalidator);
    if (!m_redrawTimer->IsRunning())
        m_redrawTimer->Start(50ms);
}

void ZyWindowSystem::Remove(ZyControlInvalidator& invalidator)
{
    std::erase(m_invalidators, &invalidator);
    if (m_invalidators.empty())
        m_redrawTimer->Stop();
}

void ZyWindowSystem::RedrawMarked()
{
    for (ZyControlInvalidator* invalidator : m_invalidators)
        if (invalidator->TakeMark())
            invalidator->GetControl().Invalidate();
}
