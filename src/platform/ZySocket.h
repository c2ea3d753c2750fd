#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <span>
#include <stop_token>
#include <string>

/// A TCP connection to a server. One thread uses it.
///
/// Failures throw std::system_error. Every call ends at its deadline, with std::errc::timed_out, and when any thread
/// requests the stop, with std::errc::operation_canceled.
class ZySocket
{
public:
    using Deadline = std::chrono::steady_clock::time_point;

    explicit ZySocket(std::stop_token stop);
    ZySocket(const ZySocket&) = delete;
    ZySocket& operator=(const ZySocket&) = delete;
    ~ZySocket();

    /// A host's IPv4 address, in dotted decimal form; empty when the network knows no such host.
    std::string FindAddress(const std::string& host, Deadline deadline) const;

    void Connect(const std::string& address, std::uint16_t port, Deadline deadline); ///< Once.

    /// Both move at least one byte. Read returns 0 when the server has ended the connection.
    std::size_t Read(std::span<std::byte> buffer, Deadline deadline);
    std::size_t Write(std::span<const std::byte> data, Deadline deadline);

private:
    void Wait(short event, Deadline deadline) const;

    const std::stop_token m_stop;
    const int m_stopDescriptor; ///< Readable once the stop is requested.
    std::optional<std::stop_callback<std::function<void()>>> m_onStop;
    int m_socket = -1;
};
