#pragma once

#include "core/text/ZyString.h"
#include "platform/ZyReplacementFile.h"

#include <span>

/// Gives a file this content, and writes nothing when it has that already. Throws when it cannot be written.
void ZySaveFile(const ZyString& path, std::span<const std::byte> content, ZyDurability durability);
