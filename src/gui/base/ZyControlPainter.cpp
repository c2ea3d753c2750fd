#include "gui/base/ZyControlPainter.h"

#include "core/ZyGuardAndReport.h"
#include "drawing/ZyDrawer.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"

#include <utility>

ZyControlPainter* ZyControlPainter::GetParent() const
{
    return m_control.m_parent ? &m_control.m_parent->m_painter : nullptr;
}

bool ZyControlPainter::IsNeverPainted() const { return m_control.GetControlType() == ZyControlType::Empty; }

/// A control that is never painted itself leaves its part to what lies below it.
void ZyControlPainter::MarkDirty(const ZyRect& rect)
{
    if (ZyControlPainter* parent = GetParent(); parent && IsNeverPainted())
        return parent->MarkDirty(ZyMove(rect, m_control.GetWindowPosition() - parent->m_control.GetWindowPosition()));
    m_dirtyRect = ZyUnite(m_dirtyRect, rect);
    for (auto* painter = this; painter->GetParent() && !painter->m_isListedAsChanged; painter = painter->GetParent())
    {
        painter->m_isListedAsChanged = true;
        painter->GetParent()->m_changedChildren.push_back(painter);
    }
}

void ZyControlPainter::LeaveParent()
{
    if (std::exchange(m_isListedAsChanged, false))
        std::erase(GetParent()->m_changedChildren, this);
    ForgetChanges();
}

ZyEvent<ZyEventParams>& ZyControlPainter::GetOnPainted()
{
    if (!m_onPainted)
        m_onPainted = std::make_unique<ZyEvent<ZyEventParams>>();
    return *m_onPainted;
}

/// What is hidden or out of view keeps no changes: it is painted anew when it shows again.
void ZyControlPainter::ForgetChanges()
{
    m_dirtyRect = {};
    for (ZyControlPainter* child : std::exchange(m_changedChildren, {}))
    {
        child->m_isListedAsChanged = false;
        child->ForgetChanges();
    }
}

/// True when there is nothing to do for this control but to paint one of its children.
bool ZyControlPainter::OnlyLeadsToOneChange() const
{
    return m_changedChildren.size() == 1 && m_dirtyRect.IsEmpty() && !m_mayChildrenOverlap && !m_onPainted &&
           m_changedChildren.front()->m_control.IsVisible();
}

/// Mostly one control changes, deep in a window. Its ancestors are passed over, and count as painted.
ZyControlPainter& ZyControlPainter::DescendToChanges()
{
    ZyControlPainter* painter = this;
    while (painter->OnlyLeadsToOneChange())
    {
        ZyControlPainter* child = painter->m_changedChildren.front();
        painter->m_changedChildren.clear();
        child->m_isListedAsChanged = false;
        painter = child;
    }
    return *painter;
}

void ZyControlPainter::FreeBuffer()
{
    m_buffer.Clear();
    m_bufferedPart = {};
}

namespace
{
/// False when there is no memory for it. It is then empty, and the control shows what lies below it.
bool CreateBitmap(ZyBitmap& bitmap, ZySize size)
{
    return ZyGuard("ZyDrawerToZyBitmap::CreateBitmap", [&] { bitmap.Create(size, true); });
}
} // namespace

/// Returns the part that is to be painted: all that shows, when the buffer holds another part of the control.
ZyRect ZyControlPainter::FitBuffer(const ZyRect& part)
{
    const ZyRect& visible = m_control.GetVisibleRect();
    if (part.IsEmpty() || IsNeverPainted() || m_bufferedPart == visible)
        return part;
    m_bufferedPart = CreateBitmap(m_buffer, {visible.GetWidth(), visible.GetHeight()}) ? visible : ZyRect();
    return visible;
}

/// Paints what changed in the control and below it, and what lies on the part that its parent painted anew. Returns the
/// part that looks new.
ZyRect ZyControlPainter::PaintTree(const ZyRect& fromParent, ZyBitmap& target)
{
    const ZyRect part =
        FitBuffer(ZyIntersect(ZyUnite(std::exchange(m_dirtyRect, {}), fromParent), m_control.GetVisibleRect()));
    if (!part.IsEmpty())
        PaintPart(part, target);
    const ZyRect painted = m_control.GetChildren().empty() ? part : PaintChildren(part, target);
    if (m_onPainted && !painted.IsEmpty())
        m_onPainted->Fire({&m_control});
    return painted;
}

