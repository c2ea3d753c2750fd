#pragma once

/// What an effect learns about the song with every run. Without a playing host everything but the tempo is -1.
/// For an effect that does not want the transport, all of it is.
struct ZyProcessInfo
{
    double tempo = -1;    ///< Beats per minute.
    double position = -1; ///< Quarter notes, at the start of the run.
    double barStart = -1; ///< Quarter notes.
    int numerator = -1;
    int denominator = -1;
};
