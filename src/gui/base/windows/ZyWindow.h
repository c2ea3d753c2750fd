#pragma once

#include "gui/base/ZyControl.h"
#include "gui/base/windows/ZyModalValue.h"
#include "platform/ZyClock.h"
#include "platform/ZyNativeWindow.h"

class ZyNestedLoop;

struct ZyOnSizeWantedParams : ZyEventParams
{
    ZySize size{0, 0};
};

/// The root of a tree of controls, and its window on the desktop: editors, dialogs, menus.
///
/// A window has no border of the system's; it draws its own, and is moved and sized by it. It stays hidden until one of
/// the Show functions. An open dialog or menu blocks the mouse in the windows that own it, not in others.
///
/// A window is a local variable around its ShowModal, or a std::unique_ptr owns it. Deleted while it is in use, it
/// closes at once, without OnClose, and dies after the event.
class ZyWindow : public ZyControl, private ZyNativeWindowHandler
{
public:
    using Kind = ZyNativeWindow::Kind;

    explicit ZyWindow(ZyString name = {}, Kind kind = Kind::Application);
    ~ZyWindow() override;

    ZyStyle* GetOwnStyle() const { return m_style; }
    /// Null for the default style. The style must outlive the window.
    void SetStyle(ZyStyle* style);

    /// A face in place of the style's background and caption, at the top left corner. The window is cut to where the
    /// picture is opaque, and has no borders that size it. An empty picture takes it away.
    void SetBackgroundPicture(ZyBitmap picture);
    bool HasBackgroundPicture() const { return m_background.GetWidth() > 0; }

    // Opening and closing.

    /// Shows the window above its owner, or alone, and returns when it is closed: with the result given to Close, or
    /// None when the desktop took the window away. Events go on meanwhile. Throws when the desktop refuses a window. A
    /// second call while the first one waits is cancelled at once.
    virtual ZyModalValue ShowModal(ZyControl* owner);
    /// Shows the window and returns at once. It blocks its owner all the same.
    virtual void ShowModeless(ZyControl* owner);
    /// Shows the window above its owner without blocking it: for one that stays open while the user goes on in the
    /// owner, and for menus inside of menus. The owner keeps the mouse and, once it is activated again, the keyboard.
    void ShowBeside(ZyWindow& owner);
    /// For long work on the GUI thread, such as behind a window that shows its progress: handles what waits by now, so
    /// that the user sees it and can cancel. False when the GUI thread is ending, and the work should, too.
    bool ProcessPendingMessages();
    /// Shows the editor inside a window of the host's.
    void ShowEmbedded(std::uintptr_t hostWindow);
    /// Hides the window and all that it owns, stores its state and fires OnClose. The first result counts.
    void Close(ZyModalValue result = ZyModalValue::Cancel);
    void CloseIfAllowed(); ///< Asks CanClose first.
    bool IsOpen() const { return m_isOpen; }
    bool IsOnScreen() const { return m_native && m_native->IsVisible(); }
    /// Open, but nobody sees it: it is minimized, or the host has hidden the window that it lies in.
    bool IsPaused() const { return m_isPaused; }
    bool IsModal() const { return m_isOpen && m_loop; } ///< Its ShowModal waits.
    ZyModalValue GetResult() const { return m_result; }
    void Activate(); ///< The window, or the dialog that blocks it.
    bool IsActive() const { return m_isActive || IsEmbedded() || m_kind == Kind::Popup; }
    ZyWindow* GetOwner() const { return m_owner; }
    ZyNativeWindow* GetNativeWindow() const { return m_native.get(); }

    bool ClosesOnEscape() const { return m_closesOnEscape; }
    /// Off, for a window that stays open while the user works elsewhere, Escape and Enter end typing in it.
    void SetClosesOnEscape(bool closes) { m_closesOnEscape = closes; }
    /// Closes when the user turns to another window. Popups do unless told otherwise.
    void SetClosesOnFocusLoss(bool closes) { m_closesOnFocusLoss = closes; }
    /// Has the user asked before the window closes.
    void SetConfirmsClose(bool confirms) { m_confirmsClose = confirms; }

    // The frame.