/// Visits only the children that changed, unless the control was painted itself.
ZyRect ZyControlPainter::PaintChildren(const ZyRect& part, ZyBitmap& target)
{
    ZyRect painted = part;
    // Painting may change something again, for the next time.
    std::vector<ZyControlPainter*> changed;
    changed.swap(m_changedChildren);
    if (part.IsEmpty() && !m_mayChildrenOverlap)
        for (ZyControlPainter* child : changed)
            painted = ZyUnite(painted, child->PaintInParent({}, target));
    else
    {
        // What lies freely may lie over what came before, and under what follows.
        ZyRect below = part;
        for (const auto& child : m_control.GetChildren())
        {
            const ZyRect seen = child->m_painter.PaintInParent(child->LiesFreely() ? painted : below, target);
            painted = ZyUnite(painted, seen);
            if (child->LiesFreely())
                below = ZyUnite(below, seen);
        }
    }
    // The list keeps its memory for the next change.
    if (m_changedChildren.empty())
    {
        changed.clear();
        changed.swap(m_changedChildren);
    }
    return painted;
}

/// PaintTree with rectangles in the parent's coordinates.
ZyRect ZyControlPainter::PaintInParent(const ZyRect& fromParent, ZyBitmap& target)
{
    const bool isChanged = std::exchange(m_isListedAsChanged, false);
    if (!m_control.IsVisible() || m_control.GetVisibleRect().IsEmpty())
    {
        ForgetChanges();
        return {};
    }
    const ZyPoint origin = m_control.GetWindowPosition() - m_control.GetParent()->GetWindowPosition();
    ZyRect covered;
    if (!fromParent.IsEmpty())
        covered = ZyIntersect(ZyMove(fromParent, {-origin.x, -origin.y}), m_control.GetBounds());
    return isChanged || !covered.IsEmpty() ? ZyMove(PaintTree(covered, target), origin) : ZyRect();
}

void ZyControlPainter::PaintPart(const ZyRect& part, ZyBitmap& target)
{
    if (!HasPicture())
        return;
    const ZyPoint origin{-m_bufferedPart.x1, -m_bufferedPart.y1};
    m_buffer.SetClipRect(ZyMove(part, origin));
    // A control that fails spoils no other's picture.
    ZyGuardAndReport("ZyControl::Paint", [&] {
        ZyControlDrawStyle style(m_control);
        ZyDrawer drawer(m_buffer, style, origin);
        PaintWhatLiesBelow(part, m_control, drawer);
        m_control.PaintBackground(drawer);
        if (!m_control.IsCollapsed())
            m_control.Paint(drawer);
        m_buffer.SetClipRect(ZyMove(part, origin)); // The control may have left another one.
        if (m_control.GetDrawState().isFocused)
            m_control.GetStyle().DrawFocus(m_control, drawer);
    });
    m_buffer.SetClipRect(m_buffer.GetBounds());
    ZyDrawerToZyBitmap(target).BitBlt(ZyMove(part, m_control.GetWindowPosition()), m_buffer,
                                      ZyPoint{part.x1, part.y1} + origin, 255, ZyColorOp::Copy);
}

/// The part has the coordinates of the control above, which is this one or lies inside it.
void ZyControlPainter::PaintWhatLiesBelow(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const
{
    const ZyControlPainter* const parent = GetParent();
    if (!parent) // Also under a window, whose picture may be translucent.
        return drawer.FillRectangle(part, ZyColor::FromRGB(0), ZyColorOp::Copy);
    if (parent->HasPicture())
        parent->CopyPicture(part, above, drawer);
    else
        parent->PaintWhatLiesBelow(part, above, drawer);
    if (!m_control.LiesFreely())
        return;
    for (const auto& sibling : m_control.GetParent()->GetChildren())
    {
        if (sibling.get() == &m_control)
            break;
        sibling->m_painter.CopyTree(part, above, drawer);
    }
}

/// Gives the part of the control above what shows of this one there.
void ZyControlPainter::CopyPicture(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const
{
    const ZyPoint inThis = ZyPoint{part.x1, part.y1} + above.GetWindowPosition() - m_control.GetWindowPosition();
    drawer.BitBlt(part, m_buffer, inThis - ZyPoint{m_bufferedPart.x1, m_bufferedPart.y1}, 255, ZyColorOp::Copy);
}

/// The same with all that lies in this control.
void ZyControlPainter::CopyTree(const ZyRect& part, const ZyControl& above, ZyDrawer& drawer) const
{
    const ZyPoint origin = m_control.GetWindowPosition() - above.GetWindowPosition();
    const ZyRect covered = ZyIntersect(part, ZyMove(m_control.GetVisibleRect(), origin));
    if (!m_control.IsVisible() || covered.IsEmpty())
        return;
    if (HasPicture())
        CopyPicture(covered, above, drawer);
    for (const auto& child : m_control.GetChildren())
        child->m_painter.CopyTree(covered, above, drawer);
}
