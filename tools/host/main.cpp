// Loads a plug-in as a host does, says what a host sees of it, and plays audio files through one instance each.

#include "audio/ZyTrackSource.h"
#include "host/ZyHostedPlugin.h"
#include "host/ZyShowEditors.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <thread>

namespace
{
constexpr const char* usage =
    "usage: host [--vst2] [--block SAMPLES] [--parameters] [--example] [--editor] LIBRARY [FILE...]\n"
    "  --vst2        uses the VST 2.4 interface in place of VST 3\n"
    "  --block       plays in blocks of that many samples (512)\n"
    "  --parameters  lists every parameter with its value\n"
    "  --example     plays a few generated tracks\n"
    "  --editor      shows the editor of each instance, until its window is closed\n"
    "LIBRARY is a VST 3 bundle or a library file.\n";

struct Options
{
    bool useVst2 = false;
    bool listParameters = false;
    bool playExample = false;
    bool showEditors = false;
    int blockSize = 512;
    std::vector<std::filesystem::path> paths; ///< The library, then the audio files.
};

Options ReadOptions(int count, char** arguments)
{
    Options options;
    for (int i = 1; i < count; ++i)
    {
        const std::string_view argument = arguments[i];
        if (argument == "--vst2")
            options.useVst2 = true;
        else if (argument == "--parameters")
            options.listParameters = true;
        else if (argument == "--example")
            options.playExample = true;
        else if (argument == "--editor")
            options.showEditors = true;
        else if (argument == "--block" && i + 1 < count)
            options.blockSize = std::atoi(arguments[++i]);
        else if (argument.starts_with("--"))
            throw std::runtime_error("There is no option " + std::string(argument) + ".");
        else
            options.paths.emplace_back(argument);
    }
    if (options.paths.empty())
        throw std::runtime_error("Which library?");
    if (options.blockSize < 1 || options.blockSize > 1 << 24)
        throw std::runtime_error("A block has between 1 and 16777216 samples.");
    return options;
}

std::string DescribeBuses(const std::vector<ZyHostedPlugin::Bus>& buses)
{
    std::string text;
    for (const auto& bus : buses)
        text += (text.empty() ? "" : ", ") + bus.name + " (" + std::to_string(bus.channelCount) + ")";
    return text.empty() ? "none" : text;
}

void Describe(ZyHostedPlugin& plugin, bool listParameters)
{
    std::printf("Name        %s\n", plugin.GetName().c_str());
    std::printf("Maker       %s\n", plugin.GetMaker().c_str());
    std::printf("Inputs      %s\n", DescribeBuses(plugin.GetBuses(true)).c_str());
    std::printf("Outputs     %s\n", DescribeBuses(plugin.GetBuses(false)).c_str());
    std::printf("Latency     %d samples\n", plugin.GetLatency());
    std::printf("State       %zu bytes\n", plugin.GetState().size());
    std::printf("Parameters  %d\n", plugin.GetParameterCount());
    for (int i = 0; listParameters && i < plugin.GetParameterCount(); ++i)
        std::printf("  %4d  %-48s %5.3f  %s\n", i, plugin.GetParameterName(i).c_str(), plugin.GetParameter(i),
                    plugin.GetParameterText(i).c_str());
}

/// Counts the samples of an output that differ from an input heard some samples earlier.
class ZyDelayComparison
{
public:
    explicit ZyDelayComparison(int delay) : m_waiting(std::size_t(delay), 0.0f) {}

