#include "platform/ZyFileLock.h"

#include "platform/ZyGuiThread.h"
#include "platform/linux/ZyGiveToFolderOwner.h"
#include "platform/linux/ZyThrowSystemError.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <thread>

using namespace std::chrono_literals;

using Clock = std::chrono::steady_clock;

namespace
{
constexpr auto attemptInterval = 2ms;
constinit std::atomic<Clock::time_point> lastUnlocked{};

/// Whoever can open it can hold it, so it is for the folder's owner alone, even when root creates it.
int Create(const std::filesystem::path& path)
{
    const int descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0600);
    if (descriptor >= 0)
        ZyGiveToFolderOwner(descriptor, path);
    return descriptor;
}

/// Reading is enough where the file is another user's, such as root's. Only network folders want more.
int Open(const std::filesystem::path& path)
{
    int descriptor = Create(path);
    for (const int access : {O_RDWR, O_RDONLY})
        if (descriptor < 0)
            descriptor = open(path.c_str(), access | O_NOFOLLOW | O_CLOEXEC);
    if (descriptor >= 0 && geteuid() != 0) // Older versions let everybody hold it, and their root gave none away.
        fchmod(descriptor, 0600);
    return descriptor;
}

/// Some folders know no locks, or none for a file that is only read; there is nothing to wait for.
bool IsLocked(int descriptor)
{
    constexpr std::array noLocks{ENOLCK, EOPNOTSUPP, EBADF, ENOSYS, EINVAL};
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 || std::ranges::find(noLocks, errno) != noLocks.end();
}
} // namespace

ZyFileLock::ZyFileLock(const std::filesystem::path& path) : m_descriptor(Open(path))
{
    if (m_descriptor < 0)
        ZyThrowSystemError(errno);
    // Others see that it is free only when they look again: who makes many changes in a row must give them the time.
    std::this_thread::sleep_until(lastUnlocked.load() + 2 * attemptInterval);
    const auto end = Clock::now() + (ZyGuiThread::IsCurrent() ? 1s : 5s);
    while (!IsLocked(m_descriptor))
    {
        if (Clock::now() >= end)
        {
            close(m_descriptor);
            ZyThrowSystemError(EWOULDBLOCK);
        }
        std::this_thread::sleep_for(attemptInterval);
    }
}

ZyFileLock::~ZyFileLock()
{
    flock(m_descriptor, LOCK_UN); // A process that was forked meanwhile has the file open, too.
    close(m_descriptor);
    lastUnlocked = Clock::now();
}
