/*
 * Copies and pastes through X11 selections, with a window of its own that owns the clipboard and
 * receives what other programs send. Write claims the clipboard but keeps the data here; from then
 * on HandleEvent has to be given the events, since it answers each request and sends large data
 * piece by piece. Read and ReadDragged go the other way: they ask the owner, wait a limited time
 * for its answer and collect the pieces if there are several. The destructor offers the data to a
 * clipboard manager, as it would otherwise vanish with the window.
 */
#include "platform/linux/ZyXcbClipboard.h"

#include "platform/ZyDesktop.h"

#include <algorithm>
#include <stdexcept>

using namespace std::chrono_literals;

namespace
{
// Limits a wait for another program, which may hang or never answer.
constexpr auto patience = 1s;
constexpr auto longestTransfer = 10s;
// X servers limit the size of a request, so data above the first number is sent in pieces. The
// second bounds what another program can make us collect.
constexpr std::size_t largestPiece = 128 * 1024, mostData = 32 * 1024 * 1024;
constexpr const char* incoming = "ZY_INCOMING";

// STRING doesn't belong here: it stands for Latin-1, and SendData converts nothing.
const std::vector<std::string> textFormats{ZyDesktop::textFormat, "text/plain;charset=utf-8", "text/plain", "TEXT"};

// Null for an event of another type. The result points into the event and must not outlive it.
template <typename Event>
const Event* As(const xcb_generic_event_t& event, std::uint8_t type)
{
    return ZyGetEventType(event) == type ? reinterpret_cast<const Event*>(&event) : nullptr;
}

// The first 128 codes stay single bytes, the others become two: 0xE4 (ä) gives 0xC0 | 3 = 0xC3 and
// 0x80 | 0x24 = 0xA4.
std::string ConvertFromLatin1(const std::string& text)
{
    std::string utf8;
    for (const char character : text)
    {
        // A plain char may be negative, which would spoil the comparison and the shift.
        const auto code = static_cast<unsigned char>(character);
        if (code >= 0x80)
            utf8 += static_cast<char>(0xC0 | code >> 6);
        utf8 += static_cast<char>(code < 0x80 ? code : 0x80 | (code & 0x3F));
    }
    return utf8;
}
} // namespace

ZyXcbClipboard::ZyXcbClipboard(ZyXcbConnection& connection)
    : m_connection(connection), m_window(xcb_generate_id(connection))
{
    // GetTime and ReadPieces wait for these events; without the mask they would run into their
    // time limits.
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE;
    xcb_create_window(connection, XCB_COPY_FROM_PARENT, m_window, connection.GetRoot(), 0, 0, 1, 1, 0,
                      XCB_WINDOW_CLASS_INPUT_OUTPUT, XCB_COPY_FROM_PARENT, XCB_CW_EVENT_MASK, &events);
}

ZyXcbClipboard::~ZyXcbClipboard()
{
    // Must come before the window is destroyed, because the manager still fetches the data from
    // it.
    if (IsOwner())
        HandOverToManager();
    xcb_destroy_window(m_connection, m_window);
}

// The server is asked because the event that tells of a lost clipboard may still be on its way.
// Without data the question is spared.
bool ZyXcbClipboard::IsOwner() const { return m_data && FindOwner(m_connection.GetAtom("CLIPBOARD")) == m_window; }

/// It comes with every change of a property.
xcb_timestamp_t ZyXcbClipboard::GetTime()
{
    m_connection.WriteText(m_window, "ZY_TIME", "STRING", "");
    const auto event = m_connection.WaitForEvent(
        [&](const auto& candidate) {
            const auto* change = As<xcb_property_notify_event_t>(candidate, XCB_PROPERTY_NOTIFY);
            return change && change->window == m_window && change->atom == m_connection.GetAtom("ZY_TIME");
        },
        std::chrono::steady_clock::now() + patience);
    // If no event came in time, the server has to put in its own time.
    return event ? As<xcb_property_notify_event_t>(*event, XCB_PROPERTY_NOTIFY)->time : XCB_CURRENT_TIME;
}

void ZyXcbClipboard::Write(const std::string& format, std::string data)
{
    m_ownedSince = GetTime();
    m_format = format;
    // Set before the check below, since IsOwner denies without data. It is shared, so that
    // transfers still running keep the old text when a new one is written.
    m_data = std::make_shared<const std::string>(std::move(data));
    xcb_set_selection_owner(m_connection, m_window, m_connection.GetAtom("CLIPBOARD"), m_ownedSince);
    // The server silently ignores a claim that is older than the present owner's, so only asking
    // shows whether it worked.
    if (IsOwner())
        return;
    m_data.reset();
    throw std::runtime_error("The clipboard belongs to another program.");
}

