#include "analyzer/ZyPublishedSpectra.h"

ZyPublishedSpectra::~ZyPublishedSpectra()
{
    for (const auto& newest : m_newest)
        delete newest.load();
}

ZyPublishedSpectra::Newest& ZyPublishedSpectra::Demand(std::size_t level)
{
    Newest* existing = Find(level);
    if (existing)
        return *existing;
    auto fresh = std::make_unique<Newest>();
    if (m_newest[level].compare_exchange_strong(existing, fresh.get(), std::memory_order_acq_rel))
        return *fresh.release();
    return *existing;
}

void ZyPublishedSpectra::Record(std::shared_ptr<Queue> queue)
{
    m_queue.Publish(std::make_unique<std::shared_ptr<Queue>>(std::move(queue)));
}

ZyPublishedSpectra::Queue* ZyPublishedSpectra::GetQueue()
{
    const auto* const queue = m_queue.Get();
    return queue ? queue->get() : nullptr;
}