    /// Moves and sizes the window. An embedded one stays as it is, and fires OnSizeWanted.
    void SetRect(const ZyRect& rect);
    /// Its host gave the embedded window another size.
    void TakeHostSize(ZySize size);
    /// Off takes away the borders that size the window, and maximizing. On, it is up to the content's GetAdaptSize.
    void SetResizable(bool isResizable) { m_allowsResizing = isResizable; }
    bool IsResizable(ZyAxis axis) const { return m_allowsResizing && ZyAt(m_contentGrows, axis); }
    bool IsResizable() const { return IsResizable(ZyAxis::X) || IsResizable(ZyAxis::Y); }
    /// How far in the mouse takes a border, before the style scales it.
    void SetBorderWidth(std::uint8_t pixels) { m_borderWidth = pixels; }
    void SetMovable(bool isMovable) { m_allowsMoving = isMovable; } ///< Off keeps the mouse from moving the window.
    /// Off leaves a new window at its position.
    void SetCentersOnScreen(bool centers) { m_centersOnScreen = centers; }
    /// As near to the position as the screen has room that holds `anchor`, such as the button that opens a menu.
    /// Without one it is the screen of the position.
    void MoveToFitScreen(ZyPoint position, std::optional<ZyPoint> anchor = {});
    /// For a window that has grown or shrunk: as near to where the user left it as the screen has room.
    void ReturnToScreen();
    ZyRect GetWorkArea() const; ///< Of the screen that holds the window's centre.
    void Maximize();
    void Restore();           ///< Takes back Minimize, or else Maximize.
    bool CanMinimize() const; ///< Not what belongs to a window of the host's.
    void Minimize();
    bool IsMaximized() const { return m_restoredRect.has_value(); }
    bool IsEmbedded() const { return m_kind == Kind::Embedded; }
    bool IsDragging() const { return m_isMoving || m_resizedEdges != 0; }
    /// Fired when an embedded window wants another size. The host decides, and TakeHostSize tells the answer.
    ZyEvent<ZyOnSizeWantedParams> OnSizeWanted;
    ZyPoint GetScreenPosition() const; ///< Also of an embedded window, whose own position is its place in the host's.

    // Where a screen is too low for a window, its content scrolls. The style shows a scroll bar beside that.

    /// In the window; empty while there is room for all of the content.
    const ZyRect& GetContentView() const { return m_contentView; }
    int GetContentHeight() const { return m_contentView.GetHeight() + m_hiddenHeight; }
    int GetScrollPosition() const { return m_scrollPosition; }
    void ScrollContentTo(int position);

    // What the controls of the window share.

    void MeasureAgain();
    /// Lays the window out once more when its controls have been placed. Some learn only there, from the width that
    /// they get, how high they must be.
    void MeasureAfterPlacing() { m_isOutdated = true; }
    /// Has every control that adapts its size grow to what its present content needs.
    void AdaptAgain();
    ZyControl* GetFocusControl() const { return m_focusControl; }
    /// Whether the focus shows: from the start and after each key that is of use here, until the mouse takes it.
    bool MarksFocus() const { return m_marksFocus; }
    void MarkFocus(bool isMarked);
    /// The control is offered each event that nobody in the window wanted.
    void AddListener(ZyControl& control) { m_listeners.push_back(&control); }
    /// A window is dragged by its caption, and takes every press inside of it. Otherwise it is dragged by any place
    /// that no control wants to be pressed at.
    void SetDraggedByCaption(bool isOn) { m_isDraggedByCaption = isOn; }
    /// Off leaves F1 alone, which otherwise shows the help of the control below the mouse.
    void SetHasHelpKey(bool hasKey) { m_hasHelpKey = hasKey; }
    /// An event that came to the window through its host. True when it was wanted.
    bool OfferEvent(const ZyNativeEvent& event) { return HandleNativeEvent(event); }
    /// An event with the mouse and the modifier keys of the last one that the user caused.
    ZySystemEvent MakeEvent(ZySystemEvent::Type type) const { return {type, m_mouse, m_modifiers}; }
    void PaintNow();
    /// The window as it would be on the screen, opaque.
    ZyBitmap CaptureImage();

    void LoadFromXml(const ZyXMLItem& item) override;
    void LoadState(const ZyXMLItem& state) override;
    bool StoreState(ZyXMLItem& state) const override;
    /// Whether the window keeps its state in a file between runs, and which parts of its place belong to that.
    void SetSavesState(bool saves) { m_savesStateFile = saves; }
    void SetSavesPosition(bool saves) { m_savesPosition = saves; }
    void SetSavesSize(bool saves) { m_savesSize = saves; }
    /// Keeps the stored state as it was when the window closes with another result than None or Ok.
    void SetSavesOnlyAnswered(bool isOn) { m_savesOnlyAnswered = isOn; }

