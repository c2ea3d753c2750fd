#pragma once

#include "core/ZyVector2D.h"
#include "core/threads/ZyEvent.h"

#include <cstdint>
#include <vector>

/// A key that a control answers to.
struct ZyKeyboardShortcut
{
    std::uint32_t key = 0;
    std::uint8_t modifiers = 0; ///< ZySystemEvent::Modifier bits; mouse buttons don't count.
    bool isPartial = false;     ///< Further modifiers may be held.
    /// Answered by a window before the focused control sees the key; otherwise after nobody inside wanted it.
    bool isPreview = false;
};

struct ZyOnKeyboardShortcutParams : ZyEventParams
{
    ZyKeyboardShortcut pressed;
    ZyPoint position{0, 0}; ///< The mouse in the window's coordinates.
};

/// The keyboard shortcuts of a control. Each press calls the functions of all that match, later, like a posted event.
class ZyOnKeyboardShortcut
{
public:
    /// The handler is whatever a ZyEvent takes.
    template <typename Target, typename Handler>
    void Connect(const ZyKeyboardShortcut& shortcut, Target& target, Handler handler)
    {
        AddEvent(shortcut).Connect(target, std::move(handler));
    }
    void Disconnect(const ZyEventTarget& target);
    void CancelPosted(); ///< Forgets the presses that wait for their calls.
    /// True when something matched.
    bool Post(const ZyOnKeyboardShortcutParams& params);

private:
    struct Entry
    {
        ZyKeyboardShortcut shortcut;
        std::unique_ptr<ZyEvent<ZyOnKeyboardShortcutParams>> event;

        bool Matches(const ZyKeyboardShortcut& pressed) const;
    };

    ZyEvent<ZyOnKeyboardShortcutParams>& AddEvent(const ZyKeyboardShortcut& shortcut);

    std::vector<Entry> m_entries;
};
