#pragma once

#include "analyzer/ZySpectrum.h"
#include "core/threads/ZyHandOver.h"
#include "core/threads/ZyNewestPair.h"
#include "core/threads/ZySingleQueue.h"

#include <array>
#include <atomic>
#include <memory>

/// The way of one track's spectra from the audio thread to the GUI thread. What nobody demands takes no memory.
class ZyPublishedSpectra
{
public:
    using Newest = ZyNewestPair<ZySpectrum>;
    using Queue = ZySingleQueue<ZySpectrum>;

    ZyPublishedSpectra() = default;
    ~ZyPublishedSpectra();
    ZyPublishedSpectra(const ZyPublishedSpectra&) = delete;
    ZyPublishedSpectra& operator=(const ZyPublishedSpectra&) = delete;

    /// Any thread but the audio thread. The place for a level's newest spectrum stays for as long as this object.
    Newest& Demand(std::size_t level);
    /// Null when nobody ever demanded it.
    Newest* Find(std::size_t level) { return m_newest[level].load(std::memory_order_acquire); }

    /// GUI thread: from now on every spectrum of every level also goes into the queue, in order, until the next
    /// call. Spectra that find it full are dropped. Null ends it.
    void Record(std::shared_ptr<Queue> queue);
    /// Any thread but the audio thread: frees the queues that the audio thread has let go.
    void Collect() { m_queue.Collect(); }

    /// Spectra wait in the queue until their number is released: then all tracks have them.
    bool IsReleased(const ZySpectrum& spectrum) const { return spectrum.number <= m_released; }

    /// Audio thread: null while nobody records.
    Queue* GetQueue();
    /// Audio thread: the spectra up to that number.
    void Release(std::uint64_t number) { m_released = number; }

private:
    std::array<std::atomic<Newest*>, ZySpectrum::levelCount> m_newest{};
    ZyHandOver<std::shared_ptr<Queue>> m_queue;
    std::atomic<std::uint64_t> m_released = 0;
};
