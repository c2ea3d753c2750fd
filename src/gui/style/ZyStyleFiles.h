#pragma once

#include "core/text/ZyString.h"

#include <optional>
#include <vector>

/// The styles that a user can choose from: files that are named after their style, and the embedded one.
namespace ZyStyleFiles
{
inline constexpr char extension[] = "zyrf";
/// Stands for the embedded style, unless a file has this name.
inline constexpr char defaultName[] = "Default";

/// The user's own first. They need not exist.
std::vector<ZyString> GetFolders();
/// Sorted, each once, and the default name always among them.
std::vector<ZyString> GetNames();
/// The style's file in the first folder that has one.
std::optional<ZyString> Find(const ZyString& name);
} // namespace ZyStyleFiles
