// A window's place on the screen: its layout, its borders, and the state that it comes back with.

#include "core/ZyException.h"
#include "core/ZyFile.h"
#include "gui/base/ZyNativeRects.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/ZyWindow.h"
#include "gui/base/ZyWindowSystem.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
constexpr int borderWidth = 6;

/// Moves a rectangle into an area. Where it is too large its left and top stay visible.
ZyRect MoveInto(const ZyRect& rect, const ZyRect& area)
{
    const auto shift = [](int low, int high, int areaLow, int areaHigh) {
        return std::max(low - std::max(0, high - areaHigh), areaLow) - low;
    };
    return Move(rect, {shift(rect.x1, rect.x2, area.x1, area.x2), shift(rect.y1, rect.y2, area.y1, area.y2)});
}
} // namespace

void ZyWindow::UpdateWindowLayout()
{
    m_isDrawing = false;
    if (m_savesStateFile && !m_isStateLoaded)
        LoadStateFile();
    m_isStateLoaded = true;
    if (IsCollapsed())
        m_collapsedSize = GetStyle().GetHeaderSize(*this);
    Measure();
    m_isDrawing = true;
    UpdatePlacementTree();
    if (m_centersOnScreen && !m_isStateRestored && !IsEmbedded())
        CenterOnScreen();
    m_centersOnScreen = false;
    ApplyRect();
    Invalidate();
}

void ZyWindow::Measure()
{
    if (!m_detectsMinimalSize || m_isMeasured)
        return;
    m_isMeasured = true;
    ApplyDefaultSizes();
    m_isResizable = GetAdaptSize();
    UpdateMinimalSizes();
}

void ZyWindow::MeasureAgain()
{
    m_isMeasured = false;
    Relayout();
}

/// Along an axis that its content doesn't want to grow in, a window has just the size that it needs.
ZySize ZyWindow::GrowToMinimalSize(ZySize minimal) const
{
    const ZySize size = GetSize();
    return {m_isResizable.x ? std::max(size.x, minimal.x) : minimal.x,
            m_isResizable.y ? std::max(size.y, minimal.y) : minimal.y};
}

ZyPoint ZyWindow::GetScreenPosition() const
{
    if (!IsEmbedded() || !m_native)
        return GetPosition();
    const ZyNativeRect bounds = m_native->GetBounds();
    return {bounds.x, bounds.y};
}

ZyRect ZyWindow::GetScreenRect() const { return Move(GetBounds(), GetScreenPosition()); }

/// Tells the desktop, or the host of an embedded window, where the window wants to be.
void ZyWindow::ApplyRect()
{
    if (!m_native)
        return;
    const ZyRect now = FromNative(m_native->GetBounds());
    if (!IsEmbedded())
        m_native->SetBounds(ToNative(GetScreenRect()));
    else if (now.GetWidth() != GetBounds().GetWidth() || now.GetHeight() != GetBounds().GetHeight())
        OnSizeWanted.Fire({{this}, GetCurrentSize()});
}

void ZyWindow::SetRect(const ZyRect& rect)
{
    if (IsEmbedded() && m_native)
    {
        OnSizeWanted.Fire({{this}, {rect.GetWidth(), rect.GetHeight()}});
        return;
    }
    SetPosition({rect.x1, rect.y1});
    SetSize({rect.GetWidth(), rect.GetHeight()});
    ApplyRect();
}

/// The desktop or the host has the last word on a window's size; nobody is told of it again.
void ZyWindow::HandleBounds(const ZyNativeRect& bounds)
{
    if (!IsEmbedded())
        SetPosition({bounds.x, bounds.y});
    const ZySize size{bounds.width, bounds.height};
    if (size == GetCurrentSize())
        return;
    const ZySize previous = m_size;
    m_size = size;
    m_isDrawing = true;
    UpdatePlacementTree();
    Invalidate();
    OnSizeChanged(previous, size);
}

void ZyWindow::TakeHostSize(ZySize size)
{
    const ZyNativeRect bounds{GetPosition().x, GetPosition().y, size.x, size.y};
    if (m_native)
        m_native->SetBounds(bounds);
    HandleBounds(bounds);
}

