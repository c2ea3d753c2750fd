#include "audio/ZySong.h"

#include <algorithm>
#include <cstdio>
#include <exception>
#include <thread>

namespace
{
std::int64_t CountSamples(const ZyTrackSource& track, std::int64_t steps)
{
    return track.GetSampleRate() * steps * ZySong::step.count() / 1000;
}
} // namespace

ZySong::ZySong(std::span<const std::unique_ptr<ZyTrackSource>> tracks) : m_tracks(tracks) { Rewind(); }

int ZySong::GetLargestBlock(const ZyTrackSource& track) { return static_cast<int>(CountSamples(track, 1)) + 1; }

void ZySong::Rewind()
{
    m_playedSteps = 0;
    for (const auto& track : m_tracks)
        track->Rewind();
}

void ZySong::PlayStep(const Listener& listener)
{
    bool goesOn = false;
    for (std::size_t index = 0; index < m_tracks.size(); ++index)
        goesOn |= PlayStep(index, listener);
    ++m_playedSteps;
    if (!goesOn)
        Rewind();
}

void ZySong::PlayInRealTime(const std::stop_token& stop, const Listener& listener) noexcept
try
{
    using Clock = std::chrono::steady_clock;
    for (Clock::time_point next = Clock::now(); !stop.stop_requested(); std::this_thread::sleep_until(next))
    {
        PlayStep(listener);
        next = std::max(next + step, Clock::now() - std::chrono::seconds(1)); // No race after a suspension.
    }
}
catch (const std::exception& error)
{
    std::fprintf(stderr, "Playing has stopped: %s\n", error.what());
}

bool ZySong::PlayStep(std::size_t index, const Listener& listener)
{
    ZyTrackSource& track = *m_tracks[index];
    const auto count = static_cast<int>(CountSamples(track, m_playedSteps + 1) - CountSamples(track, m_playedSteps));
    m_samples.assign(static_cast<std::size_t>(count * track.GetChannelCount()), 0); // Silence after its end.
    std::vector<float*> channels;
    for (int channel = 0; channel < track.GetChannelCount(); ++channel)
        channels.push_back(m_samples.data() + channel * count);
    const bool goesOn = track.Read(channels.data(), count) == count;
    listener(index, {channels[0], channels[channels.size() > 1 ? 1 : 0]}, count);
    return goesOn;
}
