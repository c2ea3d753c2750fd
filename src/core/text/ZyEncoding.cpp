#include "core/text/ZyEncoding.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"

#include <algorithm>
#include <array>
#include <iterator>

namespace
{
/// Decodes and encodes one byte for each character.
template <typename Function>
ZyString DecodeBytes(std::string_view bytes, Function decode)
{
    std::u16string text(bytes.substr(0, bytes.find('\0')).size(), u'\0');
    std::ranges::transform(bytes.substr(0, text.size()), text.begin(), decode);
    return text;
}

template <typename Function>
std::string EncodeBytes(std::u16string_view text, Function encode)
{
    std::string bytes;
    bytes.reserve(text.size());
    for (const char16_t character : text)
        if (const std::optional<char> byte = encode(character))
            bytes += *byte;
    return bytes;
}

class ASCIICodec final : public ZyEncoding
{
public:
    ZyString GetName() const override { return "ascii"; }

    /// Bytes from 0x80 on belong to an unknown code page. They become U+FF80 to U+FFFF, so that they survive.
    ZyString Decode(std::string_view bytes) const override
    {
        return DecodeBytes(bytes, [](char byte) { return static_cast<char16_t>(static_cast<signed char>(byte)); });
    }
    std::string Encode(std::u16string_view text) const override
    {
        return EncodeBytes(text, [](char16_t character) { return static_cast<char>(ZyGetBaseLetter(character)); });
    }
};

class UTF8Codec final : public ZyEncoding
{
public:
    ZyString GetName() const override { return "utf8"; }
    ZyString Decode(std::string_view bytes) const override
    {
        ZyString text(bytes.substr(0, bytes.find('\0')));
        constexpr char16_t byteOrderMark = 0xFEFF;
        if (!text.Find({&byteOrderMark, 1}))
            return text;
        std::u16string rest;
        std::ranges::remove_copy(text, std::back_inserter(rest), byteOrderMark);
        return rest;
    }
    std::string Encode(std::u16string_view text) const override { return ZyString(text).ToUTF8(); }
};

class UTF16Codec final : public ZyEncoding
{
public:
    ZyString GetName() const override { return "utf16"; }
    std::size_t GetUnitSize() const override { return 2; }
    std::string_view GetHeader() const override { return "\xFF\xFE"; }
    ZyString Decode(std::string_view bytes) const override
    {
        std::u16string text;
        for (; bytes.size() >= 2; bytes.remove_prefix(2))
        {
            const auto low = static_cast<unsigned char>(bytes[0]);
            const auto high = static_cast<unsigned char>(bytes[1]);
            text += static_cast<char16_t>(high << 8 | low);
        }
        text.erase(std::min(text.find(u'\0'), text.size()));
        return text;
    }
    std::string Encode(std::u16string_view text) const override
    {
        std::string bytes;
        bytes.reserve(text.size() * 2);
        for (const char16_t character : text)
        {
            bytes += static_cast<char>(character);
            bytes += static_cast<char>(character >> 8);
        }
        return bytes;
    }
};

class TableCodec final : public ZyEncoding
{
public:
    using Names = std::array<std::u16string_view, 6>;

    /// `characters` are those of the bytes from 0x80 on, U+FFFD where there is none.
    constexpr TableCodec(Names names, std::u16string_view characters) : m_names(names), m_characters(characters) {}

    bool IsNamed(std::u16string_view name) const
    {
        return std::ranges::any_of(m_names, [&](auto known) { return ZyAreNamesEqual(known, name); });
    }
    ZyString GetName() const override { return m_names.front(); }
    ZyString Decode(std::string_view bytes) const override
    {
        return DecodeBytes(bytes, [this](char byte) -> char16_t {
            return byte >= 0 ? byte : m_characters[static_cast<std::size_t>(byte + 0x80)];
        });
    }
    std::string Encode(std::u16string_view text) const override
    {
        return EncodeBytes(text, [this](char16_t character) -> std::optional<char> {
            if (character < 0x80)
                return static_cast<char>(character);
            const auto index = m_characters.find(character);
            if (index == m_characters.npos || character == 0xFFFD)
                return std::nullopt;
            return static_cast<char>(index + 0x80);
        });
    }

private:
    Names m_names;
    std::u16string_view m_characters;
};

constexpr ASCIICodec ascii;
constexpr UTF8Codec utf8;
constexpr UTF16Codec utf16;
constexpr TableCodec codePages[] = {
#include "ZyCodePages.inc"
};
} // namespace

const ZyEncoding& ZyEncoding::GetUTF8() { return utf8; }

const ZyEncoding& ZyEncoding::GetCodec(const ZyString& name)
{
    if (name.IsEmpty())
        return ascii;
    if (ZyAreNamesEqual(name, u"utf8") || ZyAreNamesEqual(name, u"utf-8"))
        return utf8;
    if (ZyAreNamesEqual(name, u"utf16") || ZyAreNamesEqual(name, u"utf-16"))
        return utf16;
    const auto page = std::ranges::find_if(codePages, [&](const auto& codec) { return codec.IsNamed(name); });
    if (page == std::end(codePages))
        throw ZyException(ZyFormat("No codec found for encoding {0}.", name), ZyErrorCode::NotImplemented);
    return *page;
}
