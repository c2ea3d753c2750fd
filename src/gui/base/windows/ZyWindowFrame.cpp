// A window's place on the screen: its layout, and the borders that the mouse moves.

#include "gui/base/ZyStyle.h"
#include "gui/base/windows/ZyNativeRects.h"
#include "gui/base/windows/ZyWindow.h"
#include "gui/base/windows/ZyWindowSystem.h"

#include <algorithm>
#include <utility>

namespace
{
/// While it lives, the flag is set.
class FlagScope
{
public:
    explicit FlagScope(bool& flag) : m_flag(flag), m_wasSet(std::exchange(flag, true)) {}
    ~FlagScope() { m_flag = m_wasSet; }
    FlagScope(const FlagScope&) = delete;
    FlagScope& operator=(const FlagScope&) = delete;

private:
    bool& m_flag;
    const bool m_wasSet;
};
} // namespace

/// Each pass measures what the controls need, from the innermost out, makes the window as large, and places them from
/// the outermost in. Some learn only there how wide they are, and so how high they must be: then another pass follows.
void ZyWindow::UpdateWindowLayout()
{
    if (m_isPlacing)
        return MeasureAfterPlacing(); // It may add and delete some of the controls that are being gone through.
    const ZyControlHold hold(*this);
    m_isDrawing = false;
    if (m_savesStateFile && !m_isStateLoaded)
        LoadStateFile();
    m_isStateLoaded = true;
    m_startSize = m_size;
    {
        const FlagScope scope(m_isPlacing);
        MeasureAndPlace();
        for (int more = 0; more < 2 && m_isOutdated; ++more) // The first may make it narrower, the next higher.
            MeasureAndPlace();
    }
    if (m_centersOnScreen && !m_isStateRestored && !IsEmbedded())
        CenterOnScreen();
    m_centersOnScreen = false;
    m_shapedSize.reset();
    ApplyRect();
    Invalidate();
    UpdateCursorAtMouse();
}

void ZyWindow::MeasureAndPlace()
{
    m_isDrawing = false;
    if (!std::exchange(m_isAdapted, true))
        AdaptSizeTree();
    const ZySize size = m_size;
    const bool hasHostGivenLess = m_isMeasured && ZyMax(size, m_minimalSize) != size;
    const bool isOutdated = std::exchange(m_isOutdated, false);
    m_isMeasured &= !isOutdated;
    Measure();
    if (m_takesGivenSize || (isOutdated && hasHostGivenLess))
        m_size = size; // It is not asked again.
    m_isDrawing = true;
    UpdatePlacementTree();
}

/// Whoever asks for the layout of the whole window meanwhile gets it afterwards.
void ZyWindow::Place(ZyControl& control)
{
    const ZyControlHold hold(control);
    {
        const FlagScope scope(m_isPlacing);
        control.PlaceTree();
    }
    if (m_isOutdated)
        Relayout();
}

void ZyWindow::Measure()
{
    if (!m_measuring.detectsMinimalSize || m_isMeasured)
        return;
    m_isMeasured = true;
    if (m_formerLeast)
        m_size = m_startSize; // Not what an earlier pass has grown to.
    ApplyDefaultSizes();
    UpdateMinimalSizes();
}

void ZyWindow::MeasureAgain()
{
    m_isMeasured = false;
    Relayout();
}

void ZyWindow::ResizeForContents(ZySize size)
{
    m_formerLeast = GetMinimalSize();
    SetClientSize(size);
}

void ZyWindow::AdaptAgain()
{
    m_isAdapted = false;
    Relayout();
}

ZySize ZyWindow::GetStyleScale() const { return GetStyle().Scale({100, 100}); }

/// Unless it is what the style has made of the size that was chosen before.
void ZyWindow::NoteChosenSize()
{
    const ZySize size = GetSize(), least = GetMinimalSize();
    if (std::exchange(m_followedSize, size) != size)
        m_chosenSize = {{size.x > least.x ? size.x : 0, size.y > least.y ? size.y : 0}, m_styleScale};
}

/// As it was on the screen when it was chosen. A smaller screen, or a larger style, may have left less of it.
ZyWindow::ScaledSize ZyWindow::GetChosenSize() const
{
    const ZySize size = GetSize(), chosen = m_chosenSize.size;
    if (size != m_followedSize || chosen == ZySize{0, 0})
        return {size, m_styleScale};
    const ZySize least = ZyRescale(size, m_styleScale, m_chosenSize.scale);
    return {{chosen.x > 0 ? chosen.x : least.x, chosen.y > 0 ? chosen.y : least.y}, m_chosenSize.scale};
}

