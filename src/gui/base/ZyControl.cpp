#include "gui/base/ZyControl.h"

#include "core/ZyException.h"
#include "drawing/ZyTextLayouter.h"
#include "gui/base/ZyCaptionButton.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyTimer.h"

#include <algorithm>
#include <cassert>
#include <utility>

namespace
{
ZyString MakeName(ZyString name)
{
    static int unnamedControls = 0;
    return name.IsEmpty() ? ZyString::FromInteger(unnamedControls++) : std::move(name);
}
} // namespace

ZyControl::ZyControl(ZyString name) : m_isNumbered(name.IsEmpty()), m_name(MakeName(std::move(name))) {}

void ZyControl::SetName(ZyString name)
{
    m_name = std::move(name);
    m_isNumbered = false;
}

void ZyControl::Adopt(std::unique_ptr<ZyControl> child)
{
    assert(ZyGuiThread::IsCurrent());
    ZyControl& added =
        **m_children.insert(m_captionPanel ? FindChild(*m_captionPanel) : m_children.end(), std::move(child));
    added.m_parent = this;
    m_painter.SetMayChildrenOverlap(true); // Until they are placed.
    added.SetWindow(m_window);
    if (m_isDeleted)
        added.MarkTreeDeleted();
    if (m_window)
        added.ForEachInTree([](ZyControl& control) {
            control.OnStyleChanged();
            if (control.m_window)
                control.OnJoinWindow();
        });
}

void ZyControl::SetWindow(ZyWindow* window)
{
    if (m_window == window)
        return;
    m_window = window;
    m_isHovered = false;
    m_pressedButton = ZyMouseButton::None;
    m_focusChild = m_hoveredChild = m_captureChild = nullptr;
    if (m_acceptsFiles)
        SetAcceptsFiles(true);
    for (const auto& child : m_children)
        child->SetWindow(window);
}

/// Whatever pointed at the control or into it, in its parent and its window, points at nothing.
void ZyControl::LeaveParent()
{
    if (m_layout)
        m_layout->Detach(*this);
    if (!m_parent)
        return;
    if (m_parent->m_captureChild == this)
        ReleaseCapture();
    m_painter.LeaveParent();
    for (ZyControl** link :
         {&m_parent->m_focusChild, &m_parent->m_hoveredChild, &m_parent->m_overlayControl, &m_parent->m_captionPanel})
        if (*link == this)
            *link = nullptr;
    if (m_window)
        m_window->Forget(*this);
    m_parent = nullptr;
}

std::vector<std::unique_ptr<ZyControl>>::iterator ZyControl::FindChild(const ZyControl& child)
{
    const auto found = std::ranges::find(m_children, &child, &std::unique_ptr<ZyControl>::get);
    if (found == m_children.end())
        throw ZyException("Index out of range.");
    return found;
}

std::unique_ptr<ZyControl> ZyControl::RemoveChild(ZyControl& child)
{
    const ZyControlHold holdOwn(*this), holdChild(child);
    if (child.m_parent == this && m_window)
    {
        child.ForEachInTree([](ZyControl& control) {
            control.CancelPress();
            if (control.m_window)
                control.OnLeaveWindow();
        });
        if (child.m_parent != this)
            return nullptr; // One of them was quicker.
    }
    const auto found = FindChild(child);
    if (child.m_isVisible)
        InvalidateRect(child.GetRectInParent());
    child.LeaveParent();
    child.SetWindow(nullptr);
    std::unique_ptr<ZyControl> removed = std::move(*found);
    m_children.erase(found);
    return removed;
}

bool ZyControl::DeleteChildren(std::size_t first)
{
    const ZyControlHold hold(*this);
    bool hadFocus = false;
    for (std::size_t index = first; index < m_children.size();)
    {
        ZyControl& child = *m_children[index];
        if (first > 0 && child.m_isPersistent)
        {
            ++index;
            continue;
        }
        hadFocus |= child.HasFocus();
        RemoveChild(child);
    }
    std::erase_if(m_layouts, [](const auto& layout) { return layout->IsEmpty(); });
    m_offset = {0, 0};
    return hadFocus;
}

bool ZyControl::IsWindow() const { return m_window == this; }

