#pragma once

#include <cstdint>
#include <optional>

/// What an effect learns with every run. Without a playing host the song's numbers are -1, all but the tempo; for an
/// effect that does not want the transport, that one is too.
struct ZyProcessInfo
{
    bool IsPlaying() const { return numerator > 0; }

    double tempo = -1;    ///< Beats per minute.
    double position = -1; ///< Quarter notes, at the start of the run.
    double barStart = -1; ///< Quarter notes.
    int numerator = -1;
    int denominator = -1;
    int offset = 0; ///< Samples from the start of the host's block to that of the run. MIDI events count the same way.
    /// Where the run begins on the time that ZyTransport::samplePosition tells of, also while the song stands.
    std::optional<std::int64_t> samplePosition = std::nullopt;
};
