#pragma once

#include "core/text/ZyString.h"

/// A way to store text as bytes: ASCII, UTF-8, UTF-16 or one of 28 single-byte code pages.
///
/// Each is a constant object that lives for the whole run; any thread may use it. Broken bytes never fail: they become
/// U+FFFD, or in ASCII a character that is written back as the same byte. What an encoding cannot hold is left out;
/// only ASCII makes one byte of every character, the low one of its letter without diacritics, which digests count on.
class ZyEncoding
{
public:
    /// Names such as "utf-8", "UTF16", "latin2" or "windows-1252" match with ZyCompareNames; the empty one gives ASCII.
    /// Throws "No codec found for encoding {0}.".
    static const ZyEncoding& GetCodec(const ZyString& name);
    static const ZyEncoding& GetUTF8();

    virtual ZyString GetName() const = 0;
    /// A zero character ends the text.
    virtual ZyString Decode(std::string_view bytes) const = 0;
    virtual std::string Encode(std::u16string_view text) const = 0;
    /// How many bytes a line feed takes.
    virtual std::size_t GetUnitSize() const { return 1; }
    /// What a stream in this encoding begins with.
    virtual std::string_view GetHeader() const { return {}; }

protected:
    ~ZyEncoding() = default;
};
