// Measures audio files as the tracks of one mix and prints a row for each: mix [FILE.wav...]

#include "audio/ZyTrackSource.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <exception>

namespace
{
struct Measurement
{
    std::string name;
    double seconds = 0;
    double peak = 0;
    double level = 0; ///< Root mean square over all channels.
};

std::vector<std::unique_ptr<ZyTrackSource>> OpenTracks(int count, char** files)
{
    if (!count)
    {
        return MakeExampleTracks();
    }
    std::vector<std::unique_ptr<ZyTrackSource>> tracks;
    for (int i = 0; i < count; ++i)
    {
        tracks.push_back(OpenWaveFile(files[i]));
    }
    return tracks;
}

Measurement Measure(ZyTrackSource& track)
{
    constexpr int blockSize = 4096;
    const std::size_t channelCount = std::size_t(track.GetChannelCount());
    std::vector<float> samples(blockSize * channelCount);
    std::vector<float*> channels;
    for (std::size_t channel = 0; channel < channelCount; ++channel)
    {
        channels.push_back(&samples[blockSize * channel]);
    }

    Measurement result{track.GetName()};
    double length = 0, squares = 0;
    while (const int count = track.Read(channels.data(), blockSize))
    {
        length += count;
        for (const float* channel : channels)
        {
            for (int i = 0; i < count; ++i)
            {
                result.peak = std::max(result.peak, double(std::fabs(channel[i])));
                squares += double(channel[i]) * channel[i];
            }
        }
    }
    result.seconds = length / track.GetSampleRate();
    result.level = length > 0 ? std::sqrt(squares / (length * double(channelCount))) : 0;
    return result;
}

std::string Decibels(double value)
{
    char text[32];
    std::snprintf(text, sizeof text, "%.1f", 20 * std::log10(value));
    return value > 0 ? text : "silent";
}
} // namespace

int main(int count, char** arguments)
{
    try
    {
        const auto tracks = OpenTracks(count - 1, arguments + 1);
        std::printf("%-32s %8s %10s %10s\n", "Track", "Seconds", "Peak dB", "Level dB");
        for (const auto& track : tracks)
        {
            const Measurement row = Measure(*track);
            std::printf("%-32s %8.1f %10s %10s\n", row.name.c_str(), row.seconds, Decibels(row.peak).c_str(),
                        Decibels(row.level).c_str());
        }
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
