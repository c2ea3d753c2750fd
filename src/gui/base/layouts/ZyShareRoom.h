#pragma once

#include <limits>
#include <vector>

/// What one of several gets of a length that they share.
struct ZyShare
{
    int ratio = 0; ///< With 0 it gets nothing.
    int least = 0;
    int enough = std::numeric_limits<int>::max(); ///< It leaves to the others what is beyond that.
    int length = 0;                               ///< The result.
};

/// Divides a length by the ratios. Nobody gets less than the least, even if that is more than there is.
void ZyShareRoom(std::vector<ZyShare>& shares, int room);
/// The same, but what is less than all need together is divided by their needs.
void ZyShareScarceRoom(std::vector<ZyShare>& shares, int room);
