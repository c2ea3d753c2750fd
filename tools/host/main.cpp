// Loads a plug-in as a host does, says what a host sees of it, and plays audio files through one instance each.

#include "audio/ZySong.h"
#include "host/ZyHostedPlugin.h"
#include "host/ZyShowEditors.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <clocale>
#include <cstdio>
#include <cstdlib>
#include <deque>
#include <exception>
#include <stdexcept>
#include <string_view>
#include <thread>
#include <utility>

namespace
{
constexpr const char* usage =
    "usage: host [--vst2] [--block SAMPLES] [--set NAME=VALUE]... [--parameters] [--example] [--editor] "
    "[--sidechain FILE] LIBRARY [FILE...]\n"
    "  --vst2        uses the VST 2.4 interface in place of VST 3\n"
    "  --block       plays in blocks of that many samples (512)\n"
    "  --set         gives a parameter of every instance a value from 0 to 1\n"
    "  --parameters  lists every parameter with its value\n"
    "  --example     plays a few generated tracks\n"
    "  --editor      plays in a loop and in real time, and shows the editor of each instance until its window is "
    "closed\n"
    "  --sidechain   plays that file in a loop at the first side-chain of every instance\n"
    "LIBRARY is a VST 3 bundle or a library file. A mono file plays on a mono track.\n";

struct Setting
{
    std::string parameter;
    double value;
};

struct Options
{
    bool useVst2 = false;
    bool listParameters = false;
    bool playExample = false;
    bool showEditors = false;
    int blockSize = 512;
    std::vector<Setting> settings;
    std::filesystem::path sideChain;          ///< May be empty.
    std::vector<std::filesystem::path> paths; ///< The library, then the audio files.
};

/// Names may hold a "=" themselves.
Setting ReadSetting(const std::string& text)
{
    const std::size_t equals = text.rfind('=');
    double value = -1;
    const char* const end = text.data() + text.size();
    if (equals == std::string::npos || std::from_chars(text.data() + equals + 1, end, value).ptr != end ||
        !(value >= 0 && value <= 1))
        throw std::runtime_error("\"" + text + "\" is not NAME=VALUE with a value from 0 to 1.");
    return {text.substr(0, equals), value};
}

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
        else if (argument == "--set" && i + 1 < count)
            options.settings.push_back(ReadSetting(arguments[++i]));
        else if (argument == "--sidechain" && i + 1 < count)
            options.sideChain = arguments[++i];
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

void Set(ZyHostedPlugin& plugin, const Setting& setting)
{
    for (int i = 0; i < plugin.GetParameterCount(); ++i)
        if (plugin.GetParameterName(i) == setting.parameter)
            return plugin.SetParameter(i, setting.value);
    throw std::runtime_error("There is no parameter \"" + setting.parameter + "\": --parameters lists them.");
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
    explicit ZyDelayComparison(int delay) : m_waiting(static_cast<std::size_t>(delay), 0.0f) {}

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

/// What instances play without a file.
class ZySilentTrack final : public ZyTrackSource
{
public:
    ZySilentTrack()
    {
        m_name = "Silence";
        m_sampleRate = 48000;
        m_channelCount = 2;
    }
    int Read(float* const* channels, int samples) override
    {
        for (int channel = 0; channel < m_channelCount; ++channel)
            std::fill_n(channels[channel], samples, 0.0f);
        return samples;
    }
    void Rewind() override {}
};

/// What an instance hears at its first side-chain: a file that begins again when it has ended.
class ZySideChain
{
public:
    /// Without a file it does nothing.
    ZySideChain(const std::filesystem::path& path, const ZyTrackSource& track, int largestBlock)
    {
        if (path.empty())
            return;
        m_file = OpenAudioFile(path);
        if (m_file->GetSampleRate() != track.GetSampleRate())
            throw std::runtime_error(m_file->GetName() + " has another sample rate than " + track.GetName() + ".");
        m_samples.resize(static_cast<std::size_t>(m_file->GetChannelCount() * largestBlock));
        for (int channel = 0; channel < m_file->GetChannelCount(); ++channel)
            m_channels.push_back(m_samples.data() + channel * largestBlock);
    }

    /// A mono file fills both channels.
    std::vector<float*> GetChannels() const
    {
        return m_channels.size() == 1 ? std::vector<float*>(2, m_channels[0]) : m_channels;
    }

    void Read(int samples)
    {
        bool isRewound = false;
        for (std::vector<float*> places = m_channels; m_file && samples > 0;)
        {
            const int count = m_file->Read(places.data(), samples);
            if (count == 0 && std::exchange(isRewound, true))
                return; // An empty file.
            if (count > 0)
                isRewound = false;
            else
                m_file->Rewind();
            samples -= count;
            for (float*& place : places)
                place += count;
        }
    }

private:
    std::unique_ptr<ZyTrackSource> m_file;
    std::vector<float> m_samples;
    std::vector<float*> m_channels;
};

/// As wide as the track. A plug-in that knows no mono gets the same on both channels.
void Start(ZyHostedPlugin& plugin, const ZyTrackSource& track, const ZySideChain& sideChain, int largestBlock)
{
    plugin.ConnectSideChain(sideChain.GetChannels());
    if (track.GetChannelCount() == 1)
        plugin.SetChannelCounts(1, 1);
    plugin.Start(track.GetSampleRate(), largestBlock);
}

/// Plays the first two channels of a track to its end.
Report Play(ZyHostedPlugin& plugin, ZyTrackSource& track, ZySideChain& sideChain, int blockSize)
{
    const auto channelCount = static_cast<std::size_t>(track.GetChannelCount());
    std::vector<std::vector<float>> buffers(channelCount * 2, std::vector<float>(static_cast<std::size_t>(blockSize)));
    std::vector<float*> inputs, outputs;
    for (std::size_t channel = 0; channel < channelCount; ++channel)
    {
        inputs.push_back(buffers[channel].data());
        outputs.push_back(buffers[channelCount + channel].data());
    }
    Start(plugin, track, sideChain, blockSize);
    const std::size_t heard = std::min<std::size_t>(channelCount, 2);
    const std::array<float*, 2> channels{inputs[0], inputs[heard - 1]};
    std::vector<ZyDelayComparison> comparisons(heard, ZyDelayComparison(plugin.GetLatency()));

    Report report;
    while (const int count = track.Read(inputs.data(), blockSize))
    {
        sideChain.Read(count);
        const auto start = std::chrono::steady_clock::now();
        plugin.Process(channels, std::span(outputs).first(heard), count);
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
             const std::vector<std::unique_ptr<ZyHostedPlugin>>& plugins, std::vector<ZySideChain>& sideChains,
             int blockSize)
{
    std::vector<Report> reports(tracks.size());
    {
        std::vector<std::jthread> threads;
        for (std::size_t i = 0; i < tracks.size(); ++i)
            threads.emplace_back([&, i] { reports[i] = Play(*plugins[i], *tracks[i], sideChains[i], blockSize); });
    }
    bool equal = true;
    for (std::size_t i = 0; i < tracks.size(); ++i)
    {
        const Report& report = reports[i];
        const double length = static_cast<double>(report.samples) / tracks[i]->GetSampleRate();
        std::printf("%-32s %7.1f s, %.0f times real time, %s\n", tracks[i]->GetName().c_str(), length,
                    length / std::max(report.seconds, 1e-9),
                    report.differences ? (std::to_string(report.differences) + " samples differ").c_str()
                                       : "output equals input");
        equal = equal && !report.differences;
    }
    return equal;
}

/// Nobody hears what the instances make of it, but their editors show it.
void ShowAll(const std::vector<std::unique_ptr<ZyTrackSource>>& tracks,
             const std::vector<std::unique_ptr<ZyHostedPlugin>>& plugins, std::vector<ZySideChain>& sideChains)
{
    for (std::size_t i = 0; i < tracks.size(); ++i)
        Start(*plugins[i], *tracks[i], sideChains[i], ZySong::GetLargestBlock(*tracks[i]));
    ZySong song(tracks);
    {
        const std::jthread player([&](const std::stop_token& stop) {
            song.PlayInRealTime(stop, [&](std::size_t track, const ZySong::Stereo& channels, int samples) {
                sideChains[track].Read(samples);
                plugins[track]->Process(channels, {}, samples);
            });
        });
        std::printf("Longest pause between two rounds of the host: %lld ms\n",
                    static_cast<long long>(ShowEditors(plugins).count()));
    }
    for (const auto& plugin : plugins)
        plugin->Stop();
}
} // namespace

int main(int count, char** arguments)
{
    std::setlocale(LC_CTYPE, "");    // So that plug-ins may use all letters.
    const char* explanation = usage; // Only of wrong arguments.
    try
    {
        const Options options = ReadOptions(count, arguments);
        explanation = "";
        const ZyPluginLibrary library(options.paths.front());
        library.PrintErrors();
        const auto makePlugin = options.useVst2 ? MakeVst2Plugin : MakeVst3Plugin;
        const auto makeInstance = [&] {
            auto plugin = makePlugin(library);
            for (const Setting& setting : options.settings)
                Set(*plugin, setting);
            return plugin;
        };
        Describe(*makeInstance(), options.listParameters);

        auto tracks = options.playExample ? MakeExampleTracks() : std::vector<std::unique_ptr<ZyTrackSource>>();
        for (std::size_t i = 1; i < options.paths.size(); ++i)
            tracks.push_back(OpenAudioFile(options.paths[i]));
        if (options.showEditors && tracks.empty())
            tracks.push_back(std::make_unique<ZySilentTrack>());
        std::vector<std::unique_ptr<ZyHostedPlugin>> plugins(tracks.size());
        std::ranges::generate(plugins, makeInstance);
        std::vector<ZySideChain> sideChains;
        for (const auto& track : tracks)
            sideChains.emplace_back(options.sideChain, *track,
                                    std::max(options.blockSize, ZySong::GetLargestBlock(*track)));
        if (!options.showEditors)
            return PlayAll(tracks, plugins, sideChains, options.blockSize) ? 0 : 1;
        ShowAll(tracks, plugins, sideChains);
        return 0;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n%s", error.what(), explanation);
        return 2;
    }
}
