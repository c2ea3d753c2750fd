#pragma once

#include "dsp/ZyFFT.h"

#include <complex>
#include <span>
#include <vector>

/// Filters signals of a limited length with one fixed kernel, by way of its spectrum.
class ZyConvolution
{
public:
    ZyConvolution(std::span<const float> kernel, std::size_t longestSignal);

    std::size_t GetLongestSignal() const { return m_longestSignal; }

    /// result[i] is the sum of kernel[k] · signal[i + K - k] with K the kernel's last index: only where the kernel lies
    /// within the signal, so the result is shorter by K. Both may be the same memory.
    void Apply(std::span<const float> signal, std::span<float> result);

private:
    std::size_t m_longestSignal;
    std::size_t m_kernelLength;
    ZyFFT m_fft;
    std::vector<std::complex<float>> m_kernel;
};
