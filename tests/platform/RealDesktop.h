/*
 * Lets tests drive real windows on a virtual display and watch them from both sides. The fixture
 * opens the desktop on the GUI thread and shows windows whose events a recorder collects there,
 * while a second X connection creates foreign windows, sends messages and reads back pixels, focus
 * and properties. Test code runs on its own thread, so it reaches GUI state through blocking calls
 * and waits for results by polling against a deadline.
 */
#pragma once

#include "platform/ZyDesktop.h"
#include "platform/ZyGuiThread.h"
#include "support/VirtualDisplay.h"

#include <gtest/gtest.h>

#include <xcb/xcb.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstring>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <thread>

using namespace std::chrono_literals;

/// A window that writes down what it is told. Any thread may ask.
class Recorder final : public ZyNativeWindowHandler
{
public:
    ~Recorder()
    {
        // The window goes on the GUI thread while the other members still live, so events sent
        // during its closing can still be recorded.
        ZyGuiThread::Call([this] { window.reset(); });
    }

    bool HandleNativeEvent(const ZyNativeEvent& event) override
    {
        // There is no lock here: events must arrive on the GUI thread, where the readers also go
        // to copy or clear the list.
        m_events.push_back(event);
        // Runs after the event is stored and before isWanted is read, so an answer can see its own
        // event and still change the result.
        answer(event);
        return isWanted;
    }

    std::vector<ZyNativeEvent> GetEvents()
    {
        std::vector<ZyNativeEvent> events;
        ZyGuiThread::Call([&] { events = m_events; });
        return events;
    }
    // Needs at least one recorded event, since back() on an empty vector is undefined.
    ZyNativeEvent GetLast() { return GetEvents().back(); }
    /// The first of its type.
    std::optional<ZyNativeEvent> Find(ZyNativeEvent::Type type)
    {
        const auto events = GetEvents();
        const auto found = std::ranges::find(events, type, &ZyNativeEvent::type);
        return found != events.end() ? std::optional(*found) : std::nullopt;
    }
    long Count(ZyNativeEvent::Type type) { return std::ranges::count(GetEvents(), type, &ZyNativeEvent::type); }
    void Clear()
    {
        ZyGuiThread::Call([&] { m_events.clear(); });
    }

    std::unique_ptr<ZyNativeWindow> window;
    std::atomic<bool> isWanted = true;
    // Unlike isWanted this isn't atomic, so set it before the window exists or on the GUI thread.
    std::function<void(const ZyNativeEvent&)> answer = [](const ZyNativeEvent&) {};

private:
    std::vector<ZyNativeEvent> m_events;
};

// XCB allocates events with malloc, so they must go back through free, not delete.
template <typename Event>
using OtherEvent = std::unique_ptr<Event, decltype(&std::free)>;

/// Another program on the same display, such as a host.
class OtherProgram
{
public:
    // A null name makes XCB read DISPLAY from the environment. The connection must stay declared
    // before root, because GetScreen already uses it.
    OtherProgram() : connection(xcb_connect(nullptr, nullptr)), root(GetScreen().root) {}
    ~OtherProgram() { xcb_disconnect(connection); }
    OtherProgram(const OtherProgram&) = delete;
    OtherProgram& operator=(const OtherProgram&) = delete;

    // The requests are only queued. Another call that flushes, such as Synchronize, must follow
    // before the server is sure to see the window.
    xcb_window_t CreateWindow(xcb_window_t parent, int x, int y, std::uint32_t events = 0)
    {
        const auto window = xcb_generate_id(connection);
        xcb_create_window(connection, XCB_COPY_FROM_PARENT, window, parent, static_cast<std::int16_t>(x),
                          static_cast<std::int16_t>(y), 300, 200, 0, XCB_WINDOW_CLASS_INPUT_OUTPUT,
                          XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
        xcb_map_window(connection, window);
        return window;
    }

    const xcb_screen_t& GetScreen() const { return *xcb_setup_roots_iterator(xcb_get_setup(connection)).data; }

    /// A round trip: everything before it has happened.
    void Synchronize() { std::free(xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr)); }

    std::uint32_t GetPixel(int x, int y) { return GetPixels(1, 1, x, y).front(); }

    /// A part of the screen, in rows.
    std::vector<std::uint32_t> GetPixels(int width, int height, int x = 0, int y = 0)
    {
        // The rectangle must lie within the screen, or the server refuses it and there is no image
        // to read.
        auto* image =
            xcb_get_image_reply(connection,
                                xcb_get_image(connection, XCB_IMAGE_FORMAT_Z_PIXMAP, root, static_cast<std::int16_t>(x),
                                              static_cast<std::int16_t>(y), static_cast<std::uint16_t>(width),
                                              static_cast<std::uint16_t>(height), ~0u),
                                nullptr);
        // Counts on 32 bits per pixel, so rows have no padding: 3 by 2 gives 6 pixels in 24 bytes,
        // and (x, y) is at y * width + x.
        std::vector<std::uint32_t> pixels(static_cast<std::size_t>(width * height));
        std::memcpy(pixels.data(), xcb_get_image_data(image), pixels.size() * sizeof pixels[0]);
        std::free(image);
        // The top byte holds no colour and may vary, so 0xFF112233 becomes 0x112233 and compares
        // equal to a plain RGB value.
        for (auto& pixel : pixels)
            pixel &= 0xFFFFFF;
        return pixels;
    }

