#include "analyzer/ZyPauseDetector.h"

#include "dsp/ZyVector.h"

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
} // namespace

ZyPauseDetector::ZyPauseDetector(double sampleRate)
{
    const double rate = sampleRate / neighbours;
    constexpr double frequency = 18; // 20 Hz pass, and 6 Hz become 57 dB fainter.
    constexpr std::array qualities{0.5176, 0.7071, 1.9319};
    for (std::size_t i = 0; i < m_highPass.size(); ++i)
        m_highPass[i] = ZyBiquadFilter::Design(ZyBiquadFilter::Type::HighPass, frequency, rate, qualities[i]);
}

bool ZyPauseDetector::IsPause(std::span<const float> frame, std::size_t advance)
{
    const std::size_t quarter = frame.size() / 4;
    if (IsFaint(frame.subspan(quarter, 2 * quarter)))
    {
        m_power = notFollowed;
        return true;
    }
    if (advance > 2 * quarter || m_power == notFollowed)
    {
        m_states = {};
        m_offset = frame[quarter] + frame[quarter + 1];
        m_power = Follow(frame.subspan(quarter, quarter));
        advance = quarter;
    }
    const double before = m_power;
    if (before != notFollowed)
        m_power = Follow(frame.first(3 * quarter).last(advance - advance % neighbours));
    return before + m_power <= GetLimit(2);
}

/// Gives up where there is sound for sure: the filter would ring far into the pause behind it.
double ZyPauseDetector::Follow(std::span<const float> samples)
{
    const double surelySound = 100 * GetLimit(samples.size());
    double energy = 0;
    for (std::size_t i = 0; i < samples.size(); i += neighbours)
    {
        double sum = samples[i] + samples[i + 1] - m_offset;
        for (std::size_t section = 0; section < m_states.size(); ++section)
            sum = m_states[section].Process(m_highPass[section], sum);
        energy += sum * sum;
        if (energy > surelySound)
            return notFollowed;
    }
    return energy / static_cast<double>(samples.size());
}
