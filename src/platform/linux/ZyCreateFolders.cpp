#include "platform/ZyCreateFolders.h"

#include "platform/linux/ZyGiveToFolderOwner.h"

#include <fcntl.h>

std::error_code ZyCreateFolders(const std::filesystem::path& path)
{
    std::error_code error;
    if (path.empty() || std::filesystem::exists(path, error))
        return {};
    error = ZyCreateFolders(path.parent_path());
    if (error || !std::filesystem::create_directory(path, error))
        return error;
    const int descriptor = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC);
    if (descriptor >= 0)
    {
        ZyGiveToFolderOwner(descriptor, path);
        close(descriptor);
    }
    return {};
}
