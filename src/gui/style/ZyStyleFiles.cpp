/*
 * Finds the style files in the user's folder and the shared data folders, and translates between
 * them and style names. Each call searches the disk again, so a name from GetNames may have no
 * file left by the time Find looks for it. Where folders hold files of the same name, the folder
 * order decides.
 */
#include "gui/style/ZyStyleFiles.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyNameComparison.h"

#include <algorithm>

namespace
{
/// All that have a name, in the order of their folders.
std::vector<ZyString> GetFiles()
{
    std::vector<ZyString> files;
    for (const ZyString& folder : ZyStyleFiles::GetFolders())
    {
        // A folder that cannot be listed hides none of the others.
        const auto list = [&] { return ZyFile::FindFiles(folder, {.extensions = {ZyStyleFiles::extension}}); };
        for (const ZyString& file : ZyGuard("ZyStyleFiles::GetFiles", list))
            if (ZyString path = folder + "/" + file;
                ZyFile::GetFileSize(path) && !ZyFile::GetNameWithoutExtension(path).IsEmpty())
                files.push_back(std::move(path));
    }
    return files;
}
} // namespace

std::vector<ZyString> ZyStyleFiles::GetFolders()
{
    std::vector<ZyString> folders{ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/ZyTexturedStyles"};
    for (const std::filesystem::path& data : ZyGetDataFolders())
        folders.push_back(ZyFile::FromNative(data / "Tarvelon" / "ZyTexturedStyles"));
    return folders;
}

std::vector<ZyString> ZyStyleFiles::GetNames()
{
    // Entered first, so that a file of that name adds no second entry.
    std::vector<ZyString> names{defaultName};
    for (const ZyString& file : GetFiles())
        if (ZyString name = ZyFile::GetNameWithoutExtension(file); std::ranges::find(names, name) == names.end())
            names.push_back(std::move(name));
    // Duplicates are found by equality but sorted by ZyNameLess. Names that differ yet rank the
    // same both stay, in folder order.
    std::ranges::stable_sort(names, ZyNameLess());
    return names;
}

std::optional<ZyString> ZyStyleFiles::Find(const ZyString& name)
{
    const std::vector<ZyString> files = GetFiles();
    const auto file = std::ranges::find(files, name, ZyFile::GetNameWithoutExtension);
    return file == files.end() ? std::nullopt : std::optional(*file);
}