    /// Lays the whole window out; the first time with its stored state. While controls are being placed, it waits.
    void UpdateWindowLayout();

protected:
    void PaintBackground(ZyDrawer& drawer) override;
    bool PreviewEvent(ZyControl* child, ZySystemEvent& event) override;
    bool OnWindowEvent(ZySystemEvent& event) override;
    ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const override;
    void OnCaptionChanged() override;
    bool OnCaptionDoubleClick() override;
    bool OnWheel(const ZyWheelEvent& event) override;
    void Reveal(const ZyControl& inner) override;
    /// Asks before the user closes a window that holds what nothing else does. False keeps it open.
    virtual bool ConfirmLoss() { return true; }
    /// For other contents, or another style of them, while the window is locked: its next layout makes it that large,
    /// or as large as they need. Where they need another size than before, its host hears of the new one though the
    /// window may have it: it could still be about to give it the former one.
    void ResizeForContents(ZySize size);
    virtual void OnResized() {} ///< The desktop or the host gave the window another size.
    virtual void OnSeen() {}    ///< The open window is on the screen now. A host may have let it wait.
    /// An embedded window gets no smaller than that with its host's.
    virtual ZySize GetLeastSizeInHost() const { return GetMinimalSize(); }
    /// How much of its height the content can do without. On a low screen it shrinks by that before it scrolls.
    virtual int GetSpareHeight() const { return 0; }
    /// For LimitMinimalSize of an embedded window: its content scrolls where the window is lower than that.
    void SetNeededHeight(int height) { m_neededHeight = height; }
    /// Whether the window may be narrower than its content asks for, on a screen that is.
    virtual bool CanNarrow() const { return GetAdaptSize().x; }

    enum Edge : std::uint8_t
    {
        LeftEdge = 1,
        RightEdge = 2,
        TopEdge = 4,
        BottomEdge = 8,
    };

    /// The borders below a point, as Edge bits that add up.
    std::uint8_t HitTestBorder(ZyPoint point) const;
    void BeginMove(ZyPoint grabbed);

private:
    friend ZyControl;
    friend class ZyWindowSystem;
    friend class ZyWindowUpdateLock;

    ZyControl* GetParentOrOpener() const final { return m_opener && m_opener->control ? m_opener->control : m_owner; }
    void Retire() final;
    struct ScaledSize
    {
        ZySize size{0, 0}, scale{100, 100}; ///< The size is 0 along an axis where it is the least.
    };
    void TakeNewStyle();
    ZySize GetStyleScale() const;
    void NoteChosenSize();
    ScaledSize GetChosenSize() const;
    bool FollowStyleScale();

    bool IsMovable() const { return m_allowsMoving && !IsEmbedded() && m_kind != Kind::Popup; }
    bool IsDrawing() const { return m_isDrawing; }
    bool IsDraggedByCaption() const { return m_isDraggedByCaption; }
    void BeginResize(std::uint8_t edges);
    /// Shows the pointer of the control below the mouse.
    void UpdateCursorAtMouse();
    void SetFocusControl(ZyControl* control);
    bool OfferToListeners(ZySystemEvent& event);
    bool IsTyping() const { return m_focusControl && m_focusControl->IsTypedIn(); }
    void EndTyping();
    bool ShareKeys(const ZySystemEvent& event);
    bool OfferHelp(const ZySystemEvent& event);
    void CaptureMouse(bool isOn);
    void AcceptFiles();
    void ShowCursor(const ZyControl& control, ZyPoint point);
    void Forget(const ZyControl& control);
    void RequestPaint(const ZyRect& rect); ///< In the window's coordinates.

    bool HandleNativeEvent(const ZyNativeEvent& event) override;
    bool HandleMouse(const ZyNativeEvent& event);
    bool HandleWheel(int delta);
    bool AdmitMouse(const ZyNativeEvent& event);
    bool HoldsMouse() const;
    void LoseMouse();
    void HoldKeyboard(ZyNativeWindow::Keys keys);
    bool HandleKey(const ZyNativeEvent& event);
    bool IsHeldTooLong(const ZyNativeEvent& event);
    void HandleFocus(const ZyNativeEvent& change);
    void HandleBounds(const ZyNativeRect& bounds);
    ZyControl* FindFileTarget(ZyPoint point);
    bool HandleFiles(const ZyNativeEvent& event);

