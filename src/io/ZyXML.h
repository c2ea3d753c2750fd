#pragma once

#include "io/ZyXMLItem.h"
#include "io/ZyZLibStream.h"

class ZyStream;

/// Trees as XML documents: in streams, in files, and as the text of an item in another tree.
namespace ZyXML
{
/// Documents that are nested deeper, or have more elements and attributes, are neither read nor written: a few
/// compressed bytes could fill the memory with them.
inline constexpr int maximalDepth = 500;
inline constexpr std::size_t maximalParts = 4'000'000;

/// What a compressed document may hold.
struct Limits
{
    std::int64_t bytes = ZyZLibStream::defaultLimit; ///< Without compression.
    std::size_t parts = maximalParts;
};
/// For what one object keeps in a project or a preset. These come from anywhere, and each instance holds its own.
inline constexpr Limits settingsLimits{4 << 20, 100'000};

/// The root of the document in a stream, which is read to its end. The document is UTF-8 unless it declares another
/// encoding or begins with the mark of UTF-16.
ZyXMLItem Read(ZyStream& stream);
/// The document may be compressed with zlib or not. Throws when a compressed one exceeds the limits.
ZyXMLItem ReadCompressed(ZyStream& stream, const Limits& limits = {});
ZyXMLItem ReadFile(const ZyString& path);
/// From an item's text: a document in hexadecimal digits, compressed or not.
ZyXMLItem ReadHexText(const ZyXMLItem& item, const Limits& limits = {});

enum class Layout
{
    Indented, ///< For files.
    Compact   ///< For what is compressed.
};
/// Writes without the characters that the encoding lacks. Throws when an element or an attribute has no name or one
/// that can't be read back, and when ZyEncoding::GetCodec knows no such encoding.
void Write(const ZyXMLItem& root, ZyStream& stream, Layout layout = Layout::Indented,
           const ZyString& encoding = "utf-8");
/// What exceeds the limits is written without compression, so that ReadCompressed takes it with the same ones.
void WriteCompressed(const ZyXMLItem& root, ZyStream& stream, const Limits& limits = {});
/// A failure leaves the old file as it was.
void WriteFile(const ZyXMLItem& root, const ZyString& path, Layout layout = Layout::Indented,
               const ZyString& encoding = "utf-8");
/// Replaces the item's text by what WriteCompressed makes of the root, in hexadecimal digits.
void StoreAsHexText(ZyXMLItem& item, const ZyXMLItem& root, const Limits& limits = {});
} // namespace ZyXML
