#pragma once

#include <string_view>

/// What hosts and their users are told of a plug-in, and by what projects find it again.
struct ZyProductIdentity
{
    const char* name;
    /// Four letters. They are the ID in VST 2.4; the class ID in VST 3 is "Tarvelon" and twice the letters.
    std::string_view code;
    const char* category = "Fx|Tools"; ///< As VST 3 names them, such as "Fx|Dynamics".
    const char* version = "7.10";      ///< Numbers between dots.
    const char* maker = "Tarvelon";
};
