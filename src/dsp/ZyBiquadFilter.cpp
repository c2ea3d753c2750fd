/*
 * Designs second-order and one-pole filters, and chains four low-pass sections into a steep one.
 * Design mostly fills in a numerator and a denominator, which Normalize turns into the form that
 * ZyBiquadState runs; the one-pole types give their coefficients directly. ZyLowPass designs its
 * sections once and keeps their memory between calls, so the blocks of a signal must come in
 * order.
 */
#include "dsp/ZyBiquadFilter.h"

#include "core/ZyException.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
// Numerator b and denominator a of the transfer function, before a0 is divided out.
struct Polynomials
{
    double b0, b1, b2;
    double a0, a1, a2;
};

ZyBiquadFilter Normalize(const Polynomials& p)
{
    // The feedback signs flip because ZyBiquadState adds a1 and a2, where the denominator would
    // have them subtracted.
    return {p.b0 / p.a0, p.b1 / p.a0, p.b2 / p.a0, -p.a1 / p.a0, -p.a2 / p.a0};
}

/// `direction` is 1 for a low and -1 for a high shelf.
Polynomials MakeShelf(double direction, double gain, double cosine, double alpha)
{
    const double sum = gain + 1;
    const double difference = gain - 1;
    const double tilt = direction * cosine;
    const double slope = 2 * std::sqrt(gain) * alpha;
    return {gain * (sum - difference * tilt + slope),   direction * 2 * gain * (difference - sum * tilt),
            gain * (sum - difference * tilt - slope),   sum + difference * tilt + slope,
            direction * -2 * (difference + sum * tilt), sum + difference * tilt - slope};
}
} // namespace

ZyBiquadFilter ZyBiquadFilter::Design(Type type, double frequency, double sampleRate, double quality, double gain)
{
    constexpr double highest = 0.98 * std::numbers::pi; // From half the sample rate on, no such filter dies away.
    // Only the second-order types use the limited angle: at 48000 Hz, 24000 counts as 23520. The
    // one-pole types use `turn` as it is, since their pole stays between 0 and 1 for any positive
    // frequency.
    const double turn = 2 * std::numbers::pi * frequency / sampleRate, angle = std::min(turn, highest);
    const double cosine = std::cos(angle);
    const double alpha = std::sin(angle) / (2 * quality);
    // Divided by 40, not 20, because the peak's gain is the square of this: 12 dB gives about
    // 1.995, and 1.995² is about 3.98.
    const double amplitude = std::pow(10, gain / 40);
    const double pole = std::exp(-turn);
    switch (type)
    {
    case Type::Peaking:
        return Normalize({1 + alpha * amplitude, -2 * cosine, 1 - alpha * amplitude, 1 + alpha / amplitude, -2 * cosine,
                          1 - alpha / amplitude});
    case Type::LowShelf:
        return Normalize(MakeShelf(1, amplitude, cosine, alpha));
    case Type::HighShelf:
        return Normalize(MakeShelf(-1, amplitude, cosine, alpha));
    case Type::LowPass:
        return Normalize({(1 - cosine) / 2, 1 - cosine, (1 - cosine) / 2, 1 + alpha, -2 * cosine, 1 - alpha});
    case Type::HighPass:
        return Normalize({(1 + cosine) / 2, -(1 + cosine), (1 + cosine) / 2, 1 + alpha, -2 * cosine, 1 - alpha});
    case Type::BandPass:
        return Normalize({alpha, 0, -alpha, 1 + alpha, -2 * cosine, 1 - alpha});
    case Type::Notch:
        return Normalize({1, -2 * cosine, 1, 1 + alpha, -2 * cosine, 1 - alpha});
    case Type::AllPass:
        return Normalize({1 - alpha, -2 * cosine, 1 + alpha, 1 + alpha, -2 * cosine, 1 - alpha});
    case Type::OnePoleLowPass:
        // The input's share 1 - pole makes up for the feedback, so a constant signal keeps its
        // level.
        return {1 - pole, 0, 0, pole, 0};
    case Type::OnePoleHighPass:
        return {(1 + pole) / 2, -(1 + pole) / 2, 0, pole, 0};
    case Type::OnePoleAllPass:
        return {pole, -1, 0, pole, 0};
    }
    throw ZyException("Invalid filter type.", ZyErrorCode::InvalidArgument);
}

ZyLowPass::ZyLowPass(double frequency, double sampleRate)
{
    // Each section's gain at the cut-off equals its quality. Their product is about 0.707, which
    // puts the whole chain at -3 dB there.
    constexpr std::array<double, 4> qualities = {2.5629154477, 0.8999762231, 0.6013448869, 0.5097955791};
    for (std::size_t i = 0; i < m_sections.size(); ++i)
        m_sections[i] = ZyBiquadFilter::Design(ZyBiquadFilter::Type::LowPass, frequency, sampleRate, qualities[i]);
}

void ZyLowPass::Process(std::span<const float> input, std::span<float> output)
{
    auto states = m_states; // The compiler keeps local copies in registers.
    for (std::size_t i = 0; i < input.size(); ++i)
    {
        double value = input[i];
        for (std::size_t section = 0; section < states.size(); ++section)
            value = states[section].Process(m_sections[section], value);
        output[i] = static_cast<float>(value);
    }
    // Without this the next block would start from outdated memory.
    m_states = states;
}
