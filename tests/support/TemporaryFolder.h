#pragma once

#include <filesystem>
#include <random>

/// An empty folder that disappears with everything in it.
class TemporaryFolder
{
public:
    TemporaryFolder() { std::filesystem::create_directory(m_path); }
    ~TemporaryFolder() { std::filesystem::remove_all(m_path); }

    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& GetPath() const { return m_path; }

private:
    const std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("zytest" + std::to_string(std::random_device()()));
};
