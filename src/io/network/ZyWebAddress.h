#pragma once

#include "core/text/ZyString.h"

struct ZyWebAddress
{
    ZyString host;
    ZyString path = "/"; ///< With its query.
    std::uint16_t port = 80;

    /// Where a link on this page leads. Throws as ZySplitURL does.
    ZyWebAddress Follow(const ZyString& link) const;

    friend bool operator==(const ZyWebAddress&, const ZyWebAddress&) = default;
};

/// Reads "http://host:port/path"; the scheme, the port and the path may be missing. Throws for other schemes, "https"
/// among them, and for ports that there cannot be.
ZyWebAddress ZySplitURL(const ZyString& url);

/// Replaces all but ASCII letters and digits, and the characters given, by "%" and the digits of their UTF-8 bytes.
ZyString ZyEncodeFormValue(const ZyString& value, std::string_view kept = {});
/// Does so with blanks, control characters and all that is no ASCII.
ZyString ZyEscapeURLPath(const ZyString& path);
