#pragma once

#include "core/text/ZyString.h"
#include "dsp/ZySampleBuffer.h"
#include "samples/ZyByteReader.h"

// Readers of audio files. Each gives the whole file or throws a ZyException that says what is wrong with it. They can
// take seconds, may run on any thread, and throw soon after their token asks them to stop.

/// A small compressed file can unfold to any size. This many samples of all channels together take a gigabyte, and are
/// 50 minutes of a CD.
inline constexpr std::size_t zyMaxDecodedSamples = 1 << 28;

/// Chooses the reader by the extension, and tries all of them for an unknown one. Also refuses files without samples,
/// files larger than so many samples, and whatever is no regular file: a preset may name any path.
ZySampleBuffer ZyLoadAudioFile(const ZyString& path, const std::stop_token& stop = {},
                               std::size_t maxSamples = zyMaxDecodedSamples);

ZySampleBuffer ZyLoadWAV(ZyByteReader reader); ///< Whole numbers or floats, without the extensible header.
ZySampleBuffer ZyLoadAIFF(ZyByteReader reader);
ZySampleBuffer ZyLoadKVT(ZyByteReader reader);

/// Skips damaged frames. Refuses rates below 11 kHz, and files that don't tell their length.
ZySampleBuffer ZyLoadFLAC(ZyByteReader reader, std::size_t maxSamples = zyMaxDecodedSamples);
/// Layers I to III: bare, behind an ID3 tag or an "INFO" block, in a RIFF file or in a system stream.
ZySampleBuffer ZyLoadMPEG(ZyByteReader reader, std::size_t maxSamples = zyMaxDecodedSamples);
