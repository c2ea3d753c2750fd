#include "gui/base/ZyControl.h"

#include "core/ZyException.h"
#include "core/ZyFormatter.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "platform/ZyTimer.h"

#include <algorithm>

namespace
{
ZyString MakeName(ZyString name)
{
    static int unnamedControls = 0;
    return name.IsEmpty() ? ZyString::FromInteger(unnamedControls++) : std::move(name);
}
} // namespace

ZyControl::ZyControl(ZyString name) : m_name(MakeName(std::move(name))) {}

ZyControl::~ZyControl()
{
    m_timer.reset();
    m_layouts.clear();
    m_children.clear();
    if (m_layout)
        m_layout->Detach(*this);
    if (m_parent)
        m_parent->Forget(*this);
}

void ZyControl::Adopt(std::unique_ptr<ZyControl> child)
{
    child->m_parent = this;
    m_children.push_back(std::move(child));
}

/// A child leaves. What pointed at it or into it points at nothing.
void ZyControl::Forget(ZyControl& child)
{
    for (ZyControl** link : {&m_focusChild, &m_hoveredChild, &m_captureChild, &m_overlayControl})
        if (*link == &child)
            *link = nullptr;
    if (ZyWindow* window = GetWindow())
        window->Forget(child);
}

std::unique_ptr<ZyControl> ZyControl::RemoveChild(ZyControl& child)
{
    const auto found = std::ranges::find(m_children, &child, &std::unique_ptr<ZyControl>::get);
    if (found == m_children.end())
        throw ZyException("Index out of range.");
    Forget(child);
    if (child.m_layout)
        child.m_layout->Detach(child);
    std::unique_ptr<ZyControl> removed = std::move(*found);
    m_children.erase(found);
    removed->m_parent = nullptr;
    return removed;
}

bool ZyControl::DeleteChildren(std::size_t first)
{
    const ZyWindow* window = GetWindow();
    const ZyControl* focus = window ? window->GetFocusControl() : nullptr;
    m_layouts.clear();
    while (m_children.size() > first)
        RemoveChild(*m_children[first]);
    if (first == 0)
        m_offset = {0, 0};
    return focus && !window->GetFocusControl();
}

ZyWindow* ZyControl::GetWindow() const
{
    const ZyControl* root = this;
    while (root->m_parent)
        root = root->m_parent;
    return const_cast<ZyControl*>(root)->AsWindow();
}

ZyString ZyControl::GetQualifiedName(std::size_t maximalLength) const
{
    ZyString own = m_name.Mid(0, maximalLength);
    if (!m_parent)
        return own;
    const ZyString outer = m_parent->GetQualifiedName(maximalLength);
    return outer.IsEmpty() || own.IsEmpty() ? outer + own : outer + "_" + own;
}

ZyStyle& ZyControl::GetStyle() const
{
    const ZyWindow* window = GetWindow();
    return window && window->GetOwnStyle() ? *window->GetOwnStyle() : ZyStyle::GetDefault();
}

void ZyControl::SetControlType(ZyControlType type)
{
    m_controlType = type;
    Invalidate();
}

void ZyControl::SetFont(ZyStdFont font)
{
    m_font = font;
    Invalidate();
}

void ZyControl::SetCaption(ZyString caption, ZyCaptionType type)
{
    if (type == m_captionType && caption == m_caption)
        return;
    m_caption = std::move(caption);
    m_captionType = type;
    OnCaptionChanged();
    Relayout();
}

void ZyControl::SetCaptionType(ZyCaptionType type)
{
    m_captionType = type;
    Relayout();
}

ZyColor ZyControl::GetColor(ZyStdColor color) const { return GetStyle().GetStdColor(color, this, GetDrawState()); }

ZyDrawState ZyControl::GetDrawState() const
{
    return {IsEnabled(), IsFocusControl(), m_isHovered && m_hasHoverFeedback,
            (m_pressedButtons & ZySystemEvent::LeftButton) != 0};
}

