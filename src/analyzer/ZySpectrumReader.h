#pragma once

#include "analyzer/ZyCurve.h"
#include "analyzer/ZyPublishedSpectra.h"

#include <functional>
#include <memory>
#include <vector>

/// Turns a track's spectra into curves, once for all editors that ask for the same. Belongs to the GUI thread.
class ZySpectrumReader
{
public:
    explicit ZySpectrumReader(ZyPublishedSpectra& spectra) : m_spectra(spectra) {}

    /// The newest curve; valid until the next call. A kind that the track doesn't keep is all zeros.
    const ZyCurve& Read(ZySpectrumKind kind, double deharmonize);

    /// The newest spectra themselves, valid until the next call; no levels for a kind that the track doesn't keep.
    ZySpectrumLevels ReadLevels(ZySpectrumKind kind);

    /// Receives the average spectrum of every analysed block, one after the other. Use the levels during the call only.
    using BlockHandler = std::function<void(const ZySpectrumLevels& levels)>;

    /// Follows the track's blocks for as long as somebody keeps the result, which must not outlive this object.
    [[nodiscard]] std::shared_ptr<const void> Follow(BlockHandler handler);

    /// Gives all followers the blocks that came in since the last call, by anyone. At most 64 spectra wait.
    void DeliverBlocks();

private:
    struct Follower;

    void Replay(const ZySpectrum& spectrum);
    void StopRecording();

    ZyPublishedSpectra& m_spectra;

    ZyCurve m_curve{};
    ZySpectrumKind m_kind{};
    double m_deharmonize = -1;
    std::array<std::uint64_t, ZySpectrum::levelCount> m_numbers{};

    std::vector<std::weak_ptr<const Follower>> m_followers;
    std::shared_ptr<ZyPublishedSpectra::Queue> m_queue;
    std::vector<ZySpectrum> m_replayed; ///< By level, as they were when the last delivered block was analysed.
};
