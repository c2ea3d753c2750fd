#pragma once

#include <complex>
#include <cstddef>
#include <memory>
#include <span>

/// A Fourier transform of real signals of one size, with buffers of its own. One thread at a time uses an object.
class ZyFFT
{
public:
    /// The size must be even. Prepares the transform, which can take some milliseconds for the first object of a size:
    /// not on an audio thread.
    explicit ZyFFT(std::size_t size);
    ~ZyFFT();
    ZyFFT(ZyFFT&&) noexcept;
    ZyFFT& operator=(ZyFFT&&) noexcept;

    std::size_t GetSize() const { return m_size; }
    std::span<float> GetSignal() { return {m_signal.get(), m_size}; }
    /// The bins from 0 Hz to half the sample rate, both included: GetSize() / 2 + 1.
    std::span<std::complex<float>> GetSpectrum() { return {m_spectrum.get(), m_size / 2 + 1}; }

    void Forward(); ///< From the signal to the spectrum, unscaled. The signal stays.
    void Inverse(); ///< Back, multiplied by the size. The spectrum is lost.

private:
    struct Plans;
    struct Release
    {
        void operator()(void* memory) const;
    };
    static const Plans& GetPlans(std::size_t size);

    std::size_t m_size;
    const Plans* m_plans;
    std::unique_ptr<float[], Release> m_signal;
    std::unique_ptr<std::complex<float>[], Release> m_spectrum;
};
