#include "gui/base/ZyOnKeyboardShortcut.h"

#include "gui/base/ZySystemEvent.h"

ZyEvent<ZyOnKeyboardShortcutParams>& ZyOnKeyboardShortcut::AddEvent(const ZyKeyboardShortcut& shortcut)
{
    m_entries.push_back({shortcut, std::make_unique<ZyEvent<ZyOnKeyboardShortcutParams>>()});
    return *m_entries.back().event;
}

void ZyOnKeyboardShortcut::Disconnect(const ZyEventTarget& target)
{
    for (const Entry& entry : m_entries)
        entry.event->Disconnect(target);
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.event->HasHandlers(); });
}

void ZyOnKeyboardShortcut::CancelPosted()
{
    for (const Entry& entry : m_entries)
        entry.event->CancelPosted();
}

bool ZyOnKeyboardShortcut::Entry::Matches(const ZyKeyboardShortcut& pressed) const
{
    const int held = pressed.modifiers & ~ZySystemEvent::AnyButton;
    const bool modifiersMatch =
        shortcut.isPartial ? (held & shortcut.modifiers) == shortcut.modifiers : held == shortcut.modifiers;
    return shortcut.isPreview == pressed.isPreview && shortcut.key == pressed.key && modifiersMatch &&
           event->HasHandlers();
}

bool ZyOnKeyboardShortcut::Post(const ZyOnKeyboardShortcutParams& params)
{
    bool isPosted = false;
    for (const Entry& entry : m_entries)
        if (entry.Matches(params.pressed))
            isPosted |= entry.event->Post(params);
    return isPosted;
}