ZyRect ZyWindow::GetWorkArea() const
{
    const ZyRect rect = GetScreenRect();
    return FromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea((rect.x1 + rect.x2) / 2, (rect.y1 + rect.y2) / 2));
}

void ZyWindow::CenterOnScreen()
{
    const ZyRect area =
        m_owner ? m_owner->GetWorkArea() : FromNative(ZyWindowSystem::Get().GetDesktop().GetPrimaryWorkArea());
    const ZySize size = GetCurrentSize();
    SetPosition({(area.x1 + area.x2) / 2 - size.x / 2, (area.y1 + area.y2) / 2 - size.y / 2});
}

void ZyWindow::MoveToFitScreen(ZyPoint position)
{
    m_centersOnScreen = false;
    const ZyRect area = FromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea(position.x, position.y));
    const ZyRect rect = MoveInto(Move(GetBounds(), position), area);
    SetPosition({rect.x1, rect.y1});
    ApplyRect();
}

void ZyWindow::Maximize()
{
    if (IsMaximized() || IsEmbedded() || (!m_isResizable.x && !m_isResizable.y))
        return;
    StopDragging();
    m_restoredRect = GetScreenRect();
    SetRect(GetWorkArea());
}

void ZyWindow::Restore()
{
    if (!IsMaximized())
        return;
    StopDragging();
    const ZyRect rect = *m_restoredRect;
    m_restoredRect.reset();
    SetRect(rect);
}

void ZyWindow::Minimize()
{
    for (ZyWindow* window = this; window; window = window->m_owner)
        if (window->IsEmbedded())
            return;
    StopDragging();
    for (ZyWindow* window = this; window; window = window->m_owner)
        if (window->m_native)
            window->m_native->Minimize();
}

// Moving and sizing with the mouse.

std::uint8_t ZyWindow::HitTestBorder(ZyPoint point) const
{
    if (IsCollapsed() || IsMaximized() || m_kind == Kind::Popup)
        return 0;
    const ZySize size = GetCurrentSize();
    constexpr int corner = 4 * borderWidth;
    const bool isNearCorner =
        std::min(point.x, size.x - point.x) <= corner && std::min(point.y, size.y - point.y) <= corner;
    const int zone = isNearCorner ? corner : borderWidth;
    int edges = 0;
    if (m_isResizable.x)
        edges |= point.x > size.x - zone ? RightEdge : point.x < zone && !IsEmbedded() ? LeftEdge : 0;
    if (m_isResizable.y)
        edges |= point.y > size.y - zone ? BottomEdge : point.y < zone && !IsEmbedded() ? TopEdge : 0;
    return edges != 0 && !ChildFromPoint(point) ? static_cast<std::uint8_t>(edges) : std::uint8_t{0};
}

void ZyWindow::BeginMove(ZyPoint grabbed)
{
    if (IsMaximized())
        return;
    m_grabbed = grabbed;
    m_isMoving = true;
    SetCapture();
}

void ZyWindow::BeginResize(ZyPoint, std::uint8_t edges)
{
    if (IsMaximized())
        return;
    m_resizedEdges = edges;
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
        const int least = At(GetMinimalSize(), axis);
        const int most = At(m_isResizable, axis) ? std::max(At(GetMaximalSize(), axis), least) : least;
        const int wanted = isLow ? Length(rect, axis) - At(mouse, axis) : isHigh ? At(mouse, axis) : Length(rect, axis);
        const int length = std::clamp(wanted, least, most);
        if (isLow)
            Start(rect, axis) = End(rect, axis) - length + 1;
        else
            End(rect, axis) = Start(rect, axis) + length - 1;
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
    m_pressedButtons = 0;
    return true;
}

// The stored state.

/// Empty when the window stores nothing. Its name comes from descriptions too, and must stay inside the folder.
ZyString ZyWindow::GetStateFile() const
{
    const ZyString& folder = ZyWindowSystem::Get().GetStateFolder();
    const ZyString& name = GetName();
    if (!m_savesStateFile || folder.IsEmpty() || name.IsEmpty() || name.Find(u"/") || name[0] == u'.')
        return {};
    return ZyFile::CombinePath(folder, name + ".winstate");
}

