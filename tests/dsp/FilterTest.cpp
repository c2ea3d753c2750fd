/*
 * Checks the filters, windows, convolution, smoothing and block buffering by what they do to a
 * signal. Most expectations come from an independent calculation: the transfer function of a
 * biquad, the energy of a filtered sine, or the plain sum of products that a faster method has to
 * match. The rest are tabulated values and the errors thrown for unknown types. Objects that carry
 * state are made anew for each case or reset between cases, since what is left from one signal
 * would leak into the next.
 */
#include "core/ZyException.h"
#include "dsp/ZyBiquadFilter.h"
#include "dsp/ZyConvolution.h"
#include "dsp/ZySignalWindow.h"
#include "dsp/ZySmoothingKernel.h"
#include "dsp/ZyWorkBuffer.h"
#include "support/Noise.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>
#include <numeric>

namespace
{
using Type = ZyBiquadFilter::Type;

double GetGain(const ZyBiquadFilter& filter, double frequency, double sampleRate)
{
    // This is the delay of one sample, z to the power of -1, on the unit circle. The feedback
    // coefficients are stored with the sign with which they are added to the output, hence the
    // minus signs in the denominator.
    const auto z = std::polar(1.0, -2 * std::numbers::pi * frequency / sampleRate);
    return 20 * std::log10(std::abs((filter.b0 + filter.b1 * z + filter.b2 * z * z) /
                                    (1.0 - filter.a1 * z - filter.a2 * z * z)));
}
} // namespace

