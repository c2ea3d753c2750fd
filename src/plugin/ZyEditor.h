#pragma once

#include "core/ZyObject.h"
#include "plugin/ZyHostKey.h"
#include "plugin/ZyHostSize.h"

#include <cstdint>

/// The window of one plug-in instance, as its host adapter sees it: it opens inside a window of the host, and may do so
/// again and again.
///
/// The host's threads call it. It hands everything to the GUI thread and waits for the answer, never for the user.
/// Making it starts nothing, because hosts ask for an editor just to see whether there is one. It needs no idle calls.
/// When it wants another size, it says so through ZyAudioPlugin::ResizeEditor.
class ZyEditor : public ZyObject
{
public:
    /// What the host should give it, also before it opens. Needs no display.
    virtual ZyHostSize GetSize() = 0;
    virtual ZyHostSize GetMinimumSize() = 0;
    /// The host gave it that size. This leads to a wish for another one only where the host scales the user's default.
    virtual void SetSize(ZyHostSize size) = 0;

    /// Shows it in a window of the host. Throws when that fails; it may be tried again.
    virtual void Open(std::uintptr_t hostWindow) = 0;
    /// Cancels its menus and dialogs and destroys its window; then the host may destroy its own. The next opening shows
    /// the same controls. Does nothing when it is closed. The destructor closes too.
    virtual void Close() = 0;

    /// Returns whether the editor had a use for the key.
    virtual bool ProcessKey(const ZyHostKey& key) = 0;
};
