/*
 * Finds the user's and the system's folders by the XDG conventions and lists the mounted volumes.
 * Environment variables are asked first, then the user's settings file or the password database,
 * and fixed paths come last. Nothing is kept between calls, and apart from the volumes no folder
 * is checked for existence.
 */
#include "platform/ZySystemFolders.h"

#include <mntent.h>
#include <pwd.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <memory>
#include <sstream>
#include <string_view>

namespace
{
using Path = std::filesystem::path;

/// Relative paths in these variables don't count.
Path GetVariable(const char* name, const Path& otherwise)
{
    // An empty value fails this test as well, since its first character is the closing zero.
    const char* value = std::getenv(name);
    return value && value[0] == '/' ? Path(value) : otherwise;
}

// "/a:/b" gives "/a"; without a colon, find gives npos and the whole text is taken.
Path GetFirstOfList(const std::string& paths) { return paths.substr(0, paths.find(':')); }

/// Programs may run without a home, as in containers: then it is "/", where they can save nothing.
Path GetHome()
{
    if (const Path home = GetVariable("HOME", {}); !home.empty())
        return home;
    // The texts of the entry lie in this buffer, so the result must become a path before it goes.
    std::array<char, 4096> buffer;
    passwd entry{};
    passwd* found = nullptr;
    getpwuid_r(getuid(), &entry, buffer.data(), buffer.size(), &found);
    return found ? found->pw_dir : "/";
}

/// The user's own choice, as in XDG_DESKTOP_DIR="$HOME/Arbeitsfläche".
Path GetUserFolder(const std::string& name, const Path& otherwise)
{
    const std::string start = "XDG_" + name + "_DIR=\"";
    std::ifstream settings(GetVariable("XDG_CONFIG_HOME", GetHome() / ".config") / "user-dirs.dirs");
    for (std::string line; std::getline(settings, line);)
    {
        if (!line.starts_with(start))
            continue;
        // The example above gives "$HOME/Arbeitsfläche", and then that folder in the home. Without
        // a closing quote the rest of the line counts.
        const std::string value = line.substr(start.size(), line.find('"', start.size()) - start.size());
        constexpr std::string_view home = "$HOME/";
        if (value.starts_with(home))
            return GetHome() / value.substr(home.size());
        // A value of neither form is passed over, and a later line may still fit.
        if (value.starts_with('/'))
            return value;
    }
    return otherwise;
}

/// Devices and servers hold users' files; the system's own trees come from neither.
bool HoldsFiles(const mntent& mount)
{
    // "/dev/sda1" and "server:/export" count, "proc" and "tmpfs" don't.
    const std::string_view source = mount.mnt_fsname;
    std::error_code unreachable; // Another user's, for example.
    return (source.starts_with('/') || source.find(":/") != source.npos) &&
           std::string_view(mount.mnt_type) != "squashfs" && std::filesystem::is_directory(mount.mnt_dir, unreachable);
}
} // namespace

std::filesystem::path ZyGetSystemFolder(ZySystemFolder folder)
{
    switch (folder)
    {
    case ZySystemFolder::SharedData:
        // A list that starts with a relative path is dropped as a whole here, while
        // ZyGetDataFolders skips just its relative entries.
        return GetFirstOfList(GetVariable("XDG_DATA_DIRS", "/usr/local/share"));
    case ZySystemFolder::UserData:
        return GetVariable("XDG_CONFIG_HOME", GetHome() / ".config");
    case ZySystemFolder::Home:
        return GetHome();
    case ZySystemFolder::Documents:
        return GetUserFolder("DOCUMENTS", GetHome());
    case ZySystemFolder::Desktop:
        return GetUserFolder("DESKTOP", GetHome() / "Desktop");
    case ZySystemFolder::Fonts:
        return "/usr/share/fonts";
    case ZySystemFolder::Temporary:
        return GetVariable("TMPDIR", "/tmp");
    }
    return {};
}

std::vector<std::filesystem::path> ZyGetDataFolders()
{
    // The user's own folder comes before the shared ones.
    std::vector<Path> folders{GetVariable("XDG_DATA_HOME", GetHome() / ".local/share")};
    const char* shared = std::getenv("XDG_DATA_DIRS");
    std::istringstream list(shared && *shared ? shared : "/usr/local/share:/usr/share");
    for (std::string folder; std::getline(list, folder, ':');)
        if (folder.starts_with('/'))
            folders.emplace_back(folder);
    return folders;
}

std::vector<std::filesystem::path> ZyGetVolumes()
{
    std::vector<Path> volumes{"/"};
    // May be null; then the loop doesn't run, the deleter isn't called and "/" is the only volume.
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> mounts(setmntent("/proc/self/mounts", "r"), endmntent);
    std::array<char, 4096> buffer;
    mntent mount{};
    // Each round overwrites the buffer, so the folder is copied into a path. The search drops "/",
    // which is already listed, and folders that are mounted over twice.
    while (mounts && getmntent_r(mounts.get(), &mount, buffer.data(), buffer.size()))
        if (HoldsFiles(mount) && std::ranges::find(volumes, Path(mount.mnt_dir)) == volumes.end())
            volumes.emplace_back(mount.mnt_dir);
    return volumes;
}
