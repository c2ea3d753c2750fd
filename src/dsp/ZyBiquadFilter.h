#pragma once

#include <array>
#include <span>

/// The coefficients of a second-order filter: y = b0·x + b1·x' + b2·x'' + a1·y' + a2·y''.
struct ZyBiquadFilter
{
    enum class Type
    {
        Peaking = 0,
        LowShelf = 1,
        HighShelf = 2,
        LowPass = 3,
        HighPass = 4,
        OnePoleLowPass = 5,
        OnePoleHighPass = 6,
        BandPass = 7, ///< 0 dB at its peak.
        Notch = 8,
        AllPass = 9,
        OnePoleAllPass = 10,
    };

    double b0 = 1;
    double b1 = 0;
    double b2 = 0;
    double a1 = 0;
    double a2 = 0;

    /// A frequency above 49 % of the sample rate counts as that. The gain, in dB, matters to shelves and peaks; the
    /// one-pole types take any frequency, and ignore gain and quality. An unknown type throws "Invalid filter type.".
    static ZyBiquadFilter Design(Type type, double frequency, double sampleRate, double quality, double gain = 0);
};

/// The memory of one filter on one signal, or on several at once where T is a vector of numbers.
template <typename T>
class ZyBiquadState
{
public:
    T Process(const ZyBiquadFilter& filter, T x)
    {
        // What the last sample left comes in last: everything else is ready before it.
        const T state = (x + filter.a2 * m_before) + filter.a1 * m_last;
        const T y = filter.b0 * state + (filter.b1 * m_last + filter.b2 * m_before);
        m_before = m_last;
        m_last = state;
        return y;
    }

private:
    T m_last{}, m_before{};
};

/// An 8th-order Butterworth low-pass with its memory.
class ZyLowPass
{
public:
    ZyLowPass(double frequency, double sampleRate);

    /// Both spans have the same length and may be the same memory.
    void Process(std::span<const float> input, std::span<float> output);

private:
    std::array<ZyBiquadFilter, 4> m_sections;
    std::array<ZyBiquadState<double>, 4> m_states;
};
