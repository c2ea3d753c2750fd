#pragma once

#include "platform/ZyNativeWindow.h"

#include <memory>
#include <optional>
#include <utility>
#include <vector>

/// The screens with their mouse, and what makes windows on them.
///
/// Belongs to the GUI thread, which opens it on first use: hosts create views that nobody ever sees.
class ZyDesktop
{
public:
    ZyDesktop() = default;
    ZyDesktop(const ZyDesktop&) = delete;
    ZyDesktop& operator=(const ZyDesktop&) = delete;
    virtual ~ZyDesktop() = default;

    /// Connects to the user's desktop. Throws std::runtime_error with a text to show when there is none.
    static std::unique_ptr<ZyDesktop> Open();

    /// The connection has ended for good, and all windows with it. Every function may still be called.
    virtual bool IsLost() const { return false; }

    /// A hidden window. The handler must outlive it. Throws std::runtime_error when the system refuses.
    virtual std::unique_ptr<ZyNativeWindow> CreateWindow(const ZyNativeWindow::Options& options,
                                                         ZyNativeWindowHandler& handler) = 0;

    /// The part of the nearest screen that panels and task bars leave free.
    virtual ZyNativeRect GetWorkArea(int x, int y) const = 0;
    virtual ZyNativeRect GetPrimaryWorkArea() const = 0;

    /// The mouse on the screen; only x, y and modifiers count.
    virtual ZyNativeEvent GetMouse() const = 0;
    virtual void SetMousePosition(int x, int y) = 0;
    /// Puts the mouse where it is at that very moment, so that no move is lost. From then on, Wayland holds the pointer
    /// in place while it is hidden and inside the window. Others do nothing. False for a mouse that only tells where it
    /// is, as in a virtual machine or at a remote desktop: nobody can put that anywhere.
    virtual bool HoldMouse() { return true; }
    /// Moves that have arrived together are told as the newest one. Who puts the mouse somewhere while it moves needs
    /// the others, too: the places from the oldest on, counted from the one that was told. Each is returned once.
    virtual std::vector<std::pair<int, int>> TakeSkippedMoves() { return {}; }

    /// The format of plain UTF-8 text.
    static constexpr const char* textFormat = "UTF8_STRING";

    /// What the clipboard holds in a format; nothing when it has none, or when its owner doesn't answer in time.
    virtual std::optional<std::string> ReadClipboard(const std::string& format) = 0;
    /// Replaces the whole clipboard. The data outlives the window that it was copied from. Throws std::runtime_error
    /// when the system refuses.
    virtual void WriteClipboard(const std::string& format, std::string data) = 0;
};
