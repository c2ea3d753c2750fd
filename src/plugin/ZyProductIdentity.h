#pragma once

#include <string_view>

/// By what hosts and their projects tell one plug-in of ours from another.
struct ZyProductIdentity
{
    const char* name;
    /// Four letters. They are the ID in VST 2.4; the class ID in VST 3 is "Tarvelon" and twice the letters.
    std::string_view code;
};

inline constexpr const char* zyProductVersion = "7.10";
