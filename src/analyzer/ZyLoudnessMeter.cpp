#include "analyzer/ZyLoudnessMeter.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZySample.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>

namespace
{
/// Channels beyond the front ones count more; the one for low effects, the host's fourth of six or more, not at all.
double GetChannelWeight(const ZyEffectChannels& channels, std::size_t index)
{
    const int place = channels.places[index];
    if (place < 3)
        return 1;
    return place == 3 && channels.hostCount >= 6 ? 0 : 1.41;
}
} // namespace

ZyKWeighting::ZyKWeighting(double sampleRate)
    : shelf(ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighShelf, 1501.5, sampleRate, 0.7072, 4)),
      highPass(ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighPass, 38.05, sampleRate, 0.5))
{
    const double gain = std::pow(10, 0.00216);
    highPass.b0 *= gain;
    highPass.b1 *= gain;
    highPass.b2 *= gain;
}

ZyLoudnessMeter::ZyLoudnessMeter(double sampleRate, const ZyEffectChannels& channels)
    : m_weighting(sampleRate),
      m_channelCount(static_cast<std::size_t>(std::min(channels.GetCount(), maximumChannels))),
      m_pairCount((m_channelCount + 1) / 2),
      m_hopLength(std::max<std::size_t>(static_cast<std::size_t>(sampleRate * 0.4) / 4, 1))
{
    const std::size_t count = m_channelCount;
    for (std::size_t left = 0; left < count; left += 2)
    {
        const std::size_t right = std::min(left + 1, count - 1);
        // A channel without a partner is its own, which counts nothing.
        m_pairs[left / 2].left = left;
        m_pairs[left / 2].right = right;
        m_pairs[left / 2].weights =
            Pair{GetChannelWeight(channels, left), right == left ? 0 : GetChannelWeight(channels, right)};
    }
}

void ZyLoudnessMeter::Restart()
{
    for (ChannelPair& pair : m_pairs)
        pair.shelf = pair.highPass = {};
    m_stepEnergies.fill(0);
    m_stepEnergy = m_hopEnergy = 0;
    m_step = 0;
    m_position = 0;
}

void ZyLoudnessMeter::Process(std::span<const float* const> channels, std::size_t count, ZyLoudnessHistory& history)
{
    for (std::size_t first = 0; first < count;)
    {
        const std::size_t part = std::min(count - first, GetStepEnd() - m_position);
        for (std::size_t i = 0; i < m_pairCount; ++i)
            m_stepEnergy += MeasurePair(m_pairs[i], channels, first, part);
        first += part;
        m_position += part;
        if (m_position == GetStepEnd())
            FinishStep(history);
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
    pair.shelf = shelf;
    pair.highPass = highPass;
    energy *= pair.weights;
    return energy[0] + energy[1];
}

void ZyLoudnessMeter::FinishStep(ZyLoudnessHistory& history)
{
    m_stepEnergies[m_nextStep] = static_cast<float>(m_stepEnergy);
    m_nextStep = (m_nextStep + 1) % m_stepEnergies.size();
    m_hopEnergy += m_stepEnergy;
    m_stepEnergy = 0;
    // Steps may differ by a sample: their mean length counts.
    const double stepLength = static_cast<double>(m_hopLength) / ZyLoudness::stepsPerHop;
    history.moving.Publish({static_cast<float>(GetMeanEnergy(ZyLoudness::momentarySteps) / stepLength),
                            static_cast<float>(GetMeanEnergy(ZyLoudness::shortTermSteps) / stepLength)});
    if (++m_step < ZyLoudness::stepsPerHop)
        return;
    history.hops.Append(static_cast<float>(m_hopEnergy / static_cast<double>(m_hopLength)));
    m_hopEnergy = 0;
    m_step = 0;
    m_position = 0;
}

/// Sums the last steps anew every time, so that rounding errors don't live on.
double ZyLoudnessMeter::GetMeanEnergy(std::size_t steps) const
{
    const auto ring = std::span(m_stepEnergies);
    const std::size_t behind = std::min(steps, m_nextStep);
    const float sum = ZyVectorSum(ring.subspan(m_nextStep - behind, behind)) + ZyVectorSum(ring.last(steps - behind));
    return sum / static_cast<double>(steps);
}
