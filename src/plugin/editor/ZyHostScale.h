#pragma once

#include "core/ZyVector2D.h"
#include "platform/ZyClock.h"
#include "plugin/ZyHostSize.h"

#include <optional>
#include <vector>

/// Decides which size an editor asks its host for, and which one it takes: from what the host is told, what the host
/// makes of that, and what the user wants. How the editor follows a host's window that changes without a word is up to
/// ZyHostLook; here it only arrives as Resize.
///
/// Begin comes once, before all others. With each opening follow Open and, when the editor is on the screen, BeSeen.
/// Want, Take, Resize and Restyle come whenever that happens, and TakeMissedSize again and again while it is open.
///
/// On dense screens, Qtractor and hosts made with JUCE make a multiple of what they are told. That is their doing, not
/// the user's wish: told to them again, it would be multiplied again.
///
/// Belongs to the GUI thread.
class ZyHostScale
{
public:
    ZyHostSize ToHost(ZySize pixels) const;

    /// The size of a new editor: the default that the user has chosen, or else what the host makes of the plain size.
    /// An enlarged style may need more, but is not multiplied by the host as well.
    ZySize Begin(ZySize least, ZySize plain, std::optional<ZySize> chosen);
    void Open(ZySize size, ZySize least);
    /// Only now does the host make anything of the size.
    void BeSeen() { Tell(m_told); }
    /// The editor or its user wants another size. Returns what to ask the host for.
    ZyHostSize Want(ZySize size, bool isDragged);
    /// The host says which size the editor has.
    ZySize Take(ZyHostSize size);
    /// The editor got another size, which may also come from the user, by means of the host's window. No host's window
    /// gets larger than the screen.
    void Resize(ZySize size, ZySize screen, bool isDragged);
    /// What to ask a host for that scales otherwise than expected, and has made something else of the kept size, or
    /// that is late with a former one.
    std::optional<ZySize> TakeMissedSize();
    /// On the screen, whatever the host makes of what it is told, until anybody wants another.
    std::optional<ZySize> GetKeptSize() const;
    /// The size with another style or other contents, of an editor that had these so far; 0 along an axis where it is
    /// the least that they allow. What a larger style has blown up comes back to its former size with a smaller one.
    ZySize Restyle(ZySize size, ZySize least);
    /// The editor must see what the host makes of a small size, or it would never learn that the host scales no more.
    ZySize GetLeastSize(ZySize least) const;

private:
    static inline ZyPointF latestFactor{1, 1}; ///< Of all editors, and what a new one expects.

    ZySize ToPixels(ZyHostSize size) const;
    bool AreAlike(ZySize a, ZySize b) const;
    void Tell(ZyHostSize size);
    bool NoteFormerSize(ZyHostSize size);
    bool Learn(ZySize pixels, ZySize screen);

    ZyHostSize m_told{1, 1};
    ZyPointF m_factor = latestFactor; ///< The pixels that the host makes of each that it is told.
    ZyClock::Time m_toldAt;           ///< Sizes that come much later are the user's.
    /// What it was told before the editor wanted another. A busy host may still come with these, one after the other.
    std::vector<ZyHostSize> m_formerSizes;
    ZyClock::Time m_wantedAt;
    bool m_hasFormerSize = false; ///< The editor.
    bool m_isCut = false;         ///< What the host has made of the told size, by the screen: the factor is a guess.
    ZySize m_learnedFrom{0, 0};   ///< The pixels that have told the factor.
    bool m_isGuess = false;       ///< The factor, since such a cut.
    std::optional<ZySize> m_kept;
    ZyHostSize m_plain;      ///< The kept size is no smaller than what the host makes of this one.
    bool m_isMissed = false; ///< The kept size: the editor has another, for which the host scales it.
    ZySize m_unstyled{0, 0}; ///< What the user or the host gave it before a larger style did; 0 where it was the least.
};
