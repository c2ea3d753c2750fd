#include "RealDesktop.h"
#include "support/ReadFile.h"
#include "support/TemporaryFolder.h"

#include <fstream>
#include <future>

namespace
{

class Clipboard : public Desktop
{
protected:
    std::optional<std::string> Read(const std::string& format = ZyDesktop::textFormat)
    {
        std::optional<std::string> data;
        Run([&] { data = m_desktop->ReadClipboard(format); });
        return data;
    }

    void Write(const std::string& data, const std::string& format = ZyDesktop::textFormat)
    {
        Run([&] { m_desktop->WriteClipboard(format, data); });
    }

    /// Copies in another program, which may take a moment, until the text arrives here.
    bool CopyElsewhere(const std::string& data, const std::string& format, const std::string& expected)
    {
        std::ofstream(file) << data;
        EXPECT_EQ(std::system(("xclip -selection clipboard -t " + format + " -i " + file).c_str()), 0);
        return Becomes([&] { return m_desktop->ReadClipboard(ZyDesktop::textFormat) == expected; });
    }

    std::string PasteElsewhere(const std::string& format)
    {
        EXPECT_EQ(std::system(("xclip -selection clipboard -t " + format + " -o >" + file).c_str()), 0);
        return ReadFile(file);
    }

    TemporaryFolder folder;
    const std::string file = (folder.GetPath() / "data").string();
};

TEST_F(Clipboard, ExchangesShortAndLongTextsWithOtherPrograms)
{
    std::string longText;
    for (int i = 0; longText.size() < 3'000'000; ++i)
        longText += std::to_string(i) + " ä€\n";
    for (const std::string& text : {std::string("Grüße"), longText})
    {
        EXPECT_TRUE(CopyElsewhere(text, "UTF8_STRING", text));
        Write(text);
        EXPECT_TRUE(PasteElsewhere("UTF8_STRING") == text);
    }
    EXPECT_TRUE(CopyElsewhere("\xDF\xFC", "STRING", "ßü"));
}

TEST_F(Clipboard, HoldsOneFormatAtATime)
{
    Write("<settings/>", "ZyQuorlith settings");
    EXPECT_EQ(Read(), std::nullopt);
    EXPECT_EQ(Read("ZyQuorlith settings"), "<settings/>");
    EXPECT_EQ(PasteElsewhere("'ZyQuorlith settings'"), "<settings/>");
    EXPECT_TRUE(CopyElsewhere("text", "UTF8_STRING", "text"));
}

TEST_F(Clipboard, KeepsTheNewestCopy)
{
    Write("first");
    OtherProgram other;
    const auto window = other.CreateWindow(other.root, 0, 0);
    Run([&] {
        // Nothing has told yet that another program copied in between.
        xcb_set_selection_owner(other.connection, window, other.GetAtom("CLIPBOARD"), XCB_CURRENT_TIME);
        other.Synchronize();
        m_desktop->WriteClipboard(ZyDesktop::textFormat, "newest");
    });
    EXPECT_EQ(PasteElsewhere("UTF8_STRING"), "newest");
}

TEST_F(Clipboard, IsEmptyWhenItsOwnerDoesNotAnswer)
{
    // The GUI thread waits, so its other desktop can't answer.
    Run([&] {
        const auto silent = ZyDesktop::Open();
        silent->WriteClipboard(ZyDesktop::textFormat, "text");
        EXPECT_EQ(m_desktop->ReadClipboard(ZyDesktop::textFormat), std::nullopt);
    });
}

/// Keeps what programs leave when they end.
std::string ActAsClipboardManager(OtherProgram& manager, xcb_window_t window)
{
    const auto request = manager.WaitFor<xcb_selection_request_event_t>(XCB_SELECTION_REQUEST);
    if (!request || request->target != manager.GetAtom("SAVE_TARGETS"))
        return "no request";
    const auto property = manager.GetAtom("SAVED");
    xcb_convert_selection(manager.connection, window, manager.GetAtom("CLIPBOARD"), manager.GetAtom("UTF8_STRING"),
                          property, XCB_CURRENT_TIME);
    if (!manager.WaitFor(XCB_SELECTION_NOTIFY))
        return "no data";
    auto* reply = xcb_get_property_reply(
        manager.connection, xcb_get_property(manager.connection, 0, window, property, XCB_ATOM_ANY, 0, 100), nullptr);
    std::string data(static_cast<const char*>(xcb_get_property_value(reply)), reply->value_len);
    std::free(reply);

    xcb_selection_notify_event_t answer{};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.requestor = request->requestor;
    answer.selection = request->selection;
    answer.target = request->target;
    xcb_send_event(manager.connection, 0, answer.requestor, 0, reinterpret_cast<const char*>(&answer));
    xcb_flush(manager.connection);
    return data;
}

TEST_F(Clipboard, LeavesItsTextToAManagerAtTheEnd)
{
    OtherProgram manager;
    const auto window = manager.CreateWindow(manager.root, 0, 0);
    xcb_set_selection_owner(manager.connection, window, manager.GetAtom("CLIPBOARD_MANAGER"), XCB_CURRENT_TIME);
    manager.Synchronize();
    Write("kept");
    auto kept = std::async(std::launch::async, [&] { return ActAsClipboardManager(manager, window); });
    Run([&] { m_desktop.reset(); });
    EXPECT_EQ(kept.get(), "kept");
}

} // namespace
