#include "platform/ZyDesktopIcons.h"

#include "platform/ZySystemFolders.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace
{
using Path = std::filesystem::path;

/// What a settings file says behind "key=".
std::string FindSetting(const Path& file, const std::string& key)
{
    std::ifstream settings(file);
    for (std::string line; std::getline(settings, line);)
        if (line.starts_with(key + "="))
            return line.substr(key.size() + 1);
    return {};
}
} // namespace

ZyDesktopIcons::ZyDesktopIcons() : m_dataFolders(ZyGetDataFolders())
{
    for (const Path& folder : m_dataFolders)
    {
        // Lines such as "50:text/plain:*.txt" and "application/zip:package-x-generic"; the first folder wins.
        std::ifstream types(folder / "mime/globs2"), icons(folder / "mime/generic-icons");
        for (std::string weight, type, pattern;
             std::getline(types, weight, ':') && std::getline(types, type, ':') && std::getline(types, pattern);)
            m_types.try_emplace(pattern.substr(0, pattern.find(':')), type);
        for (std::string type, icon; std::getline(icons, type, ':') && std::getline(icons, icon);)
            m_typeIcons.try_emplace(type, icon);
    }
    AddTheme(FindSetting(ZyGetSystemFolder(ZySystemFolder::UserData) / "gtk-3.0/settings.ini", "gtk-icon-theme-name"));
    for (const char* theme : {"default", "Adwaita", "hicolor"})
        AddTheme(theme);
}

void ZyDesktopIcons::AddTheme(const std::string& name)
{
    if (name.empty() || std::ranges::find(m_themes, name) != m_themes.end())
        return;
    m_themes.push_back(name);
    for (const Path& folder : m_dataFolders)
    {
        std::istringstream inherited(FindSetting(folder / "icons" / name / "index.theme", "Inherits"));
        for (std::string theme; std::getline(inherited, theme, ',');)
            AddTheme(theme);
    }
}

/// The longest ending that is known decides.
std::string ZyDesktopIcons::GetType(std::string fileName) const
{
    std::ranges::transform(fileName, fileName.begin(), [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter + 32) : letter;
    });
    auto type = m_types.find(fileName);
    for (auto dot = fileName.find('.'); type == m_types.end() && dot != fileName.npos;
         dot = fileName.find('.', dot + 1))
        type = m_types.find("*" + fileName.substr(dot));
    return type != m_types.end() ? type->second : "application/octet-stream";
}

/// What themes may call the picture, the most fitting first.
std::vector<std::string> ZyDesktopIcons::GetNames(const Path& path) const
{
    if (std::ranges::count(ZyGetVolumes(), path) > 0)
        return {"drive-harddisk", "folder"};
    std::error_code ignored;
    if (std::filesystem::is_directory(path, ignored))
        return {"folder"};
    std::string type = GetType(path.filename());
    std::vector<std::string> names{type};
    if (const auto icon = m_typeIcons.find(type); icon != m_typeIcons.end())
        names.push_back(icon->second);
    names.push_back(type.substr(0, type.find('/')) + "-x-generic");
    names.push_back("text-x-generic");
    std::ranges::replace(names.front(), '/', '-');
    return names;
}

std::optional<std::filesystem::path> ZyDesktopIcons::Find(const Path& path, int size) const
{
    std::error_code ignored;
    if (!std::filesystem::exists(path, ignored))
        return std::nullopt;
    const std::string pixels = size <= 24 ? "16" : "32";
    const auto names = GetNames(path);
    for (const std::string& theme : m_themes)
        for (const std::string& name : names)
            for (const Path& folder : m_dataFolders)
                for (const char* group : {"mimetypes", "places", "devices"})
                    for (const Path& place : {Path(pixels + "x" + pixels) / group, Path(group) / pixels})
                        if (Path file = folder / "icons" / theme / place / (name + ".png");
                            std::filesystem::exists(file, ignored))
                            return file;
    return std::nullopt;
}
