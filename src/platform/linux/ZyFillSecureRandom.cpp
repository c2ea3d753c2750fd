#include "platform/ZyFillSecureRandom.h"

#include "platform/linux/ZyThrowSystemError.h"

#include <unistd.h>

#include <algorithm>
#include <cerrno>

void ZyFillSecureRandom(std::span<std::byte> buffer)
{
    constexpr std::size_t longest = 256; // For one call.
    while (!buffer.empty())
    {
        const std::size_t count = std::min(buffer.size(), longest);
        if (getentropy(buffer.data(), count) != 0)
            ZyThrowSystemError(errno);
        buffer = buffer.subspan(count);
    }
}
