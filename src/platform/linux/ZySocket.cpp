/*
 * Runs TCP over IPv4 on non-blocking sockets, so that a wait can end early: at its deadline with
 * ETIMEDOUT, or on a stop request with ECANCELED. FindAddress turns a host name into the dotted
 * text that Connect takes, and Connect must come before Read and Write. These sleep in Wait, which
 * polls the socket together with an event descriptor that the stop callback writes to. The look-up
 * can't be polled that way and checks the stop token in short intervals instead.
 */
#include "platform/ZySocket.h"

#include "platform/linux/ZyThrowSystemError.h"

#include <arpa/inet.h>
#include <netdb.h>
#include <netinet/in.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cerrno>
#include <limits>
#include <memory>
#include <utility>

namespace
{
template <typename Result>
Result Check(Result result)
{
    if (result < 0)
        ZyThrowSystemError(errno);
    return result;
}

/// How long to wait; throws when the deadline is over.
std::chrono::milliseconds GetRest(ZySocket::Deadline deadline)
{
    // Rounded up, so that a rest of 0.3 ms still waits 1 ms instead of counting as over.
    const auto rest = std::chrono::ceil<std::chrono::milliseconds>(deadline - std::chrono::steady_clock::now());
    if (rest.count() <= 0)
        ZyThrowSystemError(ETIMEDOUT);
    return rest;
}

/// A look-up by the system's own threads, which outlive this library when it must.
class LookUp
{
public:
    explicit LookUp(std::string host) : m_host(std::move(host))
    {
        m_hints.ai_family = AF_INET;
        m_hints.ai_socktype = SOCK_STREAM;
        m_request.ar_name = m_host.c_str();
        m_request.ar_request = &m_hints;
        gaicb* requests[]{&m_request};
        if (getaddrinfo_a(GAI_NOWAIT, requests, 1, nullptr) != 0)
            ZyThrowSystemError(EAGAIN);
    }
    // The system holds a pointer to m_request, which points to m_host and m_hints, so the object
    // must stay where it is.
    LookUp(const LookUp&) = delete;
    LookUp& operator=(const LookUp&) = delete;
    ~LookUp()
    {
        if (m_request.ar_result)
            freeaddrinfo(m_request.ar_result);
    }

    bool IsRunning() { return gai_error(&m_request) == EAI_INPROGRESS; }

    void Wait(std::chrono::milliseconds atMost)
    {
        const gaicb* requests[]{&m_request};
        // The nanoseconds must stay below a whole second; the caller's 20 ms make 20,000,000.
        const timespec time{0, std::chrono::nanoseconds(atMost).count()};
        gai_suspend(requests, 1, &time);
    }

    /// False when the system still writes into this object.
    bool Cancel() { return gai_cancel(&m_request) != EAI_NOTCANCELED; }

    // Only for a look-up that has ended. Gives the first address found, or an empty text when it
    // failed.
    std::string GetAddress()
    {
        std::array<char, INET_ADDRSTRLEN> text{};
        if (gai_error(&m_request) == 0 && m_request.ar_result)
        {
            const auto* found = reinterpret_cast<const sockaddr_in*>(m_request.ar_result->ai_addr);
            inet_ntop(AF_INET, &found->sin_addr, text.data(), text.size());
        }
        return text.data();
    }

private:
    const std::string m_host;
    addrinfo m_hints{};
    gaicb m_request{};
};
} // namespace

// The event descriptor must exist before the callback does, which runs at once when the stop was
// already requested. Nothing reads the descriptor, so after a stop each later Wait throws too.
ZySocket::ZySocket(std::stop_token stop)
    : m_stop(std::move(stop)),
      m_stopDescriptor(Check(eventfd(0, EFD_CLOEXEC | EFD_NONBLOCK))),
      m_onStop(std::in_place, m_stop, [this] { eventfd_write(m_stopDescriptor, 1); })
{}