    void Compare(const float* input, const float* output, int samples)
    {
        for (int i = 0; i < samples; ++i)
        {
            m_waiting.push_back(input[i]);
            m_differences += m_waiting.front() != output[i];
            m_waiting.pop_front();
        }
    }
    long GetDifferences() const { return m_differences; }

private:
    std::deque<float> m_waiting;
    long m_differences = 0;
};

struct Report
{
    long samples = 0;
    long differences = 0;
    double seconds = 0;
};

/// Plays the first two channels of a track to its end.
Report Play(ZyHostedPlugin& plugin, ZyTrackSource& track, int blockSize)
{
    const auto channelCount = std::size_t(track.GetChannelCount());
    std::vector<std::vector<float>> buffers(channelCount * 2, std::vector<float>(std::size_t(blockSize)));
    std::vector<float*> inputs, outputs;
    for (std::size_t channel = 0; channel < channelCount; ++channel)
    {
        inputs.push_back(buffers[channel].data());
        outputs.push_back(buffers[channelCount + channel].data());
    }
    plugin.Start(track.GetSampleRate(), blockSize);
    const std::size_t heard = std::min<std::size_t>(channelCount, 2);
    std::vector<ZyDelayComparison> comparisons(heard, ZyDelayComparison(plugin.GetLatency()));

    Report report;
    while (const int count = track.Read(inputs.data(), blockSize))
    {
        const auto start = std::chrono::steady_clock::now();
        plugin.Process(std::span(inputs).first(heard), std::span(outputs).first(heard), count);
        report.seconds += std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
        report.samples += count;
        for (std::size_t channel = 0; channel < heard; ++channel)
            comparisons[channel].Compare(inputs[channel], outputs[channel], count);
    }
    plugin.Stop();
    for (const auto& comparison : comparisons)
        report.differences += comparison.GetDifferences();
    return report;
}

/// All tracks at once, each on a thread of its own, as in a mix. Returns whether every output equals its input.
bool PlayAll(const std::vector<std::unique_ptr<ZyTrackSource>>& tracks,
             const std::vector<std::unique_ptr<ZyHostedPlugin>>& plugins, int blockSize)
{
    std::vector<Report> reports(tracks.size());
    {
        std::vector<std::jthread> threads;
        for (std::size_t i = 0; i < tracks.size(); ++i)
            threads.emplace_back([&, i] { reports[i] = Play(*plugins[i], *tracks[i], blockSize); });
    }
    bool equal = true;
    for (std::size_t i = 0; i < tracks.size(); ++i)
    {
        const Report& report = reports[i];
        const double length = double(report.samples) / tracks[i]->GetSampleRate();
        std::printf("%-32s %7.1f s, %.0f times real time, %s\n", tracks[i]->GetName().c_str(), length,
                    length / std::max(report.seconds, 1e-9),
                    report.differences ? (std::to_string(report.differences) + " samples differ").c_str()
                                       : "output equals input");
        equal = equal && !report.differences;
    }
    return equal;
}
} // namespace

int main(int count, char** arguments)
{
    try
    {
        const Options options = ReadOptions(count, arguments);
        const ZyPluginLibrary library(options.paths.front());
        const auto makePlugin = options.useVst2 ? MakeVst2Plugin : MakeVst3Plugin;
        Describe(*makePlugin(library), options.listParameters);

        auto tracks = options.playExample ? MakeExampleTracks() : std::vector<std::unique_ptr<ZyTrackSource>>();
        for (std::size_t i = 1; i < options.paths.size(); ++i)
            tracks.push_back(OpenAudioFile(options.paths[i]));
        const std::size_t instances = std::max<std::size_t>(tracks.size(), options.showEditors);
        std::vector<std::unique_ptr<ZyHostedPlugin>> plugins(instances);
        std::ranges::generate(plugins, [&] { return makePlugin(library); });
        std::jthread player;
        bool equal = true;
        const auto play = [&] { equal = PlayAll(tracks, plugins, options.blockSize); };
        if (options.showEditors)
        {
            player = std::jthread(play);
            std::printf("Longest pause between two rounds of the host: %lld ms\n",
                        static_cast<long long>(ShowEditors(plugins).count()));
            player.join();
        }
        else
            play();
        return equal ? 0 : 1;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n%s", error.what(), usage);
        return 2;
    }
}
