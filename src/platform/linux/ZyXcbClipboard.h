#pragma once

#include "platform/linux/ZyXcbConnection.h"

/// Copies and pastes with other programs, through a hidden window that outlives every other.
///
/// Formats are the names that programs agree on. Another program that doesn't answer holds nobody up for long.
class ZyXcbClipboard
{
public:
    explicit ZyXcbClipboard(ZyXcbConnection& connection);
    /// Leaves what was copied to the user's clipboard manager, if there is one.
    ~ZyXcbClipboard();
    ZyXcbClipboard(const ZyXcbClipboard&) = delete;
    ZyXcbClipboard& operator=(const ZyXcbClipboard&) = delete;

    std::optional<std::string> Read(const std::string& format);
    /// Throws std::runtime_error when the display refuses.
    void Write(const std::string& format, std::string data);

    /// What the user drags from another program.
    std::optional<std::string> ReadDragged(const std::string& format, xcb_timestamp_t droppedAt);

    /// The display's own clock, which orders who copied last, or who was used last.
    xcb_timestamp_t GetTime();

    /// Answers other programs. False for events that don't concern the clipboard.
    bool HandleEvent(const xcb_generic_event_t& event);

private:
    using Target = std::pair<xcb_window_t, xcb_atom_t>;
    using Property = ZyXcbConnection::Property;
    using Time = std::chrono::steady_clock::time_point;

    /// Data too large for one message, on its way piece by piece.
    struct Transfer
    {
        xcb_atom_t type;
        std::shared_ptr<const std::string> data;
        std::size_t position = 0;
    };

    bool IsOwner() const;
    xcb_window_t FindOwner(xcb_atom_t selection) const;
    std::vector<std::string> GetOfferedFormats() const;
    void HandOverToManager();
    void Answer(const xcb_selection_request_event_t& request);
    bool Convert(xcb_window_t requestor, xcb_atom_t format, xcb_atom_t property);
    bool ConvertMultiple(xcb_window_t requestor, xcb_atom_t property);
    void SendData(xcb_window_t requestor, xcb_atom_t format, xcb_atom_t property);
    bool SendNextPiece(const Target& target);
    std::optional<Property> ReadSelection(const std::string& selection, const std::string& format, xcb_timestamp_t time,
                                          Time end);
    std::optional<Property> ReadPieces();

    ZyXcbConnection& m_connection;
    xcb_window_t m_window;
    std::string m_format;
    std::shared_ptr<const std::string> m_data;
    xcb_timestamp_t m_ownedSince = 0;
    std::map<Target, Transfer> m_transfers;
};
