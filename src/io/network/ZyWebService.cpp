#include "io/network/ZyWebService.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZyXMLItem.h"

ZyWebService ZyWebService::Load()
{
    const ZyXMLItem settings = ZyConfigurationFile::ForAllPlugins().Load();
    return {settings.GetAttribute("WebServiceHost"), settings.GetAttribute("WebServicePath"),
            static_cast<std::int32_t>(settings.GetAttribute("WebServiceCheckFactor").ParseInteger()),
            settings.GetAttribute("WebServiceSupportMail")};
}

ZyString ZyWebService::GetPage(const ZyString& name) const { return GetRootPage(pathPrefix + "/" + name); }

ZyString ZyWebService::GetRootPage(const ZyString& path) const
{
    if (host.IsEmpty())
        throw ZyException(ZyTranslate("This needs the web service, which has not been set up."));
    return "http://" + host + path;
}

ZyString ZyWebService::GetSupportMail() const
{
    if (supportMail.IsEmpty())
        throw ZyException(ZyTranslate("This needs the mail address of the support, which has not been set up."));
    return supportMail;
}
