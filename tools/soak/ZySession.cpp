/*
 * Plays plugin instances on four audio threads while the calling thread does the rest of a host's
 * work, such as idling, replacing instances, loading states and opening editors. That work is done
 * in the rounds of Run, which also make random disturbances between Stir and Rest. States saved on
 * the way go into the pool m_states and from there into other tracks, while m_firstStates stays as
 * the constructor filled it, for Rest to go back to. Finish comes last, since it ends the playing
 * before it adds up the tallies.
 */
#include "soak/ZySession.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;

ZySession::ZySession(const ZyPluginLibrary& library, std::vector<Format> formats, int trackCount, unsigned seed,
                     std::function<void()> onRound)
    : m_library(library),
      m_formats(std::move(formats)),
      m_onRound(std::move(onRound)),
      m_random(seed),
      m_tracks(static_cast<std::size_t>(trackCount))
{
    for (ZyPlayedTrack& track : m_tracks)
    {
        Replace(track);
        m_firstStates.push_back(track.GetPlugin().GetState());
    }
    m_states = m_firstStates;
    // Started last, when the tracks have their plugins. m_audioThreads is also the last member, so
    // its threads are joined before the tracks and tallies they use are destroyed. The main thread
    // draws from seed, these from seed + 1 to seed + 4.
    for (std::size_t thread = 0; thread < audioThreadCount; ++thread)
        m_audioThreads.emplace_back([this, thread, seed](const std::stop_token& stop) {
            PlayTracks(thread, seed + static_cast<unsigned>(thread) + 1, stop);
        });
}

/// In real time where the machine can.
void ZySession::PlayTracks(std::size_t thread, unsigned seed, const std::stop_token& stop)
{
    ZyRandom random(seed);
    for (auto due = Clock::now(); !stop.stop_requested(); std::this_thread::sleep_until(due))
    {
        const int samples = random.Between(1, ZyPlayedTrack::largestBlock);
        // With 40 tracks, thread 1 plays tracks 1, 5, 9 and so on to 37.
        for (std::size_t track = thread; track < m_tracks.size(); track += audioThreadCount)
            m_tracks[track].Play(samples, random, m_tallies[thread]);
        // A block of 480 samples moves the due time on by 10 ms, whatever rate a track was
        // restarted at. A late thread doesn't catch up, but still sleeps about 1 ms.
        due = std::max(due + samples * 1'000'000us / 48000, Clock::now() + 1ms);
    }
}

void ZySession::Run(std::chrono::milliseconds time)
{
    for (const auto end = Clock::now() + time; Clock::now() < end; std::this_thread::sleep_for(10ms))
    {
        m_onRound();
        for (ZyPlayedTrack& track : m_tracks)
            track.Idle();
        if (m_isStirred)
            Disturb();
    }
}

void ZySession::AwaitGuiThread()
{
    const auto shown = GetShownTracks();
    if (shown.empty())
        return;
    shown.front()->GetPlugin().GetEditorSize();
    for (ZyPlayedTrack& track : m_tracks)
        track.Settle();
}

void ZySession::Stir()
{
    m_isStirred = true;
    KeepEditorsOpen();
}

/// The veterans come first: their states bring back the settings that all share, before new instances take them over.
void ZySession::Rest()
{
    m_isStirred = false;
    for (std::size_t i = 0; i < m_tracks.size(); ++i)
    {
        // This loop doesn't go through Run, so it has to give the sign of life itself.
        m_onRound();
        IsVeteran(m_tracks[i]) ? m_tracks[i].CloseEditor() : Replace(m_tracks[i]);
        m_tracks[i].LoadState(m_firstStates[i]);
    }
    for (ZyPlayedTrack& track : m_tracks)
        track.Restart(48000);
}

void ZySession::ShowFreshEditor()
{
    m_tracks[0].CloseEditor();
    Replace(m_tracks[0]);
    m_tracks[0].OpenEditor(editorTitle);
    ++m_editorsOpened;
}

