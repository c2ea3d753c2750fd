#pragma once

#include "core/text/ZyEncoding.h"

class ZyStream;

/// Writes text to a stream in pieces of about a kilobyte. The stream must outlive the writer.
class ZyTextWriter
{
public:
    /// Writes the encoding's header.
    explicit ZyTextWriter(ZyStream& stream, const ZyEncoding& encoding = ZyEncoding::GetUTF8());

    void Write(std::u16string_view text);
    void WriteLine(const ZyString& text) { Write(text + "\n"); }
    /// Must end the writing: what is still buffered when the writer goes is lost.
    void Flush();

private:
    ZyStream& m_stream;
    const ZyEncoding& m_encoding;
    std::string m_buffer;
};