/// A window goes on showing as much as it did, as far as the screen has room. One that was no larger than it had to be
/// stays so. False when there is nothing to follow, or not before Restore.
bool ZyWindow::FollowStyleScale()
{
    const ZySize scale = GetStyleScale();
    if (IsMaximized() || scale == m_styleScale)
        return false;
    NoteChosenSize();
    m_styleScale = scale;
    if (m_kind == Kind::Popup || IsEmbedded())
        return false;
    if (GetPosition() == GetCenteredPosition())
        m_centeredAt = GetPosition();
    m_size = ZyRescale(m_chosenSize.size, m_chosenSize.scale, scale);
    if (m_isDrawing)
        m_size = ZyLimitTo(GetHomeArea(), m_size);
    return true;
}

namespace
{
/// With the space beside it.
int GetScrollBarWidth(const ZyStyle& style)
{
    ZyControl bar("bar");
    bar.SetControlType(ZyControlType::VScrollBar);
    return style.GetDefaultControlSize(bar).x + style.GetMetric(ZyStyleMetric::DefLayoutSpace);
}
} // namespace

/// No window needs to be larger than its screen: its content scrolls up and down, and shrinks from side to side where
/// it can also grow. Menus and hosts see to that themselves.
ZySize ZyWindow::LimitMinimalSize(ZySize minimal)
{
    m_neededHeight = 0;
    if (m_kind == Kind::Popup || IsEmbedded())
        return minimal;
    const ZySize screen{GetHomeArea().GetWidth(), GetHomeArea().GetHeight()};
    m_neededHeight = std::max(minimal.y - GetSpareHeight(), std::min(minimal.y, screen.y));
    const int width = minimal.x + (m_neededHeight > screen.y ? GetScrollBarWidth(GetStyle()) : 0);
    return {CanNarrow() ? std::min(width, screen.x) : width, std::min(m_neededHeight, screen.y)};
}

/// The layouts get all the room that they need, and the window shows a part of that.
void ZyWindow::MakeRoomForContent()
{
    m_contentView = {};
    m_hiddenHeight = std::max(0, m_neededHeight - m_size.y);
    m_scrollPosition = std::clamp(m_scrollPosition, 0, m_hiddenHeight);
    if (m_hiddenHeight == 0)
        return;
    m_layoutRect.x2 -= GetScrollBarWidth(GetStyle());
    m_contentView = m_innerRect = m_layoutRect;
    m_layoutRect.y1 -= m_scrollPosition;
    m_layoutRect.y2 += m_hiddenHeight - m_scrollPosition;
}

void ZyWindow::ScrollContentTo(int position)
{
    m_scrollPosition = position;
    UpdatePlacementTree();
    Invalidate();
}

bool ZyWindow::OnWheel(const ZyWheelEvent& event)
{
    if (m_hiddenHeight > 0)
        ScrollContentTo(m_scrollPosition - event.delta * GetStyle().ScaleY(16) / ZyWheelEvent::notch);
    return m_hiddenHeight > 0;
}

void ZyWindow::Reveal(const ZyControl& inner)
{
    const ZyControl* part = &inner;
    while (part->m_parent != this)
        part = part->m_parent;
    if (m_hiddenHeight == 0 || (part->m_layout && part->m_layout->StaysInView()))
        return;
    const int start = inner.GetWindowPosition().y, end = start + inner.GetCurrentSize().y - 1;
    if (const int step = std::min(start - m_contentView.y1, std::max(0, end - m_contentView.y2)); step != 0)
        ScrollContentTo(m_scrollPosition + step);
}

/// Along an axis that its content doesn't want to grow in, a window has just the size that it needs.
ZySize ZyWindow::GrowToMinimalSize(ZySize minimal)
{
    m_contentGrows = GetAdaptSize();
    const bool fits = m_measuring.resize == ZyMeasuring::Resize::Fit;
    const ZySize size = ZyControl::GrowToMinimalSize(minimal);
    return {std::max(1, fits && !m_contentGrows.x ? minimal.x : size.x),
            std::max(1, fits && !m_contentGrows.y ? minimal.y : size.y)};
}

ZyPoint ZyWindow::GetScreenPosition() const
{
    if (!IsEmbedded() || !m_native)
        return GetPosition();
    const ZyNativeRect bounds = m_native->GetBounds();
    return {bounds.x, bounds.y};
}

ZyRect ZyWindow::GetScreenRect() const { return ZyMove(GetBounds(), GetScreenPosition()); }

/// The desktop may size the window as the user may with its borders. One that was squeezed by its host or its desktop
/// is smaller than its content needs.
void ZyWindow::ApplySizeLimits()
{
    ZySize least = GetCurrentSize(), most = least;
    const ZySize minimal = IsEmbedded() ? GetLeastSizeInHost() : GetMinimalSize();
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
        if (IsEmbedded() || (IsResizable(axis) && !IsCollapsed()))
        {
            ZyAt(least, axis) = std::min(ZyAt(minimal, axis), ZyAt(least, axis));
            ZyAt(most, axis) = std::max(ZyAt(m_maximalSize, axis), ZyAt(most, axis));
        }
    m_native->SetSizeLimits({least.x, least.y, most.x, most.y});
}

