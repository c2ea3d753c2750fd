#pragma once

#include "analyzer/ZyIntegratedLoudness.h"
#include "analyzer/ZyLoudnessMeter.h"
#include "analyzer/ZyNewestSpectrum.h"
#include "analyzer/ZySpectralAnalyzer.h"
#include "analyzer/ZySpectrumRecorder.h"
#include "analyzer/ZyTrackClock.h"
#include "core/threads/ZyHandOver.h"

#include <atomic>
#include <mutex>

/// One track's audio, measured once however many editors watch it.
///
/// Its creator must keep it for as long as anyone reads it (tracks share it as std::shared_ptr).
class ZyMeasuredTrack
{
public:
    /// Tracks that play together should share the song's clock, which lets those with the same content measure the
    /// same, and have consecutive `turn` numbers: then they take turns with their heavy work.
    explicit ZyMeasuredTrack(int turn = 0, std::shared_ptr<ZySongClock> song = std::make_shared<ZySongClock>());

    /// Sets the format of what comes next. Any thread but the audio thread. Loudness that was measured before stays.
    void Initialize(double sampleRate, const ZyEffectChannels& channels);

    /// Any thread but the audio thread. Holds from the next block on.
    void Configure(const ZySpectrumSettings& settings);

    /// Any thread. The spectra of a paused track stand still; its loudness goes on.
    void SetPaused(bool paused) { m_paused.store(paused, std::memory_order_relaxed); }

    /// Audio thread: one block of samples per channel, none of them null. With fewer
    /// channels than the format has it is left out. Never allocates, waits or throws.
    void Process(std::span<const float* const> channels, std::size_t sampleCount,
                 const ZyBlockTime& blockTime = {}) noexcept;

    /// Audio thread: the next samples don't go on where the last ones ended.
    void Interrupt();

    double GetSampleRate() const { return m_sampleRate.load(std::memory_order_relaxed); }

    /// GUI thread.
    ZyNewestSpectrum& GetSpectrum();
    /// GUI thread.
    ZySpectrumRecorder& GetRecorder() { return m_recorder; }
    /// Any thread but the audio thread: frees what that has let go. Editors do it with each update.
    void Collect();
    /// Any thread may read it.
    const ZyLoudnessHistory& GetLoudness() const { return m_loudness; }

    // GUI thread: the measurement that all editors share. It goes on while none is open.
    const ZyIntegratedLoudness& GetIntegratedLoudness();
    /// The integrated one, and the highest of the moving one. Of a track that gets no audio at present, the moving one
    /// begins anew as well, or it would bring back what played before.
    void ResetLoudness(bool isSuspended);

private:
    void Prepare();
    void FeedAnalyzer(ZySpectralAnalyzer& analyzer, std::span<const float* const> channels, std::size_t sampleCount,
                      std::int64_t time);

    const int m_turn;
    std::mutex m_lock; ///< Never taken by the audio thread.
    ZySpectrumSettings m_settings;
    std::atomic<double> m_sampleRate = 0;
    ZyEffectChannels m_channels{0};
    std::atomic<bool> m_paused = false;
    std::atomic<bool> m_hasNewMeasurement = false; ///< That began while the track got no audio.

    // These belong to the audio thread.
    ZyTrackClock m_clock;
    bool m_isInterrupted = false;
    bool m_isLoudnessInterrupted = false; ///< Not by a pause.

    ZyPublishedSpectra m_spectra;
    ZyLoudnessHistory m_loudness;
    ZyIntegratedLoudness m_integrated;
    ZyHandOver<ZySpectralAnalyzer> m_analyzer;
    ZyHandOver<ZyLoudnessMeter> m_meter;
    ZyNewestSpectrum m_newest{m_spectra};
    ZySpectrumRecorder m_recorder{m_spectra};
};
