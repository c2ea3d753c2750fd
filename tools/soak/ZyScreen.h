#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct xcb_connection_t;

/// The places of keys on the virtual display's keyboard. Those between Escape and Space type something.
enum class ZyKeyCode : std::uint8_t
{
    Escape = 9,
    Backspace = 22,
    Tab = 23,
    Return = 36,
    Control = 37,
    Shift = 50,
    Alt = 64,
    Space = 65,
    F1 = 67,
    F2 = 68,
    Home = 110,
    Up = 111,
    PageUp = 112,
    Left = 113,
    Right = 114,
    End = 115,
    Down = 116,
    PageDown = 117,
    Insert = 118,
    Delete = 119,
};

/// What the display shows, and its mouse and keyboard.
class ZyScreen
{
public:
    struct Window
    {
        std::uint32_t id;
        std::string title;
        int x, y, width, height;
    };
    static constexpr const char *popup = "(popup)", *untitled = "(no title)"; ///< Stand in for titles.

    ZyScreen();
    ~ZyScreen();
    ZyScreen(const ZyScreen&) = delete;
    ZyScreen& operator=(const ZyScreen&) = delete;

    std::vector<Window> GetWindows() const; ///< Those that show, the topmost last.
    long CountResources() const;            ///< This process's connections, windows, cursors and so on.
    void Activate(const Window& window);

    void MoveMouse(int x, int y);
    void SetButton(int button, bool isDown);
    void SetKey(ZyKeyCode key, bool isDown);

private:
    void CollectWindows(std::uint32_t parent, std::vector<Window>& windows) const;
    void Fake(int type, int detail, int x = 0, int y = 0);

    xcb_connection_t* m_connection;
    std::uint32_t m_root;
};
