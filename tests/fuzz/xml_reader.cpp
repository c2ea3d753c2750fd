// Any bytes are read or refused. What was read can be written, and is the same when it is read again.

#include "Require.h"
#include "core/ZyException.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

namespace
{
ZyXMLItem Read(std::span<const std::byte> document)
{
    auto stream = ZyMemoryStream::ReadFrom(document);
    return ZyXML::Read(stream);
}

/// Runs of blanks in texts, which only numeric references bring in, become one blank.
void JoinBlanks(ZyXMLItem& item)
{
    std::u16string text;
    for (const char16_t character : item.GetText())
        if (const bool isBlank = character == u' ' || character == u'\t' || character == u'\r'; !isBlank)
            text += character;
        else if (!text.ends_with(u' '))
            text += u' ';
    item.SetText(text);
    for (const auto& subItem : item.GetSubItems())
        JoinBlanks(*subItem);
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    ZyXMLItem item;
    try
    {
        item = Read(std::as_bytes(std::span(data, size)));
    }
    catch (const ZyException&)
    {
        return 0;
    }
    JoinBlanks(item);
    for (const ZyXML::Layout layout : {ZyXML::Layout::Compact, ZyXML::Layout::Indented})
    {
        ZyMemoryStream written;
        ZyXML::Write(item, written, layout);
        Require(Read(written.GetData()) == item);
    }
    return 0;
}
