#pragma once

#include "dsp/ZyConvolution.h"

#include <optional>
#include <span>
#include <vector>

/// Smooths curves with a bell of adjustable width.
class ZySmoothingKernel
{
public:
    enum class Ends
    {
        Hold, ///< The first and last values go on outside.
        Wrap, ///< The curve is one period.
    };

    ZySmoothingKernel() { SetRadius(1); }

    /// The width is taken up to the next whole number of values; while that stays, nothing changes. Not on an audio
    /// thread.
    void SetRadius(double width);
    std::size_t GetRadius() const { return m_taps.size() / 2; }
    std::span<const float> GetTaps() const { return m_taps; }

    void Apply(std::span<float> curve, Ends ends);

private:
    void Extend(std::span<const float> curve, Ends ends);

    std::vector<float> m_taps;
    std::vector<float> m_extended;
    std::optional<ZyConvolution> m_convolution; ///< For wide kernels.
};
