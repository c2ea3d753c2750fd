#include "gui/values/ZyEndlessDrag.h"

#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace
{
/// Of a window in which the pointer has room. In smaller ones it has the whole screen.
constexpr int leastRoom = 200;

int GetDistance(ZyPoint a, ZyPoint b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

ZyPoint GetMiddle(const ZyRect& rect) { return {(rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2}; }

/// Twice as far from the point as from each edge: a quick move may neither leap over the edge, nor end nearer to the
/// place from which the pointer was fetched than to the point.
ZyRect GetFreePart(const ZyRect& room, ZyPoint from)
{
    const auto near = [](int edge, int start) { return edge + (start - edge) / 3; };
    return {near(room.x1, from.x), near(room.y1, from.y), near(room.x2, from.x), near(room.y2, from.y)};
}

ZyRect FindRoom(const ZyControl& control)
{
    const ZyWindow* window = control.GetWindow();
    if (!window)
        return {};
    const ZyRect screen = window->GetWorkArea();
    const ZyRect seen = ZyIntersect(screen, ZyMove(window->GetClientRect(), window->ToScreen({0, 0})));
    return std::min(seen.GetWidth(), seen.GetHeight()) < leastRoom ? screen : seen;
}
} // namespace

ZyEndlessDrag::ZyEndlessDrag(const ZyControl& control, ZyPoint start)
    : m_control(&control),
      m_start(start),
      m_last(control.ToScreen(start)),
      m_room(FindRoom(control)),
      m_free(ZyUnite(GetFreePart(m_room, GetMiddle(m_room)), GetFreePart(m_room, m_last)))
{}

ZyPoint ZyEndlessDrag::Follow(ZyPoint pointer)
{
    const ZyPoint place = m_control->ToScreen(pointer);
    ZyPoint moved;
    for (const auto& [x, y] : ZyWindowSystem::Get().GetDesktop().TakeSkippedMoves())
        moved = moved + FollowTo(place + ZyPoint{x, y});
    moved = moved + FollowTo(place);
    if (!m_isHeld && moved != ZyPoint{0, 0})
        Hold();
    if (m_canWarp && !m_otherPlace && !m_free.Contains(m_last))
        Warp();
    return moved;
}

ZyPoint ZyEndlessDrag::FollowTo(ZyPoint pointer)
{
    if (m_otherPlace)
        SettleWarp(pointer);
    return pointer - std::exchange(m_last, pointer);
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
    const ZyPoint home = GetMiddle(m_room);
    m_free = GetFreePart(m_room, home);
    m_otherPlace = home;
    m_wasSeenAtHome = false;
    if (m_control->SetMousePosition(home - m_control->ToScreen({0, 0})))
        return;
    m_otherPlace.reset();
    m_canWarp = false;
}

void ZyEndlessDrag::ReturnPointer() const
{
    if (m_canWarp && m_last != m_control->ToScreen(m_start))
        m_control->SetMousePosition(m_start);
}
