#include "analyzer/ZyPauseDetector.h"

#include "dsp/ZyVector.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace
{
/// Mean power per sample, at -80 dBFS.
constexpr float highestPause = 1e-8f;

/// Sums of neighbours hold less of the treble, where noise shaping puts dither; those of more than two would miss whole
/// tones.
constexpr std::size_t neighbours = 2;

float GetLimit(std::size_t sampleCount) { return highestPause * neighbours * static_cast<float>(sampleCount); }

bool IsFaint(std::span<const float> samples)
{
    std::array<float, 128> squares; // So many at once become vector code, and music needs no more.
    const float limit = GetLimit(samples.size());
    float energy = 0;
    for (; !samples.empty() && energy <= limit; samples = samples.subspan(neighbours * squares.size()))
    {
        for (std::size_t i = 0; i < squares.size(); ++i)
        {
            const float sum = samples[neighbours * i] + samples[neighbours * i + 1];
            squares[i] = sum * sum;
        }
        energy += ZyVectorSum(squares);
    }
    return energy <= limit;
}

/// So few samples that what lies below 20 Hz hardly moves.
struct Part
{
    static constexpr std::size_t mostSamples = 64;

    explicit Part(std::span<const float> samples)
    {
        std::array<float, mostSamples / neighbours> buffer;
        const auto sums = std::span(buffer).first(samples.size() / neighbours);
        for (std::size_t i = 0; i < sums.size(); ++i)
            sums[i] = samples[neighbours * i] + samples[neighbours * i + 1];
        mean = ZyVectorSum(sums) / static_cast<float>(sums.size());
        for (float& sum : sums)
            sum = (sum - mean) * (sum - mean);
        energy = ZyVectorSum(sums);
    }

    float mean;   ///< Of the neighbours' sums.
    float energy; ///< Around it.
};
} // namespace

ZyPauseDetector::ZyPauseDetector(double sampleRate)
    : m_partSize(std::clamp(std::bit_floor(static_cast<std::size_t>(sampleRate / 2000)), neighbours, Part::mostSamples))
{
    const double partRate = sampleRate / static_cast<double>(m_partSize);
    const double frequency = std::min(18.0, 0.4 * partRate); // 20 Hz pass, and 6 Hz become 57 dB fainter.
    constexpr std::array qualities{0.5176, 0.7071, 1.9319};
    for (std::size_t i = 0; i < m_highPass.size(); ++i)
        m_highPass[i] = ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighPass, frequency, partRate, qualities[i]);
}

bool ZyPauseDetector::IsPause(std::span<const float> frame, bool goesOn)
{
    const std::size_t quarter = frame.size() / 4;
    const float limit = GetLimit(2 * quarter);
    if (IsFaint(frame.subspan(quarter, 2 * quarter)))
    {
        m_energy = nothing;
        return true;
    }
    if (!goesOn || m_energy == nothing)
    {
        Start(frame.subspan(quarter, m_partSize));
        m_energy = Follow(frame.subspan(quarter, quarter), limit);
    }
    const float before = m_energy;
    if (before != nothing)
        m_energy = Follow(frame.subspan(2 * quarter, quarter), limit);
    return before + m_energy <= limit;
}

void ZyPauseDetector::Start(std::span<const float> samples)
{
    m_states = {};
    m_offset = Part(samples).mean;
}

/// Gives up where there is sound for sure: the filter would ring far into the pause behind it.
float ZyPauseDetector::Follow(std::span<const float> samples, float limit)
{
    const auto sumsPerPart = static_cast<float>(m_partSize / neighbours);
    float fast = 0;
    double slow = 0;
    float before = Part(samples.first(m_partSize)).mean;
    for (; !samples.empty(); samples = samples.subspan(m_partSize))
    {
        const Part part(samples.first(m_partSize));
        const float rise = part.mean - std::exchange(before, part.mean);
        fast += part.energy - sumsPerPart * rise * rise / 12; // What a steady rise has around its mean.
        if (fast > limit)
            return nothing;
        double mean = part.mean - m_offset;
        for (std::size_t i = 0; i < m_states.size(); ++i)
            mean = m_states[i].Process(m_highPass[i], mean);
        slow += mean * mean;
    }
    return fast + static_cast<float>(slow) * sumsPerPart;
}
