#pragma once

#include "core/text/ZyString.h"
#include "core/threads/ZyEvent.h"
#include "drawing/ZyStyleItems.h"
#include "gui/base/ZyControlDrawStyle.h"
#include "gui/base/ZyControlHold.h"
#include "gui/base/ZyControlPainter.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyHelpDescription.h"
#include "gui/base/ZyInputEvents.h"
#include "gui/base/ZyMeasuring.h"
#include "gui/base/ZyOnKeyboardShortcut.h"
#include "gui/base/ZyStyleParts.h"
#include "gui/base/ZyWeakPointer.h"
#include "gui/base/layouts/ZyLayout.h"
#include "gui/base/layouts/ZyPlacement.h"

#include <chrono>
#include <concepts>
#include <limits>
#include <memory>
#include <new>

class ZyCaptionButton;
class ZyContentData;
class ZyDrawer;
class ZyFont;
class ZyStyle;
class ZyTimer;
class ZyWindow;
class ZyXMLItem;
struct ZyCursor;

struct ZyOnClickParams : ZyEventParams
{
    ZyPoint position{0, 0}; ///< The mouse in the window's coordinates.
};

/// The base of everything on the screen: windows, panels, buttons, graphs and the plug-in's editor.
///
/// Controls form a tree whose root is a ZyWindow. While a tree has none, it can be built and measured, but it neither
/// paints nor handles events. A parent owns its children.
///
/// A control never dies while the toolkit calls it or something inside it: for input, a timer, Notify, a handler that
/// is connected with it as the target, or a dialog that it opened. Deleted meanwhile, it leaves its window at once and
/// dies after the event. So `this` stays valid, while GetWindow and GetParent may have become null. Whoever keeps a
/// control that is not its own holds a ZyWeakPointer. See docs/toolkit.md.
///
/// Belongs to the GUI thread. Other threads reach a control through a ZyControlInvalidator or a posted event.
class ZyControl : public ZyEventTarget
{
public:
    /// Unnamed controls are numbered. Their stored state is found by their place among their siblings.
    explicit ZyControl(ZyString name = {});
    ~ZyControl() override;

    // What a kind of control overrides. Attributes and state call their base; input has none to call.

    virtual ZySize ComputeMinimalSize() { return {0, 0}; } ///< Of the content, without borders and caption.
    /// What it can't do without where a row is too full for all minimal widths. Below it, text would be cut.
    virtual int GetReadableWidth() const { return GetMinimalSize().x; }
    /// The extent along the other axis for a length along the given one. Only plastic controls have an answer.
    virtual int ComputePlasticSize(ZyAxis axis, int length) const;
    /// The axes along which the control wants to grow with its parent.
    virtual ZyVector2DT<bool> GetAdaptSize() const;
    virtual void LoadFromXml(const ZyXMLItem& item);
    virtual void LoadState(const ZyXMLItem& state);
    virtual bool StoreState(ZyXMLItem& state) const; ///< False when there was nothing to store.
    /// Writes the control's own help text. Kinds with built-in help add their name, description and lines.
    virtual void GetHelpText(ZyHelpDescription& help) const;
    virtual ZyDrawState GetDrawState() const;
    /// What the style shows in the background of trackers, knobs and progress bars, of check boxes and of scroll bars.
    virtual ZyValueSpan GetValueSpan() const { return {}; }
    virtual ZyCheckMark GetCheckMark() const { return {}; }
    virtual ZyThumb GetThumb() const { return {}; }
    /// What the style outlines while the control has the focus, unless the control's ground shows that by itself.
    virtual ZyRect GetFocusRect() const { return GetBounds(); }
    virtual bool IsTypedIn() const { return false; } ///< While it has the focus, it needs the whole keyboard.

protected:
    virtual ZySize ComputeOptimalSize() { return ComputeMinimalSize(); }
    virtual void Paint(ZyDrawer&) {} ///< Must not change the tree.

    // Input, in the control's own coordinates. True says that it was handled.

