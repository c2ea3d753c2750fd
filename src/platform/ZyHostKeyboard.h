#pragma once

#include "platform/ZyClock.h"
#include "platform/ZyNativeWindow.h"

/// Decides who has the keyboard, an editor or the host whose window it lies in: from what the editor wants, and from
/// who has it now. It asks the display for nothing.
///
/// Window managers know only the host's window, and give that the keyboard when the user clicks into the editor or
/// comes back from another program. Many hosts take it at a click, too. So the editor has to take it from them, but
/// must leave it to a user who turns to the host.
///
/// Belongs to the GUI thread.
class ZyHostKeyboard
{
public:
    using Keys = ZyNativeWindow::Keys;

    enum class Owner
    {
        Editor,
        Neighbour, ///< Another editor in the same window of the host.
        Host,
        HostAtMouse, ///< The same, but with the mouse there, beside the editor: the user may have clicked.
        Other,       ///< Another program, a dialog, or nobody because the editor is out of sight.
    };

    enum class Step
    {
        None,
        Take,
        GiveBack, ///< To whom it was taken from.
        Ask,      ///< The host, for it.
    };

    /// A deaf host, such as Audacity, hears no keys that are sent to it. What nobody wants in the editor is lost for
    /// that one, so it keeps the keyboard until the editor needs most keys.
    void Meet(bool isDeaf) { m_isDeaf = isDeaf; }
    /// The editor may have the keyboard already. It needs no keys once the user has turned to the host.
    Step Want(Keys keys, bool isHere);
    /// The host is about to get the keyboard, for the editor.
    void Expect();
    /// To be called whenever the keyboard may have moved, or the editor can be seen again.
    Step Follow(Owner owner);
    /// Otherwise it makes no difference who else has the keyboard.
    bool MayTake() const { return m_isHeld || ZyClock::Now() < m_claimedUntil; }
    /// Nobody types in the editor otherwise, even if the host hands on the keys that it has no use for, as Ardour does.
    bool IsWanted() const { return m_keys != Keys::None; }
    /// The editor must not hear keys, not even those that come because the mouse is there.
    bool LeavesKeys() const { return m_isDeaf && !m_isHeld; }

private:
    bool IsLeftToHost() const { return m_isDeaf && m_keys < Keys::Most; }
    Step Take();

    bool m_isDeaf = false;
    Keys m_keys = Keys::None;
    bool m_isHeld = false;        ///< The keyboard, by the editor; also while the user is away.
    ZyClock::Time m_claimedUntil; ///< The editor takes it from a host that gets it.
    int m_attempts = 0;
};
