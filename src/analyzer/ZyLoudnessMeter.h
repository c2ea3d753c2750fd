#pragma once

#include "analyzer/ZyLoudness.h"
#include "analyzer/ZyTimeGrid.h"
#include "dsp/ZyBiquadFilter.h"
#include "plugin/ZyEffectChannels.h"

#include <array>
#include <span>

/// The frequency weighting of ITU-R BS.1770.
struct ZyKWeighting
{
    explicit ZyKWeighting(double sampleRate);

    ZyBiquadFilter shelf;
    ZyBiquadFilter highPass;
};

/// Measures the weighted power of up to eight channels, in steps that don't depend on the blocks that it is fed with.
///
/// Belongs to the audio thread. Samples that are no numbers, or that no signal can reach, count as silence.
class ZyLoudnessMeter
{
public:
    static constexpr int maximumChannels = 8;

    /// Further channels are left out.
    ZyLoudnessMeter(double sampleRate, const ZyEffectChannels& channels);

    std::size_t GetChannelCount() const { return m_channelCount; }

    /// Takes `count` samples of each channel. `time` is that of the first on the track's clock: like tracks have the
    /// same steps and hops.
    void Process(std::span<const float* const> channels, std::size_t count, std::int64_t time,
                 ZyLoudnessHistory& history);
    /// The next samples don't go on where the last ones ended: forgets what the moving loudness covers, and the hop
    /// under way.
    void Interrupt();

private:
    /// Two channels are filtered at once.
    using Pair = double __attribute__((vector_size(16)));
    struct ChannelPair
    {
        std::size_t left, right;
        Pair weights;
        ZyBiquadState<Pair> shelf, highPass;
    };

    double MeasurePair(ChannelPair& pair, std::span<const float* const> channels, std::size_t first,
                       std::size_t count) const;
    void FinishStep(ZyLoudnessHistory& history);
    float GetMeanPower(std::size_t steps) const;

    ZyKWeighting m_weighting;
    std::array<ChannelPair, maximumChannels / 2> m_pairs{};
    std::size_t m_channelCount;
    std::size_t m_pairCount;
    ZyTimeGrid m_steps;
    ZyTimeGrid m_hops;
    double m_stepEnergy = 0;
    double m_hopEnergy = 0;
    std::array<float, ZyLoudness::shortTermSteps> m_stepPowers{}; ///< Of the last steps, as a ring.
    std::size_t m_nextStep = 0;                                   ///< In the ring.
};
