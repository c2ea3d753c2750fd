#pragma once

#include "modulation/ZyEnvelope.h"

#include <array>
#include <span>
#include <variant>

/// One piece of an envelope's curve.
///
/// Its formula works on the share of its width, 0 to 1, so that narrow pieces are as exact as wide ones.
class ZyEnvelopeSegment
{
public:
    struct Place
    {
        double x;
        double y;
    };

    /// In the shape that the first point asks for. Splines depend on their neighbours: here they are flat. Throws for a
    /// number that is no type.
    static ZyEnvelopeSegment Between(const ZyEnvelope::Point& from, const ZyEnvelope::Point& to);
    static ZyEnvelopeSegment MakeConstant(double value, double end);
    static ZyEnvelopeSegment MakeCubic(Place from, double startSlope, Place to, double endSlope);
    static ZyEnvelopeSegment MakeBezier(Place from, Place control, Place to);

    /// Where the next piece takes over.
    double GetEnd() const { return m_end; }
    /// Ends it earlier without changing its shape.
    void CutAt(double end) { m_end = end; }

    double GetValueAt(double x) const;
    /// Some curves end upright, and a cubic that went on like that would swing far off. Given the cubic's width, the
    /// slope is that of the last part of the way there.
    double GetSlopeLeft(double x, double width = 0) const { return GetSlope(x, -1, width); }
    double GetSlopeRight(double x, double width = 0) const { return GetSlope(x, 1, width); }
    /// The values at x, x + step and so on, as float or double.
    template <typename T>
    void ComputeBlock(std::span<T> output, double x, double step) const;

private:
    // The shapes rise from 0 to 1, unless they say otherwise.
    struct Polynomial
    {
        std::array<double, 5> coefficients; ///< From the fourth power down.
        double operator()(double t) const;
    };
    struct DoubleCurve
    {
        Polynomial firstHalf, secondHalf;
        double operator()(double t) const;
    };
    struct Power
    {
        double exponent;
        double operator()(double t) const;
    };
    struct Bezier
    {
        std::array<double, 3> curve;
        std::array<double, 4> inversion;
        double operator()(double t) const;
    };
    struct Repeated
    {
        ZyEnvelope::PointType type;
        double count;
        double operator()(double t) const;
    };
    using Shape = std::variant<Polynomial, DoubleCurve, Power, Bezier, Repeated>;

    /// The value is base + height · shape. Polynomial and Bezier shapes hold their own base and height.
    ZyEnvelopeSegment(double start, double end, Shape shape, double base = 0, double height = 1);
    static ZyEnvelopeSegment MakeCurve(const ZyEnvelope::Point& from, Place to);
    static ZyEnvelopeSegment MakeRepeated(const ZyEnvelope::Point& from, Place to);
    static Polynomial MakeFourthOrder(double curvature, double base, double height);

    double GetShare(double x) const { return (x - m_start) * m_inverseWidth; }
    double GetSlope(double x, int direction, double width) const;
    double GetUprightPart(double x, double width) const;

    double m_start;
    double m_end;
    double m_inverseWidth;
    double m_base;
    double m_height;
    Shape m_shape;
};
