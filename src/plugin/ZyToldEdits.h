#pragma once

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>

/// The latest edits of one parameter that the host was told.
///
/// Many hosts bring each edit back: late, rounded, some again and again, and not those that another one has followed
/// at once. What they bring back after the user has gone on is no value of their own. Others bring nothing back, but
/// soon set an older value again when the user undoes an edit. So a doubt lasts only for a moment.
///
/// Any thread, the audio thread too.
class ZyToldEdits
{
public:
    ZyToldEdits()
    {
        for (std::atomic<float>& told : m_told)
            told = none;
    }

    /// The user has changed the value, which the host will hear soon.
    void Edit(double value)
    {
        m_edited = static_cast<float>(value);
        m_editTime = Clock::now();
    }
    /// Call it before the host hears the value, which it may give back at once. One thread at a time.
    void Tell(double value)
    {
        m_told[(m_newest + 1) % m_told.size()] = static_cast<float>(value);
        ++m_newest;
    }
    /// Loaded settings have replaced what was edited.
    void Forget() { m_edited = none; }

    /// Whether the host may only have brought back what the user has changed since.
    bool IsOutdated(double hostValue) const
    {
        constexpr double rounding = 1e-4; // Less than any step of a control.
        const auto isNear = [hostValue](float told) { return std::abs(told - hostValue) < rounding; };
        if (m_newest == 0 || !IsRecent())
            return false;
        const float newest = m_told[m_newest % m_told.size()];
        return isNear(newest) ? newest != m_edited : std::ranges::any_of(m_told, isNear);
    }
    /// Whether the host may still bring back an edit.
    bool IsRecent() const { return Clock::now() - m_editTime.load() < std::chrono::milliseconds(300); }

private:
    using Clock = std::chrono::steady_clock;
    static constexpr float none = -1;

    std::array<std::atomic<float>, 16> m_told; ///< A ring.
    std::atomic<unsigned> m_newest = 0;
    std::atomic<float> m_edited = none;
    std::atomic<Clock::time_point> m_editTime{};
};
