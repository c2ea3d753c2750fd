#include "core/files/ZyTextWriter.h"

#include "core/files/ZyStream.h"

ZyTextWriter::ZyTextWriter(ZyStream& stream, const ZyEncoding& encoding)
    : m_stream(stream), m_encoding(encoding), m_buffer(encoding.GetHeader())
{}

void ZyTextWriter::Write(std::u16string_view text)
{
    m_buffer += m_encoding.Encode(text);
    if (m_buffer.size() >= 1024)
        Flush();
}

void ZyTextWriter::Flush()
{
    m_stream.Write(std::as_bytes(std::span(m_buffer)));
    m_buffer.clear();
}
