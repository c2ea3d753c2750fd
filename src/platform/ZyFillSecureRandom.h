#pragma once

#include <cstddef>
#include <span>

/// Fills a buffer with numbers that nobody can guess. Throws std::system_error when the system has none.
void ZyFillSecureRandom(std::span<std::byte> buffer);
