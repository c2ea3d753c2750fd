// Measures audio files as the tracks of one mix and prints a row for each: mix [FILE.wav...]

#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyMeasuredTrack.h"
#include "analyzer/ZyMovingLoudness.h"
#include "audio/ZyTrackSource.h"
#include "dsp/ZyNoteName.h"
#include "mix/ZyPartials.h"

#include <array>
#include <cstdio>
#include <exception>
#include <unistd.h>

namespace
{
constexpr std::size_t columnCount = 5;
using Row = std::array<std::string, columnCount>;

std::vector<std::unique_ptr<ZyTrackSource>> OpenTracks(int count, char** files)
{
    if (count == 0)
        return MakeExampleTracks();
    std::vector<std::unique_ptr<ZyTrackSource>> tracks;
    for (int i = 0; i < count; ++i)
        tracks.push_back(OpenWaveFile(files[i]));
    return tracks;
}

std::string Format(const char* pattern, double value)
{
    std::array<char, 64> text;
    std::snprintf(text.data(), text.size(), pattern, value);
    return text.data();
}

std::string FormatLoudness(double power)
{
    const double loudness = ZyLoudness::ToLUFS(power);
    return loudness > -100 ? Format("%.1f", loudness) : "silence";
}

std::string FormatPartials(const std::vector<double>& frequencies)
{
    std::string text;
    for (const double frequency : frequencies)
        text += (text.empty() ? "" : ", ") + Format("%.1f Hz ", frequency) + ZyFormatNoteName(frequency).ToUTF8();
    return text;
}

Row Measure(ZyTrackSource& source)
{
    constexpr int blockSize = 4096;
    const auto channelCount = static_cast<std::size_t>(source.GetChannelCount());
    std::vector<float> samples(blockSize * channelCount);
    std::vector<float*> channels;
    for (std::size_t channel = 0; channel < channelCount; ++channel)
        channels.push_back(&samples[blockSize * channel]);

    ZyMeasuredTrack track;
    track.Configure({.superResolution = true, .kinds = {false, true}});
    track.Initialize(source.GetSampleRate(), source.GetChannelCount());
    ZyMovingLoudness moving(track.GetLoudness());
    ZyIntegratedLoudness integrated;
    while (const int count = source.Read(channels.data(), blockSize))
    {
        track.Process(std::vector<const float*>(channels.begin(), channels.end()), static_cast<std::size_t>(count));
        moving.Update(track.GetLoudness());
        integrated.Update(track.GetLoudness());
    }
    const ZySpectrumLevels levels = track.GetSpectrum().ReadLevels(ZySpectrumKind::AverageInfinite);
    return {source.GetName(), FormatLoudness(moving.GetMaximum().momentary),
            FormatLoudness(moving.GetMaximum().shortTerm), FormatLoudness(integrated.GetPower()),
            FormatPartials(FindStrongestPartials(levels, 3))};
}

/// In columns for people, with tabs for programs.
void Print(const Row& row)
{
    static const bool isForPeople = isatty(STDOUT_FILENO);
    std::printf(isForPeople ? "%-28s %10s %10s %10s  %s\n" : "%s\t%s\t%s\t%s\t%s\n", row[0].c_str(), row[1].c_str(),
                row[2].c_str(), row[3].c_str(), row[4].c_str());
    std::fflush(stdout);
}
} // namespace

int main(int count, char** arguments)
{
    try
    {
        const auto tracks = OpenTracks(count - 1, arguments + 1);
        Print({"Track (LUFS)", "Momentary", "Short-term", "Integrated", "Strongest frequencies"});
        for (const auto& track : tracks)
            Print(Measure(*track));
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
