#include "io/network/ZyTCPClient.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

#include <system_error>

namespace
{
[[noreturn]] void Throw(const ZyString& message) { throw ZyException(message, ZyErrorCode::Network); }

[[noreturn]] void ThrowNoSocket() { Throw(ZyTranslate("Could not create TCP socket.")); }

/// Runs a call of the socket. Its failures get texts of their own; `otherwise` is the text of the rest.
template <typename Function>
auto Run(const ZyString& otherwise, Function function)
try
{
    return function();
}
catch (const std::system_error& error)
{
    if (error.code() == std::errc::too_many_files_open || error.code() == std::errc::too_many_files_open_in_system)
        ThrowNoSocket();
    if (error.code() == std::errc::operation_canceled)
        Throw(ZyTranslate("The connection to the server has been cancelled."));
    Throw(error.code() == std::errc::timed_out ? ZyTranslate("The server did not answer in time.") : otherwise);
}
} // namespace

ZyTCPClient::ZyTCPClient(const ZyString& host, std::uint16_t port, std::stop_token stop, const Limits& limits)
try : m_limits(limits), m_socket(std::move(stop))
{
    SetDeadline(std::chrono::steady_clock::now() + m_limits.timeOut);
    const ZyString unknown = ZyFormat(ZyTranslate("Could not resolve network name \"{0}\"."), host);
    const std::string address = Run(unknown, [&] { return m_socket.FindAddress(host.ToUTF8(), m_deadline); });
    if (address.empty())
        Throw(unknown);
    const char* refused = "Could not connect to a TCP server (host {0}, port {1}, code {2}).";
    Run(ZyFormat(ZyTranslate(refused), ZyString(address), port, -1),
        [&] { m_socket.Connect(address, port, m_deadline); });
}
catch (const std::system_error&)
{
    ThrowNoSocket();
}

void ZyTCPClient::Write(std::span<const std::byte> data)
{
    m_answered = 0;
    SetDeadline(std::chrono::steady_clock::now() + m_limits.timeOut);
    const char* lost = "All data were not sent before target disconnected.";
    while (!data.empty())
    {
        const std::size_t count = Run(ZyTranslate(lost), [&] { return m_socket.Write(data, m_deadline); });
        SetDeadline(m_deadline + std::chrono::milliseconds(count));
        data = data.subspan(count);
        lost = "Not all data have been sent.";
    }
}

std::vector<std::byte> ZyTCPClient::ReadPiece()
{
    std::vector<std::byte> piece(16384);
    const std::size_t count = Run(ZyTranslate("The connection to the server has been lost."),
                                  [&] { return m_socket.Read(piece, m_deadline); });
    SetDeadline(m_deadline + std::chrono::milliseconds(count));
    Expect(count);
    m_answered += count;
    piece.resize(count);
    return piece;
}

void ZyTCPClient::Expect(std::size_t count) const
{
    if (count > m_limits.answer - std::min(m_answered, m_limits.answer))
        Throw(ZyTranslate("The server's answer is too long."));
}
