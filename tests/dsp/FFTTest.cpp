#include "dsp/ZyFFT.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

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
