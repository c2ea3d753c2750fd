#pragma once

#include <sys/stat.h>
#include <unistd.h>

#include <filesystem>

/// For what was just created at the path. Root, who may have come by sudo, must lock nobody out of the own folders.
inline void ZyGiveToFolderOwner(int descriptor, const std::filesystem::path& path)
{
    struct stat folder
    {};
    if (geteuid() != 0 || stat(path.has_parent_path() ? path.parent_path().c_str() : ".", &folder) != 0)
        return;
    [[maybe_unused]] const int result = fchown(descriptor, folder.st_uid, folder.st_gid);
}
