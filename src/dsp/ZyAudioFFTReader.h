#pragma once

#include "dsp/ZyFFT.h"
#include "dsp/ZyOverlappingFrames.h"
#include "dsp/ZySignalWindow.h"
#include "dsp/ZyVector.h"

#include <complex>
#include <span>
#include <vector>

/// Turns a stream of samples into the spectra of overlapping frames, weighted with a Hann window.
class ZyAudioFFTReader
{
public:
    ZyAudioFFTReader(std::size_t frameSize, std::size_t overlap)
        : m_frames(frameSize, overlap),
          m_window(ZyComputeSignalWindow(static_cast<int>(frameSize), ZySignalWindow::Hann)),
          m_fft(frameSize)
    {}

    /// Calls `analyse(std::span<const std::complex<float>>)`, unscaled, for every frame that the samples complete.
    template <typename Analyse>
    void Feed(std::span<const float> samples, Analyse&& analyse)
    {
        m_frames.Feed(samples, [&](std::span<const float> frame) {
            ZyVectorMultiply(m_fft.GetSignal(), frame, m_window);
            m_fft.Forward();
            analyse(std::span<const std::complex<float>>(m_fft.GetSpectrum()));
        });
    }

private:
    ZyOverlappingFrames m_frames;
    std::vector<float> m_window;
    ZyFFT m_fft;
};
