#pragma once

#include "dsp/ZyAlignedVector.h"

#include <complex>
#include <cstddef>
#include <map>
#include <memory>
#include <span>

/// A Fourier transform of real signals of one size, on aligned memory of the caller (ZyAlignedVector). Any number of
/// threads may use an object.
class ZyFFTPlan
{
public:
    /// The size must be even. Prepares the transform for all later objects of the size: not on an audio thread.
    explicit ZyFFTPlan(std::size_t size);

    /// From the signal to the size / 2 + 1 bins from 0 Hz to half the sample rate, unscaled. The signal stays.
    void Forward(float* signal, std::complex<float>* spectrum) const;
    /// Faster, to the squared magnitudes of the first size / 2 bins only. The signal is lost; `work` is as long.
    void ForwardToPowers(float* signal, float* work, float* powers) const;
    /// Back, multiplied by the size. The spectrum is lost.
    void Inverse(std::complex<float>* spectrum, float* signal) const;

private:
    struct Shared;
    using Plans = std::map<std::size_t, std::weak_ptr<const Shared>>;
    static Plans* plans;
    std::shared_ptr<const Shared> m_shared;
};

/// The same with buffers of its own. One thread at a time uses an object.
class ZyFFT
{
public:
    /// The size must be even. Not on an audio thread.
    explicit ZyFFT(std::size_t size) : m_plan(size), m_signal(size), m_spectrum(size / 2 + 1) {}

    std::size_t GetSize() const { return m_signal.size(); }
    std::span<float> GetSignal() { return m_signal; }
    /// GetSize() / 2 + 1 bins.
    std::span<std::complex<float>> GetSpectrum() { return m_spectrum; }

    void Forward() { m_plan.Forward(GetSignal().data(), GetSpectrum().data()); }
    void Inverse() { m_plan.Inverse(GetSpectrum().data(), GetSignal().data()); }

private:
    ZyFFTPlan m_plan;
    ZyAlignedVector<float> m_signal;
    ZyAlignedVector<std::complex<float>> m_spectrum;
};
