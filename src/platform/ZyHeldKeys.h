#pragma once

#include <cstdint>
#include <functional>
#include <map>

/// The keys that are down, and whether the editor took their presses or left them to the host. The release goes where
/// the press went, whatever has the keyboard by then: a host that missed one would let its note hang. So do the repeats
/// of what the editor took: the first Delete may have removed all that there was here, and the host would go on.
class ZyHeldKeys
{
public:
    enum class Change
    {
        Press, ///< Maybe of a key that is down already: hosts tell repeats as presses, and some no release.
        Repeat,
        Release,
    };

    /// For a keyboard, which tells of each release sooner or later.
    Change GetChange(std::uint32_t key, bool isPress) const
    {
        return !isPress ? Change::Release : m_areOurs.contains(key) ? Change::Repeat : Change::Press;
    }

    /// The function tells the editor, and returns whether that wants the key. False when the change is the host's.
    bool Tell(std::uint32_t key, Change change, const std::function<bool()>& tell)
    {
        if (change == Change::Release)
        {
            const auto held = m_areOurs.extract(key); // First, for a window may open, and the key be pressed there.
            tell();
            return held && held.mapped();
        }
        const bool isOurs = m_areOurs.try_emplace(key, true).first->second && change == Change::Repeat;
        const bool isWanted = tell() || isOurs;
        if (const auto held = m_areOurs.find(key); held != m_areOurs.end() && !isWanted)
            held->second = false;
        return isWanted;
    }

    /// What the keyboard itself says: the key may have been pressed or let go elsewhere.
    void Follow(std::uint32_t key, bool isHeld)
    {
        if (isHeld)
            m_areOurs.try_emplace(key, false);
        else
            m_areOurs.erase(key);
    }

private:
    std::map<std::uint32_t, bool> m_areOurs;
};
