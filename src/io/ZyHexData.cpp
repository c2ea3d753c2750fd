/*
 * Turns binary data into hexadecimal text in an XML item and back by stacking streams. Encoding
 * sends the data through an optional zlib stream into a digit stream, which fills a text in
 * memory. Decoding builds the same stack over the item's text and pulls the data out of it.
 */
#include "io/ZyHexData.h"

#include "core/ZyException.h"
#include "io/ZyHexaStream.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXMLItem.h"
#include "io/ZyZLibStream.h"

namespace
{
/// Calls the function with a stream that reads the item's data.
template <typename Function>
void ReadData(const ZyXMLItem& item, bool isCompressed, Function function)
{
    const std::string digits = item.GetText().ToUTF8();
    auto text = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(digits)));
    ZyHexaStream bytes(text);
    if (!isCompressed)
        return function(bytes);
    ZyZLibStream data(bytes, ZyZLibStream::Mode::Decompress);
    function(data);
}
} // namespace

void ZyEncodeCompressedHexBlock(ZyXMLItem& item, std::span<const std::byte> data, bool compress)
{
    ZyMemoryStream text;
    ZyHexaStream digits(text);
    if (compress)
    {
        ZyZLibStream compressor(digits, ZyZLibStream::Mode::Compress);
        compressor.Write(data);
        // The compressor may hold data back until now, so this must come before the text is taken
        // below.
        compressor.FinishCompression();
    }
    else
        digits.Write(data);
    const auto written = text.GetData();
    item.SetText(std::string_view(reinterpret_cast<const char*>(written.data()), written.size()));
}

void ZyEncodeCompressedHex(ZyXMLItem& item, ZyStream& source, bool compress)
{
    ZyMemoryStream data;
    source.Seek(0);
    source.CopyTo(data);
    ZyEncodeCompressedHexBlock(item, data.GetData(), compress);
}

void ZyDecodeHexCompressed(const ZyXMLItem& item, ZyStream& destination, bool compressed)
{
    // Need not be 0: the data may be added behind what the stream already holds.
    const std::int64_t start = destination.GetPosition();
    ReadData(item, compressed, [&](ZyStream& data) { data.CopyTo(destination); });
    destination.Seek(start);
}

void ZyDecodeHexCompressedBlock(const ZyXMLItem& item, std::span<std::byte> block, bool compressed)
{
    ReadData(item, compressed, [&](ZyStream& data) {
        if (data.Read(block) < block.size() && compressed)
            throw ZyException("Value doesn't have correct format.");
        // Tries for one byte beyond the block. With a block of 16 bytes, compressed data of 17
        // fills it and then delivers one more here, which throws; uncompressed data may be longer,
        // and its rest is ignored.
        std::byte more[1];
        if (compressed && data.Read(more) > 0)
            throw ZyException("ZLIB stream has not been terminated.", ZyErrorCode::Data);
    });
}
