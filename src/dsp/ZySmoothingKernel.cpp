#include "dsp/ZySmoothingKernel.h"

#include "core/ZyMultiversion.h"
#include "dsp/ZyVector.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>

namespace
{
constexpr std::size_t narrowRadius = 100; ///< Beyond it, the way through the spectrum is faster.

/// The signal is longer than the result by all taps but one.
ZY_MULTIVERSION void Convolve(std::span<const float> signal, std::span<const float> taps, std::span<float> result)
{
    constexpr std::size_t stretch = 64; // As many sums as stay in the processor's registers.
    std::size_t first = 0;
    for (; first + stretch <= result.size(); first += stretch)
    {
        std::array<float, stretch> sums{};
        const float* values = &signal[first];
        for (const float tap : taps)
        {
#pragma GCC unroll 8
            for (std::size_t i = 0; i < stretch; ++i)
                sums[i] += tap * values[i];
            ++values;
        }
        std::ranges::copy(sums, &result[first]);
    }
    for (; first < result.size(); ++first)
        result[first] = std::inner_product(taps.begin(), taps.end(), &signal[first], 0.0f);
}
} // namespace

void ZySmoothingKernel::SetRadius(double width)
{
    const auto radius = static_cast<std::size_t>(std::ceil(std::max(width, 0.0)));
    if (!m_taps.empty() && radius == GetRadius())
        return;
    m_taps.assign(2 * radius + 1, 1);
    for (std::size_t i = 1; i <= radius; ++i)
        m_taps[radius - i] = m_taps[radius + i] =
            static_cast<float>(std::exp(-std::pow(2 * static_cast<double>(i) / width, 2)));
    ZyVectorScaleInPlace(m_taps, 1 / std::accumulate(m_taps.begin(), m_taps.end(), 0.0f));
    m_convolution.reset();
}

void ZySmoothingKernel::Apply(std::span<float> curve, Ends ends)
{
    if (curve.empty())
        return;
    Extend(curve, ends);
    if (GetRadius() > narrowRadius)
    {
        if (!m_convolution || m_convolution->GetLongestSignal() != m_extended.size())
            m_convolution.emplace(m_taps, m_extended.size());
        m_convolution->Apply(m_extended, curve);
        return;
    }
    Convolve(m_extended, m_taps, curve);
}

void ZySmoothingKernel::Extend(std::span<const float> curve, Ends ends)
{
    const std::size_t radius = GetRadius();
    m_extended.resize(curve.size() + 2 * radius);
    std::copy(curve.begin(), curve.end(), m_extended.begin() + static_cast<std::ptrdiff_t>(radius));
    for (std::size_t i = 1; i <= radius; ++i)
    {
        const std::size_t wrapped = (i - 1) % curve.size();
        m_extended[radius - i] = ends == Ends::Wrap ? curve[curve.size() - 1 - wrapped] : curve.front();
        m_extended[radius + curve.size() + i - 1] = ends == Ends::Wrap ? curve[wrapped] : curve.back();
    }
}
