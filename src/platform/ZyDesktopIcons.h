#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

/// The pictures that the user's desktop shows for files, folders and disks.
class ZyDesktopIcons
{
public:
    /// Reads which kinds of files there are, and which theme the user likes.
    ZyDesktopIcons();

    /// A PNG file with the picture for an existing path, 16 or 32 pixels large. Nothing when the theme has none.
    std::optional<std::filesystem::path> Find(const std::filesystem::path& path, int size) const;

private:
    void AddTheme(const std::string& name);
    std::vector<std::string> GetNames(const std::filesystem::path& path) const;
    std::string GetType(std::string fileName) const;

    std::vector<std::filesystem::path> m_dataFolders;
    std::vector<std::string> m_themes;          ///< The user's, then those that it builds on.
    std::map<std::string, std::string> m_types; ///< Such as "text/plain" for "*.txt".
    std::map<std::string, std::string> m_typeIcons;
};
