/*
 * Filters by multiplying spectra instead of summing over the kernel for each sample. The
 * constructor transforms the zero-padded kernel once and keeps a copy, because Apply reuses the
 * same buffers for every signal. Signals must be at least as long as the kernel and at most
 * `longestSignal`.
 */
#include "dsp/ZyConvolution.h"

#include <algorithm>
#include <bit>

ZyConvolution::ZyConvolution(std::span<const float> kernel, std::size_t longestSignal)
    : m_longestSignal(longestSignal),
      m_kernelLength(kernel.size()),
      // What wraps around falls on places where the kernel doesn't lie within the signal.
      m_fft(std::bit_ceil(std::max({longestSignal, kernel.size(), std::size_t{2}})))
{
    const auto padded = m_fft.GetSignal();
    // The inverse transform multiplies by the size; scaling the kernel once cancels that for every
    // signal.
    const float scale = 1 / static_cast<float>(padded.size());
    std::transform(kernel.begin(), kernel.end(), padded.begin(), [scale](float tap) { return tap * scale; });
    m_fft.Forward();
    m_kernel.assign(m_fft.GetSpectrum().begin(), m_fft.GetSpectrum().end());
}

void ZyConvolution::Apply(std::span<const float> signal, std::span<float> result)
{
    const auto padded = m_fft.GetSignal();
    std::fill(std::copy(signal.begin(), signal.end(), padded.begin()), padded.end(), 0.0f);
    m_fft.Forward();
    const auto spectrum = m_fft.GetSpectrum();
    for (std::size_t i = 0; i < spectrum.size(); ++i)
    {
        const std::complex<float> a = spectrum[i];
        const std::complex<float> b = m_kernel[i];
        spectrum[i] = {a.real() * b.real() - a.imag() * b.imag(), a.real() * b.imag() + a.imag() * b.real()};
    }
    m_fft.Inverse();
    // The first places hold wrapped sums: with 101 taps and 1000 samples, 900 results start at
    // index 100.
    std::copy_n(padded.begin() + static_cast<std::ptrdiff_t>(m_kernelLength - 1), signal.size() - m_kernelLength + 1,
                result.begin());
}
