#include "platform/ZyMemoryDesktop.h"

#include <algorithm>
#include <cstring>
#include <utility>

namespace
{
bool Contains(const ZyNativeRect& rect, int x, int y)
{
    return x >= rect.x && y >= rect.y && x < rect.x + rect.width && y < rect.y + rect.height;
}
} // namespace

std::unique_ptr<ZyNativeWindow> ZyMemoryDesktop::CreateWindow(const ZyNativeWindow::Options& options,
                                                              ZyNativeWindowHandler& handler)
{
    return std::make_unique<Window>(*this, options, handler);
}

ZyNativeRect ZyMemoryDesktop::GetWorkArea(int x, int y) const
{
    const auto found = std::ranges::find_if(m_screens, [=](const auto& screen) { return Contains(screen, x, y); });
    return found != m_screens.end() ? *found : m_screens.front();
}

ZyNativeRect ZyMemoryDesktop::GetPrimaryWorkArea() const { return m_screens.front(); }

ZyNativeEvent ZyMemoryDesktop::GetMouse() const
{
    ZyNativeEvent event{ZyNativeEvent::Type::MouseMove};
    event.x = m_x;
    event.y = m_y;
    event.modifiers = m_buttons | m_modifiers;
    return event;
}

void ZyMemoryDesktop::SetMousePosition(int x, int y) { MoveMouse(x, y); }

std::optional<std::string> ZyMemoryDesktop::ReadClipboard(const std::string& format)
{
    const auto found = m_clipboard.find(format);
    return found != m_clipboard.end() ? std::optional(found->second) : std::nullopt;
}

void ZyMemoryDesktop::WriteClipboard(const std::string& format, std::string data)
{
    m_clipboard = {{format, std::move(data)}};
}

ZyMemoryDesktop::Window* ZyMemoryDesktop::FindWindow(int x, int y) const
{
    const auto found = std::find_if(m_windows.rbegin(), m_windows.rend(),
                                    [=](Window* window) { return Contains(window->m_bounds, x, y); });
    return found != m_windows.rend() ? *found : nullptr;
}

bool ZyMemoryDesktop::IsMenuOpen() const
{
    return !m_windows.empty() && m_windows.back()->m_kind == ZyNativeWindow::Kind::Popup;
}

/// An open menu hears of clicks anywhere.
ZyMemoryDesktop::Window* ZyMemoryDesktop::GetMouseTarget() const
{
    if (m_capture)
        return m_capture;
    Window* below = FindWindow(m_x, m_y);
    return IsMenuOpen() && (!below || below->m_kind != ZyNativeWindow::Kind::Popup) ? m_windows.back() : below;
}

ZyNativeEvent ZyMemoryDesktop::MakeEvent(ZyNativeEvent::Type type, const Window& window) const
{
    ZyNativeEvent event = GetMouse();
    event.type = type;
    event.x -= window.m_bounds.x;
    event.y -= window.m_bounds.y;
    return event;
}

void ZyMemoryDesktop::Activate(Window* window)
{
    if (m_active == window)
        return;
    const auto tell = [&](const Window& changed) {
        ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::Focus, changed);
        event.isGained = &changed == window;
        changed.m_handler.HandleNativeEvent(event);
    };
    if (const Window* previous = std::exchange(m_active, window))
        tell(*previous);
    if (window && m_active == window)
        tell(*window);
}

/// An open menu has the keys without the focus.
ZyMemoryDesktop::Window* ZyMemoryDesktop::GetKeyTarget() const { return IsMenuOpen() ? m_windows.back() : m_active; }

/// The mouse, the window or whoever had captured the mouse may have gone.
void ZyMemoryDesktop::LeaveIfGone()
{
    if (m_hovered && m_hovered != GetMouseTarget())
    {
        const Window& left = *std::exchange(m_hovered, nullptr);
        left.m_handler.HandleNativeEvent(MakeEvent(ZyNativeEvent::Type::MouseLeave, left));
    }
}

void ZyMemoryDesktop::MoveMouse(int x, int y)
{
    m_x = x;
    m_y = y;
    LeaveIfGone();
    Window* target = GetMouseTarget(); // Who hears of it may have closed the one that was there.
    m_hovered = target;
    if (target)
        target->m_handler.HandleNativeEvent(MakeEvent(ZyNativeEvent::Type::MouseMove, *target));
}

void ZyMemoryDesktop::PressButton(std::uint8_t button, bool isDoubleClick)
{
    LeaveIfGone();
    m_buttons |= button;
    Window* target = GetMouseTarget();
    if (!target)
        return;
    ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::ButtonDown, *target);
    event.button = button;
    event.isDoubleClick = isDoubleClick;
    target->m_handler.HandleNativeEvent(event);
}

void ZyMemoryDesktop::ReleaseButton(std::uint8_t button)
{
    LeaveIfGone();
    m_buttons &= static_cast<std::uint8_t>(~button);
    Window* target = GetMouseTarget();
    if (!target)
        return;
    ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::ButtonUp, *target);
    event.button = button;
    target->m_handler.HandleNativeEvent(event);
}