    void Open(ZyControl* opener, std::uintptr_t hostWindow);
    void CreateNativeWindow(std::uintptr_t hostWindow);
    void SetOwner(ZyWindow* owner);
    bool BelongsTo(const ZyWindow& other) const;
    ZyWindow* FindShownPopup() const;
    ZyWindow* GetActivePopup();
    ZyWindow& GetFirstPopup();
    void ShowPopups(bool isShown);
    bool HasMadeWay();
    bool CanClose();
    void CloseOwnedWindows(std::optional<Kind> onlyKind = {});
    void FitPicture();
    void UpdateShape();
    void Measure();
    void MeasureAndPlace();
    void Place(ZyControl& control);
    ZyRect GetScreenRect() const;
    void FocusFirst();
    void TakeMouse();
    void StopDragging();
    ZyRect GetHomeArea() const;
    ZyPoint GetCenteredPosition() const;
    void CenterOnScreen() { SetPosition(GetCenteredPosition()); }
    void ApplySizeLimits();
    void AskHostFor(ZySize size);
    void ApplyRect();
    ZySize LimitMinimalSize(ZySize minimal) override;
    ZySize GrowToMinimalSize(ZySize minimal) override;
    void MakeRoomForContent() override;
    ZyRect ComputeDragRect(ZyPoint mouse) const;
    bool Drag(ZyPoint mouse);
    bool EndDrag(ZyPoint mouse);
    ZyString GetStateFile() const;
    void LoadStateFile();
    void LoadRect(const ZyXMLItem& state);
    void LoadMaximized();
    void StoreStateFile() const;

    Kind m_kind;
    ZyStyle* m_style = nullptr;
    std::unique_ptr<ZyNativeWindow> m_native;
    ZyWindow* m_owner = nullptr;
    std::shared_ptr<const ZyControlLife> m_opener; ///< The control for which the window was shown last.
    std::vector<ZyWindow*> m_ownedWindows;
    ZyNestedLoop* m_loop = nullptr;
    ZyModalValue m_result = ZyModalValue::None;

    ZyPoint m_mouse{-1, -1};
    std::uint8_t m_modifiers = 0;
    bool m_isMouseResting = false;          ///< Since a key gave a control the focus.
    ZyWeakPointer<ZyControl> m_wheelTarget; ///< Took what the wheel was turned last.
    ZyClock::Time m_lastWheelTime;
    ZyPoint m_wheelPoint{-1, -1}; ///< Where the mouse was when that control got the wheel.
    ZyControl* m_focusControl = nullptr;
    std::vector<ZyControl*> m_listeners;

    ZyBitmap m_picture, m_background;
    std::optional<ZySize> m_shapedSize; ///< For which the shape is up to date.
    bool m_isShaped = false;
    ZyRect m_updateRect;
    ZyEvent<ZyEventParams> m_paintRequest;
    bool m_isPaintRequested = false;

    ZyPoint m_grabbed{0, 0};
    std::uint8_t m_resizedEdges = 0, m_borderWidth = 6;
    std::optional<ZyRect> m_restoredRect; ///< While maximized.
    std::optional<ZyPoint> m_centeredAt;  ///< It was in the screen's centre when the style took another scale.
    std::optional<ZyPoint> m_home;        ///< Where the user left it, while that is too near to the screen's edge.
    ZyPoint m_refuge{0, 0};               ///< Where it is instead.
    ZyVector2DT<bool> m_contentGrows{true, true};

    ZySize m_styleScale;                 ///< In percent.
    ScaledSize m_chosenSize;             ///< Before the style took another scale, or a smaller screen left less of it.
    ZySize m_followedSize{0, 0};         ///< What has become of that.
    ZySize m_startSize{0, 0};            ///< Before the layout.
    std::optional<ZySize> m_formerLeast; ///< Since ResizeForContents, until the window is laid out.

    int m_neededHeight = 0; ///< For the content, whatever the screen has.
    int m_hiddenHeight = 0, m_scrollPosition = 0;
    ZyRect m_contentView;

    bool m_isMoving = false, m_isOpen = false, m_isActive = false, m_isDrawing = false, m_isPaused = false,
         m_wasSeen = false;
    bool m_isKeyLast = false;                  ///< And no button was pressed since.
    std::optional<std::uint32_t> m_sharingKey; ///< Its release shares the keyboard, unless that is wanted until then.
    bool m_marksFocus = true;
    bool m_closesOnEscape = true, m_closesOnFocusLoss = false, m_confirmsClose = false, m_isDraggedByCaption = true;
    bool m_blocksOwner = true, m_allowsResizing = true, m_allowsMoving = true, m_hasHelpKey = true;
    bool m_isPlacing = false;      ///< Its controls are being gone through.
    bool m_isOutdated = false;     ///< Another layout was asked for meanwhile.
    bool m_takesGivenSize = false; ///< Its controls are being placed in a size that the desktop or the host gave it.
    bool m_isMeasured = false, m_isAdapted = true, m_isStateLoaded = false, m_isStateRestored = false;
    bool m_hasFileTargets = false, m_isScaledWhileClosed = false;
    bool m_centersOnScreen = true, m_savesStateFile = true, m_savesOnlyAnswered = false, m_savesPosition = true,
         m_savesSize = true;
};
