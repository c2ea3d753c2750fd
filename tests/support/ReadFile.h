#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

/// All bytes of a file, without any help of the code under test. None for a file that is missing.
inline std::string ReadFile(const std::filesystem::path& path)
{
    return (std::ostringstream() << std::ifstream(path, std::ios::binary).rdbuf()).str();
}

inline bool IsLibraryMapped(const char* fileName)
{
    return ReadFile("/proc/self/maps").find(fileName) != std::string::npos;
}