TEST(Filter, EachTypeHasItsGainBelowAtAndAboveItsFrequency)
{
    // Marks a gain that only has to be very low: the test then asks for less than -40 dB, not for
    // -200.
    constexpr double none = -200;
    const struct
    {
        Type type;
        double below, at, above; ///< dB at 1 Hz, 1 kHz and 23 kHz
    } cases[] = {
        {Type::Peaking, 0, 6, 0},        {Type::LowShelf, 6, 3, 0},        {Type::HighShelf, 0, 3, 6},
        {Type::LowPass, 0, -3.01, none}, {Type::HighPass, none, -3.01, 0}, {Type::BandPass, none, 0, none},
        {Type::Notch, 0, none, 0},       {Type::AllPass, 0, 0, 0},         {Type::OnePoleAllPass, 0, 0, 0},
    };
    for (const auto& each : cases)
    {
        // With this quality the passes are at 20 * log10(0.7071) = -3.01 dB at their corner. The
        // shelves are there at half of their 6 dB, and the last argument means nothing to the
        // types whose rows show no 6 or 3.
        const auto filter = ZyBiquadFilter::Design(each.type, 1000, 48'000, std::numbers::sqrt2 / 2, 6);
        const auto expectGain = [&](double frequency, double expected) {
            const double gain = GetGain(filter, frequency, 48'000);
            if (expected == none)
                EXPECT_LT(gain, -40) << static_cast<int>(each.type) << ' ' << frequency;
            else
                EXPECT_NEAR(gain, expected, 0.05) << static_cast<int>(each.type) << ' ' << frequency;
        };
        expectGain(1, each.below);
        expectGain(1000, each.at);
        expectGain(23'000, each.above);
    }
    EXPECT_THROW(ZyBiquadFilter::Design(static_cast<Type>(11), 1000, 48'000, 1), ZyException);
}

TEST(Filter, DiesAwayWhateverItsFrequency)
{
    // The loop takes OnePoleAllPass for the last type, so one that is added after it would not be
    // tested.
    for (int type = 0; type <= static_cast<int>(Type::OnePoleAllPass); ++type)
        for (const double frequency : {11'000.0, 11'025.0, 12'000.0, 22'050.0, 1e9})
        {
            const auto filter = ZyBiquadFilter::Design(static_cast<Type>(type), frequency, 22'050, 2.5, 6);
            ZyBiquadState<double> state;
            // One impulse and then silence: a stable filter fades to nothing, while a pole on or
            // outside the unit circle would keep the output ringing or let it grow.
            double last = state.Process(filter, 1);
            for (int i = 0; i < 10'000; ++i)
                last = state.Process(filter, 0);
            EXPECT_LT(std::abs(last), 1e-6) << type << ' ' << frequency;
        }
}

TEST(Filter, LowPassKeepsWhatTheAnalysisShows)
{
    const struct
    {
        double frequency, gain, tolerance;
    } cases[] = {{20'000, 0, 0.15}, {24'900, -3.01, 0.05}, {48'000, -58, 3}};
    for (const auto& each : cases)
    {
        // A new filter for each frequency, because its state would carry the end of the last
        // signal into this one.
        ZyLowPass lowPass(24'900, 192'000);
        std::vector<float> signal(19'200);
        for (std::size_t i = 0; i < signal.size(); ++i)
            signal[i] =
                static_cast<float>(std::sin(2 * std::numbers::pi * each.frequency * static_cast<double>(i) / 192'000));
        lowPass.Process(signal, signal);
        // Only the second half is measured, when the filter has settled. A full sine has a mean
        // square of 1/2, so 9,600 samples hold an energy of 4,800, which is 0 dB.
        const double energy = std::inner_product(signal.begin() + 9'600, signal.end(), signal.begin() + 9'600, 0.0);
        EXPECT_NEAR(10 * std::log10(energy / 4'800), each.gain, each.tolerance) << each.frequency;
    }
}

TEST(Window, HasItsShape)
{
    const struct
    {
        ZySignalWindow type;
        double attenuation;
        float first, middle, sum;
    } cases[] = {
        {ZySignalWindow::Rectangular, 0, 1, 1, 101}, {ZySignalWindow::Hamming, 0, 0.07672f, 1, 53.91f},
        {ZySignalWindow::Hann, 0, 0, 1, 50},         {ZySignalWindow::Blackman, 0, 0, 1, 42},
        {ZySignalWindow::Sine, 0, 0, 1, 63.66f},     {ZySignalWindow::SinXByX, 0, 0.84147f, 1, 95.45f},
        {ZySignalWindow::Bartlett, 0, 0, 1, 50},     {ZySignalWindow::Gaussian, 0, 0.04394f, 1, 49.54f},
        {ZySignalWindow::Kaiser, 10, 1, 1, 101},     {ZySignalWindow::Kaiser, 60, 0.02040f, 0.9998f, 51.94f},
    };
    for (const auto& each : cases)
    {
        // An odd length has a true centre, at index 50. The sum catches a wrong shape between the
        // ends and the middle: for the Hann window it is 100 / 2 = 50.
        const auto window = ZyComputeSignalWindow(101, each.type, each.attenuation);
        ASSERT_EQ(window.size(), 101u);
        EXPECT_NEAR(window.front(), each.first, 1e-4) << static_cast<int>(each.type);
        EXPECT_NEAR(window[50], each.middle, 1e-3) << static_cast<int>(each.type);
        EXPECT_NEAR(std::accumulate(window.begin(), window.end(), 0.0f), each.sum, 0.05) << static_cast<int>(each.type);
    }
    EXPECT_THROW(ZyComputeSignalWindow(8, static_cast<ZySignalWindow>(9)), ZyException);

    auto complement = ZyComputeSignalWindow(8, ZySignalWindow::Rectangular);
    // Of eight ones the first four become 0 and the last four stay 1, so this does not simply
    // subtract each value from one.
    ZyComplementSignalWindow(complement);
    EXPECT_EQ(complement, (std::vector<float>{0, 0, 0, 0, 1, 1, 1, 1}));
}

TEST(Convolution, EqualsTheSumOfProducts)
{
    const auto signal = MakeNoise(300);
    const auto kernel = MakeNoise(41);
    // There is a result only where the whole kernel lies inside the signal: 300 - 41 + 1 = 260
    // values. The first one uses the samples 40 down to 0, because convolution runs through the
    // kernel backwards.
    std::vector<float> result(260);
    ZyConvolution(kernel, signal.size()).Apply(signal, result);
    for (std::size_t i = 0; i < result.size(); ++i)
    {
        double expected = 0;
        for (std::size_t k = 0; k < kernel.size(); ++k)
            expected += kernel[k] * signal[i + 40 - k];
        EXPECT_NEAR(result[i], expected, 1e-5) << i;
    }
}

TEST(SmoothingKernel, IsANormalizedBellThatKeepsItsShapeUntilTheRadiusChanges)
{
    ZySmoothingKernel kernel;
    // The outer tap counts twice: 2 * 0.0177 + 0.9647 is 1, so a constant curve keeps its level.
    EXPECT_NEAR(kernel.GetTaps()[0], 0.0177, 1e-4);
    EXPECT_NEAR(kernel.GetTaps()[1], 0.9647, 1e-4);
    kernel.SetRadius(2.2);
    const std::vector<float> before(kernel.GetTaps().begin(), kernel.GetTaps().end());
    // Both radii have the whole part 2, which does not count as a change: the taps have to stay
    // exactly those made for 2.2.
    kernel.SetRadius(2.9);
    EXPECT_EQ(std::vector<float>(kernel.GetTaps().begin(), kernel.GetTaps().end()), before);
}

TEST(SmoothingKernel, NarrowAndWideKernelsSmoothAlike)
{
    const auto curve = MakeNoise(200);
    // The widest kernels are longer than the curve of 200 values: a radius of 450 has 901 taps, so
    // wrapping goes round the curve several times.
    for (const double radius : {5.0, 30.0, 31.0, 150.0, 450.0})
        for (const auto ends : {ZySmoothingKernel::Ends::Hold, ZySmoothingKernel::Ends::Wrap})
        {
            ZySmoothingKernel kernel;
            kernel.SetRadius(radius);
            auto smooth = curve;
            kernel.Apply(smooth, ends);
            const int reach = static_cast<int>(radius);
            for (const int i : {0, 3, 100, 199})
            {
                double expected = 0;
                for (int k = -reach; k <= reach; ++k)
                {
                    const int position = i + k;
                    // The remainder of a negative number is negative in C++. Position -3 therefore
                    // becomes -3, then 197 by adding 200, and the second remainder brings
                    // positions that were not negative back into range.
                    const int inside = ends == ZySmoothingKernel::Ends::Hold ? std::clamp(position, 0, 199)
                                                                             : ((position % 200) + 200) % 200;
                    expected += static_cast<double>(kernel.GetTaps()[static_cast<std::size_t>(k + reach)]) *
                                static_cast<double>(curve[static_cast<std::size_t>(inside)]);
                }
                EXPECT_NEAR(smooth[static_cast<std::size_t>(i)], expected, 1e-5) << radius << ' ' << i;
            }
        }
}

TEST(WorkBuffer, AudioInPiecesOfAnyLengthIsWorkedOnInWholeBlocksAndComesOneBlockLate)
{
    constexpr std::size_t block = 512;
    const auto negate = [&](std::span<float> samples) {
        EXPECT_EQ(samples.size(), block);
        std::ranges::transform(samples, samples.begin(), std::negate());
    };
    ZyWorkBuffer<block> buffer;
    for (const std::size_t piece : {1u, 100u, 512u, 513u, 3000u})
    {
        std::vector<float> audio(3000), expected(audio.size());
        std::iota(audio.begin(), audio.end(), 1.0f);
        // The first 512 values stay zero, which is the delay of one block. From there on come -1,
        // -2 and so on.
        std::transform(audio.begin(), audio.end() - block, expected.begin() + block, std::negate());
        for (std::size_t start = 0; start < audio.size(); start += piece)
            buffer.Process(std::span(audio).subspan(start, std::min(piece, audio.size() - start)), negate);
        EXPECT_EQ(audio, expected) << piece;
        // 3,000 samples are five blocks and 440 samples more, which would otherwise come out at
        // the start of the next round. The second call shows that resetting an empty buffer
        // changes nothing.
        buffer.Reset();
        buffer.Reset();
    }
}