// Gives XCB_NONE both without an owner and when the question fails.
xcb_window_t ZyXcbClipboard::FindOwner(xcb_atom_t selection) const
{
    const ZyXcbPointer<xcb_get_selection_owner_reply_t> reply(
        xcb_get_selection_owner_reply(m_connection, xcb_get_selection_owner(m_connection, selection), nullptr));
    return reply ? reply->owner : xcb_window_t{XCB_NONE};
}

std::optional<std::string> ZyXcbClipboard::Read(const std::string& format)
{
    // Our own copy comes from memory, and only under the very format that Write was given, not
    // under the other names for text.
    if (IsOwner())
        return format == m_format ? std::optional(*m_data) : std::nullopt;
    // One limit for all names tried below, so that a silent owner costs one second and not three.
    const auto end = std::chrono::steady_clock::now() + patience;
    const auto read = [&](const std::string& name) { return ReadSelection("CLIPBOARD", name, XCB_CURRENT_TIME, end); };
    if (format != ZyDesktop::textFormat)
    {
        auto property = read(format);
        return property ? std::optional(std::move(property->data)) : std::nullopt;
    }
    // STRING comes last, as Latin-1 can't hold every character.
    for (const char* name : {ZyDesktop::textFormat, "text/plain;charset=utf-8", "STRING"})
        if (auto text = read(name)) // What it is called counts: a program may send the same for every name.
            return text->type == XCB_ATOM_STRING ? ConvertFromLatin1(text->data) : std::move(text->data);
    return std::nullopt;
}

std::optional<std::string> ZyXcbClipboard::ReadDragged(const std::string& format, xcb_timestamp_t droppedAt)
{
    // The time of the drop goes along, so that the source can tell which drag is meant.
    auto property = ReadSelection("XdndSelection", format, droppedAt, std::chrono::steady_clock::now() + patience);
    return property ? std::optional(std::move(property->data)) : std::nullopt;
}

std::optional<ZyXcbConnection::Property>
ZyXcbClipboard::ReadSelection(const std::string& selection, const std::string& format, xcb_timestamp_t time, Time end)
{
    const auto selectionAtom = m_connection.GetAtom(selection), formatAtom = m_connection.GetAtom(format);
    // What an abandoned transfer left behind could otherwise be taken for the new answer.
    xcb_delete_property(m_connection, m_window, m_connection.GetAtom(incoming));
    xcb_convert_selection(m_connection, m_window, selectionAtom, formatAtom, m_connection.GetAtom(incoming), time);
    // Selection and format are compared as well, because a late answer to an earlier request may
    // still arrive.
    const auto event = m_connection.WaitForEvent(
        [&](const auto& candidate) {
            const auto* answer = As<xcb_selection_notify_event_t>(candidate, XCB_SELECTION_NOTIFY);
            return answer && answer->requestor == m_window && answer->selection == selectionAtom &&
                   answer->target == formatAtom;
        },
        end);
    // An answer without a property is a refusal, for example of an unknown format.
    if (!event || As<xcb_selection_notify_event_t>(*event, XCB_SELECTION_NOTIFY)->property == XCB_NONE)
        return std::nullopt;
    auto property = m_connection.ReadProperty(m_window, incoming, true);
    if (property.type == XCB_NONE)
        return std::nullopt;
    // INCR announces pieces; its property holds a size and none of the data.
    return property.type == m_connection.GetAtom("INCR") ? ReadPieces() : std::optional(std::move(property));
}

// Each piece is waited for anew, but not forever.
std::optional<ZyXcbConnection::Property> ZyXcbClipboard::ReadPieces()
{
    // Deleting the property raises the same kind of event, so only new values count.
    const auto isNextPiece = [&](const auto& candidate) {
        const auto* change = As<xcb_property_notify_event_t>(candidate, XCB_PROPERTY_NOTIFY);
        return change && change->window == m_window && change->atom == m_connection.GetAtom(incoming) &&
               change->state == XCB_PROPERTY_NEW_VALUE;
    };
    // Bounds the whole transfer, while each single wait ends after the shorter patience. An owner
    // that sends a little every half second is thus cut off after ten seconds.
    const auto end = std::chrono::steady_clock::now() + longestTransfer;
    Property whole;
    while (m_connection.WaitForEvent(isNextPiece, std::min(end, std::chrono::steady_clock::now() + patience)))
    {
        const auto piece = m_connection.ReadProperty(m_window, incoming, true);
        // Events lag behind the property: when the one for the announcement is handled, the
        // property may be gone already or still hold INCR.
        if (piece.type == XCB_NONE || piece.type == m_connection.GetAtom("INCR")) // The announcement itself.
            continue;
        // An empty piece is the regular end, and the only way to a result.
        if (piece.data.empty())
            return whole;
        whole.type = piece.type;
        whole.data += piece.data;
        if (whole.data.size() > mostData)
            break;
    }
    // After a timeout or too much data, nothing is returned instead of a text that is cut off.
    return std::nullopt;
}

