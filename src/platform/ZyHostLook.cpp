#include "platform/ZyHostLook.h"

#include <algorithm>
#include <cstdlib>

namespace
{
/// One is the other in another scale, but for what was rounded.
bool IsScaled(ZyHostLook::Size size, ZyHostLook::Size original)
{
    return std::abs(size.width * original.height - size.height * original.width) < 2 * original.width;
}
} // namespace

ZyHostLook ZyHostLook::Follow(Size newHost, Size editor, Size least, bool isAnswer) const
{
    constexpr int widestBar = 80;
    if (isGuess && newHost == host && isAnswer)
        return *this;
    ZyHostLook next{newHost, editor, {newHost.width - editor.width, newHost.height - editor.height}, margin, false};
    // The user had enlarged the window, and the host keeps nothing of it.
    const bool wasWrong = isGuess && next.excess != margin;
    if (wasWrong)
        next.margin = {};
    const auto [thinner, wider] = std::minmax({next.excess.width, next.excess.height});
    const bool isSpare = thinner >= 0 && wider < fewPixels;
    const bool isLikeBar = thinner >= 0 && thinner < fewPixels && wider < widestBar;
    const bool hasBar = isFirst && newHost == host && isLikeBar;
    // Followed, and ahead by the same again: the host only keeps its distance, and the chase would never end.
    const bool keepsDistance = isAnswer && newHost != host && thinner >= 0 && next.excess == excess;
    // A busy host may count what it keeps twice while it opens.
    const bool addsMargin = isAnswer && newHost != host && margin != Size{} && editor == size &&
                            newHost == Size{host.width + margin.width, host.height + margin.height};
    // The host may have its window ready before the editor comes, in the size that it was told.
    const bool isForEditor =
        isFirst && IsScaled(newHost, editor) && newHost.width >= least.width && newHost.height >= least.height;
    const auto subtract = [&least](Size window, Size kept) {
        return Size{std::max({window.width - kept.width, least.width, 1}),
                    std::max({window.height - kept.height, least.height, 1})};
    };
    next.fillsAll = fillsAll && newHost == host;
    if (fillsAll && isAnswer && newHost != host && isLikeBar) // There was room for that already.
    {
        next.margin = next.excess;
        next.size = subtract(editor, next.margin);
        next.isGuess = true;
    }
    else if (!wasWrong && (isSpare || hasBar || keepsDistance))
        next.margin = next.excess;
    else if (wasWrong || (newHost != host && !addsMargin) || isForEditor)
    {
        next.size = subtract(newHost, next.margin);
        next.fillsAll = isFirst || wasWrong;
    }
    return next;
}
