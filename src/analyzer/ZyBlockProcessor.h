#pragma once

#include "analyzer/ZySpectrum.h"
#include "core/ZyObject.h"

#include <cstdint>
#include <vector>

/// Accumulates the logarithmic spectra of one analysis level.
class ZyBlockProcessor : public ZyObject
{
public:
    virtual void Reset() = 0;
    /// In a mean, a silent block counts only while there is no other.
    virtual void ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent) = 0;
    /// ZySpectrum::silence everywhere while there is nothing to average.
    virtual void GetResult(ZySpectrum::Bins bins) const = 0;
};

/// The mean of the last blocks.
class ZyBlockProcessorAverage final : public ZyBlockProcessor
{
public:
    explicit ZyBlockProcessorAverage(std::size_t blockCount);

    void Reset() override;
    void ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent) override;
    void GetResult(ZySpectrum::Bins bins) const override;
    std::size_t GetBlockCount() const { return m_history.size(); }
    /// Whether all blocks are, or there is none.
    bool IsSilent() const { return m_sounding.count == 0; }

private:
    /// Whole numbers: however long it runs, a sum is exactly that of its blocks.
    using Bins = std::array<std::int32_t, ZySpectrum::binCount>;
    struct Sum
    {
        Bins bins{};
        std::size_t count = 0;
    };
    struct Block
    {
        Bins bins{};
        Sum* sum = nullptr; ///< Where it counts.
    };

    Sum m_sounding, m_silent;
    std::vector<Block> m_history;
    std::size_t m_next = 0;
};

/// The mean since the last reset.
class ZyBlockProcessorAverageInfinite final : public ZyBlockProcessor
{
public:
    void Reset() override;
    void ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent) override;
    void GetResult(ZySpectrum::Bins bins) const override;

private:
    std::array<double, ZySpectrum::binCount> m_sum{};
    std::int64_t m_count = 0;
    bool m_isSilent = true;
};

/// The highest values, which fall by a constant amount per block; none for a peak that is held.
class ZyBlockProcessorMaximum final : public ZyBlockProcessor
{
public:
    explicit ZyBlockProcessorMaximum(float fallPerBlock);

    void Reset() override;
    void ProcessBlock(ZySpectrum::ConstBins bins, bool isSilent) override;
    void GetResult(ZySpectrum::Bins bins) const override;

private:
    static constexpr float empty = -400;

    std::array<float, ZySpectrum::binCount> m_peak;
    float m_fallPerBlock;
};
