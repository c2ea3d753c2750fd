#include "mix/ZyMixTable.h"

#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyMeasuredTrack.h"
#include "dsp/ZyNoteName.h"
#include "mix/ZyPartials.h"
#include "mix/ZyStatusLine.h"

#include <array>
#include <chrono>
#include <cstdio>
#include <unistd.h>

namespace
{
using Row = std::array<std::string, 5>;

constexpr int blockSize = 4096;
constexpr int lowestRate = 8000; ///< Below it, the weighting of loudness doesn't fit under half the rate.
constexpr double momentarySeconds = 0.4, shortTermSeconds = 3;

std::string Format(const char* pattern, double value)
{
    std::array<char, 128> text;
    std::snprintf(text.data(), text.size(), pattern, value);
    return text.data();
}

/// A line on a terminal that says how far the work has come, once that takes a while.
class Progress
{
public:
    explicit Progress(const ZyTrackSource& source) : m_source(source) {}

    void Show(std::uint64_t samples)
    {
        if (Clock::now() < m_next)
            return;
        m_next = Clock::now() + interval;
        const auto done = static_cast<double>(samples);
        const std::string text = m_source.GetLength()
                                     ? Format("%.0f %%", 100 * done / static_cast<double>(*m_source.GetLength()))
                                     : Format("%.0f s", done / m_source.GetSampleRate());
        m_line.Show(text + " of " + m_source.GetName());
    }

private:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::milliseconds interval{300};

    const ZyTrackSource& m_source;
    const ZyStatusLine m_line;
    Clock::time_point m_next = Clock::now() + interval;
};

/// One track, measured from its start to its end.
class Measurement
{
public:
    explicit Measurement(ZyTrackSource& source) : m_source(source)
    {
        m_track.Configure({.averageTime = 0, .superResolution = true});
        m_track.Initialize(source.GetSampleRate(), source.GetChannelCount());
        ReadAll();
    }

    Row GetRow() const
    {
        return {m_source.GetName(), FormatLoudness(m_moving.GetHighest().momentary, momentarySeconds),
                FormatLoudness(m_moving.GetHighest().shortTerm, shortTermSeconds), FormatIntegratedLoudness(),
                FormatPartials()};
    }

    std::vector<std::string> GetWhatWasLeftOut() const
    {
        std::vector<std::string> remarks;
        if (const auto length = m_source.GetLength(); length && m_samples < *length)
            remarks.push_back(
                Format("is cut off: only %.1f s", GetSeconds()) +
                Format(" of its %.1f s are there", static_cast<double>(*length) / m_source.GetSampleRate()));
        if (m_source.GetSampleRate() < lowestRate)
            remarks.push_back(Format("has no loudness: that needs a sample rate of at least %.0f Hz", lowestRate));
        else if (m_source.GetChannelCount() > ZyLoudnessMeter::maximumChannels)
            remarks.push_back(Format("has %.0f channels:", m_source.GetChannelCount()) +
                              Format(" only the first %.0f count for its loudness", ZyLoudnessMeter::maximumChannels));
        return remarks;
    }

private:
    void ReadAll()
    {
        std::vector<float> samples(blockSize * static_cast<std::size_t>(m_source.GetChannelCount()));
        std::vector<float*> channels;
        for (std::size_t first = 0; first < samples.size(); first += blockSize)
            channels.push_back(&samples[first]);

        ZySpectrumRecorder& spectra = m_track.GetRecorder();
        const auto following = spectra.Follow([this](const ZySpectrumLevels& levels) { m_partials.Add(levels); });
        Progress progress(m_source);
        while (const auto count = static_cast<std::size_t>(m_source.Read(channels.data(), blockSize)))
        {
            m_track.Process(channels, count);
            m_integrated.Update(m_track.GetLoudness());
            spectra.Deliver();
            progress.Show(m_samples += count);
        }
    }

    double GetSeconds() const { return static_cast<double>(m_samples) / m_source.GetSampleRate(); }
    static bool IsSilence(double power) { return ZyLoudness::ToLUFS(power) <= -100; }

    std::string FormatLoudness(double power, double leastSeconds) const
    {
        if (m_source.GetSampleRate() < lowestRate)
            return "-";
        if (GetSeconds() < leastSeconds)
            return "too short";
        return IsSilence(power) ? "silence" : Format("%.1f", ZyLoudness::ToLUFS(power));
    }

    /// What is fainter than the gate has no integrated loudness, but need not be silent.
    std::string FormatIntegratedLoudness() const
    {
        const std::string text = FormatLoudness(m_integrated.GetPower(), momentarySeconds);
        return text == "silence" && !IsSilence(m_moving.GetHighest().momentary) ? "below -70" : text;
    }

    std::string FormatPartials() const
    {
        if (m_samples < ZySpectrum::blockSize)
            return "too short";
        std::string text;
        for (const double frequency : m_partials.FindStrongest(3))
            text += (text.empty() ? "" : ", ") + Format("%.1f Hz ", frequency) + ZyFormatNoteName(frequency).ToUTF8();
        return text;
    }

    ZyTrackSource& m_source;
    std::uint64_t m_samples = 0;
    ZyMeasuredTrack m_track;
    const ZyMovingLoudness& m_moving = m_track.GetLoudness().moving;
    ZyIntegratedLoudness m_integrated{ZyIntegratedLoudness::Span::Everything};
    ZyPartials m_partials;
};

/// In columns for people, with tabs for programs.
void Print(const Row& row)
{
    static const bool isForPeople = isatty(STDOUT_FILENO);
    std::printf(isForPeople ? "%-28s %13s %14s %10s  %s\n" : "%s\t%s\t%s\t%s\t%s\n", row[0].c_str(), row[1].c_str(),
                row[2].c_str(), row[3].c_str(), row[4].c_str());
    std::fflush(stdout);
}
} // namespace

void PrintMixTable(const std::vector<std::unique_ptr<ZyTrackSource>>& tracks)
{
    Print({"Track (LUFS)", "Max momentary", "Max short-term", "Integrated", "Strongest frequencies"});
    for (const auto& track : tracks)
    {
        const Measurement measurement(*track);
        Print(measurement.GetRow());
        for (const std::string& remark : measurement.GetWhatWasLeftOut())
            std::fprintf(stderr, "%s %s.\n", track->GetName().c_str(), remark.c_str());
    }
}
