#pragma once

#include <filesystem>
#include <fstream>
#include <string>
#include <vector>

/// A manual as it lies on the disk.
struct ManualPage
{
    explicit ManualPage(const std::filesystem::path& path) : folder(path.parent_path())
    {
        std::getline(std::ifstream(path), html, '\0');
    }

    /// The files that a browser would load for its pictures.
    std::vector<std::filesystem::path> GetPictures() const
    {
        std::vector<std::filesystem::path> files;
        for (std::size_t at = 0; (at = html.find("src=\"", at)) != html.npos;)
        {
            std::string file;
            for (at += 5; html.at(at) != '"' && html[at] != '#' && html[at] != '?'; at += html[at] == '%' ? 3 : 1)
                file += html[at] == '%' ? static_cast<char>(std::stoi(html.substr(at + 1, 2), nullptr, 16)) : html[at];
            files.push_back(folder / file);
        }
        return files;
    }

    std::filesystem::path folder;
    std::string html;
};
