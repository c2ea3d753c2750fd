#pragma once

/// Decides how an editor follows the size of the host's window that it lies in: what it knows of that one, and what
/// size it should have there. It asks the host for nothing.
///
/// Hosts size their window after the editor, and users size the editor by the host's window. The two come to rest
/// because the editor leaves alone what the host keeps of its window for itself: a few pixels to spare, or a bar.
struct ZyHostLook
{
    struct Size
    {
        int width = 0, height = 0;

        friend bool operator==(const Size&, const Size&) = default;
    };

    static constexpr int fewPixels = 8; ///< A host may keep fewer, now and then.

    Size host{};         ///< As it was at this look.
    Size size{};         ///< For the editor; what it has already where the host's window is right.
    Size excess{};       ///< By how much the host's window was larger than the editor.
    Size margin{};       ///< What the host keeps for itself.
    bool isFirst = true; ///< Nothing is known but the size of the host's window before the editor came.
    /// The editor fills a window that was sized without it, as by a project. What the host keeps there is not known.
    bool fillsAll = false;
    /// The host's window has grown after that as if by a bar around the editor, which makes room for one. Only a host
    /// that keeps the margin answers with its window; else the user has enlarged it.
    bool isGuess = false;

    /// The next look. The editor follows a host's window only when that one has changed, or was made for it before it
    /// came, and gets no smaller than the least size. A change right after the editor has followed may be the host's
    /// answer.
    ZyHostLook Follow(Size host, Size editor, Size least, bool isAnswer) const;
};
