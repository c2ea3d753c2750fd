#include "io/network/ZyWebService.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
/// For a setting that is missing: a slip in the file, which people write by hand, is the likelier reason.
ZyException DescribeMissing(const char* complaint)
{
    ZyConfigurationFile::ForAllPlugins().Check();
    return ZyException(ZyTranslate(complaint));
}

/// People write both settings with and without slashes at their ends.
ZyString TrimSlashes(std::u16string_view text)
{
    constexpr std::u16string_view trimmed = u"/ ";
    const std::size_t start = std::min(text.find_first_not_of(trimmed), text.size());
    return text.substr(start, text.find_last_not_of(trimmed) + 1 - start);
}
} // namespace

ZyWebService ZyWebService::Load()
{
    const ZyXMLItem settings = ZyConfigurationFile::ForAllPlugins().Load();
    return {settings.GetAttribute("WebServiceHost"), settings.GetAttribute("WebServicePath"),
            static_cast<std::int32_t>(settings.GetAttribute("WebServiceCheckFactor").ParseInteger()),
            settings.GetAttribute("WebServiceSupportMail")};
}

ZyString ZyWebService::GetPage(const ZyString& name) const
{
    const ZyString prefix = TrimSlashes(pathPrefix);
    return GetRootPage((prefix.IsEmpty() ? "/" : "/" + prefix + "/") + name);
}

ZyString ZyWebService::GetRootPage(const ZyString& path) const
{
    const ZyString address = TrimSlashes(host);
    if (address.IsEmpty())
        throw DescribeMissing("This copy knows no web service. The README says how to set one up.");
    return (address.Find(u"://") ? "" : "http://") + address + path;
}

ZyString ZyWebService::GetSupportMail() const
{
    if (supportMail.IsEmpty())
        throw DescribeMissing("This copy knows no mail address of the support. The README says how to set one up.");
    return supportMail;
}
