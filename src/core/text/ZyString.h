#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The one text type: a value that holds UTF-16.
///
/// Literals and all other `char` text that it is made from are UTF-8; what is broken there becomes U+FFFD. Positions
/// and lengths count UTF-16 units. `==`, `<` and `std::hash` are exact; names are looked up with ZyCompareNames.
class ZyString
{
public:
    static constexpr std::size_t toEnd = std::u16string::npos;

    ZyString() noexcept = default;
    ZyString(const char* utf8); ///< A null pointer gives the empty text.
    ZyString(std::string_view utf8);
    ZyString(const std::string& utf8) : ZyString(std::string_view(utf8)) {}
    ZyString(const char16_t* text) : m_text(text ? text : u"") {}
    ZyString(std::u16string_view text) : m_text(text) {}
    ZyString(const std::u16string& text) : m_text(text) {}
    ZyString(std::u16string&& text) noexcept : m_text(std::move(text)) {}
    explicit ZyString(char16_t character) : m_text(1, character) {}
    explicit ZyString(char32_t character);

    /// Digits in a radix from 2 to 16, upper case, filled on the left up to a width; the minus sign comes on top.
    static ZyString FromInteger(std::int64_t value, int radix = 10, int width = 0, char16_t fill = u' ');
    static ZyString FromUnsigned(std::uint64_t value, int radix = 10, int width = 0, char16_t fill = u' ');
    /// Up to 9 decimals are fixed; from 10 on they are significant digits, and trailing zeros go.
    static ZyString FromDouble(double value, int decimals);

    /// Reads an optional "-" and digits up to the first other character; `length` receives how many characters.
    std::int64_t ParseInteger(int radix = 10, std::size_t* length = nullptr) const;
    /// Reads the longest number at the start, behind blanks; 0 when there is none. The decimal point is always ".".
    double ToDouble() const;

    bool IsEmpty() const noexcept { return m_text.empty(); }
    std::size_t GetLength() const noexcept { return m_text.size(); }
    char16_t operator[](std::size_t index) const noexcept { return m_text[index]; }
    const char16_t* GetData() const noexcept { return m_text.c_str(); }
    auto begin() const noexcept { return m_text.begin(); }
    auto end() const noexcept { return m_text.end(); }
    operator std::u16string_view() const noexcept { return m_text; }

    /// Unpaired surrogates become U+FFFD.
    std::string ToUTF8() const;

    ZyString& Append(std::u16string_view text);
    ZyString& operator+=(const ZyString& text) { return Append(text); }
    ZyString& operator+=(char16_t character)
    {
        m_text += character;
        return *this;
    }
    void Clear() noexcept { m_text.clear(); }
    /// A position behind the end inserts there, or removes nothing.
    ZyString& Insert(std::size_t position, std::u16string_view text);
    ZyString& RemoveRange(std::size_t start, std::size_t count = toEnd);
    ZyString& Trim(); ///< Removes blanks and control characters at both ends.
    ZyString& TrimLeft();
    /// Both return how many places they replaced. They never search what they inserted.
    std::size_t ReplaceCharacter(char16_t character, std::u16string_view replacement);
    std::size_t Replace(std::u16string_view text, std::u16string_view replacement); ///< Finds as FindNoCase does.

    /// The part that begins at a position; a position behind the end gives the empty text.
    ZyString Mid(std::size_t start, std::size_t count = toEnd) const;
    ZyString ToUpper() const; ///< Changes ASCII letters only.
    ZyString ToLower() const;
    std::optional<std::size_t> Find(std::u16string_view text, std::size_t start = 0) const;
    std::optional<std::size_t> FindLast(char16_t character, std::size_t start = toEnd) const;
    /// The case of ASCII letters does not count. The empty text is never found.
    std::optional<std::size_t> FindNoCase(std::u16string_view text, std::size_t start = 0) const;

    /// The fields between the separators. Those at the start of the text are skipped, and one at its end ends the last
    /// field.
    std::vector<ZyString> SplitByChar(char16_t separator) const;
    std::vector<ZyString> SplitByString(std::u16string_view separator) const; ///< Finds as FindNoCase does.
    /// "a - b", or the one that is not empty.
    static ZyString JoinWithDash(const ZyString& a, const ZyString& b);

    friend bool operator==(const ZyString& a, const ZyString& b) noexcept { return a.m_text == b.m_text; }
    friend std::strong_ordering operator<=>(const ZyString& a, const ZyString& b) noexcept
    {
        return a.m_text <=> b.m_text;
    }

private:
    using Finder = std::optional<std::size_t> (ZyString::*)(std::u16string_view text, std::size_t start) const;

    std::size_t ReplaceAll(std::u16string_view text, std::u16string_view replacement, Finder find);
    std::vector<ZyString> Split(std::u16string_view separator, std::size_t start, Finder find) const;

    std::u16string m_text;
};

ZyString operator+(const ZyString& a, const ZyString& b);
ZyString operator+(ZyString&& a, const ZyString& b);

template <>
struct std::hash<ZyString>
{
    // Not noexcept: only then do the standard containers keep the hashes that they have computed.
    std::size_t operator()(const ZyString& text) const { return std::hash<std::u16string_view>()(text); }
};
