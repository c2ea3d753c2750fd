#pragma once

#include <string>

/// The path of a file in tests/data.
std::string GetTestData(const std::string& name);

/// Writes a style file that differs from the embedded style in all that can be seen.
bool MakeForeignStyle(const std::string& path);
