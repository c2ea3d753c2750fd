#pragma once

#include <cstdint>
#include <functional>
#include <string>

struct xcb_connection_t;
struct xcb_key_press_event_t;

/// A window that a host gives to a plug-in's editor.
class ZyHostWindow
{
public:
    struct Size
    {
        int width = 0, height = 0;

        friend bool operator==(const Size&, const Size&) = default;
    };

    /// One is named, and answers.
    static bool HasDisplay();

    /// On dense screens, Qtractor makes several pixels of each that it is told. All sizes are those told.
    ZyHostWindow(const std::string& title, Size size, double scale = 1);
    ~ZyHostWindow();
    ZyHostWindow(const ZyHostWindow&) = delete;
    ZyHostWindow& operator=(const ZyHostWindow&) = delete;

    struct Position
    {
        int x = 0, y = 0;
    };

    std::uintptr_t GetHandle() const { return m_window; }
    Position GetPosition() const; ///< On the screen, without the window manager's frame.
    /// Whether the editor covers all of it, and nothing else.
    bool IsFilled() const;
    void Raise();
    Size GetSize() const { return m_size; }
    void SetSize(Size size);
    void SetMinimalSize(Size size); ///< The window manager lets the user make it no smaller.

    /// Handles what happened to the window, without waiting.
    void Update();
    bool IsClosed() const { return m_isClosed; } ///< By the user.
    bool IsLost() const;                         ///< Its display has ended.
    std::function<void(Size)> onSize;            ///< The user or the window manager gave it another size.

private:
    int ToPixels(int length) const;
    void WriteText(std::uint32_t name, std::uint32_t type, const std::string& text);
    std::uint32_t FindEditor() const;
    void PassKeyOn(const xcb_key_press_event_t& event) const;

    xcb_connection_t* m_connection;
    std::uint32_t m_window = 0;
    std::uint32_t m_closeMessage = 0;
    Size m_size;
    const double m_scale;
    bool m_isClosed = false;
};
