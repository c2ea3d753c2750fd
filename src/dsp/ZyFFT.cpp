#include "dsp/ZyFFT.h"

#include "core/ZyException.h"
#include "core/ZyMultiversion.h"

#include <fftw3.h>

#include <cassert>
#include <cmath>
#include <mutex>
#include <numbers>
#include <utility>
#include <vector>

namespace
{
template <typename T>
fftwf_complex* AsLibraryType(T* values)
{
    return reinterpret_cast<fftwf_complex*>(values);
}

/// For the angles of a circle's first quarter. `size` of their steps make the circle.
struct SinesAndCosines
{
    explicit SinesAndCosines(std::size_t size) : cosines(size / 4 + 1), sines(size / 4 + 1)
    {
        for (std::size_t i = 0; i < sines.size(); ++i)
        {
            const double angle = 2 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(size);
            cosines[i] = static_cast<float>(std::cos(angle));
            sines[i] = static_cast<float>(std::sin(angle));
        }
    }

    std::vector<float> cosines, sines;
};

/// The halves of complex values, with their real and imaginary parts apart: a loop that reads them backwards, too, can
/// then become vector code.
ZY_MULTIVERSION void HalveAndSeparate(const float* __restrict values, std::size_t count, float* __restrict real,
                                      float* __restrict imaginary)
{
    for (std::size_t i = 0; i < count; ++i)
    {
        real[i] = 0.5f * values[2 * i];
        imaginary[i] = 0.5f * values[2 * i + 1];
    }
}

/// Takes half the values of a transform for which the signal's even samples were real parts, and its odd ones
/// imaginary. Two values, one as far from the start as the other from the end, hold the even and the odd samples' share
/// of the signal's bins at both places. `mirrored` is memory for count / 2 + 1 values.
ZY_MULTIVERSION void JoinEvenAndOdd(const float* real, const float* imaginary, std::size_t count,
                                    const SinesAndCosines& angles, float* __restrict mirrored, float* __restrict powers)
{
    const auto getPower = [](float a, float b) { return a * a + b * b; };
    const float* cosines = angles.cosines.data();
    const float* sines = angles.sines.data();
    for (std::size_t i = 1; i <= count / 2; ++i)
    {
        const float evenReal = real[i] + real[count - i];
        const float evenImaginary = imaginary[i] - imaginary[count - i];
        const float oddReal = imaginary[i] + imaginary[count - i];
        const float oddImaginary = real[count - i] - real[i];
        const float turnedReal = oddReal * cosines[i] + oddImaginary * sines[i];
        const float turnedImaginary = oddImaginary * cosines[i] - oddReal * sines[i];
        powers[i] = getPower(evenReal + turnedReal, evenImaginary + turnedImaginary);
        mirrored[i] = getPower(evenReal - turnedReal, evenImaginary - turnedImaginary);
    }
    for (std::size_t i = 1; i <= count / 2; ++i)
        powers[count - i] = mirrored[i];
    powers[0] = 4 * (real[0] + imaginary[0]) * (real[0] + imaginary[0]);
}

// The library can't plan on two threads at once.
std::mutex planning;
int sharedCount = 0;
} // namespace

/// Goes with its last user and not with the module: a host may exit while it still plays.
struct ZyFFTPlan::Shared
{
    explicit Shared(std::size_t signalSize) : size(signalSize), angles(signalSize)
    {
        ZyAlignedVector<float> signal(size);
        ZyAlignedVector<std::complex<float>> spectrum(size / 2 + 1);
        const int length = static_cast<int>(size);
        forward = fftwf_plan_dft_r2c_1d(length, signal.data(), AsLibraryType(spectrum.data()), FFTW_ESTIMATE);
        inverse = fftwf_plan_dft_c2r_1d(length, AsLibraryType(spectrum.data()), signal.data(), FFTW_ESTIMATE);
        pairs = fftwf_plan_dft_1d(length / 2, AsLibraryType(signal.data()), AsLibraryType(spectrum.data()),
                                  FFTW_FORWARD, FFTW_ESTIMATE);
        if (!forward || !inverse || !pairs)
            throw ZyException("Could not prepare the Fourier transform.");
        ++sharedCount;
    }
    ~Shared()
    {
        const std::lock_guard guard(planning);
        fftwf_destroy_plan(forward);
        fftwf_destroy_plan(inverse);
        fftwf_destroy_plan(pairs);
        if (--sharedCount > 0)
            return;
        delete std::exchange(plans, nullptr);
        fftwf_cleanup();
    }
    Shared(const Shared&) = delete;
    Shared& operator=(const Shared&) = delete;

    const std::size_t size;
    fftwf_plan forward, inverse;
    fftwf_plan pairs; ///< Takes each two samples for a complex number.
    SinesAndCosines angles;
};

/// They go with the last of them, for the same reason.
constinit ZyFFTPlan::Plans* ZyFFTPlan::plans = nullptr;

ZyFFTPlan::ZyFFTPlan(std::size_t size)
{
    assert(size > 0 && size % 2 == 0);
    const std::lock_guard guard(planning);
    if (!plans)
        plans = new Plans;
    std::weak_ptr<const Shared>& shared = (*plans)[size];
    m_shared = shared.lock();
    if (!m_shared)
        shared = m_shared = std::make_shared<const Shared>(size);
}

void ZyFFTPlan::Forward(float* signal, std::complex<float>* spectrum) const
{
    fftwf_execute_dft_r2c(m_shared->forward, signal, AsLibraryType(spectrum));
}

void ZyFFTPlan::ForwardToPowers(float* signal, float* work, float* powers) const
{
    // The library's transform of real samples spends half of its time on joining the two halves, with narrow vectors.
    const std::size_t count = m_shared->size / 2;
    fftwf_execute_dft(m_shared->pairs, AsLibraryType(signal), AsLibraryType(work));
    HalveAndSeparate(work, count, signal, signal + count);
    JoinEvenAndOdd(signal, signal + count, count, m_shared->angles, work, powers);
}

void ZyFFTPlan::Inverse(std::complex<float>* spectrum, float* signal) const
{
    fftwf_execute_dft_c2r(m_shared->inverse, AsLibraryType(spectrum), signal);
}
