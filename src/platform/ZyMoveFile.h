#pragma once

#include <filesystem>
#include <system_error>

/// Renames or moves a file or folder within its disk. An existing target is an error.
std::error_code ZyMoveFile(const std::filesystem::path& from, const std::filesystem::path& to) noexcept;