void ZyControl::PaintBackground(ZyDrawer& drawer) { GetStyle().DrawControlBackground(*this, drawer); }

bool ZyControl::IsShownWithAncestors() const { return m_isVisible && (!m_parent || m_parent->IsShownWithAncestors()); }

bool ZyControl::IsShowing() const
{
    const ZySize size = GetCurrentSize();
    return size.x > 0 && size.y > 0 && IsShownWithAncestors();
}

/// Tells everything that is about to vanish from the screen.
void ZyControl::SendHidden()
{
    Send(ZySystemEvent::Hidden);
    for (const auto& child : m_children)
        if (child->m_isVisible)
            child->SendHidden();
}

void ZyControl::Show(bool isVisible)
{
    if (m_isVisible == isVisible)
        return;
    const bool wasShowing = IsShowing();
    m_isVisible = isVisible;
    if (wasShowing)
        SendHidden();
    if (m_partner)
        m_partner->Show(isVisible);

    const ZyWindow* window = GetWindow();
    if (!window || !window->IsDrawing())
        return;
    if (!isVisible && HasFocus())
        FocusNext();
    if (!m_parent)
        Invalidate();
    else if (m_layout)
        m_parent->Relayout();
    else
    {
        UpdatePlacementTree();
        m_parent->InvalidateRect(GetRectInParent());
    }
}

void ZyControl::Enable(bool isEnabled)
{
    if (m_isEnabled == isEnabled)
        return;
    m_isEnabled = isEnabled;
    Invalidate();
    if (m_partner)
        m_partner->Enable(isEnabled);
    if (!isEnabled && HasFocus())
        FocusNext();
}

void ZyControl::EnableChildren(bool areEnabled)
{
    m_areChildrenEnabled = areEnabled;
    Invalidate();
}

bool ZyControl::IsEnabled() const
{
    if (!m_isEnabled)
        return false;
    return !m_parent || ((m_isIndependent || m_parent->m_areChildrenEnabled) && m_parent->IsEnabled());
}

void ZyControl::SetCollapsed(bool isCollapsed)
{
    if (m_isCollapsed == isCollapsed)
        return;
    m_isCollapsed = isCollapsed;
    OnCollapse();
    const ZyWindow* window = GetWindow();
    if (!window || !window->IsDrawing())
        return;
    Send(ZySystemEvent::Collapse);
    ZyControl& changed = m_parent ? *m_parent : *this;
    changed.Relayout();
}

void ZyControl::InvalidateRect(const ZyRect& rect)
{
    const ZyRect visible = Intersect(rect, m_visibleRect);
    ZyWindow* window = GetWindow();
    if (visible.IsEmpty() || !window || !window->IsDrawing() || !IsShowing())
        return;
    MarkDirty(visible);
    window->RequestPaint(Move(visible, m_windowPosition));
}

/// A control that is never painted itself leaves its part to what lies below it.
void ZyControl::MarkDirty(const ZyRect& rect)
{
    if (m_controlType == ZyControlType::Empty && m_parent)
        m_parent->MarkDirty(Move(rect, m_windowPosition - m_parent->m_windowPosition));
    else
        m_dirtyRect = Unite(m_dirtyRect, rect);
}

void ZyControl::Redraw()
{
    Invalidate();
    if (ZyWindow* window = GetWindow())
        window->PaintNow();
}

void ZyControl::StartTimer(std::chrono::milliseconds interval)
{
    if (!m_timer)
        m_timer = std::make_unique<ZyTimer>([this] { OnTimer(); });
    m_timer->Start(interval);
}

void ZyControl::StopTimer()
{
    if (m_timer)
        m_timer->Stop();
}

void ZyControl::Notify() { OnNotify.Fire({this}); }

void ZyControl::PostNotify() { OnNotify.Post({this}); }

void ZyControl::ShowHelp()
{
    if (const auto& showHelp = ZyWindowSystem::Get().GetServices().showHelp)
        showHelp(*this);
}
