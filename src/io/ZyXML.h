#pragma once

#include "io/ZyXMLItem.h"
#include "io/ZyZLibStream.h"

#include <functional>

class ZyStream;

/// Trees as XML documents: in streams, in files, and as the text of an item in another tree.
///
/// A tree has no place for comments, nor for where a text stood between elements: who reads a document of others and
/// writes it back loses them.
namespace ZyXML
{
/// Documents that are nested deeper, or have more elements and attributes, are neither read nor written: they could
/// fill the memory, however short they are.
inline constexpr int maximalDepth = 500;
inline constexpr std::size_t maximalParts = 4'000'000;

/// How much a document may hold.
struct Limits
{
    /// Without compression. Data that hardly get smaller, such as samples, may take more: `honestRatio` times their
    /// compressed size, and all that a document has that is not compressed.
    std::int64_t bytes = ZyZLibStream::defaultLimit;
    /// Elements and attributes. A document may have more where its bytes have room for them, compressed or not.
    std::size_t parts = maximalParts;
};
inline constexpr std::int64_t honestRatio = 8;
inline constexpr std::size_t bytesPerPart = 64; ///< So they take no more memory than long texts.

/// For what one object keeps in a project or a preset. These come from anywhere, and each instance holds its own. Eight
/// envelopes that are drawn pixel by pixel on a large screen, in each of eight slots, have 600,000 parts in projects of
/// older versions. Now such slots are packed one by one.
inline constexpr Limits settingsLimits{4 << 20, 600'000};

/// The root of the document in a stream, which is read to its end. The document is UTF-8 unless it declares another
/// encoding or begins with the mark of UTF-16.
ZyXMLItem Read(ZyStream& stream);
/// The document may be compressed with zlib or not. Throws when it exceeds the limits, or would do so once it is
/// written again.
ZyXMLItem ReadCompressed(ZyStream& stream, const Limits& limits = {});

/// Hears of an entry and its size as soon as it is read, and may change it. Returns whether it stays in the list.
using TakeEntry = std::function<bool(ZyXMLItem& entry, const Limits& size)>;
/// A list that others have made. Its entries are the elements of one name, each with the settings of one object, such
/// as a preset. Only the name and the size are told of one that is more than twice as large as settingsLimits allow;
/// the list without the entries' content has to keep them, or throws.
ZyXMLItem ReadList(ZyStream& stream, const ZyString& entryName, const TakeEntry& take);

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
/// What exceeds the limits is written without compression, so that ReadCompressed takes it with the same ones. Blanks
/// at its end make room for its parts.
void WriteCompressed(const ZyXMLItem& root, ZyStream& stream, const Limits& limits = {});
/// A failure leaves the old file as it was.
void WriteFile(const ZyXMLItem& root, const ZyString& path, Layout layout = Layout::Indented,
               const ZyString& encoding = "utf-8");
/// Replaces the item's text by what WriteCompressed makes of the root, in hexadecimal digits.
void StoreAsHexText(ZyXMLItem& item, const ZyXMLItem& root, const Limits& limits = {});
} // namespace ZyXML
