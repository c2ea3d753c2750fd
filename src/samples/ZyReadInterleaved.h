#pragma once

#include "dsp/ZySampleBuffer.h"
#include "samples/ZyByteReader.h"

/// In samples of each channel. Long files are decoded in such pieces, to stop soon when they are asked to.
inline constexpr std::size_t zyPieceLength = 1 << 14;

/// As ZySampleBuffer::LoadInterleaved, of all that the reader has left.
ZySampleBuffer ZyReadInterleaved(ZyByteReader reader, ZyInterleavedFormat format, double sampleRate);
