#pragma once

#include "core/ZyRect.h"

#include <optional>

class ZyControl;

/// A drag that counts how far the mouse moves, and never runs out of screen: it hides the pointer, and fetches it back
/// to the middle of the window whenever that comes near an edge.
///
/// A desktop may ignore that, as all tablets do, or pretend to follow and then go on where the pointer was. The way
/// back is long so that the next moves tell which of both places they continue. Where it failed, the pointer is left
/// alone from then on. On Wayland the desktop itself holds the pointer in place from the first time that it is put
/// somewhere, but only while it is hidden and inside the window. So that happens with the first move.
///
/// A control may move while it is dragged. So the drag counts on the screen, but the pointer returns to the control.
class ZyEndlessDrag
{
public:
    /// The control must outlive the drag. Points are in its coordinates.
    ZyEndlessDrag(const ZyControl& control, ZyPoint start);

    /// How far the user has moved the mouse since the last call.
    ZyPoint Follow(ZyPoint pointer);
    /// From the first move on; the control's cursor must agree. A mere click leaves the pointer alone.
    bool HidesPointer() const { return m_isHeld; }
    /// Puts the pointer back to where the drag began.
    void ReturnPointer() const;

private:
    ZyPoint FollowTo(ZyPoint pointer);
    void Hold();
    void SettleWarp(ZyPoint pointer);
    void Warp();

    const ZyControl* m_control;
    ZyPoint m_start; ///< In the control; all other points are on the screen.
    ZyPoint m_last;
    ZyRect m_room; ///< Where the pointer must stay.
    ZyRect m_free; ///< Where it may go by itself.
    /// While it is open whether a warp has worked: the place of the pointer in the other case.
    std::optional<ZyPoint> m_otherPlace;
    bool m_wasSeenAtHome = false;
    bool m_isHeld = false;
    bool m_canWarp = true;
};
