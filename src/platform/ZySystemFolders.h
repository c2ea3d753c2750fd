#pragma once

#include <filesystem>
#include <vector>

enum class ZySystemFolder
{
    SharedData, ///< What programs keep for all users.
    UserData,   ///< Settings and presets.
    Home,
    Documents,
    Desktop,
    Fonts,
    Temporary
};

/// Follows the user's settings of such folders. Empty when the system has none; it need not exist.
std::filesystem::path ZyGetSystemFolder(ZySystemFolder folder);

/// Where programs and the user install what programs read, the user's own first. They need not exist.
std::vector<std::filesystem::path> ZyGetDataFolders();

/// Where disks, memory cards and network folders are mounted, the root first.
std::vector<std::filesystem::path> ZyGetVolumes();
