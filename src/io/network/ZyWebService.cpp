#include "io/network/ZyWebService.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyConfigurationFile.h"
#include "io/ZySettingsAttributes.h"

ZyWebService ZyWebService::Load()
{
    const ZyXMLItem settings = ZyConfigurationFile::ForAllPlugins().Load();
    return {settings.GetAttribute("WebServiceHost"), settings.GetAttribute("WebServicePath"),
            ReadInteger(settings, "WebServiceCheckFactor", 0)};
}

ZyString ZyWebService::GetPage(const ZyString& name) const
{
    if (host.IsEmpty())
        throw ZyException(ZyTranslate("This needs the web service, which has not been set up."));
    return "http://" + host + pathPrefix + "/" + name;
}
