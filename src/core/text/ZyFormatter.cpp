#include "core/text/ZyFormatter.h"

#include "core/text/ZyPatternPiece.h"

#include <cmath>

namespace
{
/// Turns an argument into text as its placeholder asks.
struct ArgumentText
{
    const ZyPlaceholder& placeholder;

    ZyString operator()(const ZyString& text) const { return text; }
    /// What is left over after steps up and down again is written as zero, and that has no sign.
    ZyString operator()(double value) const
    {
        const ZyString zero = ZyString::FromDouble(0, placeholder.decimals);
        if (ZyString::FromDouble(std::abs(value), placeholder.decimals) == zero)
            return zero;
        return GetPlus(value > 0) + ZyString::FromDouble(value, placeholder.decimals);
    }
    ZyString operator()(std::int64_t value) const
    {
        return GetPlus(value > 0) + ZyString::FromInteger(value, GetRadix(), placeholder.width, placeholder.fill);
    }
    ZyString operator()(std::uint64_t value) const
    {
        return GetPlus(value > 0) + ZyString::FromUnsigned(value, GetRadix(), placeholder.width, placeholder.fill);
    }

    ZyString GetPlus(bool isPositive) const { return placeholder.showsPlus && isPositive ? u"+" : u""; }
    int GetRadix() const { return placeholder.isHexadecimal ? 16 : 10; }
};
} // namespace

template <typename T>
ZyFormatter& ZyFormatter::Add(const T& argument)
{
    m_arguments.emplace_back(argument);
    return *this;
}

template ZyFormatter& ZyFormatter::Add(const ZyString&);
template ZyFormatter& ZyFormatter::Add(const double&);
template ZyFormatter& ZyFormatter::Add(const std::int64_t&);
template ZyFormatter& ZyFormatter::Add(const std::uint64_t&);

ZyString ZyFormatter::GetText() const
{
    ZyString text;
    std::u16string_view pattern = m_pattern;
    while (const auto piece = ZyTakePatternPiece(pattern))
    {
        if (!piece->placeholder)
            text += piece->literal;
        else if (const auto index = static_cast<std::size_t>(piece->placeholder->index); index < m_arguments.size())
            text += std::visit(ArgumentText{*piece->placeholder}, m_arguments[index]);
    }
    return text;
}
