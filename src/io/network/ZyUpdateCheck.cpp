#include "io/network/ZyUpdateCheck.h"

#include "core/ZyException.h"
#include "core/files/ZyTextReader.h"
#include "core/text/ZyTranslate.h"
#include "io/network/ZyHTTPStream.h"

namespace
{
ZyString ReadRequiredLine(ZyTextReader& reader)
{
    if (const std::optional<ZyString> line = reader.ReadLine())
        return *line;
    throw ZyException(ZyTranslate("The server's reply is incomplete."), ZyErrorCode::HTTP);
}

bool IsVersion(const ZyString& text)
{
    constexpr std::size_t longest = 20;
    return text.GetLength() <= longest && std::u16string_view(text).find_first_of(u"0123456789") != ZyString::toEnd &&
           std::u16string_view(text).find_first_not_of(u"0123456789.") == ZyString::toEnd;
}

/// What hotels and the like send in place of any page, until one has logged in.
bool IsWebPage(ZyString firstLine) { return firstLine.Trim().IsEmpty() || firstLine.Find(u"<").has_value(); }

std::vector<std::int64_t> ListNumbers(const ZyString& version)
{
    std::vector<std::int64_t> numbers;
    for (const ZyString& part : version.SplitByChar(u'.'))
        numbers.push_back(part.ParseInteger());
    while (!numbers.empty() && numbers.back() == 0)
        numbers.pop_back();
    return numbers;
}
} // namespace

ZyString ZyFetchNewestVersion(const ZyString& page, const ZyString& product, std::stop_token stop)
{
    ZyHTTPStream http(std::move(stop));
    http.OpenGet(ZySplitURL(page), {{"cmd", "check"}, {"product", product}});
    if (!http.Request())
        throw ZyException(ZyTranslate("The server refused the request."), ZyErrorCode::HTTP);
    ZyTextReader reader(http);
    const ZyString answer = ReadRequiredLine(reader);
    const ZyString version = answer == "OK" ? ReadRequiredLine(reader) : ZyString();
    if (answer == "OK" ? !IsVersion(version) : IsWebPage(answer))
        throw ZyException(ZyTranslate("The server's reply is no answer."), ZyErrorCode::HTTP);
    return version;
}

bool ZyIsNewerVersion(const ZyString& version, const ZyString& than)
{
    return ListNumbers(version) > ListNumbers(than);
}