/// Tells the desktop, or the host of an embedded window, where the window wants to be.
void ZyWindow::ApplyRect()
{
    const bool hasOtherLeast =
        std::exchange(m_formerLeast, std::nullopt).value_or(GetMinimalSize()) != GetMinimalSize();
    if (!m_native)
        return;
    ApplySizeLimits();
    if (m_takesGivenSize)
        return;
    const ZyRect now = ZyFromNative(m_native->GetBounds());
    if (!IsEmbedded())
        m_native->SetBounds(ZyToNative(GetScreenRect()));
    else if (hasOtherLeast || now.GetWidth() != GetBounds().GetWidth() || now.GetHeight() != GetBounds().GetHeight())
        AskHostFor(GetCurrentSize());
}

/// What it may make of that decides how small the window can get.
void ZyWindow::AskHostFor(ZySize size)
{
    OnSizeWanted.Fire({{this}, size});
    ApplySizeLimits();
}

void ZyWindow::SetRect(const ZyRect& rect)
{
    if (IsEmbedded() && m_native)
        return AskHostFor({rect.GetWidth(), rect.GetHeight()});
    SetPosition({rect.x1, rect.y1});
    SetSize({rect.GetWidth(), rect.GetHeight()});
    ApplyRect();
}

/// The desktop or the host has the last word on a window's size; nobody is told of it again.
void ZyWindow::HandleBounds(const ZyNativeRect& bounds)
{
    if (const ZyPoint position{bounds.x, bounds.y}; !IsEmbedded() && position != GetPosition())
    {
        SetPosition(position);
        // Older places may still be reported after the window was asked to go elsewhere.
        if (m_home && position != *m_home && position != m_refuge)
            m_home.reset();
    }
    const ZySize size{bounds.width, bounds.height};
    if (size == GetCurrentSize())
        return;
    m_size = {size.x, IsCollapsed() ? m_size.y : size.y};
    OnResized();
    m_isDrawing = true;
    const FlagScope scope(m_takesGivenSize);
    UpdatePlacementTree();
    Invalidate();
}

void ZyWindow::TakeHostSize(ZySize size)
{
    const ZyNativeRect bounds{GetPosition().x, GetPosition().y, size.x, size.y};
    if (m_native)
        m_native->SetBounds(bounds);
    HandleBounds(bounds);
    m_shapedSize.reset();
    UpdateShape();
}

ZyRect ZyWindow::GetWorkArea() const
{
    const ZyRect rect = GetScreenRect();
    return ZyFromNative(
        ZyWindowSystem::Get().GetDesktop().GetWorkArea((rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2));
}

/// Of the screen on which the window is, or will open.
ZyRect ZyWindow::GetHomeArea() const
{
    if (!m_centersOnScreen || m_isStateRestored)
        return GetWorkArea();
    return m_owner ? m_owner->GetWorkArea() : ZyFromNative(ZyWindowSystem::Get().GetDesktop().GetPrimaryWorkArea());
}

/// One that is too large begins at the screen's corner.
ZyPoint ZyWindow::GetCenteredPosition() const
{
    const ZyRect area = GetHomeArea();
    const ZySize size = GetCurrentSize();
    const ZyPoint corner{(area.x1 + area.x2) / 2 - size.x / 2, (area.y1 + area.y2) / 2 - size.y / 2};
    const ZyRect rect = ZyMoveInto(ZyMove(GetBounds(), corner), area);
    return {rect.x1, rect.y1};
}

void ZyWindow::MoveToFitScreen(ZyPoint position, std::optional<ZyPoint> anchor)
{
    m_centersOnScreen = false;
    const ZyPoint home = anchor.value_or(position);
    const ZyRect area = ZyFromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea(home.x, home.y));
    const ZyRect rect = ZyMoveInto(ZyMove(GetBounds(), position), area);
    SetPosition({rect.x1, rect.y1});
    ApplyRect();
}

void ZyWindow::ReturnToScreen()
{
    if (!m_home && m_centeredAt == GetPosition())
    {
        CenterOnScreen();
        return ApplyRect();
    }
    const ZyPoint home = m_home.value_or(GetPosition());
    MoveToFitScreen(home);
    m_refuge = GetPosition();
    m_home = m_refuge != home ? std::optional(home) : std::nullopt;
}

