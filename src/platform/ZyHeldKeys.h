#pragma once

#include <cstdint>
#include <functional>
#include <map>

/// The keys that are down, and whether the editor took their presses or left them to the host. The release goes where
/// the press went, whatever has the keyboard by then: a host that missed one would let its note hang.
class ZyHeldKeys
{
public:
    /// The function tells the editor, and returns whether that wants the key. False when the press or release is the
    /// host's.
    bool Tell(std::uint32_t key, bool isPress, const std::function<bool()>& tell)
    {
        if (!isPress)
        {
            const auto held = m_areOurs.extract(key); // First, for a window may open, and the key be pressed there.
            tell();
            return held && held.mapped();
        }
        m_areOurs.try_emplace(key, true);
        const bool isWanted = tell();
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