// Tells whether the event was the clipboard's. Changes of properties and destroyed windows count
// only when they belong to a running transfer, whose data is let go when the receiver's window is
// gone.
bool ZyXcbClipboard::HandleEvent(const xcb_generic_event_t& event)
{
    if (const auto* request = As<xcb_selection_request_event_t>(event, XCB_SELECTION_REQUEST))
        Answer(*request);
    else if (As<xcb_selection_clear_event_t>(event, XCB_SELECTION_CLEAR))
    {
        if (!IsOwner()) // Or this is about an older copy than the last.
            m_data.reset();
    }
    else if (const auto* change = As<xcb_property_notify_event_t>(event, XCB_PROPERTY_NOTIFY))
        return change->state == XCB_PROPERTY_DELETE && SendNextPiece({change->window, change->atom});
    else if (const auto* end = As<xcb_destroy_notify_event_t>(event, XCB_DESTROY_NOTIFY))
        return std::erase_if(m_transfers, [&](const auto& entry) { return entry.first.first == end->window; }) > 0;
    else
        return false;
    return true;
}

void ZyXcbClipboard::Answer(const xcb_selection_request_event_t& request)
{
    // Old programs name no property.
    const auto property = request.property != XCB_NONE ? request.property : request.target;
    // MULTIPLE is handled here and not in Convert, so a MULTIPLE inside another is refused.
    const bool isMultiple = request.target == m_connection.GetAtom("MULTIPLE");
    const bool isDone = m_data && request.selection == m_connection.GetAtom("CLIPBOARD") &&
                        (isMultiple ? ConvertMultiple(request.requestor, property)
                                    : Convert(request.requestor, request.target, property));
    xcb_selection_notify_event_t answer{};
    answer.response_type = XCB_SELECTION_NOTIFY;
    answer.time = request.time;
    answer.requestor = request.requestor;
    answer.selection = request.selection;
    answer.target = request.target;
    // A refusal is sent too, or the other program would wait in vain.
    answer.property = isDone ? property : XCB_NONE;
    // With an empty event mask, this goes to the program that created the window.
    xcb_send_event(m_connection, 0, request.requestor, 0, reinterpret_cast<const char*>(&answer));
    // Otherwise the answer could stay in the buffer while we wait for the next event.
    xcb_flush(m_connection);
}

std::vector<std::string> ZyXcbClipboard::GetOfferedFormats() const
{
    return m_format == ZyDesktop::textFormat ? textFormats : std::vector{m_format};
}

// Writes one format into the requestor's property; false, with nothing written, when it isn't
// offered.
bool ZyXcbClipboard::Convert(xcb_window_t requestor, xcb_atom_t format, xcb_atom_t property)
{
    const auto change = [&](const char* type, const std::vector<std::uint32_t>& numbers) {
        xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, requestor, property, m_connection.GetAtom(type), 32,
                            static_cast<std::uint32_t>(numbers.size()), numbers.data());
        return true;
    };
    const auto offered = GetOfferedFormats();
    if (format == m_connection.GetAtom("TIMESTAMP"))
        return change("INTEGER", {m_ownedSince});
    // Asks what there is: the list holds these four services and then the formats of the data
    // itself.
    if (format == m_connection.GetAtom("TARGETS"))
    {
        std::vector<std::uint32_t> atoms;
        for (const char* name : {"TARGETS", "TIMESTAMP", "MULTIPLE", "SAVE_TARGETS"})
            atoms.push_back(m_connection.GetAtom(name));
        for (const auto& name : offered)
            atoms.push_back(m_connection.GetAtom(name));
        return change("ATOM", atoms);
    }
    if (std::ranges::none_of(offered, [&](const auto& name) { return m_connection.GetAtom(name) == format; }))
        return false;
    // TEXT leaves the encoding to the owner, so the type has to name the real one.
    SendData(requestor, format == m_connection.GetAtom("TEXT") ? m_connection.GetAtom(m_format) : format, property);
    return true;
}

