#pragma once

#include "analyzer/ZyCurve.h"
#include "analyzer/ZyPublishedSpectra.h"

#include <functional>
#include <memory>
#include <vector>

/// Gives a track's spectra, one after the other, to all who follow it. Belongs to the GUI thread.
class ZySpectrumRecorder
{
public:
    explicit ZySpectrumRecorder(ZyPublishedSpectra& spectra) : m_spectra(spectra) {}

    /// Receives the spectrum of every analysed block, one after the other. Use the levels during the call only.
    using BlockHandler = std::function<void(const ZySpectrumLevels& levels)>;

    /// Follows the track's blocks for as long as somebody keeps the result, which must not outlive this object.
    [[nodiscard]] std::shared_ptr<const void> Follow(BlockHandler handler);

    /// Gives all followers the blocks that came in since the last call, by anyone. More than a
    /// second of them waits at every sample rate and resolution.
    void Deliver();

private:
    struct Follower;

    void Replay(const ZySpectrum& spectrum);
    void StopRecording();

    ZyPublishedSpectra& m_spectra;
    std::vector<std::weak_ptr<const Follower>> m_followers;
    std::shared_ptr<ZyPublishedSpectra::Queue> m_queue;
    std::vector<ZySpectrum> m_replayed; ///< By level, as they were when the last delivered block was analysed.
};
