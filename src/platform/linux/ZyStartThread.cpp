#include "platform/ZyStartThread.h"

#include "platform/ZyProductName.h"

#include <csignal>

#include <pthread.h>
#include <sys/resource.h>

namespace
{

/// New threads take over the mask of the thread that starts them. What a thread's own fault raises stays open: the
/// system would end the process before the host could save anything.
class BlockedSignals
{
public:
    BlockedSignals()
    {
        sigset_t blocked;
        sigfillset(&blocked);
        for (const int fault : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP, SIGSYS})
            sigdelset(&blocked, fault);
        pthread_sigmask(SIG_SETMASK, &blocked, &m_previous);
    }
    ~BlockedSignals() { pthread_sigmask(SIG_SETMASK, &m_previous, nullptr); }
    BlockedSignals(const BlockedSignals&) = delete;
    BlockedSignals& operator=(const BlockedSignals&) = delete;

private:
    sigset_t m_previous;
};

} // namespace

std::thread ZyStartThread(const std::string& role, std::function<void()> body)
{
    constexpr std::size_t longestName = 15;
    const std::string product = std::string(ZyGetProductName()).substr(0, longestName - role.size() - 1);
    const BlockedSignals blocked;
    std::thread thread(std::move(body));
    pthread_setname_np(thread.native_handle(), (product + ' ' + role).c_str());
    return thread;
}

// Linux takes a thread for a process here.
bool ZySetOwnNiceness(int niceness) noexcept { return setpriority(PRIO_PROCESS, 0, niceness) == 0; }
