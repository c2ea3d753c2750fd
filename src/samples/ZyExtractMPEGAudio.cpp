#include "samples/ZyExtractMPEGAudio.h"

#include "core/files/ZyInvalidFile.h"

namespace
{
// A system stream is a row of packs and packets, each behind a start code.
constexpr std::uint32_t packCode = 0x1BA, firstPacketCode = 0x1BB, lastPacketCode = 0x1FF, firstAudioCode = 0x1C0;

constexpr char invalidChunk[] = "Invalid MPEG header in WAVe file.";

/// Skips the stuffing, buffer size and time stamps that stand before a packet's data.
void SkipPacketHeader(ZyByteReader& packet)
{
    const auto nextHas = [&](std::uint32_t mask, std::uint32_t bits) {
        return packet.Has(1) && (packet.PeekBigEndian(1) & mask) == bits;
    };
    const bool isMPEG2 = packet.Has(3) && nextHas(0xC0, 0x80);
    if (isMPEG2)
        return packet.Skip(3 + (packet.PeekBigEndian(3) & 0xFF));
    while (nextHas(0xFF, 0xFF))
        packet.Skip(1);
    if (nextHas(0xC0, 0x40))
        packet.Skip(2);
    packet.Skip(nextHas(0xF0, 0x30) ? 10 : nextHas(0xF0, 0x20) ? 5 : 1);
}

std::vector<std::byte> SplitSystemStream(ZyByteReader reader)
{
    std::vector<std::byte> audio;
    while (reader.Has(6))
    {
        // The headers of packs tell nothing that we need, and never look like a start code.
        const std::uint32_t code = reader.PeekBigEndian(4);
        const bool isPacket = code >= firstPacketCode && code <= lastPacketCode;
        reader.Skip(isPacket ? 4 : 1);
        if (!isPacket)
            continue;
        ZyByteReader packet(reader.ReadUpTo(reader.ReadBigEndian(2)));
        if (code != firstAudioCode)
            continue;
        SkipPacketHeader(packet);
        audio.insert(audio.end(), packet.GetRest().begin(), packet.GetRest().end());
    }
    if (audio.empty())
        throw ZyInvalidFile("MPEG stream header error.");
    return audio;
}

ZyByteReader FindDataChunk(ZyByteReader reader)
{
    reader.Skip(12);
    while (true)
    {
        reader.Require(8, invalidChunk);
        const bool isData = reader.ReadIdentifier() == "data";
        const std::uint32_t length = reader.ReadLittleEndian(4);
        const ZyByteReader body(reader.ReadUpTo(length));
        if (isData)
            return body;
        // Not every writer pads a chunk of odd length, and no identifier begins with the pad's zero.
        if (length % 2 && reader.Has(1) && reader.PeekBigEndian(1) == 0)
            reader.Skip(1);
    }
}

void SkipInfoBlock(ZyByteReader& reader)
{
    reader.Require(8, invalidChunk);
    reader.Skip(4);
    const auto length = static_cast<std::int32_t>(reader.ReadBigEndian(4));
    if (length < 0)
        throw ZyInvalidFile(invalidChunk);
    reader.Skip(static_cast<std::uint32_t>(length));
}

void SkipID3Tag(ZyByteReader& reader)
{
    reader.Skip(6);
    std::uint32_t length = 0;
    for (const std::byte sevenBits : reader.ReadUpTo(4))
        length = length * 128 + std::to_integer<std::uint32_t>(sevenBits);
    reader.Skip(length);
}

void SkipToFrame(ZyByteReader& reader)
{
    constexpr int maxSteps = 1024;
    for (int step = 0; step < maxSteps && reader.Has(2); ++step)
    {
        // Further on, two full bytes are more likely filling than the start of a frame.
        const std::uint32_t word = reader.PeekBigEndian(2);
        if (word >= 0xFFF0 && (word != 0xFFFF || step == 0))
            return;
        reader.Skip(1);
    }
}
} // namespace

std::vector<std::byte> ZyExtractMPEGAudio(ZyByteReader reader)
{
    if (reader.Has(4) && reader.PeekBigEndian(4) == packCode)
        return SplitSystemStream(reader);
    if (reader.StartsWith("RIFF"))
        reader = FindDataChunk(reader);
    else if (reader.StartsWith("INFO"))
        SkipInfoBlock(reader);
    else
    {
        while (reader.StartsWith("ID3")) // Some programs put theirs before the one that is there.
            SkipID3Tag(reader);
        SkipToFrame(reader);
    }
    return {reader.GetRest().begin(), reader.GetRest().end()};
}
