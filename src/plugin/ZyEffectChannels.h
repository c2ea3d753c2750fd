#pragma once

#include <numeric>
#include <utility>
#include <vector>

/// The channels that an effect gets, each known by its place among those of the host.
struct ZyEffectChannels
{
    /// All of the host's.
    ZyEffectChannels(int count) : places(static_cast<std::size_t>(count)), hostCount(count)
    {
        std::iota(places.begin(), places.end(), 0);
    }
    ZyEffectChannels(std::vector<int> hostPlaces, int count) : places(std::move(hostPlaces)), hostCount(count) {}

    int GetCount() const { return static_cast<int>(places.size()); }

    std::vector<int> places; ///< In the effect's order, counted from 0.
    int hostCount;

    friend bool operator==(const ZyEffectChannels&, const ZyEffectChannels&) = default;
};