    virtual bool OnPress(const ZyMouseEvent&) { return false; }       ///< The control has mouse and keyboard by now.
    virtual bool OnDoublePress(const ZyMouseEvent&) { return false; } ///< Unhandled, it is one more OnPress.
    virtual bool OnDrag(const ZyMouseEvent&) { return false; }        ///< Unhandled, it is an OnMouseMove.
    virtual bool OnRelease(const ZyMouseEvent&) { return false; }     ///< Only after a press here.
    virtual void OnCaptureLost() {}                                   ///< A press has ended without its release.
    virtual bool OnMouseMove(const ZyMouseEvent&) { return false; }
    virtual bool OnWheel(const ZyWheelEvent&) { return false; } ///< Unhandled, it goes to the parent.
    virtual void OnMouseEnter() {}
    virtual void OnMouseLeave() {}
    /// Unhandled, Tab and the arrows move the focus, Escape closes the window, and other keys may be shortcuts.
    virtual bool OnKeyDown(const ZyKeyEvent&) { return false; }
    /// The host gets the release if it had the press, whatever the result is.
    virtual bool OnKeyUp(const ZyKeyEvent&) { return false; }
    virtual bool OnCharacter(const ZyCharacterEvent&) { return false; }
    virtual void OnFocusGained() {}
    virtual void OnFocusLost() {}
    virtual bool OnDropFiles(const std::vector<ZyString>& paths);
    /// The cursor for a point, or one of the control's own.
    virtual ZyStdCursor GetCursor(ZyPoint point, const ZyCursor*& own) const;

    // What else happens to a control.

    virtual void OnJoinWindow() {}
    virtual void OnLeaveWindow() {} ///< While it still has the window. Not called when both end together.
    /// Fonts and measures that the control keeps are out of date. Also comes just before OnJoinWindow.
    virtual void OnStyleChanged() {}
    virtual void OnHidden() {} ///< With an ancestor or by itself, or because its window closed.
    virtual void OnTimer() { Redraw(); }
    virtual void OnCollapse() {}
    virtual void OnCaptionChanged() {}
    /// True when the caption stood for something: a control that can be collapsed, or a window that can be maximized.
    virtual bool OnCaptionDoubleClick();

    // For controls that hold others, or have a ground of their own.

    /// Sees mouse and keys before the child that they are meant for. True ends their way.
    virtual bool PreviewEvent(ZyControl* /*child*/, ZySystemEvent&) { return false; }
    /// The keys have moved the focus to a control somewhere inside this one, which may be out of sight.
    virtual void Reveal(const ZyControl& /*inner*/) {}
    /// What nobody in the window wanted, after ZyWindow::AddListener. The focus control also hears of WindowFocus.
    virtual bool OnWindowEvent(ZySystemEvent&) { return false; }
    ZyMouseEvent ToMouseEvent(const ZySystemEvent& event) const;
    static ZyKeyEvent ToKeyEvent(const ZySystemEvent& event) { return {{event.modifiers}, event.key}; }
    virtual void PaintBackground(ZyDrawer& drawer);
    virtual void AdjustMargins(ZyRect& /*client*/, ZyRect& /*layout*/) {}
    /// Finds the control's place again; the children follow. An override calls it.
    virtual void UpdatePlacement();

    // What only a control itself decides.

    /// A passive control neither changes its look nor its cursor under the mouse.
    void SetPassive(bool isPassive) { m_isPassive = isPassive; }
    void SetHoverFeedback(bool hasFeedback) { m_hasHoverFeedback = hasFeedback; }
    /// Off hides from the style that the control has the focus: lists mark an item instead.
    void SetShowsFocus(bool shows) { m_showsFocus = shows; }
    /// Off leaves OnClick to the control, which is clicked by more than the mouse and posts it itself.
    void SetPostsMouseClicks(bool posts) { m_postsMouseClicks = posts; }
    void DeleteLayouts() { m_layouts.clear(); }
    /// Takes any size, and has the siblings placed again.
    void SetClientSize(ZySize size);
    void UpdatePlacementTree(); ///< Like Relayout, without painting again.

public:
    // The tree.

