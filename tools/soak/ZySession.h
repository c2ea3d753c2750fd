#pragma once

#include "soak/ZyPlayedTrack.h"

#include <chrono>
#include <thread>

/// A host whose tracks play on several audio threads for as long as it lives.
class ZySession
{
public:
    using Format = std::unique_ptr<ZyHostedPlugin> (*)(const ZyPluginLibrary&);
    static constexpr const char* editorTitle = "Editor";

    /// The formats take turns. `onRound` hears that the main thread is alive.
    ZySession(const ZyPluginLibrary& library, std::vector<Format> formats, int trackCount, unsigned seed,
              std::function<void()> onRound);

    /// Does the main thread's work.
    void Run(std::chrono::milliseconds time);
    /// Until it has done what came before, so that input doesn't pile up.
    void AwaitGuiThread();

    /// From now on, Run keeps three editors open and does at random what hosts do.
    void Stir();
    /// Ends that, and makes the session as new, but for one instance of each format: these show what piles up in one.
    void Rest();

    /// Gives the first track a new instance and opens its editor.
    void ShowFreshEditor();

    /// Ends the playing. Tells what was done, and throws std::runtime_error when the audio was changed.
    void Finish();

private:
    void PlayTracks(std::size_t thread, unsigned seed, const std::stop_token& stop);
    void Replace(ZyPlayedTrack& track);
    std::vector<ZyPlayedTrack*> GetShownTracks();
    void KeepEditorsOpen();
    void Disturb();
    void DisturbTrack(ZyPlayedTrack& track);
    void DisturbEditor(ZyPlayedTrack& track);
    bool IsVeteran(const ZyPlayedTrack& track) const { return &track < &m_tracks[m_formats.size()]; }

    static constexpr std::size_t audioThreadCount = 4, editorCount = 3;

    const ZyPluginLibrary& m_library;
    const std::vector<Format> m_formats;
    const std::function<void()> m_onRound;
    ZyRandom m_random;
    bool m_isStirred = false;
    std::chrono::steady_clock::time_point m_nextDisturbance;
    std::size_t m_instancesMade = 0, m_statesLoaded = 0, m_editorsOpened = 0;
    std::vector<std::vector<std::uint8_t>> m_firstStates, m_states;
    std::vector<ZyPlayedTrack> m_tracks;
    std::vector<ZyPlayedTrack::Tally> m_tallies{audioThreadCount};
    std::vector<std::jthread> m_audioThreads;
};
