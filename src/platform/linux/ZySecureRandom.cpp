/*
 * Fills a buffer of any length from the kernel's random generator, or throws.
 */
#include "platform/ZySecureRandom.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <system_error>

void ZyFillSecureRandom(std::span<std::byte> buffer)
{
    constexpr std::size_t longest = 256; // For one call.
    while (!buffer.empty())
    {
        const std::size_t count = std::min(buffer.size(), longest);
        if (getentropy(buffer.data(), count) != 0)
            throw std::system_error(errno, std::generic_category());
        // With 600 bytes the calls take 256, 256 and 88.
        buffer = buffer.subspan(count);
    }
}
