#include "io/values/ZyValueNumber.h"

#include "core/text/ZyFormatter.h"
#include "core/text/ZyPatternPiece.h"
#include "core/text/ZyTypedNumber.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <limits>

namespace
{
/// Integers have coarser increments than a mouse has steps.
constexpr int stepsPerIncrement = 4;

/// Reads a stored number, as far as it goes. What is too large for the type gives its largest value.
template <typename T>
std::optional<T> Parse(const ZyString& text)
{
    using Limits = std::numeric_limits<T>;
    if constexpr (std::is_integral_v<T>)
    {
        std::string digits = text.ToUTF8();
        if (digits.starts_with('+') && !digits.starts_with("+-"))
            digits.erase(0, 1);
        T value = 0;
        const std::errc error = std::from_chars(digits.data(), digits.data() + digits.size(), value).ec;
        if (error == std::errc::result_out_of_range)
            return digits.starts_with('-') ? Limits::min() : Limits::max();
        return error == std::errc() ? std::optional(value) : std::nullopt;
    }
    else
    {
        const double value = text.ToDouble(); // It is 0 for other texts too.
        const std::size_t first = std::u16string_view(text).find_first_not_of(u" \t+-.");
        const bool isNumber = value != 0 || text.Mid(first, 1) == u"0";
        return isNumber ? std::optional(static_cast<T>(std::clamp<double>(value, Limits::lowest(), Limits::max())))
                        : std::nullopt;
    }
}

/// Whether a format shows a decimal number and nothing else.
bool IsBareNumber(std::u16string_view pattern)
{
    while (const auto piece = ZyTakePatternPiece(pattern))
        if (!piece->placeholder || piece->placeholder->isHexadecimal || piece->placeholder->showsPlus)
            return false;
    return true;
}

/// Returns whether the attribute is there and says something.
template <typename T>
bool Read(const ZyXMLItem& element, const char* attribute, T& field)
{
    const std::optional<T> value = Parse<T>(element.GetAttribute(attribute));
    field = value.value_or(field);
    return value.has_value();
}
} // namespace

template <typename T>
ZyValueNumber<T>::ZyValueNumber(ZyValueRef<T> variable, T minimum, T maximum, ZyNumberText text)
    : m_variable(std::move(variable)), m_minimum(minimum), m_maximum(maximum), m_text(std::move(text))
{
    const T value = GetValue(); // Only once: another thread may be changing it.
    m_default = Limit(value);
    if (m_default != value)
        SetDefault();

    m_increment = static_cast<T>((static_cast<Wide>(maximum) - minimum) * 0.001);
    if (m_increment <= 0)
        m_increment = 1;
    m_largestIncrement = m_increment * 10;
}

template <typename T>
void ZyValueNumber<T>::SetIncrements(T increment, T largest)
{
    const T hundredth = static_cast<T>((static_cast<Wide>(m_maximum) - m_minimum) * 0.01);
    const bool isTooLarge = std::is_floating_point_v<T> && hundredth < increment;
    m_increment = isTooLarge ? hundredth : increment;
    m_largestIncrement = isTooLarge ? hundredth * 10 : largest;
}

template <typename T>
void ZyValueNumber<T>::SetFormat(const ZyString& pattern)
{
    ZyFormat(pattern, m_minimum);
    m_format = pattern;
}

template <typename T>
bool ZyValueNumber<T>::Set(Wide value)
{
    return !std::isnan(value) && m_variable.Set(Limit(value));
}

template <typename T>
T ZyValueNumber<T>::Limit(Wide value) const
{
    // Without a grid, or with one that is too fine, this gives no number.
    const double snapped = std::floor(static_cast<double>(value) * (1.0 / m_grid) + 0.5) * m_grid;
    if (std::isfinite(snapped))
        value = snapped;
    return static_cast<T>(std::max<Wide>(m_minimum, std::min<Wide>(value, m_maximum)));
}

template <typename T>
double ZyValueNumber<T>::ToPosition(Wide unlimited) const
{
    const Wide minimum = m_minimum, maximum = m_maximum, value = Limit(unlimited);
    if (minimum >= maximum)
        return m_scale == ZyValueScale::Logarithmic ? 1 : 0;
    const auto part = static_cast<double>((value - minimum) / (maximum - minimum));
    switch (m_scale)
    {
    case ZyValueScale::Square:
        return std::sqrt(part);
    case ZyValueScale::FourthPower:
        return std::sqrt(std::sqrt(part));
    case ZyValueScale::Logarithmic:
        return minimum > 0 ? static_cast<double>(std::log(value / minimum) / std::log(maximum / minimum)) : part;
    default:
        return part;
    }
}

template <typename T>
auto ZyValueNumber<T>::ToValue(double position) const -> Wide
{
    const Wide minimum = m_minimum, maximum = m_maximum, part = std::clamp(position, 0.0, 1.0);
    const Wide square = part * part;
    const Wide share = m_scale == ZyValueScale::Square        ? square
                       : m_scale == ZyValueScale::FourthPower ? square * square
                                                              : part;
    const Wide value = m_scale == ZyValueScale::Logarithmic && minimum > 0 ? minimum * std::pow(maximum / minimum, part)
                                                                           : minimum + (maximum - minimum) * share;
    return std::is_integral_v<T> ? std::floor(value + 0.5L) : value;
}

