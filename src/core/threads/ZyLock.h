#pragma once

#include <mutex>

/// What a ZyLocker holds for a scope. Modules of this framework share it, so its functions keep their order.
class ZySynchronizer
{
public:
    /// Only tries when the time-out is 0. Answers 0 when acquired.
    virtual int Acquire(int timeout) = 0;
    virtual void Release() = 0;

protected:
    ~ZySynchronizer() = default;
};

/// A lock that its owning thread may acquire again and must release as often. It waits without limit for any time-out
/// but 0.
class ZyLock final : public ZySynchronizer
{
public:
    int Acquire(int timeout) override
    {
        if (timeout == 0)
            return m_mutex.try_lock() ? 0 : 1;
        m_mutex.lock();
        return 0;
    }
    void Release() override { m_mutex.unlock(); }

private:
    std::recursive_mutex m_mutex;
};

/// Holds a synchronizer for a scope; none when the pointer is null. Throws "Could not acquire mutex." when it
/// could not get it in time.
class ZyLocker
{
public:
    explicit ZyLocker(ZySynchronizer* synchronizer, int timeout = -1);
    explicit ZyLocker(ZySynchronizer& synchronizer, int timeout = -1) : ZyLocker(&synchronizer, timeout) {}
    ~ZyLocker();
    ZyLocker(const ZyLocker&) = delete;
    ZyLocker& operator=(const ZyLocker&) = delete;

private:
    ZySynchronizer* m_synchronizer;
};