/// A file that can't be read changes nothing.
void ZyWindow::LoadStateFile()
{
    const ZyString path = GetStateFile();
    if (path.IsEmpty() || !ZyFile::Exists(path))
        return;
    try
    {
        ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
        ZyXMLItem state;
        state.Read(file);
        LoadState(state);
    }
    catch (const ZyException&)
    {}
}

/// The window closes all the same when the file can't be written.
void ZyWindow::StoreStateFile() const
{
    const ZyString path = GetStateFile();
    if (path.IsEmpty())
        return;
    try
    {
        ZyXMLItem state("ControlState");
        StoreState(state);
        ZyFile::CreatePath(ZyFile::GetDirectory(path));
        ZyStdFileStream file(path, ZyStdFileStream::Mode::Create);
        state.Write(file);
        file.Close();
    }
    catch (const ZyException&)
    {}
}

void ZyWindow::LoadFromXml(const ZyXMLItem& item)
{
    const auto read = [&item](const char* name, bool& flag) {
        if (const ZyString* text = item.FindAttribute(name))
            flag = (text->ParseInteger() & 1) != 0;
    };
    read("closeonescape", m_closesOnEscape);
    read("movetoscreencenter", m_centersOnScreen);
    read("autosavestate", m_savesStateFile);
    read("savewindowpos", m_savesPosition);
    read("savewindowsize", m_savesSize);
    ZyControl::LoadFromXml(item);
}

bool ZyWindow::StoreState(ZyXMLItem& state) const
{
    const ZyRect rect =
        m_restoredRect.value_or(ZyRect::FromSize(GetPosition().x, GetPosition().y, GetSize().x, GetSize().y));
    if (m_savesPosition)
    {
        state.SetAttributeInt("windowposx", rect.x1);
        state.SetAttributeInt("windowposy", rect.y1);
    }
    if (m_savesSize && IsMaximized())
        state.SetAttribute("maximized", "1");
    else if (m_savesSize)
    {
        state.RemoveAttribute("maximized");
        state.SetAttributeInt("windowsizex", rect.GetWidth());
        state.SetAttributeInt("windowsizey", rect.GetHeight());
    }
    return ZyControl::StoreState(state) || m_savesPosition;
}

void ZyWindow::LoadState(const ZyXMLItem& state)
{
    if (m_savesPosition || m_savesSize)
        LoadRect(state);
    ZyControl::LoadState(state);
}

/// Puts the window back where it was, as far as there is still a screen.
void ZyWindow::LoadRect(const ZyXMLItem& state)
{
    Measure();
    if (state.GetAttribute("maximized").ParseInteger() != 0)
    {
        m_isStateRestored = true;
        m_restoredRect = GetScreenRect();
        const ZyRect area = GetWorkArea();
        SetPosition({area.x1, area.y1});
        SetSize({area.GetWidth(), area.GetHeight()});
        return;
    }
    const auto read = [&state](const char* name, int otherwise, int least, int most) {
        const ZyString* text = state.FindAttribute(name);
        return text ? static_cast<int>(std::clamp<std::int64_t>(text->ParseInteger(), least, most)) : otherwise;
    };
    if (!state.HasAttribute("windowposx"))
        return;
    // No desktop is larger; what lies beyond comes from a damaged file.
    constexpr int farthest = 1 << 20;
    const int x = read("windowposx", 0, -farthest, farthest), y = read("windowposy", 0, -farthest, farthest);
    const int width = read("windowsizex", GetSize().x, 1, farthest),
              height = read("windowsizey", GetSize().y, 1, farthest);
    const ZyRect stored = ZyRect::FromSize(x, y, width, height);
    const ZyRect area = FromNative(ZyWindowSystem::Get().GetDesktop().GetWorkArea(x + width / 2, y + height / 2));
    const ZyRect around{area.x1 - area.GetWidth(), area.y1 - area.GetHeight(), area.x2 + area.GetWidth(),
                        area.y2 + area.GetHeight()};
    if (Intersect(stored, around) != stored)
        return;
    const ZyRect rect = Intersect(MoveInto(stored, area), area);
    SetPosition({rect.x1, rect.y1});
    SetSize({rect.GetWidth(), rect.GetHeight()});
    m_isStateRestored = true;
}