ZySocket::~ZySocket()
{
    m_onStop.reset(); // Must not write any more: the number may soon be that of another file.
    if (m_socket >= 0)
        close(m_socket);
    close(m_stopDescriptor);
}

std::string ZySocket::FindAddress(const std::string& host, Deadline deadline) const
{
    in_addr given;
    if (inet_pton(AF_INET, host.c_str(), &given) == 1)
        return host;

    // Waiting for a look-up doesn't notice the event descriptor, so a stop may take this long to
    // be seen.
    constexpr std::chrono::milliseconds stopInterval{20};
    auto lookUp = std::make_unique<LookUp>(host);
    try
    {
        while (lookUp->IsRunning())
        {
            if (m_stop.stop_requested())
                ZyThrowSystemError(ECANCELED);
            lookUp->Wait(std::min(GetRest(deadline), stopInterval));
        }
    }
    catch (...)
    {
        // The system would go on writing into freed memory, so an object that it doesn't let go of
        // stays allocated for good.
        if (!lookUp->Cancel())
            static_cast<void>(lookUp.release());
        throw;
    }
    return lookUp->GetAddress();
}

void ZySocket::Connect(const std::string& address, std::uint16_t port, Deadline deadline)
{
    m_socket = Check(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0));
    sockaddr_in server{};
    server.sin_family = AF_INET;
    server.sin_port = htons(port);
    inet_pton(AF_INET, address.c_str(), &server.sin_addr);
    if (connect(m_socket, reinterpret_cast<const sockaddr*>(&server), sizeof server) == 0)
        return;
    if (errno != EINPROGRESS)
        ZyThrowSystemError(errno);

    // The socket becomes writable when the attempt ends, also when it fails; only SO_ERROR tells
    // which.
    Wait(POLLOUT, deadline);
    int error = 0;
    socklen_t size = sizeof error;
    Check(getsockopt(m_socket, SOL_SOCKET, SO_ERROR, &error, &size));
    if (error != 0)
        ZyThrowSystemError(error);
}

void ZySocket::Wait(short event, Deadline deadline) const
{
    std::array<pollfd, 2> waits{pollfd{m_socket, event, 0}, pollfd{m_stopDescriptor, POLLIN, 0}};
    int count = 0;
    do
    {
        // poll counts in int, about 24 days at most. After a longer deadline's first part, or a
        // signal, the loop waits for what is left.
        constexpr std::int64_t longest = std::numeric_limits<int>::max();
        count = poll(waits.data(), waits.size(), static_cast<int>(std::min(GetRest(deadline).count(), longest)));
        if (count < 0 && errno != EINTR)
            ZyThrowSystemError(errno);
    } while (count <= 0);
    // A stop wins over data that is ready at the same time.
    if (waits[1].revents != 0)
        ZyThrowSystemError(ECANCELED);
}

// Gives 0 when the other side has closed the connection. A socket reported as ready may still have
// nothing to give, so the wait is repeated with the same deadline.
std::size_t ZySocket::Read(std::span<std::byte> buffer, Deadline deadline)
{
    ssize_t count = 0;
    do
    {
        Wait(POLLIN, deadline);
        count = recv(m_socket, buffer.data(), buffer.size(), 0);
    } while (count < 0 && (errno == EAGAIN || errno == EINTR));
    return static_cast<std::size_t>(Check(count));
}

// May send only a part; the caller has to send the rest.
std::size_t ZySocket::Write(std::span<const std::byte> data, Deadline deadline)
{
    ssize_t count = 0;
    do
    {
        Wait(POLLOUT, deadline);
        // Without this flag a connection closed by the other side would raise SIGPIPE, which ends
        // the process by default, instead of giving EPIPE.
        count = send(m_socket, data.data(), data.size(), MSG_NOSIGNAL);
    } while (count < 0 && (errno == EAGAIN || errno == EINTR));
    return static_cast<std::size_t>(Check(count));
}