bool ZyControl::Contains(const ZyControl* control) const
{
    while (control && control != this)
        control = control->m_parent;
    return control != nullptr;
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
    return m_window && m_window->GetOwnStyle() ? *m_window->GetOwnStyle() : ZyStyle::GetDefault();
}

void ZyControl::SetControlType(ZyControlType type)
{
    m_controlType = type;
    Invalidate();
}

void ZyControl::SetBorderless(bool isBorderless)
{
    SetControlType(isBorderless ? ZyControlType::NoBackground : ZyControlType::Button);
}

const ZyFont& ZyControl::GetOwnFont() const { return GetStyle().GetStdFont(m_font); }

ZySize ZyControl::MeasureText(const ZyString& text) const { return ZyTextLayouter::MeasureText(GetOwnFont(), text); }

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
    ZyCaptionButton& added = *m_captionItems.emplace_back(std::move(button));
    Relayout();
    return added;
}

void ZyControl::ClearCaptionButtons()
{
    SetCaptionPanel(nullptr);
    m_captionItems.clear();
    Relayout();
}

void ZyControl::SetCaptionPanel(std::unique_ptr<ZyControl> panel)
{
    if (m_captionPanel)
        RemoveChild(*m_captionPanel);
    if (panel)
        m_captionPanel = &AddChild(std::move(panel));
}

void ZyControl::SetCaptionButtons(std::uint8_t buttons)
{
    if (std::exchange(m_captionButtons, buttons) != buttons)
        Relayout();
}

ZyColor ZyControl::GetColor(ZyStdColor color) const { return GetStyle().GetStdColor(color, this, GetDrawState()); }

ZyDrawState ZyControl::GetDrawState() const
{
    return {IsEnabled(), m_showsFocus && IsFocusMarked(), m_isHovered && m_hasHoverFeedback, IsPressed()};
}

void ZyControl::PaintBackground(ZyDrawer& drawer) { GetStyle().DrawControlBackground(*this, drawer); }

void ZyControl::InvalidateRect(const ZyRect& rect)
{
    assert(ZyGuiThread::IsCurrent());
    const ZyRect visible = ZyIntersect(rect, m_visibleRect);
    if (visible.IsEmpty() || !m_window || !m_window->IsDrawing() || !IsShownWithAncestors())
        return;
    m_painter.MarkDirty(visible);
    m_window->RequestPaint(ZyMove(visible, m_windowPosition));
}

void ZyControl::Redraw()
{
    Invalidate();
    if (m_window)
        m_window->PaintNow();
}

/// A collapsed control shows nothing but its caption's buttons, and a layout may show one page at a time.
bool ZyControl::IsShownByParent() const
{
    if (!m_parent)
        return true;
    const bool isCutOff = m_parent->m_isCollapsed && m_parent->m_captionPanel != this;
    const ZyControl* page = m_layout ? m_layout->GetPage() : nullptr;
    return !isCutOff && (!page || page == this);
}

bool ZyControl::IsShownWithAncestors() const
{
    return m_isVisible && IsShownByParent() && (!m_parent || m_parent->IsShownWithAncestors());
}

bool ZyControl::IsShowing() const
{
    const ZySize size = GetCurrentSize();
    return size.x > 0 && size.y > 0 && IsShownWithAncestors();
}

/// Tells everything that is about to vanish from the screen, and needs no memory there.
void ZyControl::SendHidden()
{
    const auto isHiddenWithThis = [this](const ZyControl* control) {
        while (control && control != this && control->m_isVisible && control->IsShownByParent())
            control = control->m_parent;
        return control == this;
    };
    ForEachInTree([&](ZyControl& control) {
        if (!isHiddenWithThis(&control))
            return;
        control.m_painter.FreeBuffer();
        control.Send(ZySystemEvent::Hidden);
    });
}

/// For what is no longer to be seen: neither mouse nor keyboard reach it.
void ZyControl::LeaveScreen()
{
    const ZyControlHold hold(*this);
    GiveUpMouse();
    SendHidden();
    GiveUpFocus();
}

