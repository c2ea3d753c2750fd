#include "platform/ZyHostLook.h"

#include <algorithm>

ZyHostLook ZyHostLook::Follow(Size newHost, Size editor, Size least, bool isAnswer) const
{
    constexpr int fewPixels = 8, widestBar = 80;
    ZyHostLook next{newHost, editor, {newHost.width - editor.width, newHost.height - editor.height}, margin, false};
    const auto [thinner, wider] = std::minmax({next.excess.width, next.excess.height});
    const bool isSpare = thinner >= 0 && wider < fewPixels;
    const bool hasBar = isFirst && thinner >= 0 && thinner < fewPixels && wider < widestBar;
    // Followed, and ahead by the same again: the host only keeps its distance, and the chase would never end.
    const bool keepsDistance = isAnswer && newHost != host && thinner >= 0 && next.excess == excess;
    if (isSpare || hasBar || keepsDistance)
        next.margin = next.excess;
    else if (newHost != host)
        next.size = {std::max({newHost.width - margin.width, least.width, 1}),
                     std::max({newHost.height - margin.height, least.height, 1})};
    return next;
}
