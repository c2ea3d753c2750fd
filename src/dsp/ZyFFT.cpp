#include "dsp/ZyFFT.h"

#include "core/ZyException.h"

#include <fftw3.h>

#include <cassert>
#include <map>
#include <mutex>

namespace
{
fftwf_complex* AsLibraryType(std::complex<float>* values) { return reinterpret_cast<fftwf_complex*>(values); }
} // namespace

// The library can't plan on two threads at once.
static std::mutex planning;
static int sharedCount = 0;

/// Goes with its last user and not with the module: a host may exit while it still plays.
struct ZyFFTPlan::Shared
{
    explicit Shared(std::size_t size)
    {
        ZyAlignedVector<float> signal(size);
        ZyAlignedVector<std::complex<float>> spectrum(size / 2 + 1);
        const int length = static_cast<int>(size);
        forward = fftwf_plan_dft_r2c_1d(length, signal.data(), AsLibraryType(spectrum.data()), FFTW_ESTIMATE);
        inverse = fftwf_plan_dft_c2r_1d(length, AsLibraryType(spectrum.data()), signal.data(), FFTW_ESTIMATE);
        if (!forward || !inverse)
            throw ZyException("Could not prepare the Fourier transform.");
        ++sharedCount;
    }
    ~Shared()
    {
        const std::scoped_lock guard(planning);
        fftwf_destroy_plan(forward);
        fftwf_destroy_plan(inverse);
        if (--sharedCount == 0)
            fftwf_cleanup();
    }
    Shared(const Shared&) = delete;
    Shared& operator=(const Shared&) = delete;

    fftwf_plan forward, inverse;
};

std::map<std::size_t, std::weak_ptr<const ZyFFTPlan::Shared>> ZyFFTPlan::plans;

ZyFFTPlan::ZyFFTPlan(std::size_t size)
{
    assert(size > 0 && size % 2 == 0);
    const std::scoped_lock guard(planning);
    std::weak_ptr<const Shared>& shared = plans[size];
    m_shared = shared.lock();
    if (!m_shared)
        shared = m_shared = std::make_shared<const Shared>(size);
}

void ZyFFTPlan::Forward(float* signal, std::complex<float>* spectrum) const
{
    fftwf_execute_dft_r2c(m_shared->forward, signal, AsLibraryType(spectrum));
}

void ZyFFTPlan::Inverse(std::complex<float>* spectrum, float* signal) const
{
    fftwf_execute_dft_c2r(m_shared->inverse, AsLibraryType(spectrum), signal);
}
