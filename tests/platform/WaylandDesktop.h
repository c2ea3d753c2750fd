#pragma once

#include "platform/RealDesktop.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

/// A desktop of Wayland, on which our windows and the host's are guests. It is shown on another display, where the user
/// sits.
class WaylandDesktop : public Desktop
{
protected:
    WaylandDesktop()
    {
        const std::string outer = std::getenv("DISPLAY"), log = m_folder.GetPath() / "log";
        setenv("XDG_RUNTIME_DIR", m_folder.GetPath().c_str(), 1);
        setenv("WAYLAND_DISPLAY", "test", 1);
        m_display.Start({"weston", "--backend=x11-backend.so", "--use-pixman", "--width=1000", "--height=700",
                         "--xwayland", "--no-config", "--idle-time=0", "--socket=test", "--log=" + log});
        const std::string announcement = "listening on display ";
        std::string text;
        const auto isReady = [&] {
            text = ReadFile(log);
            return text.find('\n', text.find(announcement)) != std::string::npos;
        };
        if (!Becomes(isReady))
            throw std::runtime_error("Weston did not start.");
        const auto number = text.find(announcement) + announcement.size();
        setenv("DISPLAY", text.substr(number, text.find('\n', number) - number).c_str(), 1);
        Run([this] { m_desktop = ZyDesktop::Open(); });
        host.emplace();
        setenv("DISPLAY", outer.c_str(), 1);
    }

    /// Where the user sees the first pixel of a colour.
    std::optional<ZyNativeRect> Find(std::uint32_t color)
    {
        constexpr int width = 1000, height = 700;
        const auto screen = user.GetPixels(width, height);
        const auto found = static_cast<int>(std::ranges::find(screen, color & 0xFFFFFF) - screen.begin());
        return found < width * height ? std::optional(ZyNativeRect{found % width, found / width}) : std::nullopt;
    }

    /// Points count from a place that the user sees.
    static void MoveTo(const ZyNativeRect& place, int x, int y, const std::string& then = "")
    {
        Input("mousemove " + std::to_string(place.x + x) + " " + std::to_string(place.y + y) + " " + then);
    }

    /// The desktop believes in the mouse only when that comes in from outside.
    static void EnterAt(const ZyNativeRect& place, int x, int y)
    {
        Input("mousemove 1010 710");
        MoveTo(place, x, y);
    }

    TemporaryFolder m_folder;
    OtherProgram user;
    std::optional<OtherProgram> host;
};