template <typename T>
bool ZyValueNumber<T>::Step(int steps)
{
    if (m_scale != ZyValueScale::Linear)
    {
        const Wide least = std::is_integral_v<T> ? 1 : m_grid; // Often more than a thousandth of the way.
        const Wide next = ToValue(GetNormalized() + steps * 0.001);
        // Both limited: a variable of single precision has no exact 0.1.
        return Set(Limit(next) != Limit(GetValue()) ? next : GetValue() + ((steps > 0) - (steps < 0)) * least);
    }
    if (std::is_floating_point_v<T>)
        return StepBy(steps);
    const int increments = steps / stepsPerIncrement;
    return StepBy(increments ? increments : (steps > 0) - (steps < 0));
}

template <typename T>
bool ZyValueNumber<T>::Drag(int from, int to)
{
    constexpr bool isWhole = std::is_integral_v<T>;
    if (m_scale != ZyValueScale::Linear && (isWhole || m_grid > 0))
    {
        if (Limit(ToValue(m_dragged)) != Limit(GetValue()))
            m_dragged = GetNormalized();
        m_dragged = std::clamp(m_dragged + (to - from) * 0.001, 0.0, 1.0);
        return SetNormalized(m_dragged);
    }
    const Wide distance = isWhole ? m_increment : m_grid;
    const Wide step = std::max<Wide>(distance / stepsPerIncrement, isWhole ? 0 : m_increment);
    if (m_scale != ZyValueScale::Linear || step >= distance)
        return Step(to - from);
    const auto count = [&](int steps) { return std::round(steps * step / distance); };
    return Set(GetValue() + (count(to) - count(from)) * distance);
}

template <typename T>
bool ZyValueNumber<T>::StepBy(int steps, int speed)
{
    const Wide factor = std::exp2(static_cast<Wide>(speed));
    const Wide increment = m_increment * (std::is_integral_v<T> ? std::max<Wide>(std::floor(factor), 1) : factor);
    const Wide distance = steps * std::min<Wide>(increment, m_largestIncrement);
    // Less than the grid's step would lead back to where it was.
    const bool isTooShort = steps != 0 && std::abs(distance) < m_grid;
    return Set(GetValue() + (isTooShort ? std::copysign(Wide(m_grid), distance) : distance));
}

template <typename T>
int ZyValueNumber<T>::GetItemCount() const
{
    if (std::is_floating_point_v<T>)
        return 0;
    const Wide count = static_cast<Wide>(m_maximum) - m_minimum + 1;
    return static_cast<int>(std::clamp<Wide>(count, 0, std::numeric_limits<int>::max()));
}

template <typename T>
int ZyValueNumber<T>::GetItem() const
{
    const Wide index = static_cast<Wide>(GetValue()) - m_minimum;
    return static_cast<int>(std::clamp<Wide>(index, 0, std::max(GetItemCount() - 1, 0)));
}

template <typename T>
double ZyValueNumber<T>::GetItemPosition(int index) const
{
    return std::is_integral_v<T> ? ToPosition(static_cast<Wide>(m_minimum) + index) : 0;
}

template <typename T>
ZyString ZyValueNumber<T>::Format(T value) const
{
    return m_text.format ? m_text.format(static_cast<double>(value)) : ZyFormat(m_format, value);
}

template <typename T>
bool ZyValueNumber<T>::SetText(const ZyString& text)
{
    if (text == GetText())
        return false; // What it shows is often rounded, and the value must not become so by being confirmed.
    const ZyString typed = ZyString(text).Trim();
    const auto value = m_text.parse ? std::optional<Wide>(m_text.parse(typed)) : ZyParseFormatted(typed, m_format);
    return value && Set(*value);
}

template <typename T>
ZyCharFilter ZyValueNumber<T>::GetCharFilter() const
{
    // Whole numbers take points too: a field that dropped them would make 125 of "12.5". One that dropped a typed unit
    // would make 0.5 Hz of "0.5 kHz".
    return m_text.parse || !IsBareNumber(m_format) ? ZyCharFilter::AllFilter : ZyCharFilter::FloatFilter;
}

template <typename T>
void ZyValueNumber<T>::ReadDefinition(const ZyXMLItem& element)
{
    ZyValue::ReadDefinition(element);
    Read(element, "min", m_minimum);
    Read(element, "max", m_maximum);
    if (m_grid > 0)
        Read(element, "step", m_grid);
    T value = GetValue();
    const bool hasDefault = Read(element, "default", m_default);
    if (hasDefault)
        value = m_default;
    if (Read(element, "value", value) && !hasDefault)
        m_default = value;
    Set(value);
    Read(element, "inc", m_increment);
    if (!Read(element, "maxinc", m_largestIncrement))
        m_largestIncrement = std::max(m_largestIncrement, m_increment);
    if (const ZyString* const pattern = element.FindAttribute("format"))
        SetFormat(*pattern);
}

/// Doubles keep 12 significant digits, everything else is exact.
template <typename T>
ZyString ZyValueNumber<T>::GetStorageText() const
{
    if constexpr (std::is_same_v<T, double>)
        return ZyString::FromDouble(GetValue(), 12);
    std::array<char, 32> text;
    const char* const end = std::to_chars(text.begin(), text.end(), GetValue()).ptr;
    return std::string_view(text.begin(), end);
}

template <typename T>
bool ZyValueNumber<T>::SetStorageText(const ZyString& text)
{
    const std::optional<T> value = Parse<T>(text);
    return value && Set(*value);
}

template class ZyValueNumber<double>;
template class ZyValueNumber<float>;
template class ZyValueNumber<std::int16_t>;
template class ZyValueNumber<std::int32_t>;
template class ZyValueNumber<std::int64_t>;
