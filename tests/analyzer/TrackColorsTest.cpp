/*
 * Guards the default track colours: the first eight must stay distinguishable for normal sight and
 * for three kinds of colour blindness. A colour is turned from sRGB into linear light, passed
 * through the matrix of an eye and turned into Oklab, where a plain distance measures how
 * different two colours look.
 */
#include "analyzer/ZyTrack.h"

#include <array>
#include <cmath>
#include <gtest/gtest.h>

namespace
{
using Triple = std::array<double, 3>;
using Matrix = std::array<Triple, 3>;

Triple Multiply(const Matrix& matrix, const Triple& color)
{
    Triple result{};
    for (std::size_t row = 0; row < 3; ++row)
        for (std::size_t column = 0; column < 3; ++column)
            result[row] += matrix[row][column] * color[column];
    return result;
}

Triple GetLight(ZyColor color)
{
    const auto linearize = [](int value) {
        const double share = value / 255.0;
        // The sRGB curve is a straight line near black and a power above it: 10 gives 0.0392 /
        // 12.92 = 0.0030, while 128 gives about 0.216.
        return share <= 0.04045 ? share / 12.92 : std::pow((share + 0.055) / 1.055, 2.4);
    };
    return {linearize(color.red), linearize(color.green), linearize(color.blue)};
}

/// In Oklab, where equal distances look alike.
Triple GetLook(const Triple& light)
{
    Triple cones = Multiply({{{0.4122214708, 0.5363325363, 0.0514459929},
                              {0.2119034982, 0.6806995451, 0.1073969566},
                              {0.0883024619, 0.2817188376, 0.6299787005}}},
                            light);
    // The eyes' matrices have negative entries, so light may be negative, and std::cbrt takes that
    // where std::pow with a third would give NaN.
    for (double& cone : cones)
        cone = std::cbrt(cone);
    return Multiply({{{0.2104542553, 0.7936177850, -0.0040720468},
                      {1.9779984951, -2.4285922050, 0.4505937099},
                      {0.0259040371, 0.7827717662, -0.8086757660}}},
                    cones);
}
} // namespace

TEST(TrackColors, TheFirstEightStayApartForAllEyes)
{
    // What those see, after Machado, Oliveira and Fernandes.
    const struct
    {
        const char* missing;
        Matrix seen;
    } eyes[]{
        {"nothing", {{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}},
        {"red", {{{0.152286, 1.052583, -0.204868}, {0.114503, 0.786281, 0.099216}, {-0.003882, -0.048116, 1.051998}}}},
        {"green", {{{0.367322, 0.860646, -0.227968}, {0.280085, 0.672501, 0.047413}, {-0.011820, 0.042940, 0.968881}}}},
        {"blue",
         {{{1.255528, -0.076749, -0.178779}, {-0.078411, 0.930809, 0.147602}, {0.004733, 0.691367, 0.303900}}}}};
    for (const auto& [missing, seen] : eyes)
    {
        // The eye's matrix comes before GetLook(), as it mixes linear light and not the cube
        // roots.
        const auto look = [&seen = seen](int track) {
            return GetLook(Multiply(seen, GetLight(ZyTrackLook::GetDefault(track).color)));
        };
        for (int track = 0; track < 8; ++track)
            for (int other = 0; other < track; ++other)
            {
                const Triple a = look(track), b = look(other);
                EXPECT_GT(std::hypot(a[0] - b[0], a[1] - b[1], a[2] - b[2]), 0.085)
                    << track << " and " << other << " without " << missing;
            }
    }
}