    template <std::derived_from<ZyControl> T>
    T& AddChild(std::unique_ptr<T> child)
    {
        T& added = *child;
        Adopt(std::move(child));
        return added;
    }
    template <std::derived_from<ZyControl> T, typename... Arguments>
    T& AddChild(Arguments&&... arguments)
    {
        return AddChild(std::make_unique<T>(std::forward<Arguments>(arguments)...));
    }
    /// Takes a child out of the tree, whose layouts forget it.
    std::unique_ptr<ZyControl> RemoveChild(ZyControl& child);
    /// Deletes the children from one index on, and all layouts but those of the children that stay, so that the content
    /// can be built anew. True when the keyboard focus was among them.
    bool DeleteChildren(std::size_t first = 0);
    /// The parent's DeleteChildren passes the control over, unless it deletes from index 0 on.
    void SetPersistent(bool isPersistent) { m_isPersistent = isPersistent; }

    ZyControl* GetParent() const { return m_parent; }
    const std::vector<std::unique_ptr<ZyControl>>& GetChildren() const { return m_children; }
    ZyWindow* GetWindow() const { return m_window; } ///< Null while the tree has none.
    bool IsWindow() const;
    const ZyString& GetName() const { return m_name; }
    void SetName(ZyString name);
    /// The names from the window down, each cut to a length, with "_" between them.
    ZyString GetQualifiedName(std::size_t maximalLength) const;

    // Look.

    ZyStyle& GetStyle() const; ///< The window's own style, else the default one.
    ZyControlDrawStyle GetDrawStyle() const { return ZyControlDrawStyle(*this); } ///< To measure content with.
    ZyControlType GetControlType() const { return m_controlType; }
    void SetControlType(ZyControlType type);
    /// Without a ground, or with that of a button.
    void SetBorderless(bool isBorderless);
    ZyStdFont GetFont() const { return m_font; }
    void SetFont(ZyStdFont font);
    const ZyFont& GetOwnFont() const;               ///< Until OnStyleChanged.
    ZySize MeasureText(const ZyString& text) const; ///< In the own font; only line feeds break it.
    const ZyString& GetCaption() const { return m_caption; }
    ZyCaptionType GetCaptionType() const { return m_captionType; }
    void SetCaption(ZyString caption, ZyCaptionType type);
    void SetCaption(ZyString caption); ///< A control without a caption gets a normal one.
    void SetCaptionType(ZyCaptionType type);
    /// Shown in place of the caption's text, until the next SetCaption.
    void SetCaptionContent(const ZyContentData& content);
    bool HasCaptionContent() const { return m_captionContent != nullptr; }
    ZyContentData GetCaptionContent() const; ///< That content, or else the text on one line.
    /// Adds a button to the caption; the last one stands on the right.
    ZyCaptionButton& AddContent(std::unique_ptr<ZyCaptionButton> button);
    /// Both concern the buttons of AddContent, not the standard ones.
    const std::vector<std::unique_ptr<ZyCaptionButton>>& GetCaptionItems() const { return m_captionItems; }
    void ClearCaptionButtons();
    /// The child in which the style shows the caption's buttons, or null. It always stays the last child.
    ZyControl* GetCaptionPanel() const { return m_captionPanel; }
    void SetCaptionPanel(std::unique_ptr<ZyControl> panel);

    /// The standard buttons of a caption; they add up.
    enum CaptionButton : std::uint8_t
    {
        CloseButton = 1,
        MaximizeButton = 2,
        MinimizeButton = 4,
        HelpButton = 8,
    };
    std::uint8_t GetCaptionButtons() const { return m_captionButtons; }
    void SetCaptionButtons(std::uint8_t buttons);
    const ZyString& GetHelp() const { return m_help; }
    void SetHelp(ZyString help) { m_help = std::move(help); }
    virtual ZyColor GetColor(ZyStdColor color) const;

    // Place and size, in pixels; only the minimal client size is still to be scaled by the style. Positions count from
    // the parent's layout rectangle, or from its corner for a control in a layout.