void ZyControl::Show(bool isVisible)
{
    if (m_isVisible == isVisible)
        return;
    const ZyControlHold hold(*this);
    const bool wasShowing = IsShowing();
    const ZyWeakPointer page(m_layout ? m_layout->GetPage() : nullptr);
    m_isVisible = isVisible;
    const bool isDrawing = m_window && m_window->IsDrawing();
    if (isDrawing)
        UpdateParentAfterShow();
    if (m_partner)
        m_partner->Show(isVisible);
    if (wasShowing)
    {
        GiveUpMouse();
        SendHidden();
    }
    if (!isVisible && isDrawing)
        GiveUpFocus();
    if (isVisible && page && !page->IsShownByParent())
        page->LeaveScreen();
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
    const ZyControlHold hold(*this);
    m_isEnabled = isEnabled;
    Invalidate();
    if (m_partner)
        m_partner->Enable(isEnabled);
    if (isEnabled)
        return;
    GiveUpMouse();
    GiveUpFocus();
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
    if (std::exchange(m_areChildrenEnabled, areEnabled) == areEnabled)
        return;
    const ZyControlHold hold(*this);
    Invalidate();
    if (m_hoveredChild && !m_hoveredChild->IsEnabled())
        m_hoveredChild->GiveUpMouse();
    if (const ZyControlHold holdChild(m_focusChild); m_focusChild && !m_focusChild->IsEnabled())
        m_focusChild->GiveUpFocus();
}

bool ZyControl::IsEnabled() const
{
    if (!m_isEnabled)
        return false;
    return !m_parent || ((m_isIndependent || m_parent->m_areChildrenEnabled) && m_parent->IsEnabled());
}

/// A copy, since whoever hears of a collapse may link further controls.
std::vector<ZyWeakPointer<ZyControl>> ZyControl::ListCollapseRing()
{
    return m_collapseRing ? *m_collapseRing : std::vector<ZyWeakPointer<ZyControl>>{this};
}

void ZyControl::CollapseWith(ZyControl& other)
{
    const auto ring = std::make_shared<std::vector<ZyWeakPointer<ZyControl>>>();
    for (ZyControl* side : {this, &other})
        for (const auto& control : side->ListCollapseRing())
            if (control && control->m_collapseRing != ring)
            {
                control->m_collapseRing = ring;
                ring->push_back(control);
            }
}

void ZyControl::SetCollapsed(bool isCollapsed)
{
    if (m_isCollapsed == isCollapsed)
        return;
    const ZyControlHold hold(*this);
    for (const auto& control : ListCollapseRing())
        if (control)
            control->ApplyCollapsed(isCollapsed);
}

void ZyControl::ApplyCollapsed(bool isCollapsed)
{
    if (m_isCollapsed == isCollapsed)
        return;
    const ZyControlHold hold(*this);
    m_isCollapsed = isCollapsed;
    OnCollapse();
    if (!m_window || !m_window->IsDrawing())
        return;
    Send(ZySystemEvent::Collapse);
    InvalidateMinimalSize();
    if (isCollapsed)
        ForEachInTree([this](ZyControl& control) {
            if (control.m_parent == this && control.m_isVisible && !control.IsShownByParent())
                control.LeaveScreen();
        });
    if (IsFocusControl() && !AcceptsFocus())
        GiveUpFocus();
}

void ZyControl::StartTimer(std::chrono::milliseconds interval)
{
    if (interval.count() < 1 || m_isDeleted)
        return StopTimer();
    if (!m_timer)
        m_timer = std::make_unique<ZyTimer>([this] {
            const ZyControlHold hold(*this);
            OnTimer();
        });
    m_timer->Start(interval);
}

void ZyControl::StopTimer()
{
    if (m_timer)
        m_timer->Stop();
}

void ZyControl::Notify()
{
    const ZyControlHold hold(*this);
    OnNotify.Fire({this});
}

void ZyControl::PostNotify() { OnNotify.Post({this}); }

void ZyControl::ShowError(const ZyString& message)
{
    const ZyControlHold hold(*this);
    if (const auto& showError = ZyWindowSystem::Get().GetServices().showError)
        showError(this, message);
    else
        ZyReportError(message.ToUTF8().c_str());
}

void ZyControl::ShowHelp()
{
    const ZyControlHold hold(*this);
    if (const auto& showHelp = ZyWindowSystem::Get().GetServices().showHelp)
        showHelp(*this);
}
