#pragma once

#include <cstddef>
#include <span>

class ZyStream;
class ZyXMLItem;

// Binary data as the text of an XML item: two hexadecimal digits for each byte, of the data itself or of its zlib form.

/// Replaces the item's text.
void ZyEncodeCompressedHexBlock(ZyXMLItem& item, std::span<const std::byte> data, bool compress);
/// The same with all data of a stream, from its start.
void ZyEncodeCompressedHex(ZyXMLItem& item, ZyStream& source, bool compress);

/// Writes the data to a stream, which then stands where the data begins. What is no such text throws.
void ZyDecodeHexCompressed(const ZyXMLItem& item, ZyStream& destination, bool compressed);

/// Fills a block of fixed size. Compressed data must be as long as the block; uncompressed data that is shorter leaves
/// the rest as it is.
void ZyDecodeHexCompressedBlock(const ZyXMLItem& item, std::span<std::byte> block, bool compressed);
