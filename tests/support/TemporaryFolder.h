#pragma once

#include <algorithm>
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
    /// Each name has the same letters, so that a message with it is as wide each time.
    static std::string MakeName()
    {
        std::string letters = "abcdefghijklmnop";
        std::ranges::shuffle(letters, std::random_device());
        return "zytest" + letters;
    }

    const std::filesystem::path m_path = std::filesystem::temp_directory_path() / MakeName();
};