/// The property lists pairs of a format and the property that its data goes to.
bool ZyXcbClipboard::ConvertMultiple(xcb_window_t requestor, xcb_atom_t property)
{
    // The property is read and written by name, but the request has only its atom.
    const auto name = m_connection.GetAtomName(property);
    auto pairs = m_connection.ReadProperty(requestor, name).GetNumbers();
    // A last atom without a partner is left alone. If the second of two formats isn't offered, {A,
    // P, B, Q} goes back as {A, P, B, None}, which tells the requestor what failed.
    for (std::size_t i = 0; i + 1 < pairs.size(); i += 2)
        if (!Convert(requestor, pairs[i], pairs[i + 1]))
            pairs[i + 1] = XCB_NONE;
    m_connection.WriteProperty(requestor, name, "ATOM_PAIR", pairs);
    return !pairs.empty();
}

void ZyXcbClipboard::SendData(xcb_window_t requestor, xcb_atom_t format, xcb_atom_t property)
{
    if (m_data->size() <= largestPiece)
    {
        xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, requestor, property, format, 8,
                            static_cast<std::uint32_t>(m_data->size()), m_data->data());
        return;
    }
    // Deletions drive the transfer and the window's end aborts it. Both must be asked for before
    // INCR is written, or a quick first deletion would be missed.
    const std::uint32_t events = XCB_EVENT_MASK_PROPERTY_CHANGE | XCB_EVENT_MASK_STRUCTURE_NOTIFY;
    xcb_change_window_attributes(m_connection, requestor, XCB_CW_EVENT_MASK, &events);
    const auto size = static_cast<std::uint32_t>(m_data->size());
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, requestor, property, m_connection.GetAtom("INCR"), 32, 1,
                        &size);
    // A new request for the same window and property replaces a transfer that was left unfinished.
    m_transfers[{requestor, property}] = {format, m_data};
}

/// The other program takes a piece by deleting its property. An empty one ends the transfer.
bool ZyXcbClipboard::SendNextPiece(const Target& target)
{
    const auto found = m_transfers.find(target);
    if (found == m_transfers.end())
        return false;
    auto& [type, data, position] = found->second;
    // 300 KiB go as 128, 128 and 44 KiB and then an empty piece, after which the entry is erased.
    const auto size = std::min(largestPiece, data->size() - position);
    xcb_change_property(m_connection, XCB_PROP_MODE_REPLACE, target.first, target.second, type, 8,
                        static_cast<std::uint32_t>(size), data->data() + position);
    xcb_flush(m_connection);
    position += size;
    if (size == 0)
        m_transfers.erase(found);
    return true;
}

void ZyXcbClipboard::HandOverToManager()
{
    const auto manager = m_connection.GetAtom("CLIPBOARD_MANAGER");
    // Without a manager nobody would answer, and closing would take the full second for nothing.
    if (FindOwner(manager) == XCB_NONE)
        return;
    std::vector<std::uint32_t> formats;
    for (const auto& name : GetOfferedFormats())
        formats.push_back(m_connection.GetAtom(name));
    // Names the formats worth saving; the request below points the manager to this list.
    m_connection.WriteProperty(m_window, "ZY_SAVED", "ATOM", formats);
    xcb_convert_selection(m_connection, m_window, manager, m_connection.GetAtom("SAVE_TARGETS"),
                          m_connection.GetAtom("ZY_SAVED"), m_ownedSince);

    const auto end = std::chrono::steady_clock::now() + patience;
    const auto concernsClipboard = [](const auto& event) {
        // These are the neighbouring types 28 to 31: property change, loss of a selection, request
        // and answer.
        const auto type = ZyGetEventType(event);
        return type >= XCB_PROPERTY_NOTIFY && type <= XCB_SELECTION_NOTIFY;
    };
    // The manager fetches the data with requests of its own before it answers ours, so they must
    // be served in here. Its answer ends the wait, whether it saved the data or refused; the time
    // limit covers all rounds together.
    while (const auto event = m_connection.WaitForEvent(concernsClipboard, end))
    {
        const auto* answer = As<xcb_selection_notify_event_t>(*event, XCB_SELECTION_NOTIFY);
        if (answer && answer->selection == manager)
            return;
        HandleEvent(*event);
    }
}
