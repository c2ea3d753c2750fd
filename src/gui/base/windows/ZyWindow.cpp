#include "gui/base/windows/ZyWindow.h"

#include "core/ZyException.h"
#include "core/ZyGuardAndReport.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "gui/base/windows/ZyWindowUpdateLock.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyNestedLoop.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace
{
/// Tells what was posted so far, even when the loop ends meanwhile.
void RunPosted()
{
    const auto loop = std::make_shared<ZyNestedLoop>();
    if (ZyGuiThread::Post([loop] { loop->End(0); }))
        loop->Run();
}

/// What others throw must neither leave a destructor nor keep a window on the screen that the user has closed.
void CloseGuarded(ZyWindow& window)
{
    ZyGuardAndReport("ZyWindow::Close", [&] { window.Close(); });
}
} // namespace

ZyWindow::ZyWindow(ZyString name, Kind kind) : ZyControl(std::move(name)), m_kind(kind)
{
    m_window = this;
    SetControlType(kind == Kind::Popup ? ZyControlType::Menu : ZyControlType::Window);
    m_styleScale = GetStyleScale();
    SetTabStop(false);
    if (kind == Kind::Application || kind == Kind::Dialog)
        m_captionType = ZyCaptionType::Large;
    if (kind == Kind::Popup)
    {
        m_centersOnScreen = m_savesStateFile = false;
        m_closesOnFocusLoss = true;
    }
    m_paintRequest.Connect(*this, [this] {
        m_isPaintRequested = false;
        PaintNow();
    });
    AddListener(*this);
    ZyWindowSystem::Add(*this);
}

ZyWindow::~ZyWindow()
{
    Retire();
    // The controls end with the window, and hear nothing of it.
    for (const auto& child : m_children)
        child->SetWindow(nullptr);
    m_window = nullptr;
}

/// Takes a deleted window off the desktop.
void ZyWindow::Retire()
{
    ZyWindowSystem::Remove(*this);
    if (m_loop)
        m_loop->End(0);
    if (std::exchange(m_isOpen, false))
    {
        m_result = ZyModalValue::None;
        StoreStateFile();
    }
    m_isDrawing = false;
    while (!m_ownedWindows.empty())
    {
        ZyWindow& owned = *m_ownedWindows.back();
        owned.SetOwner(nullptr);
        CloseGuarded(owned);
    }
    ZyWindow* owner = m_owner;
    SetOwner(nullptr);
    m_native.reset();
    if (owner && owner->HasMadeWay())
        CloseGuarded(owner->GetFirstPopup());
    if (!HoldsMouse())
        return;
    m_captureChild = nullptr;
    m_pressedButton = ZyMouseButton::None;
    StopDragging();
}

void ZyWindow::SetStyle(ZyStyle* style)
{
    m_style = style;
    TakeNewStyle();
}

void ZyWindow::TakeNewStyle()
{
    const ZyControlHold hold(*this);
    {
        const ZyWindowUpdateLock lock(*this); // Some controls still have the sizes of the former style.
        ForEachInTree([](ZyControl& control) { control.OnStyleChanged(); });
    }
    const bool isScaled = FollowStyleScale();
    MeasureAgain();
    if (!isScaled)
        return;
    m_followedSize = GetSize();
    m_isScaledWhileClosed = !m_isOpen;
    if (m_isOpen && !HoldsMouse()) // It must not run away from a slider that is dragged.
        ReturnToScreen();
}

// Opening and closing.

void ZyWindow::SetOwner(ZyWindow* owner)
{
    if (m_owner)
        std::erase(m_owner->m_ownedWindows, this);
    m_owner = owner;
    if (!m_owner)
        return;
    m_owner->m_ownedWindows.push_back(this);
    if (m_style != m_owner->m_style)
        SetStyle(m_owner->m_style);
}

/// It is the other window, or was opened from it, perhaps by way of others.
bool ZyWindow::BelongsTo(const ZyWindow& other) const
{
    return this == &other || (m_owner && m_owner->BelongsTo(other));
}

/// Makes the desktop's window, or throws before anything waits for it.
void ZyWindow::CreateNativeWindow(std::uintptr_t hostWindow)
{
    ZyNativeWindow::Options options{m_kind, ZyToNative(GetScreenRect()), hostWindow,
                                    m_owner ? m_owner->m_native.get() : nullptr, GetCaption().ToUTF8()};
    try
    {
        m_native = ZyWindowSystem::Get().GetLivingDesktop().CreateWindow(options, *this);
    }
    catch (const std::runtime_error& error)
    {
        throw ZyException(error.what(), ZyErrorCode::Open);
    }
}

