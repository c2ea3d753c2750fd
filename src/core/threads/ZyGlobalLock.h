#pragma once

class ZySynchronizer;

/// Holds the one lock that guards event connections and posted events, for a scope. Never hold it while a handler or
/// foreign code runs.
class ZyGlobalLock
{
public:
    ZyGlobalLock();
    ~ZyGlobalLock();
    ZyGlobalLock(const ZyGlobalLock&) = delete;
    ZyGlobalLock& operator=(const ZyGlobalLock&) = delete;

    /// Shares the lock of another module, which must outlive this one. False, and nothing changes, once the own lock
    /// has been used.
    static bool Share(ZySynchronizer& lock) noexcept;
};
