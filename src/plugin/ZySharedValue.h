#pragma once

#include <array>
#include <atomic>
#include <chrono>
#include <optional>

/// One parameter between the user and the host, who both set it: decides whose value holds.
///
/// Many hosts bring back each edit that they are told: late, rounded, some again and again, and not those that another
/// one has followed at once. What comes back after the user has gone on is no value of the host's own. Others bring
/// nothing back, but soon set an older value again when the user undoes an edit. So for a moment after each change, the
/// values that the host was told shortly before are doubted, and count only if the host stays with them.
///
/// Any thread, the audio thread too, but Tell from one at a time.
class ZySharedValue
{
public:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::milliseconds doubt{300}; ///< How long it lasts.

    /// When something happens. While the host renders, there is nobody whose hand could be meant: its word holds.
    struct Moment
    {
        bool isRendering = false;
        Clock::time_point time = Clock::now();
    };

    // What the plug-in does. It outdates what the host has said before.
    /// The user has moved the parameter, or chosen a preset: the host's word waits until it has heard of that, for a
    /// moment at most.
    void Edit(Moment moment);
    /// The song itself has stepped to a preset: what else it automates counts at once.
    void Step(Moment moment);
    void Load(); ///< The host itself has loaded all settings.

    /// While the user holds the parameter, the host's word waits: a drag would begin anew from each older value.
    void SetHeld(bool isHeld) { m_isHeld = isHeld; }

    /// The host is about to hear the value, and may give it back at once. False where it has set one of its own since
    /// the change, and needs to hear no other.
    bool Tell(double value, Moment moment);
    /// The host has heard it: from now on its word counts again.
    void FinishTelling();

    /// The host has set a value.
    void Hear(double value, Moment moment);
    /// The value that holds: the plug-in's own one, or the host's last word, which the plug-in has to follow then.
    double Choose(double own, Moment moment);
    /// Whether the host's last word may still come to hold, though nothing else happens: ask again after the doubt.
    bool IsInDoubt() const { return !m_isHeld && m_word != none; }

private:
    static constexpr double none = -1;

    /// What the host has yet to hear.
    enum class News
    {
        None,
        Edit,
        EditOnItsWay, ///< Between Tell and FinishTelling.
        Step,
        Outdated, ///< By the host's own value.
    };

    void Change(News news, Moment moment);
    bool IsDoubtful(double value, Moment moment) const;
    bool IsOutdated(double value) const;

    std::atomic<bool> m_isHeld = false;
    std::atomic<News> m_news = News::None;
    std::atomic<double> m_word = none;   ///< The host's last one, unless the plug-in has followed it or gone on.
    std::atomic<double> m_agreed = none; ///< What the host was told last, or has said and the plug-in has followed.
    std::atomic<Clock::time_point> m_changeTime = Clock::time_point();
    std::atomic<Clock::time_point> m_toldTime = Clock::time_point();
    std::array<std::atomic<double>, 16> m_told{}; ///< A ring.
    std::atomic<unsigned> m_toldCount = 0;
    std::atomic<unsigned> m_firstTold = 0; ///< The oldest one that the host may still bring back.
};
