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

    /// The gain, in dB, matters to shelves and peaks; the one-pole types ignore gain and quality. An unknown type
    /// throws "Invalid filter type.".
    static ZyBiquadFilter Design(Type type, double frequency, double sampleRate, double quality, double gain = 0);
};

/// The memory of one filter on one signal, or on several at once where T is a vector of numbers.
template <typename T>
class ZyBiquadState
{
public:
    T Process(const ZyBiquadFilter& filter, T x)
    {
        // The last output comes in last: everything else is ready before it.
        const T y = ((filter.b0 * x + filter.b1 * m_x1) + (filter.b2 * m_x2 + filter.a2 * m_y2)) + filter.a1 * m_y1;
        m_x2 = m_x1;
        m_x1 = x;
        m_y2 = m_y1;
        m_y1 = y;
        return y;
    }

private:
    T m_x1{}, m_x2{}, m_y1{}, m_y2{};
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
