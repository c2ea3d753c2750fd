#pragma once

#include <array>
#include <atomic>
#include <chrono>

/// One parameter between the user and the host, who both set it: decides whose value holds.
///
/// The newest one should, but what a host sets may be older than it seems:
/// - A host that plays a curve sets the curve's values until it has heard of the edit that ends it.
/// - Many bring back each edit that they are told: late, rounded, some again and again, and not those that another one
///   has followed at once.
/// - Others bring nothing back, but soon set an older value again when the user undoes an edit.
///
/// So for a moment after each change, two kinds of the host's values are in doubt: all until it has heard of the user's
/// edit, and those that it was told before the last one. Such a value counts only if the host stays with it.
///
/// Any thread, the audio thread too, but one at a time tells the host.
class ZySharedValue
{
public:
    using Clock = std::chrono::steady_clock;
    static constexpr std::chrono::milliseconds doubt{300}; ///< How long it lasts.

    /// When something happens. While the host renders, there is nobody whose hand could be meant: its value holds.
    struct Moment
    {
        bool isRendering = false;
        Clock::time_point time = Clock::now();
    };

    // The plug-in has a new value, `own`. That outdates what the host has set before.
    void Edit(double own, Moment moment); ///< By the user's hand, or a preset that the user has chosen.
    /// By a preset to which the song itself has stepped: what else the song automates counts at once.
    void Step(double own, Moment moment);
    void Load(double own, Moment moment); ///< By the host, which has loaded all settings.

    /// While the user holds the parameter, the host's value waits: a drag would begin anew from each older one.
    void SetHeld(bool isHeld) { m_isHeld = isHeld; }

    // Before and after the call that tells the host the value, which it may bring back at once.
    /// False where the host has set one of its own since the change, and needs to hear no other.
    bool BeginTelling(double value, Moment moment);
    void EndTelling();

    /// The host has set a value.
    void Hear(double value, Moment moment);
    /// The value that holds: the plug-in's own one, or the host's, which the plug-in has to follow then.
    double Choose(double own, Moment moment);
    /// The plug-in has followed, and has this value now: it may round.
    void SetKnown(double own, Moment moment);
    /// Whether a value of the host waits that may still come to hold, though nothing else happens: ask again after the
    /// doubt.
    bool IsInDoubt() const { return !m_isHeld && m_heard != none; }

    /// Whether one of the above has given the plug-in this value since then, so that nobody else has.
    bool IsKnown(double own, Clock::time_point since) const;

private:
    static constexpr double none = -1;

    /// What the host has yet to hear.
    enum class News
    {
        None,
        Edit,
        EditOnItsWay, ///< It is being told.
        Step,
        Outdated, ///< By the host's own value.
    };

    void Change(News news, double own, Moment moment);
    bool IsDoubtful(double value, Moment moment) const;
    bool IsOutdated(double value) const;

    std::atomic<bool> m_isHeld = false;
    std::atomic<News> m_news = News::None;
    std::atomic<double> m_heard = none;  ///< The host's last value, until the plug-in has followed it or gone on.
    std::atomic<double> m_agreed = none; ///< What the host was told last, or has set and the plug-in has followed.
    std::atomic<double> m_known = none;  ///< The plug-in's value after the last change that this has heard of.
    std::atomic<Clock::time_point> m_knownTime = Clock::time_point();
    std::atomic<Clock::time_point> m_changeTime = Clock::time_point();
    std::atomic<Clock::time_point> m_toldTime = Clock::time_point();
    std::array<std::atomic<double>, 16> m_told{}; ///< A ring.
    std::atomic<unsigned> m_toldCount = 0;
    std::atomic<unsigned> m_firstTold = 0; ///< The oldest one that the host may still bring back.
};
