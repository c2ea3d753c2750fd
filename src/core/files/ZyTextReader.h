#pragma once

#include "core/text/ZyEncoding.h"

class ZyStream;

/// Reads text from a stream line by line. Line feeds and zero characters end a line; carriage returns are dropped.
///
/// The stream must outlive the reader, which reads ahead by up to `pieceSize` bytes. Failures of the stream throw.
class ZyTextReader
{
public:
    /// Checks the stream's header; throws "Invalid UTF8 header." when UTF-16 text does not begin with its mark.
    explicit ZyTextReader(ZyStream& stream, const ZyEncoding& encoding = ZyEncoding::GetUTF8(),
                          std::size_t pieceSize = 1024);

    /// Nothing at the end of the data. The last line needs no line feed.
    std::optional<ZyString> ReadLine();

private:
    bool HasUnit() const { return m_buffer.size() - m_position >= m_encoding.GetUnitSize(); }
    bool ReadPiece();
    bool TakeUntilLineEnd(std::string& line);

    ZyStream& m_stream;
    const ZyEncoding& m_encoding;
    std::size_t m_pieceSize;
    std::string m_buffer;
    std::size_t m_position = 0;
};
