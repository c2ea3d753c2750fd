#include "dsp/ZyFFT.h"

#include "core/ZyException.h"

#include <fftw3.h>

#include <cassert>
#include <map>
#include <mutex>
#include <utility>

struct ZyFFT::Plans
{
    fftwf_plan forward = nullptr;
    fftwf_plan inverse = nullptr;
};

namespace
{
template <typename T>
T* Allocate(std::size_t count)
{
    void* memory = fftwf_malloc(count * sizeof(T));
    if (!memory)
        throw std::bad_alloc();
    return new (memory) T[count]();
}

fftwf_complex* AsLibraryType(std::complex<float>* values) { return reinterpret_cast<fftwf_complex*>(values); }
} // namespace

void ZyFFT::Release::operator()(void* memory) const { fftwf_free(memory); }

/// Plans are shared by size and freed, with all that the library keeps, when the module is unloaded.
const ZyFFT::Plans& ZyFFT::GetPlans(std::size_t size)
{
    struct Shared
    {
        std::mutex lock; // The library can't plan on two threads at once.
        std::map<std::size_t, Plans> plans;
        ~Shared()
        {
            for (auto& [planSize, entry] : plans)
            {
                fftwf_destroy_plan(entry.forward);
                fftwf_destroy_plan(entry.inverse);
            }
            fftwf_cleanup();
        }
    };
    static Shared shared;

    const std::scoped_lock guard(shared.lock);
    Plans& plans = shared.plans[size];
    if (!plans.inverse)
    {
        const std::unique_ptr<float[], Release> signal(Allocate<float>(size));
        const std::unique_ptr<std::complex<float>[], Release> spectrum(Allocate<std::complex<float>>(size / 2 + 1));
        const int length = static_cast<int>(size);
        plans.forward = fftwf_plan_dft_r2c_1d(length, signal.get(), AsLibraryType(spectrum.get()), FFTW_ESTIMATE);
        plans.inverse = fftwf_plan_dft_c2r_1d(length, AsLibraryType(spectrum.get()), signal.get(), FFTW_ESTIMATE);
        if (!plans.forward || !plans.inverse)
            throw ZyException("Could not prepare the Fourier transform.");
    }
    return plans;
}

ZyFFT::ZyFFT(std::size_t size)
    : m_size(size),
      m_plans(&GetPlans(size)),
      m_signal(Allocate<float>(size)),
      m_spectrum(Allocate<std::complex<float>>(size / 2 + 1))
{
    assert(size > 0 && size % 2 == 0);
}

ZyFFT::~ZyFFT() = default;
ZyFFT::ZyFFT(ZyFFT&&) noexcept = default;
ZyFFT& ZyFFT::operator=(ZyFFT&&) noexcept = default;

void ZyFFT::Forward() { fftwf_execute_dft_r2c(m_plans->forward, m_signal.get(), AsLibraryType(m_spectrum.get())); }

void ZyFFT::Inverse() { fftwf_execute_dft_c2r(m_plans->inverse, AsLibraryType(m_spectrum.get()), m_signal.get()); }
