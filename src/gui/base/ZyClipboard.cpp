#include "gui/base/ZyClipboard.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyWindowSystem.h"
#include "io/ZyMemoryStream.h"

#include <stdexcept>

static void Write(const std::string& format, std::string data)
{
    try
    {
        ZyWindowSystem::Get().GetDesktop().WriteClipboard(format, std::move(data));
    }
    catch (const std::runtime_error& error)
    {
        throw ZyException(ZyTranslate("Error opening system clipboard. ") + ZyTranslate(error.what()));
    }
}

static std::optional<std::string> Read(const std::string& format)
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

void ZyClipboard::SetText(const ZyString& text) { Write(ZyDesktop::textFormat, text.ToUTF8()); }

// Some programs send the zero that ends the text in their memory.
ZyString ZyClipboard::GetText() { return Read(ZyDesktop::textFormat).value_or("").c_str(); }

void ZyClipboard::SetItem(const ZyString& format, const ZyXMLItem& item)
{
    ZyMemoryStream document;
    item.Write(document);
    const auto data = document.GetData();
    Write(format.ToUTF8(), {reinterpret_cast<const char*>(data.data()), data.size()});
}

ZyXMLItem ZyClipboard::GetItem(const ZyString& format)
{
    const auto data = Read(format.ToUTF8());
    if (!data)
        throw ZyException(ZyTranslate("No data present in clipboard. "));
    auto document = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(*data)));
    ZyXMLItem item;
    item.Read(document);
    return item;
}
