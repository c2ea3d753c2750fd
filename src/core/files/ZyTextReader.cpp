#include "core/files/ZyTextReader.h"

#include "core/ZyException.h"
#include "core/files/ZyStream.h"

#include <algorithm>
#include <iterator>

namespace
{
/// The position of the first line feed or zero, or behind the last whole unit.
std::size_t FindLineEnd(std::string_view bytes, std::size_t unitSize)
{
    std::size_t position = 0;
    for (; position + unitSize <= bytes.size(); position += unitSize)
        if ((bytes[position] == '\n' || bytes[position] == '\0') && (unitSize == 1 || bytes[position + 1] == '\0'))
            break;
    return position;
}

ZyString RemoveCarriageReturns(const ZyString& line)
{
    if (!line.Find(u"\r"))
        return line;
    std::u16string rest;
    std::ranges::remove_copy(line, std::back_inserter(rest), u'\r');
    return rest;
}
} // namespace

ZyTextReader::ZyTextReader(ZyStream& stream, const ZyEncoding& encoding, std::size_t pieceSize)
    : m_stream(stream), m_encoding(encoding), m_pieceSize(pieceSize)
{
    std::string header(encoding.GetHeader().size(), '\0');
    stream.ReadRequired(std::as_writable_bytes(std::span(header)));
    if (header != encoding.GetHeader())
        throw ZyException("Invalid UTF8 header.");
}

std::optional<ZyString> ZyTextReader::ReadLine()
{
    std::string bytes;
    while (HasUnit() || ReadPiece())
        if (TakeUntilLineEnd(bytes))
            return RemoveCarriageReturns(m_encoding.Decode(bytes));
    const ZyString line = RemoveCarriageReturns(m_encoding.Decode(bytes));
    return line.IsEmpty() ? std::nullopt : std::optional(line);
}

bool ZyTextReader::ReadPiece()
{
    m_buffer.erase(0, m_position);
    m_position = 0;
    std::size_t count = 1;
    while (!HasUnit() && count > 0)
    {
        const std::size_t size = m_buffer.size();
        m_buffer.resize(size + m_pieceSize);
        count = m_stream.Read(std::as_writable_bytes(std::span(m_buffer).subspan(size)));
        m_buffer.resize(size + count);
    }
    return HasUnit();
}

/// Returns false when the line goes on behind the buffered bytes.
bool ZyTextReader::TakeUntilLineEnd(std::string& line)
{
    const auto rest = std::string_view(m_buffer).substr(m_position);
    const std::size_t length = FindLineEnd(rest, m_encoding.GetUnitSize());
    line += rest.substr(0, length);
    m_position += length;
    const bool isAtLineEnd = HasUnit();
    m_position += isAtLineEnd ? m_encoding.GetUnitSize() : 0;
    return isAtLineEnd;
}
