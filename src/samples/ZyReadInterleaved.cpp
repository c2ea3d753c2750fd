#include "samples/ZyReadInterleaved.h"

ZySampleBuffer ZyReadInterleaved(ZyByteReader reader, ZyInterleavedFormat format, double sampleRate)
{
    const std::size_t frameSize = format.GetFrameSize(), length = reader.GetRest().size() / frameSize;
    const auto readPiece = [&] {
        return ZySampleBuffer::LoadInterleaved(reader.ReadUpTo(zyPieceLength * frameSize), format, sampleRate);
    };
    ZySampleBuffer samples = readPiece();
    samples.Reserve(length);
    while (samples.GetLength() < length)
        samples.Append(readPiece());
    return samples;
}
