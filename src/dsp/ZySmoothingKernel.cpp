#include "dsp/ZySmoothingKernel.h"

#include "dsp/ZyVector.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace
{
constexpr std::size_t narrowRadius = 30;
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
    std::fill(curve.begin(), curve.end(), 0.0f);
    for (std::size_t i = 0; i < m_taps.size(); ++i)
        ZyVectorAddScaled(curve, std::span(m_extended).subspan(i, curve.size()), m_taps[i]);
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
