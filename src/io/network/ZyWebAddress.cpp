#include "io/network/ZyWebAddress.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

#include <filesystem>

namespace
{
bool IsLetterOrDigit(char character)
{
    const char small = static_cast<char>(character | 0x20);
    return (character >= '0' && character <= '9') || (small >= 'a' && small <= 'z');
}

/// The scheme in front of "://"; a page's query may hold whole addresses.
std::optional<ZyString> FindScheme(const ZyString& url)
{
    const auto end = url.Find(u"://");
    if (!end || url.Mid(0, *end).Find(u"/") || url.Mid(0, *end).Find(u"?"))
        return std::nullopt;
    return url.Mid(0, *end);
}

std::uint16_t ParsePort(const ZyString& text, const ZyString& url)
{
    const std::int64_t port = text.ParseInteger();
    if (port > 0xFFFF)
        throw ZyException(ZyFormat(ZyTranslate("\"{0}\" is no valid address."), url), ZyErrorCode::InvalidArgument);
    return port <= 0 ? 80 : static_cast<std::uint16_t>(port);
}

template <typename Predicate>
ZyString Escape(const ZyString& text, Predicate isKept)
{
    std::string escaped;
    for (const char character : text.ToUTF8())
        if (isKept(character))
            escaped += character;
        else
            escaped += "%" + ZyString::FromUnsigned(static_cast<unsigned char>(character), 16, 2, u'0').ToUTF8();
    return escaped;
}
} // namespace

ZyWebAddress ZySplitURL(const ZyString& url)
{
    const auto scheme = FindScheme(url);
    if (scheme && scheme->ToLower() != "http")
    {
        const char* message = "Could not open \"{0}\": only unencrypted \"http\" connections are possible.";
        throw ZyException(ZyFormat(ZyTranslate(message), url), ZyErrorCode::HTTP);
    }
    const ZyString rest = url.Mid(scheme ? scheme->GetLength() + 3 : 0);
    const std::size_t hostEnd = rest.Find(u"/").value_or(rest.GetLength());
    const ZyString host = rest.Mid(0, hostEnd);
    const std::size_t nameEnd = host.Find(u":").value_or(hostEnd);
    return {host.Mid(0, nameEnd), hostEnd < rest.GetLength() ? rest.Mid(hostEnd) : "/",
            ParsePort(host.Mid(nameEnd + 1), url)};
}

ZyWebAddress ZyWebAddress::Follow(const ZyString& link) const
{
    const ZyString target = link.Mid(0, link.Find(u"#").value_or(ZyString::toEnd));
    if (FindScheme(target))
        return ZySplitURL(target);
    if (target.Find(u"//") == 0u)
        return ZySplitURL(target.Mid(2));

    const std::filesystem::path page = path.Mid(0, path.Find(u"?").value_or(ZyString::toEnd)).ToUTF8();
    const std::size_t queryStart = target.Find(u"?").value_or(target.GetLength());
    const std::string relative = target.Mid(0, queryStart).ToUTF8();
    const std::filesystem::path reached = relative.empty() ? page : page.parent_path() / relative;
    return {host, reached.lexically_normal().string() + target.Mid(queryStart), port};
}

ZyString ZyEncodeFormValue(const ZyString& value, std::string_view kept)
{
    return Escape(value, [&](char c) { return IsLetterOrDigit(c) || kept.find(c) != kept.npos; });
}

ZyString ZyEscapeURLPath(const ZyString& path)
{
    return Escape(path, [](char c) { return c > ' '; }); // Bytes above 127 are negative.
}
