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

struct ZyFFTPlan::Shared
{
    fftwf_plan forward = nullptr;
    fftwf_plan inverse = nullptr;
};

/// Plans are shared by size and freed, with all that the library keeps, when the module is unloaded.
ZyFFTPlan::ZyFFTPlan(std::size_t size)
{
    assert(size > 0 && size % 2 == 0);
    struct Plans
    {
        std::mutex lock; // The library can't plan on two threads at once.
        std::map<std::size_t, Shared> bySize;
        ~Plans()
        {
            for (auto& [planSize, plan] : bySize)
            {
                fftwf_destroy_plan(plan.forward);
                fftwf_destroy_plan(plan.inverse);
            }
            fftwf_cleanup();
        }
    };
    static Plans plans;

    const std::scoped_lock guard(plans.lock);
    Shared& shared = plans.bySize[size];
    m_shared = &shared;
    if (shared.inverse)
        return;
    ZyAlignedVector<float> signal(size);
    ZyAlignedVector<std::complex<float>> spectrum(size / 2 + 1);
    const int length = static_cast<int>(size);
    shared.forward = fftwf_plan_dft_r2c_1d(length, signal.data(), AsLibraryType(spectrum.data()), FFTW_ESTIMATE);
    shared.inverse = fftwf_plan_dft_c2r_1d(length, AsLibraryType(spectrum.data()), signal.data(), FFTW_ESTIMATE);
    if (!shared.forward || !shared.inverse)
        throw ZyException("Could not prepare the Fourier transform.");
}

void ZyFFTPlan::Forward(float* signal, std::complex<float>* spectrum) const
{
    fftwf_execute_dft_r2c(m_shared->forward, signal, AsLibraryType(spectrum));
}

void ZyFFTPlan::Inverse(std::complex<float>* spectrum, float* signal) const
{
    fftwf_execute_dft_c2r(m_shared->inverse, AsLibraryType(spectrum), signal);
}
