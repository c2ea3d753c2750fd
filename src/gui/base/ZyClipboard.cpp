#include "gui/base/ZyClipboard.h"

#include "core/ZyException.h"
#include "core/text/ZyEncoding.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/windows/ZyWindowSystem.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"

#include <algorithm>
#include <stdexcept>

void ZyClipboard::SetData(const ZyString& format, std::string data)
{
    if (data.empty())
        return;
    try
    {
        ZyWindowSystem::Get().GetDesktop().WriteClipboard(format.ToUTF8(), std::move(data));
    }
    catch (const std::runtime_error& error)
    {
        throw ZyException(ZyTranslate("Error opening system clipboard. ") + ZyTranslate(error.what()));
    }
}

namespace
{
std::optional<std::string> Read(const std::string& format)
{
    try
    {
        return ZyWindowSystem::Get().GetDesktop().ReadClipboard(format);
    }
    catch (const std::runtime_error& error)
    {
        throw ZyException(ZyTranslate("Error accessing clipboard. ") + ZyTranslate(error.what()));
    }
}
} // namespace

std::string ZyClipboard::GetData(const ZyString& format)
{
    if (auto data = Read(format.ToUTF8()))
        return *std::move(data);
    throw ZyException(ZyTranslate("No data present in clipboard. "));
}

void ZyClipboard::SetText(const ZyString& text) { SetData(ZyDesktop::textFormat, text.ToUTF8()); }

ZyString ZyClipboard::GetText()
{
    const std::string text = Read(ZyDesktop::textFormat).value_or("");
    std::size_t length = text.size();
    if (length > longestText)
        for (length = longestText; length > 0 && (text[length] & 0xC0) == 0x80;) // Not within a letter.
            --length;
    return ZyEncoding::GetUTF8().Decode({text.data(), length}); // Without the byte order mark of a file.
}

void ZyClipboard::SetItem(const ZyString& format, const ZyXMLItem& item)
{
    ZyMemoryStream document;
    ZyXML::Write(item, document);
    const auto data = document.GetData();
    SetData(format, {reinterpret_cast<const char*>(data.data()), data.size()});
}

ZyXMLItem ZyClipboard::GetItem(const ZyString& format)
{
    const std::string data = GetData(format);
    auto document = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(data)));
    return ZyXML::ReadCompressed(document, ZyXML::settingsLimits);
}
