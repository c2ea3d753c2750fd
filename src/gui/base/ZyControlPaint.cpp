// Painting a tree of controls, each into a buffer of its own and from there into the window's.

#include "core/ZyEntryPoint.h"
#include "drawing/ZyDrawerToZyBitmap.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"

#include <utility>

namespace
{
/// Answers the questions about the style for the control that is painted.
class ZyDrawerUsingStyle final : public ZyDrawerToZyBitmap
{
public:
    ZyDrawerUsingStyle(ZyBitmap& bitmap, const ZyControl& control) : ZyDrawerToZyBitmap(bitmap), m_style(control)
    {
        SetTextShadowAlpha(control.GetStyle().GetTextShadowAlpha(control));
    }

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override { return m_style.GetStdIcon(icon); }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override { return m_style.GetStdBitmap(bitmap); }
    const ZyFont& GetStdFont(ZyStdFont font) const override { return m_style.GetStdFont(font); }
    ZyColor GetStdColor(ZyStdColor color) const override { return m_style.GetStdColor(color); }
    int GetMetric(ZyStyleMetric metric) const override { return m_style.GetMetric(metric); }
    std::uint8_t GetStateAlpha() const override { return m_style.GetStateAlpha(); }
    int ScaleX(int length) const override { return m_style.ScaleX(length); }
    int ScaleY(int length) const override { return m_style.ScaleY(length); }
    ZyDrawState GetState() const override { return m_style.GetState(); }
    void SetState(ZyDrawState state) override { m_style.SetState(state); }

private:
    ZyControlDrawStyle m_style;
};
} // namespace

void ZyControl::InvalidateRect(const ZyRect& rect)
{
    const ZyRect visible = Intersect(rect, m_visibleRect);
    ZyWindow* window = GetWindow();
    if (visible.IsEmpty() || !window || !window->IsDrawing() || !IsShownWithAncestors())
        return;
    MarkDirty(visible);
    window->RequestPaint(Move(visible, m_windowPosition));
}

/// A control that is never painted itself leaves its part to what lies below it.
void ZyControl::MarkDirty(const ZyRect& rect)
{
    if (m_controlType == ZyControlType::Empty && m_parent)
        return m_parent->MarkDirty(Move(rect, m_windowPosition - m_parent->m_windowPosition));
    m_dirtyRect = Unite(m_dirtyRect, rect);
    for (ZyControl* control = this; control->m_parent && !control->m_isListedAsChanged; control = control->m_parent)
    {
        control->m_isListedAsChanged = true;
        control->m_parent->m_changedChildren.push_back(control);
    }
}

void ZyControl::Redraw()
{
    Invalidate();
    if (ZyWindow* window = GetWindow())
        window->PaintNow();
}

ZyEvent<ZyEventParams>& ZyControl::GetOnPainted()
{
    if (!m_onPainted)
        m_onPainted = std::make_unique<ZyEvent<ZyEventParams>>();
    return *m_onPainted;
}

/// What is hidden keeps no changes: it is painted anew when it shows again.
void ZyControl::ForgetChanges()
{
    m_dirtyRect = {};
    for (ZyControl* child : std::exchange(m_changedChildren, {}))
    {
        child->m_isListedAsChanged = false;
        child->ForgetChanges();
    }
}

/// Goes down to where the ways to what changed part: mostly one control changes, deep in a window.
ZyControl& ZyControl::TakeWayToChanges()
{
    ZyControl* control = this;
    while (control->m_changedChildren.size() == 1 && control->m_dirtyRect.IsEmpty() && !control->m_mayChildrenOverlap &&
           !control->m_onPainted)
    {
        ZyControl* child = control->m_changedChildren.front();
        if (!child->m_isVisible)
            break;
        control->m_changedChildren.clear();
        child->m_isListedAsChanged = false;
        control = child;
    }
    return *control;
}

/// Paints what changed in the control and below it, and what lies on the part that its parent painted anew. Returns the
/// part that looks new.
ZyRect ZyControl::PaintTree(const ZyRect& fromParent, ZyBitmap& target)
{
    const ZyRect part = Intersect(Unite(std::exchange(m_dirtyRect, {}), fromParent), m_visibleRect);
    if (!part.IsEmpty())
        PaintPart(part, target);
    const ZyRect painted = m_children.empty() ? part : PaintChildren(part, target);
    if (m_onPainted && !painted.IsEmpty())
        m_onPainted->Fire({this});
    return painted;
}

/// Walks only the way to what changed, unless the control was painted itself.
ZyRect ZyControl::PaintChildren(const ZyRect& part, ZyBitmap& target)
{
    ZyRect painted = part;
    // Painting may change something again, for the next time.
    std::vector<ZyControl*> changed;
    changed.swap(m_changedChildren);
    if (part.IsEmpty() && !m_mayChildrenOverlap)
        for (ZyControl* child : changed)
            painted = Unite(painted, child->PaintInParent({}, target));
    else
    {
        // What lies freely may lie over what came before, and under what follows.
        ZyRect below = part;
        for (const auto& child : m_children)
        {
            const ZyRect seen = child->PaintInParent(child->LiesFreely() ? painted : below, target);
            painted = Unite(painted, seen);
            if (child->LiesFreely())
                below = Unite(below, seen);
        }
    }
    if (m_changedChildren.empty())
    {
        changed.clear();
        changed.swap(m_changedChildren);
    }
    return painted;
}

/// The same with rectangles in the parent's coordinates.
ZyRect ZyControl::PaintInParent(const ZyRect& fromParent, ZyBitmap& target)
{
    const bool isChanged = std::exchange(m_isListedAsChanged, false);
    if (!m_isVisible)
    {
        ForgetChanges();
        return {};
    }
    const ZyPoint origin = m_windowPosition - m_parent->m_windowPosition;
    ZyRect covered;
    if (!fromParent.IsEmpty())
        covered = Intersect(Move(fromParent, {-origin.x, -origin.y}), GetBounds());
    return isChanged || !covered.IsEmpty() ? Move(PaintTree(covered, target), origin) : ZyRect();
}

void ZyControl::PaintPart(const ZyRect& part, ZyBitmap& target)
{
    if (m_controlType == ZyControlType::Empty)
        return;
    m_buffer.Create(GetCurrentSize(), true);
    m_buffer.SetClipRect(part);
    // A control that fails spoils no other's picture.
    ZyGuard("ZyControl::PaintPart", [&] {
        ZyDrawerUsingStyle drawer(m_buffer, *this);
        PaintWhatLiesBelow(part, drawer);
        PaintBackground(drawer);
        if (!m_isCollapsed)
            Paint(drawer);
    });
    m_buffer.SetClipRect(GetBounds());
    ZyDrawerToZyBitmap(target).BitBlt(Move(part, m_windowPosition), m_buffer, {part.x1, part.y1}, 255, ZyColorOp::Copy);
}

void ZyControl::PaintWhatLiesBelow(const ZyRect& part, ZyDrawer& drawer) const
{
    const ZyControl* below = m_parent;
    while (below && below->m_controlType == ZyControlType::Empty)
        below = below->m_parent;
    if (below)
    {
        const ZyPoint from = ZyPoint{part.x1, part.y1} + m_windowPosition - below->m_windowPosition;
        drawer.BitBlt(part, below->m_buffer, from, 255, ZyColorOp::Copy);
    }
    else if (m_controlType != ZyControlType::Window)
        drawer.FillRectangle(part, ZyColor::FromRGB(0), ZyColorOp::Copy);
}
