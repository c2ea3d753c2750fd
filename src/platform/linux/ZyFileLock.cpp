#include "platform/ZyFileLock.h"

#include "platform/ZyGuiThread.h"
#include "platform/linux/ZyThrowSystemError.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

using namespace std::chrono_literals;

namespace
{
/// Reading is enough where the file is another user's, such as root's. Only network folders want more.
int Open(const std::filesystem::path& path)
{
    const int descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
    fchmod(descriptor, 0666); // Whatever the umask was. It holds no data, and its owner may have been root.
    return descriptor >= 0 ? descriptor : open(path.c_str(), O_RDONLY | O_CLOEXEC);
}

/// Some network folders know no locks, or none for a file that is only read; there is nothing to wait for.
bool IsLocked(int descriptor)
{
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno == ENOLCK || errno == EOPNOTSUPP || errno == EBADF;
}
} // namespace

ZyFileLock::ZyFileLock(const std::filesystem::path& path) : m_descriptor(Open(path))
{
    if (m_descriptor < 0)
        ZyThrowSystemError(errno);
    const auto end = std::chrono::steady_clock::now() + (ZyGuiThread::IsCurrent() ? 1s : 5s);
    while (!IsLocked(m_descriptor))
    {
        if (std::chrono::steady_clock::now() >= end)
        {
            close(m_descriptor);
            ZyThrowSystemError(EWOULDBLOCK);
        }
        std::this_thread::sleep_for(2ms);
    }
}

ZyFileLock::~ZyFileLock()
{
    flock(m_descriptor, LOCK_UN); // A process that was forked meanwhile has the file open, too.
    close(m_descriptor);
}