    ZyPoint GetPosition() const { return m_position; }
    void SetPosition(ZyPoint position) { m_position = position; } ///< Relayout shows it.
    ZySize GetSize() const { return m_size; }
    /// A size below the minimal one is raised to it.
    virtual void SetSize(ZySize size);
    /// The size that the style gives to controls of this type, and no minimal one.
    void ApplyDefaultSize();
    /// Off keeps the size of a control in a layout when the window is measured; otherwise it gets the default one.
    void SetUsesStyleSize(bool uses) { m_usesStyleSize = uses; }
    // While the control is collapsed, both are as high as its header.
    ZySize GetCurrentSize() const { return m_isCollapsed ? CutToHeader(m_size) : m_size; }
    ZySize GetMinimalSize() const { return m_isCollapsed ? CutToHeader(m_minimalSize) : m_minimalSize; }
    void SetMinimalSize(ZySize size) { m_minimalSize = size; }
    void SetMaximalSize(ZySize size) { m_maximalSize = size; } ///< Of a window whose border is dragged.
    /// The least room inside of what the layouts leave, before the style scales it.
    ZySize GetMinimalClientSize() const { return m_minimalClientSize; }
    void SetMinimalClientSize(ZySize size) { m_minimalClientSize = size; }
    /// Moves the control away from its place: scrolled content.
    void SetOffset(ZyPoint offset) { m_offset = offset; }
    ZyPoint GetOffset() const { return m_offset; }
    /// Sets the offset and shows it, at a cost that depends only on what is in view.
    void ScrollTo(ZyPoint offset);
    ZyPoint GetWindowPosition() const { return m_visibleRect.IsEmpty() ? ComputeWindowPosition() : m_windowPosition; }
    /// Inside of borders and caption, and only what the layouts left; clicks count here.
    const ZyRect& GetClientRect() const { return m_clientRect; }
    const ZyRect& GetLayoutRect() const { return m_layoutRect; }   ///< What the layouts left.
    const ZyRect& GetVisibleRect() const { return m_visibleRect; } ///< What the ancestors don't cut off.
    ZyRect GetBounds() const
    {
        const ZySize size = GetCurrentSize();
        return ZyRect::FromSize(0, 0, size.x, size.y);
    }
    ZyRect GetRectInParent() const;
    ZyPoint ToScreen(ZyPoint point) const;

    // Layout.

    template <std::derived_from<ZyLayout> T, typename... Arguments>
    T& AddLayout(Arguments&&... arguments)
    {
        auto layout = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        T& added = *layout;
        m_layouts.push_back(std::move(layout));
        return added;
    }
    ZyLayout* GetLastLayout() const { return m_layouts.empty() ? nullptr : m_layouts.back().get(); }
    /// Layouts take their room in their order: at 0 the newest one comes first.
    void MoveLastLayoutTo(std::size_t index);
    ZyPlacement& GetPlacement() { return m_placement; }
    const ZyPlacement& GetPlacement() const { return m_placement; }
    /// A child that fills what the layouts leave, or null.
    void SetOverlayControl(ZyControl* child);
    ZyControl* GetOverlayControl() const { return m_overlayControl; }
    /// Lies over the siblings before it, at its place in the parent.
    void SetFloating(bool isFloating) { m_isFloating = isFloating; }
    /// A plastic control's extent along one axis follows from the other.
    bool IsPlastic() const { return m_isPlastic; }
    void SetPlastic(bool isPlastic) { m_isPlastic = isPlastic; }

    ZyMeasuring& GetMeasuring() { return m_measuring; } ///< A change counts from the next measuring on.
    int ComputePlasticSizeWithBorders(ZyAxis axis, int length) const;
    /// Measures the tree from the leaves up and grows what is too small.
    void UpdateMinimalSizes();
    void InvalidateMinimalSize(); ///< Has the window measured again.
    /// Places the tree again after a change that may have moved something.
    void Relayout();

    // State.

