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
    return ReadRequiredLine(reader) == "OK" ? ReadRequiredLine(reader) : ZyString();
}

bool ZyIsNewerVersion(const ZyString& version, const ZyString& than)
{
    return ListNumbers(version) > ListNumbers(than);
}
