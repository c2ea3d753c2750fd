#include "audio/ZyTrackSource.h"
#include "dsp/ZyBiquadFilter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <numbers>
#include <random>

namespace
{
using Type = ZyBiquadFilter::Type;

/// What sounds at a time in seconds.
using Sound = std::function<double(double time)>;

constexpr int sampleRate = 48'000;
constexpr double beat = 0.5, bar = 4 * beat, songLength = 4 * bar; // In seconds.

ZyBiquadFilter Filter(Type type, double frequency, double quality = 0.7, double gain = 0)
{
    return ZyBiquadFilter::Design(type, frequency, sampleRate, quality, gain);
}

/// A raw sound, shaped by filters as an instrument's body would.
class ZyExampleTrack final : public ZyTrackSource
{
public:
    ZyExampleTrack(const char* name, double gain, Sound sound, std::vector<ZyBiquadFilter> filters)
        : m_gain(gain), m_sound(std::move(sound)), m_filters(std::move(filters)), m_states(m_filters.size())
    {
        m_name = name;
        m_sampleRate = sampleRate;
        m_channelCount = 2;
        m_length = length;
    }

    int Read(float* const* channels, int samples) override
    {
        const int count = std::min(samples, length - m_position);
        for (int sample = 0; sample < count; ++sample, ++m_position)
        {
            double value = m_gain * m_sound(static_cast<double>(m_position) / sampleRate);
            for (std::size_t i = 0; i < m_filters.size(); ++i)
                value = m_states[i].Process(m_filters[i], value);
            channels[0][sample] = channels[1][sample] = static_cast<float>(value);
        }
        return count;
    }

    void Rewind() override { m_position = 0; }

private:
    static constexpr int length = static_cast<int>(songLength * sampleRate);

    double m_gain;
    Sound m_sound;
    std::vector<ZyBiquadFilter> m_filters;
    std::vector<ZyBiquadState<double>> m_states;
    int m_position = 0;
};

double GetFrequency(int midiNote) { return 440 * std::exp2((midiNote - 69) / 12.0); }
double Sine(double turns) { return std::sin(2 * std::numbers::pi * turns); }
double Saw(double turns) { return 2 * (turns - std::floor(turns)) - 1; }

/// The level of a note that is struck again and again, and dies away in between.
double Strike(double time, double interval, double decayPerSecond)
{
    const double age = std::fmod(time, interval);
    return std::min({1.0, age / 0.004, (interval - age) / 0.004}) * std::exp(-decayPerSecond * age);
}

/// A minor, F major, C major, G major, as MIDI notes with the root first.
const std::array<int, 3>& GetChord(double time)
{
    static constexpr std::array<std::array<int, 3>, 4> chords{{{57, 60, 64}, {53, 57, 60}, {60, 64, 55}, {55, 59, 62}}};
    return chords[static_cast<std::size_t>(time / bar) % chords.size()];
}

double PlayChord(double time, int transposition)
{
    double sum = 0;
    for (const int note : GetChord(time))
        sum += Saw(GetFrequency(note + transposition) * time);
    return sum / 3;
}

Sound Noise(double interval, double decayPerSecond, double offset = 0)
{
    return [=, random = std::minstd_rand(1)](double time) mutable {
        return Strike(time + offset, interval, decayPerSecond) *
               (2.0 * static_cast<double>(random()) / static_cast<double>(random.max()) - 1);
    };
}

double Kick(double time)
{
    const double age = std::fmod(time, beat);
    return Strike(time, beat, 9) * Sine(48 * age + 3 * (1 - std::exp(-35 * age))); // Its pitch falls to 48 Hz.
}

double Bass(double time) { return Strike(time, beat / 2, 4) * Saw(GetFrequency(GetChord(time)[0] - 12) * time); }
double Guitar(double time) { return std::tanh(3 * Strike(time, beat / 2, 3) * PlayChord(time, 12)); }
double Piano(double time) { return Strike(time, 2 * beat, 1.5) * PlayChord(time, 0); }
double Strings(double time) { return Strike(time, bar, 0) * (PlayChord(time, 24) + PlayChord(time * 1.004, 24)); }

double Vocal(double time)
{
    static constexpr std::array melody{69, 72, 76, 74, 72, 69, 72, 69, 67, 72, 76, 72, 74, 71, 67, 71};
    const double frequency = GetFrequency(melody[static_cast<std::size_t>(time / beat) % melody.size()] - 5);
    const double vibrato = 0.0004 * Sine(5.5 * time);
    return Strike(time, beat, 0.8) * Saw(frequency * (time + vibrato));
}
} // namespace

std::vector<std::unique_ptr<ZyTrackSource>> MakeExampleTracks()
{
    std::vector<std::unique_ptr<ZyTrackSource>> tracks;
    const auto add = [&](const char* name, double gain, Sound sound, std::vector<ZyBiquadFilter> filters) {
        tracks.push_back(std::make_unique<ZyExampleTrack>(name, gain, std::move(sound), std::move(filters)));
    };
    add("Lead vocal", 0.13, Vocal,
        {Filter(Type::HighPass, 250), Filter(Type::Peaking, 900, 1.5, 9), Filter(Type::Peaking, 2700, 3, 9),
         Filter(Type::LowPass, 4000), Filter(Type::LowPass, 7000)});
    add("Guitar", 0.14, Guitar,
        {Filter(Type::HighPass, 350), Filter(Type::Peaking, 1000, 1, 7), Filter(Type::LowPass, 2800, 1.2),
         Filter(Type::LowPass, 4000)});
    add("Bass", 0.3, Bass, {Filter(Type::HighPass, 70), Filter(Type::LowPass, 220, 1.1), Filter(Type::LowPass, 900)});
    add("Kick", 0.45, Kick, {Filter(Type::LowPass, 400)});
    add("Snare", 0.3, Noise(2 * beat, 9, beat),
        {Filter(Type::HighPass, 170, 4), Filter(Type::Peaking, 700, 0.6, -9), Filter(Type::LowPass, 5000)});
    add("Hi-hat", 0.2, Noise(beat / 2, 22),
        {Filter(Type::HighPass, 7000), Filter(Type::HighPass, 5000), Filter(Type::LowPass, 13'000, 1.2)});
    add("Piano", 0.25, Piano, {Filter(Type::HighPass, 150), Filter(Type::LowPass, 450), Filter(Type::LowPass, 1500)});
    add("Strings", 0.04, Strings,
        {Filter(Type::HighPass, 3000), Filter(Type::HighPass, 1500), Filter(Type::LowPass, 6000),
         Filter(Type::LowPass, 8000)});
    return tracks;
}