    bool IsVisible() const { return m_isVisible; }
    void Show(bool isVisible);
    bool IsShowing() const; ///< Visible with all its ancestors, and not empty.
    void Enable(bool isEnabled);
    bool IsEnabled() const; ///< Its ancestors count too.
    /// Disables the children, but not the control itself.
    void EnableChildren(bool areEnabled);
    /// Frees the control from its parent's EnableChildren, and lets presses on it pass on unhandled.
    void SetIndependent(bool isIndependent) { m_isIndependent = isIndependent; }
    bool IsCollapsed() const { return m_isCollapsed; }
    void SetCollapsed(bool isCollapsed);
    bool IsCollapsable() const { return m_isCollapsable; }
    void SetCollapsable(bool isCollapsable) { m_isCollapsable = isCollapsable; }
    /// From now on both, and all that either is linked with, collapse and expand together.
    void CollapseWith(ZyControl& other);
    /// Shown, hidden and enabled together with this control. Nobody is the partner of two.
    void SetPartner(ZyControl* partner);
    void SetTabStop(bool isTabStop) { m_isTabStop = isTabStop; }
    /// Off leaves the focus where it is when the control is clicked, so that only the keys lead here.
    void SetFocusedByClick(bool isFocused) { m_isFocusedByClick = isFocused; }
    /// Off makes the control transparent to the mouse.
    void SetReceivesMouse(bool receives) { m_receivesMouse = receives; }
    void SetAcceptsFiles(bool accepts);
    /// Whether the control's state is stored with its parent's, and whether it stores that of its children.
    void SetStoresState(bool stores) { m_storesState = stores; }
    void SetStoresChildrenState(bool stores) { m_storesChildrenState = stores; }

    // Painting. A change asks for a redraw; the window paints later, all at once.

    void Invalidate() { InvalidateRect(m_visibleRect); }
    void InvalidateRect(const ZyRect& rect); ///< In the control's coordinates.
    void Redraw();                           ///< Paints at once.
    virtual void Refresh() { Invalidate(); } ///< Shows what has changed in the variables or the model behind it.

    // Events.

    /// Sends an event down from here. True when it was handled.
    bool DispatchEvent(ZySystemEvent& event);
    /// Hands an event of this control's window to a control of any window, with the mouse where it is on the screen.
    bool ForwardEvent(ZyControl& target, ZySystemEvent event) const;
    bool IsInCaption(ZyPoint point) const; ///< In the control's coordinates.

    void SetFocus();
    bool HasFocus() const; ///< The control or one inside it has the keyboard focus.
    bool IsFocusControl() const;
    /// It is the focus control, and the user has used the keys since the last click: who clicks knows where.
    bool IsFocusMarked() const;
    bool AcceptsFocus() const;

    bool HasCapture() const; ///< Every mouse event goes here.
    /// From the press on this control until just before OnRelease or OnCaptureLost.
    bool IsPressed(ZyMouseButton button = ZyMouseButton::Left) const { return m_pressedButton == button; }

    /// The keys that the user holds at this moment, for what comes without them: a click's handler, the cursor.
    ZyInputEvent GetHeldKeys() const;
    ZyPoint GetMousePosition() const; ///< In the control's coordinates.
    /// Moves the mouse pointer to a point in the control's coordinates. False, and nothing happens, in tablet mode.
    bool SetMousePosition(ZyPoint point) const;

    void StartTimer(std::chrono::milliseconds interval); ///< Calls OnTimer. An interval below 1 stops it.
    void StopTimer();

    /// What the mouse has clicked. A button's OnClick also tells of clicks by Enter and by the program.
    ZyEvent<ZyOnClickParams> OnClick, OnRightClick, OnMiddleClick, OnDoubleClick, OnRightDoubleClick,
        OnMiddleDoubleClick;
    ZyEvent<ZyEventParams> OnNotify; ///< A value or a state changed.
    ZyEvent<ZyEventParams> OnClose;
    /// The control, or something inside it, was painted. Made on first use, since each painting asks for it.
    ZyEvent<ZyEventParams>& GetOnPainted() { return m_painter.GetOnPainted(); }
    ZyOnKeyboardShortcut OnKeyboardShortcut;
    virtual void Notify();     ///< Fires OnNotify at once.
    virtual void PostNotify(); ///< Fires it after the present event.

    /// Tells the user of a failure, above the control's window.
    void ShowError(const ZyString& message);
    virtual void ShowHelp();
    /// Whether there is something for a help button to show.
    bool HasHelp() const;
    bool UsesParentHelp() const { return m_usesParentHelp; }
    void SetUsesParentHelp(bool uses) { m_usesParentHelp = uses; }
    bool HasBuiltInHelp() const; ///< GetHelpText names a kind.
    /// The help texts of the visible caption buttons and children as one markup, an empty line before each.
    ZyString CollectHelpTexts() const;
    /// Off keeps all that is inside it out of CollectHelpTexts.
    void SetCollectsHelp(bool collects) { m_collectsHelp = collects; }
    /// Its parent collects the help texts of what is inside it, instead of its own.
    void SetHelpContainer(bool isContainer) { m_isHelpContainer = isContainer; }
    bool IsHelpContainer() const { return m_isHelpContainer; }

