#include "platform/ZyFileLock.h"

#include "platform/linux/ZyThrowSystemError.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <thread>

namespace
{
/// Some network folders know no locks; there is nothing to wait for.
bool IsLocked(int descriptor)
{
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno == ENOLCK || errno == EOPNOTSUPP;
}
} // namespace

ZyFileLock::ZyFileLock(const std::filesystem::path& path)
    : m_descriptor(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666))
{
    using namespace std::chrono_literals;
    if (m_descriptor < 0)
        ZyThrowSystemError(errno);
    const auto end = std::chrono::steady_clock::now() + 5s;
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

ZyFileLock::~ZyFileLock() { close(m_descriptor); }
