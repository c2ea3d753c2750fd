#pragma once

#include "analyzer/ZyLoudness.h"

#include <array>
#include <cstdint>

/// The gated loudness of ITU-R BS.1770 over the last hour of a track, since the reader's own last reset.
///
/// Blocks are counted by loudness, so that a long session costs no more than a short one.
class ZyIntegratedLoudness
{
public:
    enum class Span
    {
        LastHour,
        Everything, ///< For a reader that updates at least once in every hour of sound.
    };

    ZyIntegratedLoudness() = default;
    explicit ZyIntegratedLoudness(Span span) : m_span(span) {}

    /// Takes in what the track published since the last call.
    void Update(const ZyLoudnessHistory& history);
    /// Counts from what comes next.
    void Reset(const ZyLoudnessHistory& history);
    /// Mean power of the blocks that pass both gates; 0 when none does.
    double GetPower() const { return m_power; }

private:
    static constexpr double absoluteGate = -70;
    static constexpr int classesPerUnit = 10;
    static constexpr std::size_t classCount = 1000; ///< Up to 30 LUFS. Whatever is louder counts as that.

    /// All blocks whose loudness is the same to a tenth of a unit.
    struct Class
    {
        double power = 0;
        std::int64_t count = 0;

        void Add(double morePower, std::int64_t moreBlocks);
        double GetMean() const { return count > 0 ? power / static_cast<double>(count) : 0; }
    };

    void Start(std::uint64_t firstHop);
    void AddBlock(double power, int count);
    double GetGatedPower();
    void MoveGate(std::size_t index);
    static std::size_t GetClass(double loudness);

    Span m_span = Span::LastHour;
    std::array<Class, classCount> m_classes{};
    Class m_all;                  ///< Everything above the absolute gate.
    Class m_aboveGate;            ///< All classes above the one that the relative gate cuts.
    std::size_t m_gate = 0;       ///< That class.
    std::uint64_t m_firstHop = 0; ///< Of the oldest block that counts.
    std::uint64_t m_nextHop = 0;  ///< Of the next block to take in.
    double m_power = 0;
};
