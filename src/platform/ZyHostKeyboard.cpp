#include "platform/ZyHostKeyboard.h"

#include <algorithm>
#include <utility>

using namespace std::chrono_literals;

namespace
{
/// The click that gives us the keyboard also gives it to the host, a little later, as under GNOME and xfwm4.
constexpr auto answerTime = 200ms;
} // namespace

/// Hosts that insist may still give it to a window inside theirs that asks for it.
ZyHostKeyboard::Step ZyHostKeyboard::Take()
{
    constexpr int mostAttempts = 2;
    if (ZyClock::Now() > m_claimedUntil + answerTime) // A host that takes it sooner insists, too.
        m_attempts = 0;
    m_isHeld = m_attempts++ < mostAttempts;
    m_claimedUntil = m_isHeld ? ZyClock::Now() + answerTime : ZyClock::Time();
    return m_isHeld ? Step::Take : Step::Ask;
}

ZyHostKeyboard::Step ZyHostKeyboard::Want(Keys keys, bool isHere)
{
    m_keys = keys;
    m_attempts = 0;
    m_isHeld = keys != Keys::None && !IsLeftToHost();
    if (m_isHeld)
        return isHere ? Step::None : Take();
    m_claimedUntil = {};
    return isHere ? Step::GiveBack : Step::None;
}

void ZyHostKeyboard::Expect()
{
    m_attempts = 0;
    m_claimedUntil = ZyClock::Now() + 1s;
}

ZyHostKeyboard::Step ZyHostKeyboard::Follow(Owner owner)
{
    if (owner == Owner::Other)
    {
        if (m_isDeaf && m_keys == Keys::Most) // Who comes back expects the host's own keys to work.
            m_keys = Keys::Some;
        return Step::None;
    }
    const bool wasHeld = std::exchange(m_isHeld, owner == Owner::Editor);
    if (m_isHeld) // So what was expected has come.
        m_claimedUntil = std::min(m_claimedUntil, ZyClock::Now() + answerTime);
    if (owner == Owner::Neighbour)
        m_claimedUntil = {};
    if (m_isHeld || IsLeftToHost())
        return Step::None;
    if (ZyClock::Now() < m_claimedUntil)
        return Take();
    if (owner != Owner::Host) // The user works there now.
        m_keys = Keys::None;
    return wasHeld && m_keys >= Keys::Most ? Take() : Step::None;
}