void ZyWindow::Maximize()
{
    if (IsMaximized() || IsEmbedded() || !IsResizable())
        return;
    SetCollapsed(false);
    StopDragging();
    NoteChosenSize();
    m_restoredRect = GetScreenRect();
    SetRect(GetWorkArea());
}

void ZyWindow::Restore()
{
    if (m_native && m_native->IsMinimized())
        return m_native->Activate();
    if (!IsMaximized())
        return;
    StopDragging();
    const ZyRect rect = *std::exchange(m_restoredRect, std::nullopt);
    SetCollapsed(false);
    if (GetStyleScale() == m_styleScale)
        return SetRect(rect);
    SetPosition({rect.x1, rect.y1});
    m_size = {rect.GetWidth(), rect.GetHeight()};
    FollowStyleScale();
    MeasureAgain();
    m_followedSize = GetSize();
    ReturnToScreen();
}

bool ZyWindow::CanMinimize() const { return !IsEmbedded() && (!m_owner || m_owner->CanMinimize()); }

void ZyWindow::Minimize()
{
    if (!CanMinimize())
        return;
    StopDragging();
    for (ZyWindow* window = this; window; window = window->m_owner)
        if (window->m_native)
            window->m_native->Minimize();
}

// Moving and sizing with the mouse.

std::uint8_t ZyWindow::HitTestBorder(ZyPoint point) const
{
    if (IsCollapsed() || IsMaximized() || HasBackgroundPicture() || m_kind == Kind::Popup)
        return 0;
    const ZySize size = GetCurrentSize();
    const int width = std::max<int>(m_borderWidth, GetStyle().ScaleX(m_borderWidth)), corner = 4 * width;
    const bool isNearCorner =
        std::min(point.x, size.x - point.x) <= corner && std::min(point.y, size.y - point.y) <= corner;
    const int zone = isNearCorner ? corner : width;
    int edges = 0;
    if (IsResizable(ZyAxis::X))
        edges |= point.x > size.x - zone ? RightEdge : point.x < zone && !IsEmbedded() ? LeftEdge : 0;
    if (IsResizable(ZyAxis::Y))
        edges |= point.y > size.y - zone ? BottomEdge : point.y < zone && !IsEmbedded() ? TopEdge : 0;
    return edges != 0 && !ChildFromPoint(point) ? static_cast<std::uint8_t>(edges) : std::uint8_t{0};
}

void ZyWindow::BeginMove(ZyPoint grabbed)
{
    if (IsMaximized())
        return;
    m_grabbed = grabbed;
    m_isMoving = true;
    TakeMouse();
}

void ZyWindow::BeginResize(std::uint8_t edges)
{
    if (IsMaximized())
        return;
    m_resizedEdges = edges;
    TakeMouse();
}

/// The control that was pressed hears that the mouse left it. The window's place is the user's from now on.
void ZyWindow::TakeMouse()
{
    m_home.reset();
    m_centeredAt.reset();
    SetHoveredChild(nullptr);
    SetCapture();
}

void ZyWindow::StopDragging()
{
    m_isMoving = false;
    m_resizedEdges = 0;
    CaptureMouse(false);
}

ZyRect ZyWindow::ComputeDragRect(ZyPoint mouse) const
{
    ZyRect rect = GetScreenRect();
    for (const ZyAxis axis : {ZyAxis::X, ZyAxis::Y})
    {
        const bool isLow = (m_resizedEdges & (axis == ZyAxis::X ? LeftEdge : TopEdge)) != 0;
        const bool isHigh = (m_resizedEdges & (axis == ZyAxis::X ? RightEdge : BottomEdge)) != 0;
        const int least = ZyAt(GetMinimalSize(), axis);
        const int most = ZyAt(m_contentGrows, axis) ? std::max(ZyAt(m_maximalSize, axis), least) : least;
        const int wanted = isLow    ? ZyLength(rect, axis) - ZyAt(mouse, axis)
                           : isHigh ? ZyAt(mouse, axis)
                                    : ZyLength(rect, axis);
        const int length = std::clamp(wanted, least, most);
        if (isLow)
            ZyStart(rect, axis) = ZyEnd(rect, axis) - length + 1;
        else
            ZyEnd(rect, axis) = ZyStart(rect, axis) + length - 1;
    }
    return rect;
}

bool ZyWindow::Drag(ZyPoint mouse)
{
    if (m_isMoving)
    {
        SetPosition(GetPosition() + mouse - m_grabbed);
        ApplyRect();
    }
    else if (m_resizedEdges != 0)
        SetRect(ComputeDragRect(mouse));
    return IsDragging();
}

bool ZyWindow::EndDrag(ZyPoint mouse)
{
    if (!Drag(mouse))
        return false;
    StopDragging();
    m_pressedButton = ZyMouseButton::None;
    return true;
}
