// Painting a tree of controls, each into a buffer of its own and from there into the window's.

#include "drawing/ZyDrawerToZyBitmap.h"
#include "gui/base/ZyControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"

namespace
{
/// Answers the questions about the style for the control that is painted.
class ZyDrawerUsingStyle final : public ZyDrawerToZyBitmap
{
public:
    ZyDrawerUsingStyle(ZyBitmap& bitmap, const ZyControl& control)
        : ZyDrawerToZyBitmap(bitmap), m_control(control), m_style(control.GetStyle()), m_state(control.GetDrawState())
    {
        SetTextShadowAlpha(m_style.GetTextShadowAlpha(control));
    }

    const ZyBitmap& GetStdIcon(ZyStdIcon icon) const override { return m_style.GetStdIcon(icon); }
    const ZyBitmap& GetStdBitmap(ZyStdBitmap bitmap) const override { return m_style.GetStdBitmap(bitmap); }
    const ZyFont& GetStdFont(ZyStdFont font) const override
    {
        return m_style.GetStdFont(font == ZyStdFont::Own ? m_control.GetFont() : font);
    }
    ZyColor GetStdColor(ZyStdColor color) const override { return m_style.GetStdColor(color, &m_control, m_state); }
    int GetMetric(ZyStyleMetric metric) const override { return m_style.GetMetric(metric); }
    std::uint8_t GetStateAlpha() const override
    {
        return static_cast<std::uint8_t>(
            m_style.GetMetric(m_state.isEnabled ? ZyStyleMetric::AlphaEnabled : ZyStyleMetric::AlphaDisabled));
    }
    int ScaleX(int length) const override { return m_style.Scale({length, 0}).x; }
    int ScaleY(int length) const override { return m_style.Scale({0, length}).y; }
    ZyDrawState GetState() const override { return m_state; }
    void SetState(ZyDrawState state) override { m_state = state; }

private:
    const ZyControl& m_control;
    const ZyStyle& m_style;
    ZyDrawState m_state;
};
} // namespace

/// Finds out what to paint: what changed in the control, and what its parent paints anew below it.
void ZyControl::CollectPaintRects(const ZyRect& fromParent)
{
    m_paintRect = Unite(m_dirtyRect, fromParent);
    m_dirtyRect = {};
    for (const auto& child : m_children)
    {
        const ZyRect place = child->GetRectInParent();
        if (!child->m_isVisible || place.IsEmpty())
        {
            child->m_dirtyRect = child->m_paintRect = {};
            continue;
        }
        const ZyRect covered = Intersect(place, m_paintRect);
        child->CollectPaintRects(covered.IsEmpty() ? ZyRect() : Move(covered, {-place.x1, -place.y1}));
    }
}

void ZyControl::PaintTree(ZyBitmap& target)
{
    const ZyRect part = Intersect(m_paintRect, m_visibleRect);
    if (!part.IsEmpty())
        PaintPart(part, target);
    for (const auto& child : m_children)
        if (child->m_isVisible)
            child->PaintTree(target);
    if (OnPainted.HasHandlers())
        OnPainted.Fire({this});
}

void ZyControl::PaintPart(const ZyRect& part, ZyBitmap& target)
{
    if (m_controlType == ZyControlType::Empty)
        return;
    m_buffer.Create(GetCurrentSize(), true);
    m_buffer.SetClipRect(part);
    {
        ZyDrawerUsingStyle drawer(m_buffer, *this);
        PaintWhatLiesBelow(part, drawer);
        PaintBackground(drawer);
        if (!m_isCollapsed)
            Paint(drawer);
    }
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
