#pragma once

class ZyString;

/// A point, a distance or a size.
template <typename T>
struct ZyVector2DT
{
    T x{};
    T y{};

    friend constexpr bool operator==(const ZyVector2DT&, const ZyVector2DT&) = default;
    friend constexpr ZyVector2DT operator+(ZyVector2DT a, ZyVector2DT b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr ZyVector2DT operator-(ZyVector2DT a, ZyVector2DT b) { return {a.x - b.x, a.y - b.y}; }
};

using ZyPoint = ZyVector2DT<int>;
using ZySize = ZyVector2DT<int>;
using ZyPointF = ZyVector2DT<double>;

/// The larger one along each axis.
constexpr ZySize ZyMax(ZySize a, ZySize b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }

/// Two numbers with a comma between them. Reading also takes a semicolon; what cannot be read is 0.
ZyString ZyFormatPoint(ZyPoint point);
ZyPoint ZyParsePoint(const ZyString& text);
ZyPointF ZyParsePointF(const ZyString& text);
