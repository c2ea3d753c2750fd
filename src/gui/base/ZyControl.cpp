#include "gui/base/ZyControl.h"

#include "core/ZyException.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "platform/ZyTimer.h"

#include <algorithm>
#include <utility>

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
    SetPartner(nullptr);
    if (m_partnerOf)
        m_partnerOf->m_partner = nullptr;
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
    child->JoinWindow(m_window);
    m_mayChildrenOverlap = true; // Until they are placed.
    m_children.push_back(std::move(child));
}

void ZyControl::JoinWindow(ZyWindow* window)
{
    if (m_window == window)
        return;
    m_window = window;
    m_isHovered = false;
    m_pressedButtons = 0;
    for (const auto& child : m_children)
        child->JoinWindow(window);
}

/// A child leaves. What pointed at it or into it points at nothing.
void ZyControl::Forget(ZyControl& child)
{
    if (m_captureChild == &child)
        child.ReleaseCapture();
    if (child.m_isListedAsChanged)
        std::erase(m_changedChildren, &child);
    child.m_isListedAsChanged = false;
    child.ForgetChanges();
    for (ZyControl** link : {&m_focusChild, &m_hoveredChild, &m_overlayControl})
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
    if (child.m_isVisible)
        InvalidateRect(child.GetRectInParent());
    Forget(child);
    if (child.m_layout)
        child.m_layout->Detach(child);
    std::unique_ptr<ZyControl> removed = std::move(*found);
    m_children.erase(found);
    removed->m_parent = nullptr;
    removed->JoinWindow(nullptr);
    return removed;
}

bool ZyControl::DeleteChildren(std::size_t first)
{
    const ZyWindow* window = GetWindow();
    const bool hadFocus = window && window->GetFocusControl();
    m_layouts.clear();
    m_overlayControl = nullptr;
    while (m_children.size() > first)
        RemoveChild(*m_children[first]);
    m_offset = {0, 0};
    return hadFocus && !window->GetFocusControl();
}

bool ZyControl::IsWindow() const { return m_window == this; }

std::weak_ptr<const void> ZyControl::GetLife()
{
    if (!m_life)
        m_life = std::make_shared<char>();
    return m_life;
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
    const bool hadContent = std::exchange(m_captionContent, nullptr) != nullptr;
    if (!hadContent && type == m_captionType && caption == m_caption)
        return;
    m_caption = std::move(caption);
    m_captionType = type;
    OnCaptionChanged();
    Relayout();
}

void ZyControl::SetCaption(ZyString caption)
{
    SetCaption(std::move(caption), m_captionType == ZyCaptionType::None ? ZyCaptionType::Normal : m_captionType);
}

void ZyControl::SetCaptionType(ZyCaptionType type)
{
    m_captionType = type;
    Relayout();
}

void ZyControl::SetCaptionContent(const ZyContentData& content)
{
    m_captionContent = std::make_unique<ZyContentData>(content);
    Invalidate();
}

ZyContentData ZyControl::GetCaptionContent() const { return m_captionContent ? *m_captionContent : m_caption; }

ZyCaptionButton& ZyControl::AddContent(std::unique_ptr<ZyCaptionButton> button)
{
    return *m_captionItems.emplace_back(std::move(button));
}

void ZyControl::SetCaptionButtons(std::uint8_t buttons)
{
    if (std::exchange(m_captionButtons, buttons) != buttons)
        Relayout();
}

ZyColor ZyControl::GetColor(ZyStdColor color) const { return GetStyle().GetStdColor(color, this, GetDrawState()); }

ZyDrawState ZyControl::GetDrawState() const
{
    return {IsEnabled(), m_showsFocus && IsFocusControl(), m_isHovered && m_hasHoverFeedback,
            (m_pressedButtons & ZySystemEvent::LeftButton) != 0};
}

void ZyControl::PaintBackground(ZyDrawer& drawer) { GetStyle().DrawControlBackground(*this, drawer); }

bool ZyControl::IsShownWithAncestors() const { return m_isVisible && (!m_parent || m_parent->IsShownWithAncestors()); }

bool ZyControl::IsShowing() const
{
    const ZySize size = GetCurrentSize();
    return size.x > 0 && size.y > 0 && IsShownWithAncestors();
}

/// Tells everything that is about to vanish from the screen, and needs no memory there.
void ZyControl::SendHidden()
{
    const std::weak_ptr<const void> life = GetLife();
    m_buffer.Clear();
    Send(ZySystemEvent::Hidden);
    if (life.expired())
        return;
    // Who hears of it may destroy itself, or others. From the last on, nobody is passed over.
    for (std::size_t index = m_children.size(); index-- > 0 && !life.expired();)
        if (index < m_children.size() && m_children[index]->m_isVisible)
            m_children[index]->SendHidden();
}

void ZyControl::Show(bool isVisible)
{
    if (m_isVisible == isVisible)
        return;
    const bool wasShowing = IsShowing();
    m_isVisible = isVisible;
    const ZyWindow* window = GetWindow();
    const bool isDrawing = window && window->IsDrawing();
    if (isDrawing)
        UpdateParentAfterShow();
    if (m_partner)
        m_partner->Show(isVisible);

    // Last, for whoever hears of it may destroy the control.
    const std::weak_ptr<const void> life = GetLife();
    if (wasShowing)
        LoseMouse();
    if (wasShowing && !life.expired())
        SendHidden();
    if (!isVisible && isDrawing && !life.expired())
        LoseFocus();
}

void ZyControl::UpdateParentAfterShow()
{
    if (!m_parent)
        return Invalidate();
    if (IsPlacedByParent())
        return m_parent->Relayout();
    UpdatePlacementTree();
    m_parent->InvalidateRect(GetRectInParent());
}

void ZyControl::Enable(bool isEnabled)
{
    if (m_isEnabled == isEnabled)
        return;
    m_isEnabled = isEnabled;
    Invalidate();
    if (m_partner)
        m_partner->Enable(isEnabled);
    if (isEnabled)
        return;
    const std::weak_ptr<const void> life = GetLife();
    LoseMouse();
    if (!life.expired())
        LoseFocus();
}

void ZyControl::SetPartner(ZyControl* partner)
{
    if (m_partner)
        m_partner->m_partnerOf = nullptr;
    m_partner = partner;
    if (!partner)
        return;
    if (partner->m_partnerOf)
        partner->m_partnerOf->m_partner = nullptr;
    partner->m_partnerOf = this;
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

void ZyControl::StartTimer(std::chrono::milliseconds interval)
{
    if (interval.count() < 1)
        return StopTimer();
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