void ZyWindow::Open(ZyControl* opener, std::uintptr_t hostWindow)
{
    if (m_isDeleted)
        return;
    const ZyControlHold hold(*this);
    if (ZyWindow* owner = opener ? opener->GetWindow() : nullptr; !owner || !owner->BelongsTo(*this))
    {
        m_opener = opener ? opener->GetLife() : nullptr;
        SetOwner(owner);
    }
    if (m_isOpen)
        return Activate();
    m_result = ZyModalValue::None;
    UpdateWindowLayout();
    if (std::exchange(m_isScaledWhileClosed, false))
        ReturnToScreen();
    CreateNativeWindow(hostWindow);
    if (m_hasFileTargets)
        AcceptFiles();
    UpdateShape();
    ApplySizeLimits();
    m_isOpen = true;
    m_wasSeen = false;
    m_isPaused = false; // A host may have hidden its former window before it closed the editor.
    // Whoever hears of one of these steps may close the window again.
    if (IsEmbedded())
        EndTyping(); // Its user has closed it meanwhile.
    if (!m_focusControl || !m_focusControl->IsShowing())
        FocusFirst();
    if (m_isOpen && m_owner && m_kind != Kind::Popup)
        m_owner->GetFirstPopup().ShowPopups(false);
    if (m_isOpen)
        m_native->Show();
    if (m_isOpen && hostWindow == 0)
        m_native->Activate();
    if (m_isOpen)
        Invalidate();
}

/// What a click doesn't focus, such as the buttons of a caption, is not what the window is for.
void ZyWindow::FocusFirst()
{
    for (ZyControl* control = GetNeighbour(true); control != this; control = control->GetNeighbour(true))
        if (control->m_isFocusedByClick && control->AcceptsFocus() && control->IsShowing())
            return control->SetFocus();
}

ZyModalValue ZyWindow::ShowModal(ZyControl* owner)
{
    if (m_loop)
    {
        Activate();
        return ZyModalValue::Cancel;
    }
    const ZyControlHold holdOwn(*this), holdOwner(owner), holdOwnersWindow(owner ? owner->GetWindow() : nullptr);
    m_blocksOwner = true;
    Open(owner, 0);
    if (!m_isOpen)
        return m_result;
    ZyNestedLoop loop;
    m_loop = &loop;
    loop.Run();
    m_loop = nullptr;
    const ZyModalValue result = m_isOpen ? ZyModalValue::None : m_result;
    Close(ZyModalValue::None);
    // The caller may destroy the window, and with it the events that brought the answer.
    RunPosted();
    return result;
}

bool ZyWindow::ProcessPendingMessages()
{
    const ZyControlHold hold(*this);
    return ZyGuiThread::ProcessPendingMessages();
}

void ZyWindow::ShowModeless(ZyControl* owner)
{
    m_blocksOwner = true;
    Open(owner, 0);
}

void ZyWindow::ShowBeside(ZyWindow& owner)
{
    m_blocksOwner = false;
    Open(&owner, 0);
}

void ZyWindow::ShowEmbedded(std::uintptr_t hostWindow) { Open(nullptr, hostWindow); }

void ZyWindow::CloseOwnedWindows(std::optional<Kind> onlyKind)
{
    // Closing one may close or delete others.
    while (true)
    {
        const auto open = std::ranges::find_if(m_ownedWindows, [&](const ZyWindow* owned) {
            return owned->m_isOpen && (!onlyKind || (owned->m_kind == onlyKind && owned->IsOnScreen()));
        });
        if (open == m_ownedWindows.end())
            return;
        CloseGuarded(**open);
    }
}

void ZyWindow::Close(ZyModalValue result)
{
    if (!m_isOpen)
        return;
    const ZyControlHold hold(*this);
    m_isOpen = false;
    m_result = result;
    if (m_loop) // First, so that ShowModal returns even if something throws below.
        m_loop->End(0);
    CloseOwnedWindows(); // The one with the keyboard leaves it to this one.
    // Who turned to another program stays there. From a dialog that the desktop hasn't shown yet, nobody did.
    const bool wasActive = std::exchange(m_isActive, false) || (m_loop && !m_wasSeen);
    if (!m_savesOnlyAnswered || result == ZyModalValue::None || result == ZyModalValue::Ok)
        StoreStateFile();
    if (m_blocksOwner) // A submenu closes because the mouse moves on, not by a click.
        ZyWindowSystem::Get().GuardClicks();
    ZyGuardAndReport("ZyWindow::Close", [this] {
        SendMouseLeave();
        SendHidden();
    });
    m_picture.Clear();
    StopDragging();
    // Were it gone before its owner is active, xfwm4 would give the keyboard to a window of its own choice.
    auto native = std::move(m_native);
    if (m_owner && wasActive)
    {
        m_owner->m_isActive = true; // The desktop may tell it too late, when it has closed as well.
        if (m_owner->m_isOpen)
            m_owner->Activate(); // That may also be its end.
    }
    else if (m_owner && m_owner->HasMadeWay())
        m_owner->GetFirstPopup().Close(); // Its user is in another program.
    native.reset();
    if (!m_isDeleted)
        OnClose.Fire({this});
}

