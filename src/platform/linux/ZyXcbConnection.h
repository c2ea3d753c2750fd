#pragma once

#include "platform/linux/ZyXcbPictureQueue.h"
#include "platform/linux/ZyXcbPixelFormat.h"

#include <chrono>
#include <cstdlib>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include <xcb/xcb.h>

struct ZyXcbFree
{
    void operator()(void* block) const { std::free(block); }
};

/// Replies, errors and events are allocated by the library and released by us.
template <typename T>
using ZyXcbPointer = std::unique_ptr<T, ZyXcbFree>;
using ZyXcbEvent = ZyXcbPointer<xcb_generic_event_t>;

/// Without the bit which says that another program has sent the event.
inline std::uint8_t ZyGetEventType(const xcb_generic_event_t& event) { return event.response_type & 0x7F; }

/// Our own connection to the display, with the names and properties that go over it.
class ZyXcbConnection
{
public:
    /// Throws std::runtime_error with a text to show when there is no display or none that we can draw on.
    ZyXcbConnection();
    ~ZyXcbConnection();
    ZyXcbConnection(const ZyXcbConnection&) = delete;
    ZyXcbConnection& operator=(const ZyXcbConnection&) = delete;

    operator xcb_connection_t*() const { return m_connection; }
    int GetDescriptor() const { return xcb_get_file_descriptor(m_connection); }
    const xcb_screen_t& GetScreen() const { return *m_screen; }
    const ZyXcbPixelFormat& GetPixelFormat() const { return m_pixelFormat; }
    xcb_window_t GetRoot() const { return m_screen->root; }
    ZyXcbPictureQueue& GetPictureQueue() { return m_pictureQueue; }

    /// The number of a name, for properties, messages and clipboard formats.
    xcb_atom_t GetAtom(const std::string& name) const;
    std::string GetAtomName(xcb_atom_t atom) const;

    /// The next event, in order; null when none has arrived.
    ZyXcbEvent PollEvent();
    /// Makes it the next event again.
    void ReturnEvent(ZyXcbEvent event) { m_waiting.push_front(std::move(event)); }

    /// Waits for an event that fits, and leaves the others for PollEvent. Null when none has come until the end.
    ZyXcbEvent WaitForEvent(const std::function<bool(const xcb_generic_event_t&)>& fits,
                            std::chrono::steady_clock::time_point end);

    /// Returns when the display has done all that was asked of it.
    void WaitForDisplay() const;

    /// True when the display refuses a checked request, or is gone.
    bool HasFailed(xcb_void_cookie_t request) const;
    /// Using an extension that the display lacks would end the connection.
    bool Has(xcb_extension_t& extension) const;

    struct Property
    {
        xcb_atom_t type = XCB_NONE;
        std::uint8_t format = 0;
        std::string data;

        /// The items of a property in format 32.
        std::vector<std::uint32_t> GetNumbers() const;
    };
    Property ReadProperty(xcb_window_t window, const std::string& name, bool isDeleted = false) const;
    void WriteProperty(xcb_window_t window, const std::string& name, const std::string& type,
                       const std::vector<std::uint32_t>& numbers);
    void WriteText(xcb_window_t window, const std::string& name, const std::string& type, const std::string& text);

    /// Who gets a message that is sent to the root window.
    static constexpr std::uint32_t toWindowManager =
        XCB_EVENT_MASK_SUBSTRUCTURE_REDIRECT | XCB_EVENT_MASK_SUBSTRUCTURE_NOTIFY;
    /// A message in format 32, as window managers, hosts and other programs expect them.
    void SendMessage(xcb_window_t target, xcb_window_t window, const std::string& type,
                     const std::vector<std::uint32_t>& numbers, std::uint32_t eventMask = XCB_EVENT_MASK_NO_EVENT);

private:
    xcb_connection_t* m_connection;
    ZyXcbPixelFormat m_pixelFormat;
    xcb_screen_t* m_screen = nullptr;
    mutable std::map<std::string, xcb_atom_t> m_atoms; ///< Those asked for so far.
    std::deque<ZyXcbEvent> m_waiting;
    ZyXcbPictureQueue m_pictureQueue{*this};
};