    /// Every owner's `delete` comes here, and only marks a control that is in use.
    static void operator delete(ZyControl* control, std::destroying_delete_t);
    /// For constructors that throw.
    static void operator delete(void* memory);
    /// Not inline, or the compiler takes it for the global one, which the destroying delete would not match.
    static void* operator new(std::size_t size);

private:
    friend ZyControlHold;
    friend ZyControlPainter;
    friend ZyLayout;
    friend ZyWindow;
    template <typename T>
    friend class ZyWeakPointer;

    // The tree, showing and collapsing: ZyControl.cpp.
    void Adopt(std::unique_ptr<ZyControl> child);
    std::vector<std::unique_ptr<ZyControl>>::iterator FindChild(const ZyControl& child);
    bool Contains(const ZyControl* control) const; ///< Also itself, but not null.
    void SetWindow(ZyWindow* window);
    void LeaveParent();
    bool IsShownByParent() const;
    bool IsShownWithAncestors() const;
    void UpdateParentAfterShow();
    void SendHidden();
    void LeaveScreen();
    std::vector<ZyWeakPointer<ZyControl>> ListCollapseRing();
    void ApplyCollapsed(bool isCollapsed);

    // How a control ends: ZyControlLifetime.cpp.
    std::shared_ptr<const ZyControlLife> GetLife() const;
    Handler WrapHandler(Handler handler) final;
    virtual ZyControl* GetParentOrOpener() const { return m_parent; }
    void MarkTreeDeleted();
    virtual void Retire();
    void CollectTree(std::vector<ZyWeakPointer<ZyControl>>& controls);
    void ForEachInTree(const std::function<void(ZyControl&)>& function);

    // Measuring and placing: ZyControlLayout.cpp.
    void SetLayout(ZyLayout* layout) { m_layout = layout; }
    ZySize CutToHeader(ZySize size) const;
    bool IsPlacedByParent() const;
    bool LiesFreely() const { return m_isFloating || !IsPlacedByParent(); }
    void SetPlace(ZyPoint position, ZySize size);
    void ArrangeClientArea();
    void UpdateVisibleRect();
    void PlaceTree();
    ZyPoint ComputeWindowPosition() const;
    void UpdateWindowPosition() { m_windowPosition = ComputeWindowPosition(); }
    void FollowScrolling();
    ZySize ComputeSizeFromContent(ZyLayout::SizeComputer measure);
    ZySize FitToScreenAspect(ZySize least);
    virtual ZySize LimitMinimalSize(ZySize minimal) { return minimal; }
    virtual ZySize GrowToMinimalSize(ZySize minimal);
    /// Comes between the layouts that stay in view and those that may scroll.
    virtual void MakeRoomForContent() {}
    bool MeasureTree();
    void RelayoutWithSiblings();
    void ApplyDefaultSizes();
    /// Grows to what the present content needs, and keeps that as the minimal size.
    void AdaptSize();
    void AdaptSizeTree();

    // The way of events, and who has the mouse: ZyControlEvents.cpp.
    bool Send(ZySystemEvent::Type type);
    ZyControl& ControlFromPoint(ZyPoint point); ///< Who holds the mouse, or the innermost one at a point in the window.
    void SetCapture();                          ///< Every mouse event goes here until ReleaseCapture.
    void ReleaseCapture();
    ZyWheelEvent ToWheelEvent(const ZySystemEvent& event) const;
    ZyControl* ChildFromPoint(ZyPoint point) const;
    bool HitTest(ZyPoint point) const;
    bool RouteMouseEvent(ZySystemEvent& event, ZyControl* child);
    bool RouteKeyboardEvent(ZySystemEvent& event);
    bool HandleEvent(ZySystemEvent& event);
    bool CallInputFunction(const ZySystemEvent& event);
    bool HandleMouseMove(ZyMouseEvent event);
    bool HandleEscape();
    bool HandleStandardKey(const ZyKeyEvent& event);
    bool HandleUnhandledEvent(ZySystemEvent& event);
    void TrackState(const ZySystemEvent& event);
    void FireClickEvents(const ZySystemEvent& event);
    void InvalidateForFeedback();
    void UpdateHover(ZyPoint point);
    void SetHoveredChild(ZyControl* child);
    void ForgetPress();
    void CancelPress();
    void SendMouseLeave();
    void GiveUpMouse();
    void UpdateCursor(ZyPoint point);

