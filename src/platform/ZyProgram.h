#pragma once

#include <chrono>
#include <filesystem>
#include <optional>
#include <stop_token>
#include <string>
#include <vector>

struct ZyProgram
{
    std::filesystem::path file; ///< A name without a folder is looked for where the user's commands are.
    std::vector<std::string> arguments;
    std::filesystem::path folder = {}; ///< Where it starts; the empty path is the current folder.

    /// Starts the program and waits for its end. Returns its exit code; nothing when it still runs after that time and
    /// goes on by itself, or when the host catches its end. A stop ends the waiting, not the program. Throws
    /// std::system_error when it cannot be started.
    std::optional<int> Run(std::chrono::milliseconds atMost, const std::stop_token& stop = {}) const;
};

/// Lets the user's desktop open an address or a file. Throws std::system_error when it says within that time that it
/// cannot, and before a stop.
void ZyOpenOnDesktop(const std::string& target, const std::stop_token& stop = {},
                     std::chrono::milliseconds patience = std::chrono::seconds(1));