void ZySession::Finish()
{
    // Asks each thread to stop and joins it, so that nobody writes the tallies while they are
    // read.
    m_audioThreads.clear();
    long right = 0, wrong = 0;
    for (const ZyPlayedTrack::Tally& tally : m_tallies)
    {
        right += tally.right;
        wrong += tally.wrong;
    }
    std::printf("%zu instances made, %zu states loaded, %zu editors opened.\n%ld stereo samples compared, %ld wrong.\n",
                m_instancesMade, m_statesLoaded, m_editorsOpened, right + wrong, wrong);
    // Nothing compared counts as a failure too.
    if (wrong > 0 || right == 0)
        throw std::runtime_error("The audio did not pass unchanged.");
}

void ZySession::Replace(ZyPlayedTrack& track)
{
    // The counter runs across the tracks: with two formats, tracks 0 and 1 first get one of each,
    // and later a track may change its format.
    track.SetPlugin(m_formats[m_instancesMade++ % m_formats.size()](m_library));
}

std::vector<ZyPlayedTrack*> ZySession::GetShownTracks()
{
    std::vector<ZyPlayedTrack*> shown;
    for (ZyPlayedTrack& track : m_tracks)
        if (track.GetWindow())
            shown.push_back(&track);
    return shown;
}

void ZySession::KeepEditorsOpen()
{
    // Needs at least three tracks, or it would never end.
    while (GetShownTracks().size() < editorCount)
    {
        const int choices =
            static_cast<int>(m_random.OneIn(2) ? m_formats.size() : m_tracks.size()); // The veterans, often.
        ZyPlayedTrack& track = m_tracks[static_cast<std::size_t>(m_random.Below(choices))];
        if (track.GetWindow())
            continue;
        track.OpenEditor(editorTitle);
        ++m_editorsOpened;
    }
}

/// Tracks by the clock, so that a slow build gets as much of it; editors at the pace of the user, who needs them.
void ZySession::Disturb()
{
    const auto now = Clock::now();
    // At most the last second is made up for, in 25 steps of 40 ms.
    for (m_nextDisturbance = std::max(m_nextDisturbance, now - 1s); m_nextDisturbance < now; m_nextDisturbance += 40ms)
        DisturbTrack(m_random.Pick(m_tracks));
    if (const auto shown = GetShownTracks(); m_random.OneIn(100))
        DisturbEditor(*m_random.Pick(shown));
    KeepEditorsOpen();
}

void ZySession::DisturbTrack(ZyPlayedTrack& track)
{
    static constexpr double sampleRates[]{22050, 44100, 48000, 96000, 192000};
    ZyHostedPlugin& plugin = track.GetPlugin();
    const int choice = m_random.Below(20);
    // Of 20 draws, 0 replaces, 1 restarts, 2 and 3 load, 4 and 5 save, and the other 14 go for a
    // parameter. Where a 0 may not replace, for a veteran or an open editor, it restarts.
    if (choice < 1 && !IsVeteran(track) && !track.GetWindow())
        Replace(track);
    else if (choice < 2)
        track.Restart(m_random.Pick(sampleRates));
    else if (choice < 4)
    {
        track.LoadState(m_random.Pick(m_states));
        ++m_statesLoaded;
    }
    else if (choice < 6)
        m_random.Pick(m_states) = plugin.GetState();
    // The bypass is left to the user and to states: the comparison must know when it changes.
    else if (const int index = m_random.Below(plugin.GetParameterCount()); plugin.GetParameterName(index) != "Bypass")
        plugin.SetParameter(index, m_random.Below(101) / 100.0);
}

/// Whatever dialog the user has open there just now.
void ZySession::DisturbEditor(ZyPlayedTrack& track)
{
    const int choice = m_random.Below(12);
    if (choice < 1 && !IsVeteran(track))
        Replace(track);
    else if (choice < 2)
        track.CloseEditor();
    else if (choice < 4)
    {
        // Not null, since the track comes from GetShownTracks.
        ZyHostWindow& window = *track.GetWindow();
        window.SetSize({m_random.Between(600, 1300), m_random.Between(300, 800)});
        if (window.onSize)
            window.onSize(window.GetSize());
    }
    else if (choice < 8)
        m_random.Pick(m_states) = track.GetPlugin().GetState();
    else
        DisturbTrack(track);
}
