#pragma once

#include "support/TemporaryFolder.h"

#include <cstdlib>
#include <optional>
#include <string>

/// While it lives, the user's settings, presets and styles are those of an empty folder.
struct TemporarySettings : TemporaryFolder
{
    TemporarySettings()
    {
        if (const char* const before = std::getenv(variable))
            m_before = before;
        setenv(variable, GetPath().c_str(), 1);
    }
    ~TemporarySettings() { m_before ? setenv(variable, m_before->c_str(), 1) : unsetenv(variable); }

private:
    static constexpr const char* variable = "XDG_CONFIG_HOME";

    std::optional<std::string> m_before;
};
