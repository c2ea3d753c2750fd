#pragma once

#include <filesystem>
#include <system_error>

/// Also those that lead to it. What root creates in a user's folder belongs to that user.
std::error_code ZyCreateFolders(const std::filesystem::path& path);
