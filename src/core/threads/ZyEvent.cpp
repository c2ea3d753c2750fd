#include "core/threads/ZyEvent.h"

#include "core/threads/ZyGlobalLock.h"

#include <algorithm>
#include <cstdint>
#include <limits>

/// Outlives its event while a firing goes on. Guarded by the global lock.
class ZyEventBase::Handlers
{
public:
    struct Entry
    {
        std::uint64_t number;
        ZyEventTarget* target;
        std::shared_ptr<const Handler> handler;
    };

    /// Connection numbers only grow, so a firing finds its place again whatever the handlers did to the list.
    void Fire(const void* params, std::uint64_t lastNumber) const
    {
        std::uint64_t number = 0;
        for (std::size_t callCount = 0, mostHandlers = 0;; ++callCount)
        {
            const auto handler = GetNext(number, lastNumber, mostHandlers);
            if (!handler || callCount == mostHandlers) // One that connects itself anew would be called without end.
                return;
            (*handler)(params);
        }
    }

    std::vector<Entry> entries;
    std::uint64_t newestNumber = 0;
    std::uint64_t cancelCount = 0;

private:
    std::shared_ptr<const Handler> GetNext(std::uint64_t& number, std::uint64_t lastNumber,
                                           std::size_t& mostHandlers) const
    {
        const ZyGlobalLock lock;
        mostHandlers = std::max(mostHandlers, entries.size());
        const auto next = std::ranges::upper_bound(entries, number, {}, &Entry::number);
        if (next == entries.end() || next->number > lastNumber)
            return nullptr;
        number = next->number;
        return next->handler;
    }
};

ZyEventBase::~ZyEventBase()
{
    Removed removed;
    const ZyGlobalLock lock;
    while (HasHandlers())
        Remove(*m_handlers->entries.back().target, removed);
}

bool ZyEventBase::HasHandlers() const
{
    const ZyGlobalLock lock;
    return m_handlers && !m_handlers->entries.empty();
}

void ZyEventBase::ConnectHandler(ZyEventTarget& target, Handler handler)
{
    auto shared = std::make_shared<const Handler>(target.WrapHandler(std::move(handler)));
    const ZyGlobalLock lock;
    if (!m_handlers)
        m_handlers = std::make_shared<Handlers>();
    if (std::ranges::find(target.m_events, this) == target.m_events.end())
        target.m_events.push_back(this);
    m_handlers->entries.push_back({++m_handlers->newestNumber, &target, std::move(shared)});
}

void ZyEventBase::Disconnect(const ZyEventTarget& target)
{
    Removed removed;
    const ZyGlobalLock lock;
    Remove(target, removed);
}

void ZyEventBase::Remove(const ZyEventTarget& target, Removed& removed)
{
    if (!m_handlers)
        return;
    auto& entries = m_handlers->entries;
    const auto end = std::ranges::stable_partition(entries, [&](const auto& entry) { return entry.target != &target; });
    if (end.empty())
        return;
    std::erase(end.front().target->m_events, this);
    for (auto& entry : end)
        removed.push_back(std::move(entry.handler));
    entries.erase(end.begin(), entries.end());
}

void ZyEventBase::FireHandlers(const void* params) const
{
    std::shared_ptr<Handlers> handlers;
    {
        const ZyGlobalLock lock;
        handlers = m_handlers;
    }
    if (handlers)
        handlers->Fire(params, std::numeric_limits<std::uint64_t>::max());
}

bool ZyEventBase::PostHandlers(std::shared_ptr<const void> params) const
{
    const ZyGlobalLock lock;
    if (!HasHandlers())
        return false;
    return ZyEventProcessor::Get().Enqueue(
        [params = std::move(params), handlers = m_handlers, cancelCount = m_handlers->cancelCount] {
            std::uint64_t newestNumber;
            {
                const ZyGlobalLock firingLock;
                if (cancelCount != handlers->cancelCount)
                    return;
                newestNumber = handlers->newestNumber;
            }
            handlers->Fire(params.get(), newestNumber);
        });
}

void ZyEventBase::CancelPosted()
{
    const ZyGlobalLock lock;
    if (m_handlers)
        ++m_handlers->cancelCount;
}
