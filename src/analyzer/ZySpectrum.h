#pragma once

#include "core/ZyTripleBuffer.h"

#include <array>
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>

/// How the spectra of successive blocks become one.
enum class ZySpectrumKind
{
    Average = 0,         ///< Over the averaging time.
    AverageInfinite = 1, ///< Since the beginning.
    Maximum = 2,         ///< Falls by one neper a second.
    MaximumInfinite = 3,
};

/// One analysis level's spectrum as natural logarithms of magnitudes; a sine at full scale reads ln 0.5.
struct ZySpectrum
{
    static constexpr std::size_t blockSize = 4096; ///< Samples that one analysis looks at.
    static constexpr std::size_t step = blockSize / 4;
    static constexpr std::size_t binCount = blockSize / 2;
    static constexpr std::size_t levelCount = 5; ///< Each has half the sample rate of the one before.
    static constexpr std::size_t kindCount = 4;
    static constexpr float silence = -23.02585f; ///< ln 1e-10

    using Bins = std::span<float, binCount>;
    using ConstBins = std::span<const float, binCount>;

    ZySpectrum() { bins.fill(silence); }

    double sampleRate = 0;    ///< Of this level; 0 before the first analysis.
    std::uint64_t number = 0; ///< Grows with every spectrum of the level.
    bool isOnlyLevel = true;  ///< Without super-resolution, level 0 serves all frequencies.
    std::array<float, binCount> bins;
};

/// The newest spectra of one track, by kind and level. What nobody demands takes no memory.
///
/// The audio thread writes and one other thread reads; any thread but the audio thread may demand.
class ZyPublishedSpectra
{
public:
    using Slot = ZyTripleBuffer<ZySpectrum>;

    ~ZyPublishedSpectra()
    {
        for (auto& slot : m_slots)
            delete slot.load();
    }

    /// The slot stays for as long as this object.
    Slot& Demand(ZySpectrumKind kind, std::size_t level)
    {
        std::atomic<Slot*>& place = GetPlace(kind, level);
        Slot* existing = place.load(std::memory_order_acquire);
        if (existing)
            return *existing;
        auto fresh = std::make_unique<Slot>();
        if (place.compare_exchange_strong(existing, fresh.get(), std::memory_order_acq_rel))
            return *fresh.release();
        return *existing;
    }

    Slot* Find(ZySpectrumKind kind, std::size_t level) { return GetPlace(kind, level).load(std::memory_order_acquire); }

private:
    std::atomic<Slot*>& GetPlace(ZySpectrumKind kind, std::size_t level)
    {
        return m_slots[static_cast<std::size_t>(kind) * ZySpectrum::levelCount + level];
    }

    std::array<std::atomic<Slot*>, ZySpectrum::kindCount * ZySpectrum::levelCount> m_slots{};
};
