#pragma once

#include <cstdint>
#include <limits>
#include <optional>

/// Where the host is in the song. The audio thread's: the host adapter brings it up to date before each block, from
/// what the host really knows; the rest keeps its values.
class ZyTransport
{
public:
    double tempo = 120;      ///< Beats per minute.
    double songPosition = 0; ///< Quarter notes, at the start of the block.
    double barStart = 0;     ///< Quarter notes.
    int numerator = 4;
    int denominator = 4;
    double cycleStart = -1; ///< Quarter notes; both are -1 while the host does not loop.
    double cycleEnd = -1;
    /// Samples at the start of the block, on a time that all tracks of the host have in common: the song's while it
    /// plays, else what the host counts instead. Nothing where it doesn't tell.
    std::optional<std::int64_t> samplePosition;

    /// Takes the start of the bar without the host's small errors. After bars of another time signature it may lie
    /// between the beats of the present one.
    void SetBarStart(double position);
    double GetBarLength() const; ///< Quarter notes.
    /// At a position within the block, which may lie in a later bar than its start.
    double GetBarStartAt(double position) const;

    /// Once for each block that has samples; NaN where the host doesn't tell. What can't be a position, or stands still
    /// from block to block, counts as none.
    void SetSamplePosition(double position);

    /// An empty or backward cycle counts as none.
    void SetCycle(double start, double end);
    void ClearCycle() { cycleStart = cycleEnd = -1; }

    /// Call it after the song position is set: a jump by more than two quarter notes is noticed here.
    void SetPlaying(bool playing);

    bool IsPlaying() const { return m_playing; }
    bool HasJumped() const { return m_jumped; }
    bool HasPlayingChanged() const { return m_playingChanged; }

private:
    bool m_playing = false;
    bool m_jumped = false;
    bool m_playingChanged = false;
    double m_previousPosition = 0;
    double m_previousSamplePosition = std::numeric_limits<double>::quiet_NaN();
};
