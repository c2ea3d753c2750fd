#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <stop_token>
#include <string_view>
#include <utility>

/// Walks through a file in memory and never leaves it, whatever lengths the file claims. The bytes must outlive it.
///
/// Every step throws once the token asks to stop.
class ZyByteReader
{
public:
    ZyByteReader(std::span<const std::byte> data, std::stop_token stop = {}) : m_rest(data), m_stop(std::move(stop)) {}

    std::span<const std::byte> GetRest() const { return m_rest; }
    const std::stop_token& GetStopToken() const { return m_stop; }
    bool Has(std::uint64_t count) const { return count <= m_rest.size(); }
    bool StartsWith(std::string_view text) const { return AsText(m_rest).starts_with(text); }
    /// Throws "Invalid file contents. " and the detail unless so many bytes are left.
    void Require(std::uint64_t count, const char* detail) const;

    /// These stop at the end.
    std::span<const std::byte> ReadUpTo(std::uint64_t count);
    void Skip(std::uint64_t count) { ReadUpTo(count); }

    /// These throw at the end.
    std::span<const std::byte> Read(std::uint64_t count);
    std::string_view ReadIdentifier() { return AsText(Read(4)); }
    std::uint32_t ReadLittleEndian(int byteCount);
    std::uint32_t ReadBigEndian(int byteCount);
    std::uint32_t PeekBigEndian(int byteCount) const { return ZyByteReader(m_rest).ReadBigEndian(byteCount); }

private:
    static std::string_view AsText(std::span<const std::byte> bytes)
    {
        return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
    }

    std::span<const std::byte> m_rest;
    std::stop_token m_stop;
};
