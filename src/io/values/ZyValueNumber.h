#pragma once

#include "io/values/ZyValue.h"
#include "io/values/ZyValueRef.h"

#include <optional>

/// How a number is shown, and how a typed text is read.
struct ZyNumberText
{
    std::function<ZyString(double value)> format{};
    std::function<std::optional<double>(const ZyString& text)> parse{};
};

/// How positions from 0 to 1 spread over a range. Along the curves, a fine step is a thousandth of the way.
enum class ZyValueScale
{
    Linear,
    Square,
    FourthPower,
    Logarithmic, ///< Linear for a range that has no logarithm, as it begins at 0.
};

/// A number in a range. T is double, float or a signed integer of 16, 32 or 64 bits.
///
/// It begins with a thousandth of the range as its increment, ten times that as its largest one, and the variable's
/// value as its default.
template <typename T>
class ZyValueNumber : public ZyValue
{
public:
    /// The text replaces the format.
    ZyValueNumber(ZyValueRef<T> variable, T minimum, T maximum, ZyNumberText text = {});

    T GetValue() const { return m_variable.Get(); }
    bool SetValue(T value) { return Set(value); }
    void SetDefaultValue(T value) { m_default = value; }

    /// A range always has a hundred increments or more, unless its definition says otherwise.
    void SetIncrements(T increment, T largest);
    void SetScale(ZyValueScale scale) { m_scale = scale; }
    /// The value is a multiple of the step; 0 allows all values.
    void SetGrid(T step) { m_grid = step; }
    /// For ZyFormatter, with the value as "{0}". Throws for a broken pattern.
    void SetFormat(const ZyString& pattern);

    ZyString GetText() const override { return Format(GetValue()); }
    ZyString GetTextAt(double position) const override { return Format(Limit(ToValue(position))); }
    bool SetText(const ZyString& text) override;
    ZyCharFilter GetCharFilter() const override;

    double GetNormalized() const override { return ToPosition(GetValue()); }
    bool SetNormalized(double position) override { return Set(ToValue(position)); }
    bool Step(int steps) override;
    bool Drag(int from, int to) override;
    bool StepBy(int steps, int speed = 0) override;
    bool SetDefault() override { return Set(m_default); }

    int GetItemCount() const override; ///< Every integer of the range is an item.
    int GetItem() const override;

    void ReadDefinition(const ZyXMLItem& element) override;

protected:
    ZyString GetStorageText() const override;
    bool SetStorageText(const ZyString& text) override;
    double GetItemPosition(int index) const override;

private:
    using Wide = long double; ///< Holds every double and every 64-bit integer.

    bool Set(Wide value);
    T Limit(Wide value) const;
    double ToPosition(Wide unlimited) const;
    Wide ToValue(double position) const;
    ZyString Format(T value) const;

    ZyValueRef<T> m_variable;
    T m_minimum;
    T m_maximum;
    T m_default{};
    T m_increment{};
    T m_largestIncrement{};
    T m_grid{};
    ZyValueScale m_scale = ZyValueScale::Linear;
    double m_dragged = 0; ///< How far a drag along a curve has come, between two integers or steps of the grid.
    ZyString m_format = "{0}";
    ZyNumberText m_text;
};
