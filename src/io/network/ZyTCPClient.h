#pragma once

#include "core/files/ZyStream.h"
#include "io/ZyReadAhead.h"
#include "platform/ZySocket.h"

#include <algorithm>

/// A connection to a server, as a stream. Failures throw a text to show and never read as the end of the data.
///
/// Any thread may request the stop; whatever runs then throws at once. A server that should answer what was written has
/// the time-out for it, and a millisecond more for each byte that it sends.
class ZyTCPClient final : public ZyStream
{
public:
    struct Limits
    {
        std::chrono::milliseconds timeOut = std::chrono::seconds(20);
        std::size_t answer = 4 << 20; ///< More bytes than this, after the last Write, are refused.
        /// When all that is done with these limits ends, however much still comes.
        ZySocket::Deadline end = std::chrono::steady_clock::now() + std::chrono::minutes(5);
    };

    ZyTCPClient(const ZyString& host, std::uint16_t port, std::stop_token stop, const Limits& limits);

    void Write(std::span<const std::byte> data) override;
    std::size_t Read(std::span<std::byte> buffer) override
    {
        return m_readAhead.Read(buffer, [this] { return ReadPiece(); });
    }

    /// Throws when an answer may not go on for so many bytes.
    void Expect(std::size_t count) const;
    /// Replaces the limit of the answer that is being read.
    void LimitAnswer(std::size_t count) { m_limits.answer = count; }

private:
    void SetDeadline(ZySocket::Deadline deadline) { m_deadline = std::min(deadline, m_limits.end); }
    std::vector<std::byte> ReadPiece();

    Limits m_limits;
    ZySocket m_socket;
    ZySocket::Deadline m_deadline;
    std::size_t m_answered = 0;
    ZyReadAhead m_readAhead;
};
