#pragma once

#include <filesystem>
#include <random>
#include <string>
#include <system_error>

/// An empty folder that disappears with everything in it.
class TemporaryFolder
{
public:
    TemporaryFolder() { std::filesystem::create_directory(m_path); }
    /// Another thread may still write there, as a dialog does that returns while the test ends.
    ~TemporaryFolder()
    {
        std::error_code error;
        for (int attempt = 0; attempt < 100; ++attempt)
            if (std::filesystem::remove_all(m_path, error); !error)
                return;
    }

    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    const std::filesystem::path& GetPath() const { return m_path; }

private:
    const std::filesystem::path m_path =
        std::filesystem::temp_directory_path() / ("zytest" + std::to_string(std::random_device()()));
};
