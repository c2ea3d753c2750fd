#pragma once

#include "core/text/ZyString.h"

#include <concepts>
#include <variant>
#include <vector>

/// Fills the placeholders of a pattern with arguments, the first in every "{0}", the second in every "{1}" and so on.
///
/// ZyTakePatternPiece tells what may stand in a placeholder. One without an argument stays empty.
class ZyFormatter
{
public:
    explicit ZyFormatter(ZyString pattern) : m_pattern(std::move(pattern)) {}

    ZyFormatter& Arg(const ZyString& text) { return Add(text); }
    ZyFormatter& Arg(std::floating_point auto value) { return Add(static_cast<double>(value)); }
    ZyFormatter& Arg(std::signed_integral auto value) { return Add(static_cast<std::int64_t>(value)); }
    ZyFormatter& Arg(std::unsigned_integral auto value) { return Add(static_cast<std::uint64_t>(value)); }
    ZyFormatter& Arg(char16_t character) { return Add(ZyString(character)); }
    ZyFormatter& Arg(std::same_as<char> auto) = delete; ///< Neither a number nor a whole character.

    /// Throws when the pattern ends inside a placeholder.
    ZyString GetText() const;

private:
    using Argument = std::variant<ZyString, double, std::int64_t, std::uint64_t>;

    template <typename T>
    ZyFormatter& Add(const T& argument);

    ZyString m_pattern;
    std::vector<Argument> m_arguments;
};

/// ZyFormat("{0} is {1;.1} dB louder.", name, gain)
template <typename... Arguments>
ZyString ZyFormat(ZyString pattern, const Arguments&... arguments)
{
    ZyFormatter formatter(std::move(pattern));
    (formatter.Arg(arguments), ...);
    return formatter.GetText();
}