bool ZyWindow::CanClose()
{
    const auto& confirm = ZyWindowSystem::Get().GetServices().confirmClose;
    return (!m_confirmsClose || !confirm || confirm(*this)) && ConfirmLoss();
}

void ZyWindow::CloseIfAllowed()
{
    const ZyControlHold hold(*this);
    if (CanClose())
        Close();
}

/// The first window that lies open above this one and blocks it.
ZyWindow* ZyWindow::FindShownPopup() const
{
    for (ZyWindow* owned : m_ownedWindows)
    {
        if (owned->m_isOpen && owned->m_blocksOwner)
            return owned;
        if (ZyWindow* popup = owned->FindShownPopup())
            return popup;
    }
    return nullptr;
}

/// The window that has the user's attention instead of this one, or null.
ZyWindow* ZyWindow::GetActivePopup()
{
    ZyWindow* top = nullptr;
    for (ZyWindow* popup = FindShownPopup(); popup; popup = popup->FindShownPopup())
        top = popup;
    return top;
}

void ZyWindow::Activate()
{
    ZyWindow* popup = GetFirstPopup().GetActivePopup();
    ZyWindow& window = popup ? *popup : *this;
    if (window.HasMadeWay())
        window.GetFirstPopup().ShowPopups(true);
    if (window.m_native)
        window.m_native->Activate();
}

/// The one that was opened from a window of another kind, and leads to this one. The window itself if it is no popup.
ZyWindow& ZyWindow::GetFirstPopup()
{
    return m_kind == Kind::Popup && m_owner && m_owner->m_kind == Kind::Popup ? m_owner->GetFirstPopup() : *this;
}

/// Popups lie above all other windows, and have the mouse and the keyboard. So they make way for a dialog that one of
/// them opens, and come back after it.
void ZyWindow::ShowPopups(bool isShown)
{
    if (m_kind != Kind::Popup || !m_native)
        return;
    if (!isShown && HoldsMouse())
        LoseMouse(); // The release comes to the dialog.
    isShown ? m_native->Show() : m_native->Hide();
    for (ZyWindow* owned : m_ownedWindows)
        owned->ShowPopups(isShown);
}

/// And no dialog is left above it, nor above those that belong to it.
bool ZyWindow::HasMadeWay()
{
    if (m_kind != Kind::Popup || !m_native || m_native->IsVisible())
        return false;
    const ZyWindow* top = GetFirstPopup().GetActivePopup();
    return !top || top->m_kind == Kind::Popup;
}

// What the controls share.

void ZyWindow::SetFocusControl(ZyControl* control)
{
    using Keys = ZyNativeWindow::Keys;
    m_focusControl = control;
    m_isMouseResting = m_isKeyLast;
    HoldKeyboard(!control ? Keys::None : control->IsTypedIn() ? Keys::All : m_isKeyLast ? Keys::Most : Keys::Some);
}

/// An embedded window takes the keyboard when the user turns to one of its controls. What nobody here wants, the host
/// gets all the same.
void ZyWindow::HoldKeyboard(ZyNativeWindow::Keys keys)
{
    m_sharingKey.reset();
    if (IsEmbedded() && IsOnScreen())
        m_native->HoldKeyboard(keys);
}

void ZyWindow::MarkFocus(bool isMarked)
{
    if (std::exchange(m_marksFocus, isMarked) != isMarked && m_focusControl)
        m_focusControl->Invalidate();
}

/// Drops every link to a control that leaves, or to one inside it.
void ZyWindow::Forget(const ZyControl& control)
{
    if (control.Contains(m_focusControl))
        m_focusControl = nullptr;
    std::erase_if(m_listeners, [&control](const ZyControl* listener) { return control.Contains(listener); });
}

bool ZyWindow::OfferToListeners(ZySystemEvent& event)
{
    for (std::size_t index = 0; index < m_listeners.size() && !m_isDeleted; ++index)
        if (const ZyControlHold hold(m_listeners[index]); m_listeners[index]->OnWindowEvent(event))
            return true;
    return false;
}

/// While a press goes on, its release must still come here, even if another has ended.
void ZyWindow::CaptureMouse(bool isOn)
{
    if (!isOn && HoldsMouse())
        return;
    if (m_native)
        m_native->CaptureMouse(isOn);
    // The release may come to nobody. But the mouse also changes hands while a press begins.
    if (!isOn && ZyWindowSystem::Get().IsMouseHeld())
        ZyGuiThread::Post([] { ZyWindowSystem::Get().NoteRelease(); });
}

/// One of its controls takes files.
void ZyWindow::AcceptFiles()
{
    m_hasFileTargets = true;
    if (m_native)
        m_native->AcceptFiles();
}

void ZyWindow::OnCaptionChanged()
{
    if (m_native)
        m_native->SetTitle(GetCaption().ToUTF8());
}
