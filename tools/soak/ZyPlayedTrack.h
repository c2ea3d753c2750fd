#pragma once

#include "host/ZyHostedPlugin.h"
#include "soak/ZyRandom.h"

#include <atomic>
#include <mutex>

/// A track of the host with one instance, whose output is compared with its input.
///
/// Play belongs to an audio thread, all else to the main thread.
class ZyPlayedTrack
{
public:
    static constexpr int largestBlock = 1024;

    /// Samples that came out as they should, and those that didn't.
    struct Tally
    {
        long right = 0, wrong = 0;
    };

    ~ZyPlayedTrack();

    /// Plays a block, sometimes with a MIDI message.
    void Play(int samples, ZyRandom& random, Tally& tally);

    /// The former instance goes as it is, also with its editor open.
    void SetPlugin(std::unique_ptr<ZyHostedPlugin> plugin);
    ZyHostedPlugin& GetPlugin() { return *m_plugin; }
    void Restart(double sampleRate);
    void LoadState(std::span<const std::uint8_t> state);

    void OpenEditor(const std::string& title);
    void CloseEditor();
    ZyHostWindow* GetWindow() { return m_window.get(); }
    void Idle();

    /// Call it when the GUI thread has caught up: an editor that is closed changes nothing any more.
    void Settle();

private:
    /// The channel mode "L+R-" turns the right channel over; all others leave 24-bit audio as it is.
    enum class Polarity
    {
        Kept,
        Inverted,
        Changing, ///< By a state that loads, or by the user at any time.
    };
    struct Expectation
    {
        Polarity polarity;
        unsigned number;
    };

    void Expect(Polarity polarity);
    Polarity ReadPolarity();

    std::mutex m_playing; ///< Held during a block.
    std::unique_ptr<ZyHostWindow> m_window;
    std::unique_ptr<ZyHostedPlugin> m_plugin;
    std::atomic<Expectation> m_expected;
    std::size_t m_position = 0;
};
