#include "analyzer/ZySpectralAnalyzer.h"

#include "dsp/ZyFastLog.h"
#include "dsp/ZySignalWindow.h"

#include <algorithm>
#include <bit>
#include <numeric>

namespace
{
/// Rates above 100 kHz are analysed at half of them, or a quarter, so that the result stays above 50 kHz.
std::size_t GetDecimation(double sampleRate)
{
    if (sampleRate <= 100'000)
        return 1;
    const auto factor = std::bit_ceil(static_cast<std::size_t>(sampleRate) / 50'000);
    return sampleRate / static_cast<double>(factor) < 50'000 ? factor / 2 : factor;
}
} // namespace

ZySpectralAnalyzer::ZySpectralAnalyzer(double sampleRate, const ZySpectrumSettings& settings,
                                       ZyPublishedSpectra& published)
    : m_levels(settings.superResolution ? ZySpectrum::levelCount : 1),
      m_fft(ZySpectrum::blockSize),
      m_window(ZyComputeSignalWindow(ZySpectrum::blockSize, ZySignalWindow::Hann)),
      m_inputRate(sampleRate),
      m_decimation(GetDecimation(sampleRate)),
      m_antiAlias(24'900, sampleRate)
{
    const float sum = std::accumulate(m_window.begin(), m_window.end(), 0.0f);
    for (float& value : m_window)
        value /= sum;

    double rate = sampleRate / static_cast<double>(m_decimation);
    for (std::size_t i = 0; i < m_levels.size(); ++i, rate /= 2)
    {
        m_levels[i].sampleRate = rate;
        m_levels[i].samples.resize(ZySpectrum::blockSize);
        for (std::size_t kind = 0; kind < ZySpectrum::kindCount; ++kind)
        {
            if (!settings.kinds[kind])
                continue;
            const auto spectrumKind = static_cast<ZySpectrumKind>(kind);
            m_levels[i].processors[kind] = {
                ZyBlockProcessor::Create(spectrumKind, rate / ZySpectrum::step, settings.averageTime),
                &published.Demand(spectrumKind, i)};
        }
    }
}

void ZySpectralAnalyzer::TakeOver(ZySpectralAnalyzer& previous)
{
    if (m_inputRate != previous.m_inputRate)
        return;
    m_skip = previous.m_skip;
    m_antiAlias = previous.m_antiAlias;
    for (std::size_t i = 0; i < std::min(m_levels.size(), previous.m_levels.size()); ++i)
    {
        Level& level = m_levels[i];
        Level& former = previous.m_levels[i];
        level.number = former.number;
        level.fill = former.fill;
        level.samples.swap(former.samples);
        level.halfBand = former.halfBand;
        for (std::size_t kind = 0; kind < ZySpectrum::kindCount; ++kind)
        {
            auto& blocks = level.processors[kind].blocks;
            auto& formerBlocks = former.processors[kind].blocks;
            if (blocks && formerBlocks && blocks->IsLike(*formerBlocks))
                blocks.swap(formerBlocks);
        }
    }
}

void ZySpectralAnalyzer::Process(std::span<const float> samples)
{
    if (m_decimation == 1)
        return Append(0, samples);
    while (!samples.empty())
    {
        const auto part = samples.first(std::min(samples.size(), m_decimated.size()));
        Append(0, Decimate(part));
        samples = samples.subspan(part.size());
    }
}

std::span<const float> ZySpectralAnalyzer::Decimate(std::span<const float> samples)
{
    m_antiAlias.Process(samples, m_decimated);
    std::size_t count = 0;
    for (; m_skip < samples.size(); m_skip += m_decimation)
        m_decimated[count++] = m_decimated[m_skip];
    m_skip -= samples.size();
    return std::span(m_decimated).first(count);
}

void ZySpectralAnalyzer::Append(std::size_t index, std::span<const float> samples)
{
    Level& level = m_levels[index];
    while (!samples.empty())
    {
        const std::size_t count = std::min(samples.size(), ZySpectrum::blockSize - level.fill);
        std::copy_n(samples.begin(), count, level.samples.begin() + static_cast<std::ptrdiff_t>(level.fill));
        level.fill += count;
        samples = samples.subspan(count);
        if (level.fill == ZySpectrum::blockSize)
            Analyse(index);
    }
}

void ZySpectralAnalyzer::Analyse(std::size_t index)
{
    if (index + 1 < m_levels.size())
        HandOn(index);

    Level& level = m_levels[index];
    ComputeBins(level.samples);
    ++level.number;
    for (Processor& processor : level.processors)
    {
        if (!processor.blocks)
            continue;
        processor.blocks->ProcessBlock(m_bins);
        Publish(level, processor);
    }
    std::copy(level.samples.begin() + ZySpectrum::step, level.samples.end(), level.samples.begin());
    level.fill = ZySpectrum::blockSize - ZySpectrum::step;
}

/// The next level gets every second one of the new samples.
void ZySpectralAnalyzer::HandOn(std::size_t index)
{
    Level& level = m_levels[index];
    level.halfBand.Process(std::span(level.samples).last<ZySpectrum::step>(), m_handedOn);
    for (std::size_t i = 0; i < m_handedOn.size() / 2; ++i)
        m_handedOn[i] = m_handedOn[2 * i];
    Append(index + 1, std::span(m_handedOn).first<ZySpectrum::step / 2>());
}

void ZySpectralAnalyzer::ComputeBins(std::span<const float> samples)
{
    const auto signal = m_fft.GetSignal();
    for (std::size_t i = 0; i < signal.size(); ++i)
        signal[i] = samples[i] * m_window[i];
    m_fft.Forward();
    const auto* spectrum = m_fft.GetSpectrum().data();
    for (std::size_t i = 0; i < m_bins.size(); ++i)
    {
        const float power = spectrum[i].real() * spectrum[i].real() + spectrum[i].imag() * spectrum[i].imag();
        m_bins[i] = 0.5f * ZyFastLog(std::max(power, 1e-20f));
    }
}

void ZySpectralAnalyzer::Publish(Level& level, Processor& processor)
{
    ZySpectrum& spectrum = processor.published->GetNext();
    spectrum.sampleRate = level.sampleRate;
    spectrum.number = level.number;
    spectrum.isOnlyLevel = m_levels.size() == 1;
    processor.blocks->GetResult(spectrum.bins);
    processor.published->Publish();
}
