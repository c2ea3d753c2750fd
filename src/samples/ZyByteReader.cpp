#include "samples/ZyByteReader.h"

#include "core/files/ZyInvalidFile.h"
#include "core/threads/ZyThrowWhenStopped.h"

#include <algorithm>

void ZyByteReader::Require(std::uint64_t count, const char* detail) const
{
    if (!Has(count))
        throw ZyInvalidFile(detail);
}

std::span<const std::byte> ZyByteReader::ReadUpTo(std::uint64_t count)
{
    ZyThrowWhenStopped(m_stop);
    const auto bytes = m_rest.first(std::min<std::uint64_t>(count, m_rest.size()));
    m_rest = m_rest.subspan(bytes.size());
    return bytes;
}

std::span<const std::byte> ZyByteReader::Read(std::uint64_t count)
{
    if (!Has(count))
        throw ZyException(ZyTranslate("Could not read required data from stream."));
    return ReadUpTo(count);
}

std::uint32_t ZyByteReader::ReadLittleEndian(int byteCount)
{
    std::uint32_t number = 0;
    for (int shift = 0; const std::byte byte : Read(static_cast<std::uint64_t>(byteCount)))
    {
        number |= std::to_integer<std::uint32_t>(byte) << shift;
        shift += 8;
    }
    return number;
}

std::uint32_t ZyByteReader::ReadBigEndian(int byteCount)
{
    std::uint32_t number = 0;
    for (const std::byte byte : Read(static_cast<std::uint64_t>(byteCount)))
        number = number << 8 | std::to_integer<std::uint32_t>(byte);
    return number;
}
