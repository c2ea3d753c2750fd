#pragma once

#include <cstdint>

/// Points on a line, one pixel apart. Each is spread over the four pixels around it.
struct ZyLineSamples
{
    /// Coordinates have this many binary places, so that they add up alike on every machine.
    static constexpr int places = 36;

    std::int64_t x;
    std::int64_t y;
    std::int64_t stepX;
    std::int64_t stepY;
    std::int64_t count;

    /// Calls act(column, row, right, down) for each sample: the upper left pixel that it reaches, and how far it lies
    /// beyond that, from 0 to 254.
    template <typename Act>
    void ForEach(const Act& act) const
    {
        std::int64_t sampleX = x, sampleY = y;
        for (std::int64_t i = 0; i < count; ++i, sampleX += stepX, sampleY += stepY)
            act(static_cast<int>(sampleX >> places), static_cast<int>(sampleY >> places), GetFraction(sampleX),
                GetFraction(sampleY));
    }

    /// Calls paint(column, row, left, right) with the coverages of two neighbouring pixels, twice for each sample. A
    /// pixel may come several times.
    template <typename Paint>
    void Spread(const Paint& paint) const
    {
        ForEach([&](int column, int row, int right, int down) {
            paint(column, row, ((256 - right) * (255 - down)) >> 8, ((right + 1) * (255 - down)) >> 8);
            paint(column, row + 1, ((256 - right) * down) >> 8, ((right + 1) * down) >> 8);
        });
    }

private:
    static int GetFraction(std::int64_t position)
    {
        return static_cast<int>((position & ((static_cast<std::int64_t>(1) << places) - 1)) * 255 >> places);
    }
};