void ZyMemoryDesktop::TurnWheel(int delta)
{
    Window* target = GetMouseTarget();
    if (!target)
        return;
    ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::Wheel, *target);
    event.wheel = delta;
    target->m_handler.HandleNativeEvent(event);
}

bool ZyMemoryDesktop::PressKey(std::uint32_t key, char32_t character)
{
    const Window* target = GetKeyTarget();
    if (!target)
        return false;
    ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::KeyDown, *target);
    event.key = key;
    const auto change = m_heldKeys.GetChange(key, true);
    event.isRepeat = change == ZyHeldKeys::Change::Repeat;
    return m_heldKeys.Tell(key, change, [&] {
        const bool isWanted = target->m_handler.HandleNativeEvent(event);
        if (character == 0 || GetKeyTarget() != target)
            return isWanted;
        event.type = ZyNativeEvent::Type::Character;
        event.character = character;
        return target->m_handler.HandleNativeEvent(event) || isWanted;
    });
}

bool ZyMemoryDesktop::ReleaseKey(std::uint32_t key)
{
    const Window* target = GetKeyTarget();
    if (!target)
    {
        m_heldKeys.Follow(key, false);
        return false;
    }
    ZyNativeEvent event = MakeEvent(ZyNativeEvent::Type::KeyUp, *target);
    event.key = key;
    return m_heldKeys.Tell(key, ZyHeldKeys::Change::Release,
                           [&] { return target->m_handler.HandleNativeEvent(event); });
}

ZyMemoryDesktop::Window::Window(ZyMemoryDesktop& desktop, const Options& options, ZyNativeWindowHandler& handler)
    : m_desktop(desktop), m_handler(handler), m_kind(options.kind), m_bounds(options.bounds), m_title(options.title)
{}

ZyMemoryDesktop::Window::~Window()
{
    std::erase(m_desktop.m_windows, this);
    for (Window** link : {&m_desktop.m_active, &m_desktop.m_capture, &m_desktop.m_hovered})
        if (*link == this)
            *link = nullptr;
}

void ZyMemoryDesktop::Window::Show()
{
    if (m_isVisible)
        return;
    m_isVisible = true;
    m_isMinimized = false;
    m_desktop.m_windows.push_back(this);
    if (m_desktop.m_showHandler)
        m_desktop.m_showHandler();
    if (m_desktop.m_isBusy)
        return;
    ZyNativeEvent event = m_desktop.MakeEvent(ZyNativeEvent::Type::Expose, *this);
    event.rect = {0, 0, m_bounds.width, m_bounds.height};
    m_handler.HandleNativeEvent(event);
}

void ZyMemoryDesktop::Window::Hide()
{
    m_isVisible = false;
    std::erase(m_desktop.m_windows, this);
    for (Window** link : {&m_desktop.m_capture, &m_desktop.m_hovered})
        if (*link == this)
            *link = nullptr;
    if (m_desktop.m_active == this)
        m_desktop.Activate(nullptr);
}

void ZyMemoryDesktop::Window::Activate()
{
    if (!m_isVisible || m_desktop.m_isBusy)
        return;
    m_isMinimized = false;
    ZyMemoryDesktop& desktop = m_desktop; // What hears of it may destroy this window.
    std::erase(desktop.m_windows, this);
    desktop.m_windows.push_back(this);
    if (m_kind != Kind::Popup)
        desktop.Activate(this);
    if (Window* holder = std::exchange(desktop.m_capture, nullptr))
        holder->m_handler.HandleNativeEvent(desktop.MakeEvent(ZyNativeEvent::Type::CaptureLost, *holder));
}

void ZyMemoryDesktop::Window::SetBounds(const ZyNativeRect& bounds)
{
    if (m_bounds == bounds)
        return;
    m_bounds = bounds;
    ZyNativeEvent event = m_desktop.MakeEvent(ZyNativeEvent::Type::Bounds, *this);
    event.rect = bounds;
    m_handler.HandleNativeEvent(event);
}

void ZyMemoryDesktop::Window::Present(const void* pixels, int width, int height, const ZyNativeRect& part)
{
    m_pixels.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
    const auto* source = static_cast<const std::uint32_t*>(pixels);
    for (int y = std::max(part.y, 0); y < std::min(part.y + part.height, height); ++y)
    {
        const auto start =
            static_cast<std::size_t>(y) * static_cast<std::size_t>(width) + static_cast<std::size_t>(part.x);
        std::memcpy(&m_pixels[start], source + start, static_cast<std::size_t>(part.width) * 4);
    }
    m_presentedPixels += static_cast<std::size_t>(part.width) * static_cast<std::size_t>(part.height);
}

void ZyMemoryDesktop::Window::CaptureMouse(bool isOn)
{
    if (isOn)
        m_desktop.m_capture = this;
    else if (m_desktop.m_capture == this)
        m_desktop.m_capture = nullptr;
}
