/*
 * Writes a tree of XML items as text to a stream or file, deflated, or as hex text inside another
 * item. One writer object serves one document: its constructor puts out the declaration, then
 * Write recurses through the tree in one of two layouts and flushes. Both layouts send their start
 * tags through WriteTag, which checks names, depth and part count just before the output, so a
 * tree that fails a check may leave its beginning in the stream.
 */
#include "core/ZyException.h"
#include "core/files/ZyTextWriter.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyHexData.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "io/ZyXMLEntities.h"
#include "io/ZyZLibStream.h"

#include <algorithm>

namespace
{
class ZyXMLWriter
{
public:
    ZyXMLWriter(ZyStream& stream, const ZyString& encoding)
        : m_encoding(ZyEncoding::GetCodec(encoding)), m_writer(stream, m_encoding)
    {
        m_writer.WriteLine("<?xml version=\"1.0\" encoding=\"" + encoding + "\"?>");
    }

    /// Returns how many parts there are.
    std::size_t Write(const ZyXMLItem& root, ZyXML::Layout layout)
    {
        if (layout == ZyXML::Layout::Compact)
            WriteCompact(root, 0);
        else
            WriteIndented(root, 0);
        m_writer.Flush();
        return m_parts;
    }

private:
    /// Everything up to the bracket that ends the tag.
    void WriteTag(const ZyXMLItem& item, int depth)
    {
        CheckName(item.GetName());
        // The root has depth 0, so maximalDepth levels fit. This also bounds the recursion of both
        // layouts.
        if (depth >= ZyXML::maximalDepth)
            throw ZyException(ZyTranslate("XML elements are nested too deeply."));
        // With three attributes an element adds 4. Text adds nothing.
        m_parts += 1 + item.GetAttributes().size();
        if (m_parts > ZyXML::maximalParts)
            throw ZyException(ZyTranslate("There are too many XML elements."));
        m_writer.Write(u"<" + item.GetName());
        for (const auto& [name, value] : item.GetAttributes())
        {
            CheckName(name);
            m_writer.Write(u" " + name + u"=\"");
            m_writer.Write(ZyEscapeAttribute(value));
            m_writer.Write(u"\"");
        }
    }

    void CheckName(const ZyString& name) const
    {
        if (name.IsEmpty())
            throw ZyException(ZyTranslate("XML entity cannot have empty name."));
        // XML has no character references in names, so a character that the encoding lacks can't
        // be written another way. Encoding and decoding the name reveals such a loss.
        const bool holdsAll =
            &m_encoding == &ZyEncoding::GetUTF8() || m_encoding.Decode(m_encoding.Encode(name)) == name;
        if (!holdsAll || !ZyIsXMLName(name))
            throw ZyException(ZyFormat(ZyTranslate("XML entity cannot have the name \"{0}\"."), name));
    }

    static bool IsLeaf(const ZyXMLItem& item) { return item.GetText().IsEmpty() && item.GetSubItems().empty(); }

    void WriteCompact(const ZyXMLItem& item, int depth)
    {
        WriteTag(item, depth);
        if (IsLeaf(item))
            m_writer.Write(u"/>");
        else
        {
            m_writer.Write(u">");
            m_writer.Write(ZyEscapeText(item.GetText()));
            for (const auto& subItem : item.GetSubItems())
                WriteCompact(*subItem, depth + 1);
            m_writer.Write(u"</" + item.GetName() + u">");
        }
        // Whatever lies deeper stays on the line of the root's child that holds it. A root with
        // two childless, empty children takes three lines.
        if (depth <= 1)
            m_writer.Write(u"\n");
    }

    void WriteIndented(const ZyXMLItem& item, int depth)
    {
        const std::u16string indent(static_cast<std::size_t>(std::min(depth, 32)), u'\t');
        m_writer.Write(indent);
        WriteTag(item, depth);
        if (IsLeaf(item))
            return m_writer.WriteLine("/>");
        m_writer.WriteLine(">");
        WriteTextLines(ZyEscapeText(item.GetText()), indent + u'\t');
        for (const auto& subItem : item.GetSubItems())
            WriteIndented(*subItem, depth + 1);
        m_writer.WriteLine(indent + u"</" + item.GetName() + u">");
    }

    /// Breaks lines at the first blank behind 60 characters, since the reader turns line ends into blanks.
    void WriteTextLines(std::u16string_view text, std::u16string_view indent)
    {
        constexpr std::size_t lineLength = 60;
        while (!text.empty())
        {
            // With blanks at 64 and 127, a text of 130 characters gives lines of 64, 62 and 2.
            // Without a blank from 60 on, the whole rest becomes one line.
            const std::u16string_view line = text.substr(0, text.find(u' ', lineLength));
            m_writer.Write(indent);
            m_writer.WriteLine(line);
            // The blank at the break goes, too, since the line end stands for it. The last line
            // has none, hence the minimum.
            text.remove_prefix(std::min(line.size() + 1, text.size()));
        }
    }

    // Must stay declared before the writer, whose initialization uses it.
    const ZyEncoding& m_encoding;
    ZyTextWriter m_writer;
    std::size_t m_parts = 0;
};
} // namespace

void ZyXML::Write(const ZyXMLItem& root, ZyStream& stream, Layout layout, const ZyString& encoding)
{
    ZyXMLWriter(stream, encoding).Write(root, layout);
}

void ZyXML::WriteCompressed(const ZyXMLItem& root, ZyStream& stream, const Limits& limits)
{
    ZyMemoryStream document;
    const std::size_t parts = ZyXMLWriter(document, "utf-8").Write(root, Layout::Compact);
    // Too many parts demand a document of at least parts * bytesPerPart bytes. If that is 5000 and
    // the text has 4200, 800 blanks follow, which XML allows behind the root. If only the size is
    // over its limit, room is 0 and no blanks are added.
    const std::size_t length = document.GetData().size(), room = parts > limits.parts ? parts * bytesPerPart : 0;
    if (room > 0 || document.GetSize() > limits.bytes)
    {
        stream.Write(document.GetData());
        const std::string blanks(std::max(room, length) - length, ' ');
        return stream.Write(std::as_bytes(std::span(blanks)));
    }
    ZyZLibStream compressor(stream, ZyZLibStream::Mode::Compress, limits.bytes);
    compressor.Write(document.GetData());
    // Without this call the compressor would keep the end of the data to itself.
    compressor.FinishCompression();
}

void ZyXML::WriteFile(const ZyXMLItem& root, const ZyString& path, Layout layout, const ZyString& encoding)
{
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Create);
    Write(root, file, layout, encoding);
    file.Close();
}

void ZyXML::StoreAsHexText(ZyXMLItem& item, const ZyXMLItem& root, const Limits& limits)
{
    ZyMemoryStream document;
    WriteCompressed(root, document, limits);
    ZyEncodeCompressedHex(item, document, false);
}
