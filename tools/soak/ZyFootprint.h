#pragma once

#include <array>
#include <span>
#include <string>

class ZyScreen;

/// What this process takes of the machine and of the display.
struct ZyFootprint
{
    enum Kind
    {
        Heap, ///< In KiB, as the next one. A sanitizer has its own allocator, so both are 0 there.
        Resident,
        Threads,
        Descriptors,
        DisplayResources,
        KindCount
    };

    static ZyFootprint Measure(const ZyScreen& screen);
    /// The least of each kind: what passes doesn't count.
    static ZyFootprint GetFloor(std::span<const ZyFootprint> footprints);

    std::string Describe() const;
    /// Names what has grown since then by more than it may. Empty when nothing has.
    std::string DescribeGrowth(const ZyFootprint& earlier, const ZyFootprint& allowed) const;

    std::array<long, KindCount> amounts{};
};