    // Who has the keyboard: ZyControlFocus.cpp.
    ZyControl* GetNeighbour(bool isForward) const;
    void MoveFocus(bool isForward);
    void GiveUpFocus();

    // Stored state: ZyControlState.cpp.
    std::vector<ZyString> GetStoredNames() const;
    bool StoreChildren(ZyXMLItem& state) const;

    mutable std::shared_ptr<ZyControlLife> m_life; ///< Made when somebody asks for it.
    bool m_isNumbered;                             ///< For want of a name.
    ZyString m_name;
    ZyWindow* m_window = nullptr;
    ZyControl* m_parent = nullptr;
    std::vector<std::unique_ptr<ZyControl>> m_children;

    ZyPoint m_position{0, 0}, m_offset{0, 0};
    ZyPoint m_windowPosition{0, 0}; ///< Not kept up while the control is scrolled out of view.
    ZySize m_size{0, 0}, m_minimalSize{0, 0}, m_minimalClientSize{0, 0};
    ZySize m_maximalSize{std::numeric_limits<int>::max(), std::numeric_limits<int>::max()};
    ZyRect m_clientRect, m_layoutRect, m_innerRect, m_visibleRect;

    std::vector<std::unique_ptr<ZyLayout>> m_layouts;
    ZyLayout* m_layout = nullptr; ///< The parent's layout that places this control.
    ZyPlacement m_placement;
    ZyMeasuring m_measuring;
    ZyControl* m_overlayControl = nullptr;

    ZyControlType m_controlType = ZyControlType::Control;
    ZyStdFont m_font = ZyStdFont::Normal;
    ZyString m_caption, m_help;
    std::unique_ptr<ZyContentData> m_captionContent;
    ZyCaptionType m_captionType = ZyCaptionType::None;
    std::uint8_t m_captionButtons = CloseButton | MaximizeButton | MinimizeButton | HelpButton;
    std::vector<std::unique_ptr<ZyCaptionButton>> m_captionItems;
    ZyControl* m_captionPanel = nullptr;

    ZyControl* m_focusChild = nullptr; ///< On the way to the window's focus control.
    ZyControl* m_hoveredChild = nullptr;
    ZyControl* m_captureChild = nullptr;
    ZyControl* m_partner = nullptr;
    ZyControl* m_partnerOf = nullptr;
    std::shared_ptr<std::vector<ZyWeakPointer<ZyControl>>> m_collapseRing; ///< Null while it collapses alone.
    std::unique_ptr<ZyTimer> m_timer;

    ZyControlPainter m_painter{*this};

    ZyMouseButton m_pressedButton = ZyMouseButton::None;
    bool m_isPressWanted = false; ///< The control goes by it: no other button can interfere.
    bool m_isVisible = true, m_isEnabled = true, m_areChildrenEnabled = true, m_isIndependent = false;
    bool m_isCollapsed = false, m_isCollapsable = false, m_isPlastic = false;
    bool m_isFloating = false, m_usesStyleSize = true, m_isPersistent = false, m_isDeleted = false;
    bool m_isTabStop = true, m_isFocusedByClick = true, m_receivesMouse = true, m_isHovered = false,
         m_isPassive = false;
    bool m_hasHoverFeedback = false, m_postsMouseClicks = true, m_acceptsFiles = false;
    bool m_showsFocus = true, m_isHelpContainer = false, m_collectsHelp = true, m_usesParentHelp = false;
    bool m_storesState = true, m_storesChildrenState = true;
};
