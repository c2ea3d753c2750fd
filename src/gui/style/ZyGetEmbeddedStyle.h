#pragma once

#include <cstddef>
#include <span>

/// The style file that the build makes of resources/style. The bytes lie in the library as long as it is loaded, and
/// the system reads them from the disk only when they are first used.
std::span<const std::byte> ZyGetEmbeddedStyle();
