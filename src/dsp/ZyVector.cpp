#include "dsp/ZyVector.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <limits>
#include <numeric>

namespace
{
/// Sixteen running results, so that none has to wait for the one before it.
template <typename Choose>
float FindExtreme(std::span<const float> source, float start, Choose choose)
{
    using Four = float __attribute__((vector_size(16)));
    std::array<Four, 4> best, next;
    best.fill(Four{} + start);
    for (; source.size_bytes() >= sizeof next; source = source.subspan(sizeof next / sizeof(float)))
    {
        std::memcpy(next.data(), source.data(), sizeof next);
        std::ranges::transform(best, next, best.begin(), choose);
    }
    const Four four = choose(choose(best[0], best[1]), choose(best[2], best[3]));
    return std::accumulate(source.begin(), source.end(), choose(choose(four[0], four[1]), choose(four[2], four[3])),
                           choose);
}
} // namespace

float ZyVectorMax(std::span<const float> source)
{
    return FindExtreme(source, -std::numeric_limits<float>::infinity(), [](auto a, auto b) { return a < b ? b : a; });
}

float ZyVectorMin(std::span<const float> source)
{
    return FindExtreme(source, std::numeric_limits<float>::infinity(), [](auto a, auto b) { return b < a ? b : a; });
}

float ZyVectorMaxAbs(std::span<const float> source)
{
    float highest = 0;
    for (const float value : source)
        highest = std::max(highest, std::abs(value));
    return highest;
}

float ZyVectorSum(std::span<const float> source)
{
    std::array<float, 4> sums{};
    for (; source.size() >= sums.size(); source = source.subspan(sums.size()))
        for (std::size_t i = 0; i < sums.size(); ++i)
            sums[i] += source[i];
    for (const float value : source)
        sums[0] += value;
    return (sums[0] + sums[2]) + (sums[1] + sums[3]);
}

void ZyVectorClamp(std::span<float> data, float low, float high)
{
    for (float& value : data)
    {
        const float raised = value > low ? value : low;
        value = raised < high ? raised : high;
    }
}

void ZyVectorScaleInPlace(std::span<float> data, float factor) { ZyVectorScaleCopy(data, data, factor); }

void ZyVectorScaleCopy(std::span<float> destination, std::span<const float> source, float factor)
{
    for (std::size_t i = 0; i < destination.size(); ++i)
        destination[i] = source[i] * factor;
}

void ZyVectorAddScaled(std::span<float> destination, std::span<const float> source, float factor)
{
    for (std::size_t i = 0; i < destination.size(); ++i)
        destination[i] += source[i] * factor;
}

void ZyVectorMultiply(std::span<float> destination, std::span<const float> a, std::span<const float> b)
{
    for (std::size_t i = 0; i < destination.size(); ++i)
        destination[i] = a[i] * b[i];
}

void ZyVectorWeightedSum(std::span<float> destination, std::span<const float> a, float gainA, std::span<const float> b,
                         float gainB)
{
    for (std::size_t i = 0; i < destination.size(); ++i)
        destination[i] = a[i] * gainA + b[i] * gainB;
}

void ZyResampleLinear(std::span<const float> source, std::span<float> destination)
{
    if (source.empty() || destination.empty())
        return;
    const double step = destination.size() > 1
                            ? static_cast<double>(source.size() - 1) / static_cast<double>(destination.size() - 1)
                            : 0;
    for (std::size_t i = 0; i + 1 < destination.size(); ++i)
    {
        const double position = static_cast<double>(i) * step;
        const auto before = std::min(static_cast<std::size_t>(position), source.size() - 1);
        const std::size_t after = std::min(before + 1, source.size() - 1);
        const double share = position - static_cast<double>(before);
        destination[i] = static_cast<float>((1 - share) * static_cast<double>(source[before]) +
                                            share * static_cast<double>(source[after]));
    }
    destination.back() = destination.size() > 1 ? source.back() : source.front();
}
