#pragma once

#include <algorithm>
#include <random>
#include <vector>

/// White noise from -1 to 1, the same for the same seed.
inline std::vector<float> MakeNoise(std::size_t length, unsigned seed = 1)
{
    std::minstd_rand random(seed);
    std::vector<float> noise(length);
    std::ranges::generate(noise, [&] { return std::uniform_real_distribution<float>(-1, 1)(random); });
    return noise;
}
