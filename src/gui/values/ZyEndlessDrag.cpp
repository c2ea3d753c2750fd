#include "gui/values/ZyEndlessDrag.h"

#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"

#include <algorithm>
#include <cstdlib>

namespace
{
/// How far the pointer may go from home: more than twice of what a hand moves between two events.
constexpr int leash = 150;

int GetDistance(ZyPoint a, ZyPoint b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

int KeepOffEdges(int position, int low, int high)
{
    const int margin = std::min(leash + 1, (high - low) / 2);
    return std::clamp(position, low + margin, high - margin);
}

ZyPoint FindHome(const ZyControl& control, ZyPoint start)
{
    const ZyWindow* window = control.GetWindow();
    if (!window)
        return start;
    const ZyPoint origin = control.ToScreen({0, 0});
    const ZyRect screen = ZyMove(window->GetWorkArea(), ZyPoint{0, 0} - origin);
    return {KeepOffEdges(start.x, screen.x1, screen.x2), KeepOffEdges(start.y, screen.y1, screen.y2)};
}
} // namespace

ZyEndlessDrag::ZyEndlessDrag(const ZyControl& control, ZyPoint start)
    : m_control(&control), m_start(start), m_home(FindHome(control, start)), m_last(start)
{}

ZyPoint ZyEndlessDrag::Follow(ZyPoint pointer)
{
    if (m_otherPlace)
        SettleWarp(pointer);
    const ZyPoint moved = pointer - m_last;
    m_last = pointer;
    if (!m_isHeld && moved != ZyPoint{0, 0})
        Hold();
    if (m_canWarp && !m_otherPlace && GetDistance(pointer, m_home) > leash)
        Warp();
    return moved;
}

void ZyEndlessDrag::Hold()
{
    m_isHeld = true;
    const ZyWindow* const window = m_control->GetWindow();
    if (!window || !window->GetNativeWindow())
        return;
    window->GetNativeWindow()->HideCursor();
    if (ZyWindowSystem& system = ZyWindowSystem::Get(); !system.IsTabletMode())
        system.GetDesktop().HoldMouse();
}

/// Moves that were under way before the warp still go on from the old place. Then the pointer shows up at home, and
/// the move after that tells whether it really is there.
void ZyEndlessDrag::SettleWarp(ZyPoint pointer)
{
    const bool changesPlace = GetDistance(pointer, *m_otherPlace) < GetDistance(pointer, m_last);
    if (changesPlace)
        std::swap(m_last, *m_otherPlace);
    if (!m_wasSeenAtHome)
        m_wasSeenAtHome = changesPlace;
    else if (changesPlace || pointer != m_last)
    {
        m_canWarp = !changesPlace;
        m_otherPlace.reset();
    }
}

void ZyEndlessDrag::Warp()
{
    m_otherPlace = m_home;
    m_wasSeenAtHome = false;
    if (m_control->SetMousePosition(m_home))
        return;
    m_otherPlace.reset();
    m_canWarp = false;
}

void ZyEndlessDrag::ReturnPointer() const
{
    if (m_canWarp && m_last != m_start)
        m_control->SetMousePosition(m_start);
}
