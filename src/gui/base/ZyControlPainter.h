#pragma once

#include "core/threads/ZyEvent.h"
#include "drawing/ZyBitmap.h"

#include <vector>

class ZyControl;
class ZyDrawer;

/// Keeps track of what has changed in a control and below it, and paints just that: each control into a buffer of its
/// own, as large as the part of it that shows, and from there into the window's picture. Rectangles are in the
/// control's coordinates.
///
/// A part of each control; only ZyControl and ZyWindow use it.
class ZyControlPainter
{
public:
    explicit ZyControlPainter(ZyControl& control) : m_control(control) {}

    void MarkDirty(const ZyRect& rect);
    /// Paints all that has changed in the tree of which this is the root.
    void PaintChanges(ZyBitmap& target) { DescendToChanges().PaintTree({}, target); }

    void LeaveParent();
    void FreeBuffer();
    /// Children that lie side by side can be painted without regard for each other.
    void SetMayChildrenOverlap(bool mayOverlap) { m_mayChildrenOverlap = mayOverlap; }
    ZyEvent<ZyEventParams>& GetOnPainted();

private:
    ZyControlPainter* GetParent() const;
    bool IsNeverPainted() const;
    bool HasPicture() const { return !IsNeverPainted() && !m_bufferedPart.IsEmpty(); }
    void ForgetChanges();
    bool OnlyLeadsToOneChange() const;
    ZyControlPainter& DescendToChanges();
    ZyRect FitBuffer(const ZyRect& part);
    ZyRect PaintTree(const ZyRect& fromParent, ZyBitmap& target);
    ZyRect PaintChildren(const ZyRect& part, ZyBitmap& target);
    ZyRect PaintInParent(const ZyRect& fromParent, ZyBitmap& target);
    void PaintPart(const ZyRect& part, ZyBitmap& target);
    void PaintWhatLiesBelow(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const;
    void CopyPicture(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const;
    void CopyTree(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const;

    ZyControl& m_control;
    ZyBitmap m_buffer;     ///< What shows of the control as it was last painted, on top of what is below it.
    ZyRect m_bufferedPart; ///< Where that lies in the control, which may be much larger than its view.
    std::unique_ptr<ZyEvent<ZyEventParams>> m_onPainted;
    ZyRect m_dirtyRect;
    std::vector<ZyControlPainter*> m_changedChildren; ///< That are dirty, or have something dirty in them.
    bool m_isListedAsChanged = false;                 ///< By the parent.
    bool m_mayChildrenOverlap = false;
};
