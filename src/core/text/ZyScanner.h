#pragma once

#include "core/text/ZyString.h"

#include <array>

struct ZyPlaceholder;

/// Matches a text against a pattern such as "{0;.2} dB" and hands back what stands in its placeholders, as numbers.
///
/// A text that does not fit is no error: the match ends there, and GetCount() tells after the reads how many captures
/// were found and could be read. Up to 32 placeholders capture. Throws when the pattern ends inside a placeholder.
class ZyScanner
{
public:
    ZyScanner(const ZyString& pattern, const ZyString& text);

    /// Each reads the next capture in the order of the placeholders' numbers, and leaves the value alone when none is
    /// left. A capture without digits reads as 0, and ends the reads of the narrower integers.
    ZyScanner& ReadDouble(double& value);
    ZyScanner& ReadInt64(std::int64_t& value) { return ReadInteger(value, false); }
    ZyScanner& ReadInt32(std::int32_t& value) { return ReadInteger(value, true); }
    ZyScanner& ReadInt16(std::int16_t& value) { return ReadInteger(value, true); }
    ZyScanner& ReadUInt8(std::uint8_t& value) { return ReadInteger(value, true); }

    std::size_t GetCount() const { return m_count; }

private:
    struct Capture
    {
        ZyString text;
        bool isHexadecimal = false;
    };

    void Store(const ZyPlaceholder& placeholder, std::u16string_view text);
    std::optional<std::int64_t> TakeInteger(bool needsDigits);

    template <typename Integer>
    ZyScanner& ReadInteger(Integer& value, bool needsDigits)
    {
        if (const auto integer = TakeInteger(needsDigits))
            value = static_cast<Integer>(*integer);
        return *this;
    }

    std::array<Capture, 32> m_captures;
    std::size_t m_count = 0;
    std::size_t m_next = 0;
};
