/*
 * Passes bytes to stdout and from stdin through the C library, whose buffer may hold output until
 * Flush.
 */
#include "io/ZyConsoleStream.h"

#include <cstdio>

void ZyConsoleStream::Write(std::span<const std::byte> data) { std::fwrite(data.data(), 1, data.size(), stdout); }
std::size_t ZyConsoleStream::Read(std::span<std::byte> buffer)
{
    return std::fread(buffer.data(), 1, buffer.size(), stdin);
}
void ZyConsoleStream::Flush() { std::fflush(stdout); }
