/*
 * Measures K-weighted power from blocks of samples of any length. Process cuts them at the ends of
 * steps and hops, filters the channels in pairs and gathers the energy of both at once. A full
 * step goes into a ring, from which the momentary and short-term means are published; a full hop
 * is appended to the history for integrated loudness. Filter states and unfinished parts live on
 * between calls until Interrupt drops them.
 */
#include "analyzer/ZyLoudnessMeter.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyCleanSample.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <chrono>
#include <cmath>

namespace
{
using Seconds = std::chrono::duration<double>;

/// Channels beyond the front ones count more; the one for low effects, the host's fourth of six or more, not at all.
double GetChannelWeight(const ZyEffectChannels& channels, std::size_t index)
{
    const int place = channels.places[index];
    if (place < 3)
        return 1;
    // With four or five host channels, place 3 is an ordinary channel and weighs 1.41.
    return place == 3 && channels.hostCount >= 6 ? 0 : 1.41;
}

std::size_t GetStepLength(double sampleRate)
{
    // At 11,025 Hz a step of 110.25 samples becomes 110. Very low rates still get one sample, so
    // that a step can't be empty.
    return static_cast<std::size_t>(std::max(1.0, std::round(sampleRate * Seconds(ZyLoudness::stepTime).count())));
}

/// Of a gating block, which is a whole number of samples and of hops.
std::size_t GetHopLength(double sampleRate)
{
    constexpr Seconds blockTime = ZyLoudness::stepTime * ZyLoudness::stepsPerHop * ZyLoudness::hopsPerBlock;
    // The block is cut to whole samples first, then to whole hops: at 11,025 Hz, 4410 / 4 gives
    // 1102. Ten steps have 1100 samples there, so steps and hops need counters of their own.
    return static_cast<std::size_t>(sampleRate * blockTime.count()) / ZyLoudness::hopsPerBlock;
}
} // namespace

ZyKWeighting::ZyKWeighting(double sampleRate)
    : shelf(ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighShelf, 1501.5, sampleRate, 0.7072, 4)),
      highPass(ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighPass, 38.05, sampleRate, 0.5))
{
    // Scaling the three feedforward coefficients raises the output by about 0.5 percent at all
    // frequencies and leaves the filter's shape alone.
    const double gain = std::pow(10, 0.00216);
    highPass.b0 *= gain;
    highPass.b1 *= gain;
    highPass.b2 *= gain;
}

ZyLoudnessMeter::ZyLoudnessMeter(double sampleRate, const ZyEffectChannels& channels)
    : m_weighting(sampleRate),
      m_channelCount(static_cast<std::size_t>(std::min(channels.GetCount(), maximumChannels))),
      m_pairCount((m_channelCount + 1) / 2),
      m_steps(GetStepLength(sampleRate)),
      m_hops(GetHopLength(sampleRate))
{
    const std::size_t count = m_channelCount;
    for (std::size_t left = 0; left < count; left += 2)
    {
        // With three channels, the last pair reads channel 2 on both sides, and the weight of 0
        // keeps it from counting twice.
        const std::size_t right = std::min(left + 1, count - 1);
        // A channel without a partner is its own, which counts nothing.
        m_pairs[left / 2].left = left;
        m_pairs[left / 2].right = right;
        m_pairs[left / 2].weights =
            Pair{GetChannelWeight(channels, left), right == left ? 0 : GetChannelWeight(channels, right)};
    }
}

void ZyLoudnessMeter::Interrupt()
{
    for (ChannelPair& pair : m_pairs)
        pair.shelf = pair.highPass = {};
    // With all powers at zero it doesn't matter where the ring goes on, so m_nextStep stays. What
    // the history already holds is kept.
    m_stepPowers.fill(0);
    m_steps.DropPart();
    m_hops.DropPart();
}

void ZyLoudnessMeter::Process(std::span<const float* const> channels, std::size_t count, std::int64_t time,
                              ZyLoudnessHistory& history)
{
    m_steps.Follow(time);
    m_hops.Follow(time);
    for (std::size_t first = 0; first < count;)
    {
        // No part crosses the end of a step or a hop. At 48 kHz, 512 samples that begin with a new
        // step are taken as 480 and 32.
        const std::size_t part = std::min({count - first, m_steps.GetRest(), m_hops.GetRest()});
        double energy = 0;
        for (std::size_t i = 0; i < m_pairCount; ++i)
            energy += MeasurePair(m_pairs[i], channels, first, part);
        // An empty counter marks a new step, whose energy replaces the old one instead of adding
        // to it. This must be asked before Pass counts the part.
        m_stepEnergy = energy + (m_steps.IsEmpty() ? 0 : m_stepEnergy);
        m_hopEnergy = energy + (m_hops.IsEmpty() ? 0 : m_hopEnergy);
        first += part;
        if (m_steps.Pass(part))
            FinishStep(history);
        if (m_hops.Pass(part))
            history.hops.Append(static_cast<float>(m_hopEnergy / static_cast<double>(m_hops.GetLength())));
    }
}

ZY_MULTIVERSION double ZyLoudnessMeter::MeasurePair(ChannelPair& pair, std::span<const float* const> channels,
                                                    std::size_t first, std::size_t count) const
{
    const float* left = channels[pair.left] + first;
    const float* right = channels[pair.right] + first;
    const ZyKWeighting weighting = m_weighting;
    ZyBiquadState<Pair> shelf = pair.shelf;
    ZyBiquadState<Pair> highPass = pair.highPass;
    Pair energy{};
    for (std::size_t i = 0; i < count; ++i)
    {
        const Pair input = {ZyCleanSample(left[i]), ZyCleanSample(right[i])};
        const Pair output = highPass.Process(weighting.highPass, shelf.Process(weighting.shelf, input));
        energy += output * output;
    }
    // The next part goes on from these states; without them every cut would disturb the filters.
    pair.shelf = shelf;
    pair.highPass = highPass;
    // The weights are the same for all samples, so weighing the summed energy once is enough.
    energy *= pair.weights;
    return energy[0] + energy[1];
}

void ZyLoudnessMeter::FinishStep(ZyLoudnessHistory& history)
{
    // The power is stored and the index moved on before the means are read, as GetMeanPower
    // expects the newest step just before m_nextStep.
    m_stepPowers[m_nextStep] = static_cast<float>(m_stepEnergy / static_cast<double>(m_steps.GetLength()));
    m_nextStep = (m_nextStep + 1) % m_stepPowers.size();
    history.moving.Publish({GetMeanPower(ZyLoudness::momentarySteps), GetMeanPower(ZyLoudness::shortTermSteps)});
}

/// Sums the last steps anew every time, so that rounding errors don't live on.
float ZyLoudnessMeter::GetMeanPower(std::size_t steps) const
{
    const auto ring = std::span(m_stepPowers);
    // The span may wrap around: for 40 steps with m_nextStep at 10, the first 10 entries and the
    // last 30 are summed. Steps not yet measured count as zero, so the means build up gradually
    // after an interruption.
    const std::size_t behind = std::min(steps, m_nextStep);
    const float sum = ZyVectorSum(ring.subspan(m_nextStep - behind, behind)) + ZyVectorSum(ring.last(steps - behind));
    return sum / static_cast<float>(steps);
}
