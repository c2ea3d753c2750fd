#pragma once

#include "core/text/ZyString.h"

/// Where the makers' web service is. A setting: without one, there is no service.
struct ZyWebService
{
    ZyString host;                ///< "www", "www:8080" or "http://www".
    ZyString pathPrefix;          ///< In front of its pages: "plugins" or "/plugins/".
    std::int32_t checkFactor = 0; ///< What the service expects in the check of notes.
    ZyString supportMail{};

    /// From the configuration for all plug-ins: "WebServiceHost", "WebServicePath", "WebServiceCheckFactor" and
    /// "WebServiceSupportMail".
    static ZyWebService Load();

    /// The address of a page such as "updatecheck.php". Throws a text for the user when no host is set.
    ZyString GetPage(const ZyString& name) const;
    /// The same for a path that begins with "/", at the host's root.
    ZyString GetRootPage(const ZyString& path) const;
    ZyString GetSupportMail() const; ///< Throws a text for the user when there is none.
};
