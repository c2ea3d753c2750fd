/*
 * Checks the Fourier transform of real signals against known partials, and the power spectrum
 * against the complex one. The object owns both buffers: Forward turns the signal into size / 2 +
 * 1 bins, and Inverse writes back into the signal. Neither direction divides by the size, so a
 * round trip multiplies by it.
 */
#include "dsp/ZyFFT.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

TEST(FFT, FindsEachPartialAndComesBackScaledBySize)
{
    ZyFFT fft(64);
    const auto signal = fft.GetSignal();
    for (std::size_t i = 0; i < signal.size(); ++i)
    {
        const double turn = 2 * std::numbers::pi * static_cast<double>(i) / 64;
        signal[i] = static_cast<float>(0.25 + std::cos(5 * turn) + 0.5 * std::sin(9 * turn));
    }
    const std::vector<float> before(signal.begin(), signal.end());

    fft.Forward();
    const auto spectrum = fft.GetSpectrum();
    ASSERT_EQ(spectrum.size(), 33u);
    for (std::size_t i = 0; i < spectrum.size(); ++i)
    {
        // Bin 0 holds 0.25 * 64 = 16. A partial puts half the size times its amplitude into its
        // bin: 32 for the cosine, and 0.5 * 32 = 16 on the negative imaginary axis for the sine.
        const std::complex<float> expected = i == 0   ? std::complex<float>(16, 0)
                                             : i == 5 ? std::complex<float>(32, 0)
                                             : i == 9 ? std::complex<float>(0, -16)
                                                      : 0;
        EXPECT_LT(std::abs(spectrum[i] - expected), 1e-5f) << i;
    }

    fft.Inverse();
    for (std::size_t i = 0; i < signal.size(); ++i)
        EXPECT_NEAR(signal[i], before[i] * 64, 1e-4f);
}

TEST(FFT, PowersAreThoseOfTheSpectrumAlsoFarBelowALoudTone)
{
    for (const std::size_t size : {2u, 4u, 6u, 64u, 94u, 4096u})
    {
        ZyFFT fft(size);
        const auto signal = fft.GetSignal();
        std::minstd_rand random(1);
        std::normal_distribution<float> noise(0, 1e-3f);
        for (std::size_t i = 0; i < size; ++i)
            signal[i] = std::sin(0.1f * static_cast<float>(i)) + noise(random);
        fft.Forward();
        ZyAlignedVector<float> work(size);
        std::vector<float> powers(size / 2);
        // The plan reads the signal after Forward has run, so Forward has to leave it as it was.
        // There are size / 2 powers, which leaves the topmost bin of the spectrum uncompared.
        ZyFFTPlan(size).ForwardToPowers(signal.data(), work.data(), powers.data());

        // The tolerance follows the loudest bin, a millionth of its amplitude, and amplitudes are
        // compared instead of powers so that the quiet noise bins still count.
        const float rounding = 1e-6f * std::sqrt(std::ranges::max(powers));
        for (std::size_t i = 0; i < powers.size(); ++i)
            EXPECT_NEAR(std::sqrt(powers[i]), std::abs(fft.GetSpectrum()[i]), rounding) << i << " of " << size;
    }
}
