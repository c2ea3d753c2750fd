#include "core/threads/ZyLock.h"

#include "core/ZyException.h"

ZyLocker::ZyLocker(ZySynchronizer* synchronizer, int timeout) : m_synchronizer(synchronizer)
{
    if (synchronizer && synchronizer->Acquire(timeout) != 0)
        throw ZyException("Could not acquire mutex.");
}

ZyLocker::~ZyLocker()
{
    if (m_synchronizer)
        m_synchronizer->Release();
}
