#include "core/threads/ZyGlobalLock.h"

#include "core/threads/ZyLock.h"

#include <atomic>

namespace
{
ZyLock ownLock;

// Null until the first use settles which lock it is.
std::atomic<ZySynchronizer*> settledLock = nullptr;

ZySynchronizer& GetSettledLock() noexcept
{
    ZySynchronizer* lock = nullptr;
    return settledLock.compare_exchange_strong(lock, &ownLock) ? ownLock : *lock;
}
} // namespace

ZyGlobalLock::ZyGlobalLock() { GetSettledLock().Acquire(-1); }

ZyGlobalLock::~ZyGlobalLock() { GetSettledLock().Release(); }

bool ZyGlobalLock::Share(ZySynchronizer& lock) noexcept
{
    ZySynchronizer* settled = nullptr;
    return settledLock.compare_exchange_strong(settled, &lock) || settled == &lock;
}
