#include "gui/base/layouts/ZyShareRoom.h"

#include "gui/base/layouts/ZyLayout.h"

#include <algorithm>
#include <cstdint>

void ZyShareRoom(std::vector<ZyShare>& shares, int room)
{
    int ratios = 0;
    std::vector<ZyShare*> open;
    for (ZyShare& share : shares)
        if (share.ratio > 0)
        {
            ratios += share.ratio;
            open.push_back(&share);
        }
    const auto compareToShare = [&](int length, const ZyShare& share) {
        return std::int64_t{length} * ratios <=> std::int64_t{share.ratio} * room;
    };
    const auto needsMore = [&](const ZyShare* share) { return compareToShare(share->least, *share) > 0; };
    const auto hasEnough = [&](const ZyShare* share) { return compareToShare(share->enough, *share) < 0; };
    const auto settle = [&](const auto& isSettled, int ZyShare::*length) {
        for (auto found = open.begin(); (found = std::ranges::find_if(open, isSettled)) != open.end();)
        {
            ZyShare& share = **found;
            share.length = share.*length;
            room -= share.length;
            ratios -= share.ratio;
            open.erase(found);
        }
    };
    // What the first take beyond their part, the others lack, and they get what the second leave.
    settle(needsMore, &ZyShare::least);
    settle(hasEnough, &ZyShare::enough);
    for (ZyShare* const share : open)
        share->length = ZyTakeShare(share->ratio, room, ratios);
}

void ZyShareScarceRoom(std::vector<ZyShare>& shares, int room)
{
    int needed = 0;
    for (const ZyShare& share : shares)
        needed += share.least;
    if (needed > room)
        for (ZyShare& share : shares)
            share.least = static_cast<int>(std::int64_t{share.least} * room / needed);
    ZyShareRoom(shares, room);
}
