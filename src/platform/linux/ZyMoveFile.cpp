#include "platform/ZyMoveFile.h"

#include <fcntl.h>

#include <cerrno>
#include <cstdio>

std::error_code ZyMoveFile(const std::filesystem::path& from, const std::filesystem::path& to) noexcept
{
    if (renameat2(AT_FDCWD, from.c_str(), AT_FDCWD, to.c_str(), RENAME_NOREPLACE) == 0)
        return {};
    if (errno != EINVAL && errno != ENOSYS)
        return {errno, std::generic_category()};

    std::error_code error; // This file system cannot do both in one step.
    if (std::filesystem::exists(std::filesystem::symlink_status(to, error)))
        return std::make_error_code(std::errc::file_exists);
    std::filesystem::rename(from, to, error);
    return error;
}
