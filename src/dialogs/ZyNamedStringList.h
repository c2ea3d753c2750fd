#pragma once

#include "core/text/ZyString.h"

#include <optional>
#include <vector>

/// A kind of files that a file dialog offers: {"Audio files", {"flac", "mp3", "wav"}}.
struct ZyNamedStringList
{
    ZyString name;
    std::vector<ZyString> extensions; ///< Without dots, matched whatever their case. None admit every file.

    ZyString GetText() const; ///< "Audio files (flac;mp3;wav)"
};

using ZyNamedStringListArray = std::vector<ZyNamedStringList>;

std::vector<ZyString> ZyGetExtensions(const ZyNamedStringListArray& filters);
/// Where the filters have just one extension, the user neither sees nor types it.
std::optional<ZyString> ZyGetOnlyExtension(const ZyNamedStringListArray& filters);
bool ZyHasExtension(const ZyString& name, const ZyString& extension);
/// Appends it only where it is missing. The empty name stays empty.
ZyString ZyCompleteExtension(const ZyString& name, const ZyString& extension);