    xcb_window_t GetFocus()
    {
        auto* focus = xcb_get_input_focus_reply(connection, xcb_get_input_focus(connection), nullptr);
        const auto window = focus->focus;
        std::free(focus);
        return window;
    }

    xcb_atom_t GetAtom(const std::string& name)
    {
        // The 0 asks the server to create the atom if no one has yet, so an unused name still gets
        // one.
        auto* reply = xcb_intern_atom_reply(
            connection, xcb_intern_atom(connection, 0, static_cast<std::uint16_t>(name.size()), name.data()), nullptr);
        const auto atom = reply->atom;
        std::free(reply);
        return atom;
    }

    /// The items of a property in format 32.
    std::vector<std::uint32_t> GetNumbers(xcb_window_t window, const std::string& property)
    {
        // Reads without deleting, at most 100 items. A property that isn't set has length zero and
        // gives an empty vector.
        auto* reply = xcb_get_property_reply(
            connection, xcb_get_property(connection, 0, window, GetAtom(property), XCB_GET_PROPERTY_TYPE_ANY, 0, 100),
            nullptr);
        const auto* numbers = static_cast<const std::uint32_t*>(xcb_get_property_value(reply));
        std::vector<std::uint32_t> result(numbers, numbers + reply->value_len);
        std::free(reply);
        return result;
    }

    /// Sends it to one window, about another.
    void SendMessage(xcb_window_t target, xcb_window_t window, const std::string& type,
                     const std::vector<std::uint32_t>& numbers)
    {
        // Zeroed first, so numbers not given stay 0: {1, 2} is sent as 1, 2, 0, 0, 0. No more than
        // five fit.
        xcb_client_message_event_t message{};
        message.response_type = XCB_CLIENT_MESSAGE;
        message.format = 32;
        message.window = window;
        message.type = GetAtom(type);
        std::ranges::copy(numbers, message.data.data32);
        // With an empty event mask the message goes to the client that created the target.
        xcb_send_event(connection, 0, target, 0, reinterpret_cast<const char*>(&message));
        xcb_flush(connection);
    }

    /// The next event of a type, or null when none comes in time.
    template <typename Event = xcb_generic_event_t>
    OtherEvent<Event> WaitFor(std::uint8_t type, std::chrono::milliseconds atMost = 30s)
    {
        Synchronize();
        const auto end = std::chrono::steady_clock::now() + atMost;
        for (bool isOver = false; !isOver; std::this_thread::sleep_for(5ms))
        {
            // Read before the queue is drained, so events that arrive during the last sleep still
            // get one final look.
            isOver = std::chrono::steady_clock::now() > end;
            while (auto* event = xcb_poll_for_event(connection))
            {
                // The top bit marks events sent by another client: a sent client message comes as
                // 161 and must match 33.
                if ((event->response_type & 0x7F) == type)
                    return {reinterpret_cast<Event*>(event), std::free};
                // Events of other types are dropped for good, so wait for them in the order they
                // are expected.
                std::free(event);
            }
        }
        return {nullptr, std::free};
    }

    xcb_connection_t* connection;
    xcb_window_t root;
};

// Each test gets its own display and desktop. Recorders must be gone before the fixture is, as
// their windows close on the GUI thread that it joins.
class Desktop : public testing::Test
{
protected:
    explicit Desktop(std::vector<std::string> displayOptions = {}) : m_display(std::move(displayOptions))
    {
        Run([this] { m_desktop = ZyDesktop::Open(); });
    }

    ~Desktop() override
    {
        Run([this] { m_desktop.reset(); });
        // Joined only after the desktop has been destroyed on that thread, and before the display,
        // a member, goes away.
        ZyGuiThread::Join();
    }

    static void Run(const std::function<void()>& task) { ZyGuiThread::Call(task); }

    /// False when it doesn't come true on the GUI thread in time.
    static bool Becomes(const std::function<bool()>& condition)
    {
        const auto end = std::chrono::steady_clock::now() + 30s;
        for (bool isTrue = false;; std::this_thread::sleep_for(10ms))
        {
            // The condition may itself use ZyGuiThread::Call, as Open does through Count, so
            // nested calls must run on the spot. It's tested at least once, even past the
            // deadline.
            Run([&] { isTrue = condition(); });
            if (isTrue || std::chrono::steady_clock::now() > end)
                return isTrue;
        }
    }

    /// Shows a window and waits until it can be seen.
    ZyNativeWindow& Open(Recorder& recorder, ZyNativeWindow::Options options)
    {
        Run([&] {
            // Stored before Show, so an answer to the first events can already use the window.
            recorder.window = m_desktop->CreateWindow(options, recorder);
            recorder.window->Show();
        });
        // Counts every Expose so far, so a recorder used before needs Clear first, or this won't
        // wait.
        EXPECT_TRUE(Becomes([&] { return recorder.Count(ZyNativeEvent::Type::Expose) > 0; }));
        return *recorder.window;
    }

    /// What the user does, in the words of xdotool.
    static void Input(const std::string& input)
    {
        // The text passes through a shell, so quote special characters. A failure here ends only
        // this function, not the calling test.
        ASSERT_EQ(std::system(("LC_ALL=C.UTF-8 xdotool " + input).c_str()), 0);
    }

    // Declared before the desktop, so it is up first and torn down last.
    VirtualDisplay m_display;
    std::unique_ptr<ZyDesktop> m_desktop;
};
