#include "RealDesktop.h"

#include <gmock/gmock.h>

namespace
{

/// A file manager that the user drags from.
class DroppedFiles : public Desktop
{
protected:
    DroppedFiles() : source(files.CreateWindow(files.root, 600, 0)) {}

    void Send(const std::string& type, const std::vector<std::uint32_t>& numbers)
    {
        const auto window = static_cast<xcb_window_t>(target.window->GetHandle());
        files.SendMessage(window, host != XCB_NONE ? host : window, type, numbers);
    }

    /// True when the window takes what is dragged over it.
    bool DragOver(const std::string& format, int x, int y)
    {
        constexpr std::uint32_t version = 5;
        Send("XdndEnter", {source, version << 24, files.GetAtom(format), 0, 0});
        Send("XdndPosition", {source, 0, static_cast<std::uint32_t>(x << 16 | y), 0, files.GetAtom("XdndActionCopy")});
        const auto status = files.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
        return status && status->type == files.GetAtom("XdndStatus") && (status->data.data32[1] & 1);
    }

    void Drop(const std::string& addresses)
    {
        xcb_set_selection_owner(files.connection, source, files.GetAtom("XdndSelection"), XCB_CURRENT_TIME);
        Send("XdndDrop", {source, 0, XCB_CURRENT_TIME, 0, 0});
        const auto request = files.WaitFor<xcb_selection_request_event_t>(XCB_SELECTION_REQUEST);
        ASSERT_NE(request, nullptr);
        xcb_change_property(files.connection, XCB_PROP_MODE_REPLACE, request->requestor, request->property,
                            request->target, 8, static_cast<std::uint32_t>(addresses.size()), addresses.data());
        xcb_selection_notify_event_t answer{};
        answer.response_type = XCB_SELECTION_NOTIFY;
        answer.requestor = request->requestor;
        answer.selection = request->selection;
        answer.target = request->target;
        answer.property = request->property;
        xcb_send_event(files.connection, 0, answer.requestor, 0, reinterpret_cast<const char*>(&answer));
        const auto finished = files.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
        ASSERT_NE(finished, nullptr);
        EXPECT_EQ(finished->type, files.GetAtom("XdndFinished"));
    }

    void OpenForFiles(const ZyNativeWindow::Options& options)
    {
        Open(target, options);
        Run([this] { target.window->AcceptFiles(); });
    }

    OtherProgram files;
    xcb_window_t source;
    xcb_window_t host = XCB_NONE; ///< What the file manager sees of an editor.
    Recorder target;
};

TEST_F(DroppedFiles, ArriveWithTheirPlace)
{
    OpenForFiles({.bounds = {100, 50, 200, 100}});
    ASSERT_TRUE(DragOver("text/uri-list", 130, 70));
    Drop("# A comment\r\nfile:///a%20b/%C3%A4.wav\r\nhttp://example.org/c\r\nfile://localhost/100%\r\n"
         "file://elsewhere.example/d\r\nfile:/e\r\n");
    ASSERT_TRUE(Becomes([&] { return target.Count(ZyNativeEvent::Type::DropFiles) == 1; }));
    const auto drop = target.GetLast();
    EXPECT_THAT(drop.files, testing::ElementsAre("/a b/ä.wav", "/100%", "/e"));
    EXPECT_EQ(drop.x, 30);
    EXPECT_EQ(drop.y, 20);
}

TEST_F(DroppedFiles, AreAllThatAWindowTakes)
{
    OpenForFiles({.bounds = {100, 50, 200, 100}});
    EXPECT_FALSE(DragOver("text/plain", 130, 70));
}

TEST_F(DroppedFiles, AreRefusedWhereNothingTakesThem)
{
    OpenForFiles({.bounds = {100, 50, 200, 100}});
    target.isWanted = false;
    EXPECT_FALSE(DragOver("text/uri-list", 130, 70));
    Send("XdndDrop", {source, 0, XCB_CURRENT_TIME, 0, 0});
    const auto finished = files.WaitFor<xcb_client_message_event_t>(XCB_CLIENT_MESSAGE);
    ASSERT_NE(finished, nullptr);
    EXPECT_EQ(finished->data.data32[1] & 1, 0u);
    EXPECT_EQ(target.Count(ZyNativeEvent::Type::DropFiles), 0);
}

TEST_F(DroppedFiles, LeaveAHostAloneWhoseEditorTakesNone)
{
    host = files.CreateWindow(files.root, 100, 50);
    files.Synchronize();
    Open(target, {.kind = ZyNativeWindow::Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = host});
    EXPECT_TRUE(files.GetNumbers(host, "XdndProxy").empty());
    EXPECT_TRUE(files.GetNumbers(static_cast<xcb_window_t>(target.window->GetHandle()), "XdndAware").empty());

    Run([this] { target.window->AcceptFiles(); });
    EXPECT_TRUE(Becomes([&] { return !files.GetNumbers(host, "XdndProxy").empty(); }));
}

TEST_F(DroppedFiles, ReachAnEditorThroughItsHostsWindow)
{
    host = files.CreateWindow(files.root, 100, 50);
    const auto inner = files.CreateWindow(host, 10, 20);
    files.Synchronize();
    OpenForFiles({.kind = ZyNativeWindow::Kind::Embedded, .bounds = {0, 0, 100, 100}, .hostWindow = inner});
    ASSERT_TRUE(Becomes([&] { return !files.GetNumbers(host, "XdndProxy").empty(); }));
    const auto editor = static_cast<xcb_window_t>(target.window->GetHandle());
    EXPECT_THAT(files.GetNumbers(host, "XdndProxy"), testing::ElementsAre(editor));
    EXPECT_THAT(files.GetNumbers(editor, "XdndProxy"), testing::ElementsAre(editor));

    EXPECT_FALSE(DragOver("text/uri-list", 105, 55));
    EXPECT_TRUE(DragOver("text/uri-list", 115, 75));
    Drop("file:///a\r\n");
    ASSERT_TRUE(Becomes([&] { return target.Count(ZyNativeEvent::Type::DropFiles) == 1; }));
    EXPECT_EQ(target.GetLast().y, 5);

    ZyGuiThread::Call([&] { target.window.reset(); });
    EXPECT_TRUE(files.GetNumbers(host, "XdndProxy").empty());
}

} // namespace
