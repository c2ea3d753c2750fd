#include "gui/style/ZyStyleFiles.h"

#include "core/ZyEntryPoint.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyNameComparison.h"

#include <algorithm>

std::vector<ZyString> ZyStyleFiles::GetFolders()
{
    std::vector<ZyString> folders{ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/ZyTexturedStyles"};
    for (const std::filesystem::path& data : ZyGetDataFolders())
        folders.push_back(ZyFile::FromNative(data / "Tarvelon" / "ZyTexturedStyles"));
    return folders;
}

std::vector<ZyString> ZyStyleFiles::GetNames()
{
    std::vector<ZyString> names{defaultName};
    for (const ZyString& folder : GetFolders())
    {
        // A folder that cannot be listed hides none of the others.
        const auto list = [&] { return ZyFile::FindFiles(folder, {.extensions = {extension}}); };
        for (const ZyString& file : ZyGuard("ZyStyleFiles::GetNames", list))
            if (const ZyString name = ZyFile::GetNameWithoutExtension(file);
                Find(name) && std::ranges::find(names, name) == names.end())
                names.push_back(name);
    }
    std::ranges::stable_sort(names, ZyNameLess());
    return names;
}

std::optional<ZyString> ZyStyleFiles::Find(const ZyString& name)
{
    const auto isForbidden = [](char16_t character) { return character == u'/' || character == 0; };
    if (name.IsEmpty() || std::ranges::any_of(name, isForbidden))
        return std::nullopt;
    for (const ZyString& folder : GetFolders())
        if (ZyString path = folder + "/" + name + "." + extension; ZyFile::Exists(path) && !ZyFile::IsDirectory(path))
            return path;
    return std::nullopt;
}
