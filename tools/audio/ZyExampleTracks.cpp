#include "audio/ZyTrackSource.h"

#include <cmath>
#include <functional>
#include <numbers>
#include <random>
#include <utility>

namespace
{
/// What sounds at a time in seconds.
using Sound = std::function<double(double time)>;

class ZyExampleTrack final : public ZyTrackSource
{
public:
    ZyExampleTrack(const char* name, Sound sound) : m_sound(std::move(sound))
    {
        m_name = name;
        m_sampleRate = 48000;
        m_channelCount = 2;
    }

    int Read(float* const* channels, int samples) override
    {
        constexpr int length = 10 * 48000;
        const int count = std::min(samples, length - m_position);
        for (int sample = 0; sample < count; ++sample, ++m_position)
        {
            channels[0][sample] = channels[1][sample] = float(m_sound(double(m_position) / m_sampleRate));
        }
        return count;
    }

private:
    Sound m_sound;
    int m_position = 0;
};

double Sine(double frequency, double time) { return std::sin(2 * std::numbers::pi * frequency * time); }

double SecondsSinceBeat(double time, double beatLength) { return std::fmod(time, beatLength); }

double Bass(double time) { return 0.5 * std::exp(-3 * SecondsSinceBeat(time, 0.5)) * Sine(55, time); }

/// Harmonics of a sung A, strongest where the vowel resonates.
double Voice(double time)
{
    double sum = 0;
    for (int harmonic = 1; harmonic <= 20; ++harmonic)
    {
        const double frequency = 220.0 * harmonic;
        const double distance = (frequency - 900) / 600;
        sum += std::exp(-distance * distance) * Sine(frequency, time);
    }
    return 0.08 * (1 + 0.3 * Sine(5, time)) * sum;
}
} // namespace

std::vector<std::unique_ptr<ZyTrackSource>> MakeExampleTracks()
{
    std::vector<std::unique_ptr<ZyTrackSource>> tracks;
    tracks.push_back(std::make_unique<ZyExampleTrack>("Bass", Bass));
    tracks.push_back(std::make_unique<ZyExampleTrack>("Voice", Voice));
    // Noise without its lows: each value minus the one before.
    auto hiHat = [random = std::minstd_rand(1), last = 0.0](double time) mutable {
        const double value = double(random()) / double(std::minstd_rand::max()) - 0.5;
        return 0.3 * std::exp(-40 * SecondsSinceBeat(time, 0.25)) * (value - std::exchange(last, value));
    };
    tracks.push_back(std::make_unique<ZyExampleTrack>("Hi-hat", hiHat));
    return tracks;
}
