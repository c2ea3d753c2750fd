#pragma once

#include "audio/ZyTrackSource.h"

/// Reads each track to its end and prints a row with its loudness and its strongest frequencies. What could not be
/// measured, and how far a long track has come, goes to the error stream.
void PrintMixTable(const std::vector<std::unique_ptr<ZyTrackSource>>& tracks);
