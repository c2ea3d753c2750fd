#include "modulation/ZyEnvelopeSegment.h"

#include "core/ZyRoundHalfUp.h"
#include "dsp/ZyRamp.h"

#include <numbers>

namespace
{
using PointType = ZyEnvelope::PointType;

constexpr double negligible = 1e-20;

bool IsStraight(const ZyEnvelope::Point& point)
{
    const bool bendsSideways = ZyEnvelope::GetInfo(point.type).isCurvatureXEditable && std::abs(point.cx) >= negligible;
    return !bendsSideways && std::abs(point.c) < negligible;
}
} // namespace

double ZyEnvelopeSegment::Polynomial::operator()(double t) const { return ZyEvaluatePolynomial(coefficients, t); }

double ZyEnvelopeSegment::DoubleCurve::operator()(double t) const
{
    return t < 0.5 ? firstHalf(2 * t) : secondHalf(2 * t - 1);
}

double ZyEnvelopeSegment::Power::operator()(double t) const
{
    t = t < 1 - 1e-15 ? std::max(t, 0.0) : 1; // Rounding must not count: the curve may end upright.
    return 1 - std::pow(1 - std::pow(t, exponent), 1 / exponent);
}

double ZyEnvelopeSegment::Bezier::operator()(double t) const
{
    double value = 0;
    ZyBezierRamp(curve, inversion, t, 0, std::span(&value, 1));
    return value;
}

double ZyEnvelopeSegment::Repeated::operator()(double t) const
{
    t = std::clamp(t, 0.0, 1 - 1e-15); // Rounding must not begin another repetition.
    switch (type)
    {
    case PointType::Stairs:
        return std::trunc(t * count) / count;
    case PointType::Pulses:
        return std::fmod(std::trunc(t * 2 * count), 2);
    case PointType::Saw:
        return std::fmod(t * count, 1);
    case PointType::Triangles:
        return 1 - std::abs(std::fmod(t * (2 * count - 1), 2) - 1);
    default:
        return (1 - std::cos(t * (2 * count - 1) * std::numbers::pi)) / 2;
    }
}

ZyEnvelopeSegment::ZyEnvelopeSegment(double start, double end, Shape shape, double base, double height)
    : m_start(start),
      m_end(end),
      m_inverseWidth(end > start ? 1 / (end - start) : 0),
      m_base(base),
      m_height(height),
      m_shape(shape)
{}

ZyEnvelopeSegment ZyEnvelopeSegment::Between(const ZyEnvelope::Point& from, const ZyEnvelope::Point& to)
{
    const bool isSpline = !ZyEnvelope::GetInfo(from.type).isCurvatureEditable;
    if (isSpline || std::abs(to.x - from.x) <= 1e-8 || std::abs(to.y - from.y) < negligible)
        return MakeConstant(from.y, to.x);
    if (ZyEnvelope::GetInfo(from.type).isRepeated)
        return MakeRepeated(from, {to.x, to.y});
    if (IsStraight(from))
        return {from.x, to.x, Polynomial{{0, 0, 0, to.y - from.y, from.y}}};
    return MakeCurve(from, {to.x, to.y});
}

ZyEnvelopeSegment ZyEnvelopeSegment::MakeConstant(double value, double end)
{
    ZyEnvelopeSegment segment(0, 0, Polynomial{{0, 0, 0, 0, value}});
    segment.m_end = end;
    return segment;
}

ZyEnvelopeSegment ZyEnvelopeSegment::MakeCurve(const ZyEnvelope::Point& from, Place to)
{
    const double height = to.y - from.y;
    const double c = from.c;
    switch (from.type)
    {
    case PointType::Mode1:
        return {from.x, to.x, Polynomial{{0, 0, height * c, height * (1 - c), from.y}}};
    case PointType::Mode2:
        return {from.x, to.x, MakeFourthOrder(c, from.y, height)};
    case PointType::Mode3:
        return {from.x, to.x, Power{std::exp(3 * c)}, from.y, height};
    case PointType::Free1:
        return MakeBezier({from.x, from.y}, {std::lerp(from.x, to.x, (from.cx + 1) / 2), from.y + height * (c + 1) / 2},
                          to);
    default:
        return {from.x, to.x, DoubleCurve{MakeFourthOrder(c, 0, 0.5), MakeFourthOrder(-c, 0.5, 0.5)}, from.y, height};
    }
}

ZyEnvelopeSegment::Polynomial ZyEnvelopeSegment::MakeFourthOrder(double curvature, double base, double height)
{
    const double bend = curvature * height;
    return curvature > 0 ? Polynomial{{bend, 0, 0, height - bend, base}}
                         : Polynomial{{bend, -4 * bend, 6 * bend, height - 3 * bend, base}};
}

ZyEnvelopeSegment ZyEnvelopeSegment::MakeRepeated(const ZyEnvelope::Point& from, Place to)
{
    const int count = std::max(ZyRoundHalfUp(from.c * from.c * 64), 1);
    if (from.type == PointType::Stairs && count < 2)
        return MakeConstant(from.y, to.x);
    const bool startsAtFarLevel =
        from.type == PointType::Pulses ? from.c > negligible : from.type != PointType::Stairs && from.c < -1e-50;
    const double first = startsAtFarLevel ? to.y : from.y;
    const double second = startsAtFarLevel ? from.y : to.y;
    return {from.x, to.x, Repeated{from.type, static_cast<double>(count)}, first, second - first};
}

ZyEnvelopeSegment ZyEnvelopeSegment::MakeCubic(Place from, double startSlope, Place to, double endSlope)
{
    const double height = to.y - from.y;
    const double start = startSlope * (to.x - from.x);
    const double end = endSlope * (to.x - from.x);
    return {from.x, to.x, Polynomial{{0, start + end - 2 * height, 3 * height - 2 * start - end, start, from.y}}};
}

ZyEnvelopeSegment ZyEnvelopeSegment::MakeBezier(Place from, Place control, Place to)
{
    const std::array curve{from.y - 2 * control.y + to.y, 2 * (control.y - from.y), from.y};
    const double share = (control.x - from.x) / (to.x - from.x);
    const double skew = 1 - 2 * share;
    if (std::abs(skew) < 1e-7) // The curve's own parameter is then the share of the width.
        return {from.x, to.x, Polynomial{{0, 0, curve[0], curve[1], curve[2]}}};
    return {from.x, to.x, Bezier{curve, {-share / skew, share * share, skew, 1 / skew}}};
}

double ZyEnvelopeSegment::GetValueAt(double x) const
{
    return m_base + m_height * std::visit([&](const auto& shape) { return shape(GetShare(x)); }, m_shape);
}

double ZyEnvelopeSegment::GetSlope(double x, int direction, double width) const
{
    if (const auto* const polynomial = std::get_if<Polynomial>(&m_shape))
    {
        const auto& [a, b, c, d, e] = polynomial->coefficients;
        return ZyEvaluatePolynomial(std::array{4 * a, 3 * b, 2 * c, d}, GetShare(x)) * m_inverseWidth;
    }
    if (const auto* const repeated = std::get_if<Repeated>(&m_shape)) // Jumps are no slopes.
    {
        if (repeated->type == PointType::Stairs || repeated->type == PointType::Pulses)
            return 0;
        if (repeated->type == PointType::Saw)
            return m_height * repeated->count * m_inverseWidth;
    }
    const double distance = direction * std::max(1e-10, GetUprightPart(x, width));
    return (GetValueAt(x + distance) - GetValueAt(x)) / distance;
}

/// Over how much of a curve its slope is measured beside a place where it stands upright. Nothing elsewhere.
double ZyEnvelopeSegment::GetUprightPart(double x, double width) const
{
    // It grows from nothing where `nearby` begins, so that no small change of the curve changes much.
    const auto measure = [&](double upright, double nearby) {
        return 4 * (nearby * std::min(width * m_inverseWidth, 1.0) - std::abs(upright - GetShare(x))) / m_inverseWidth;
    };
    if (const auto* const power = std::get_if<Power>(&m_shape))
        return measure(power->exponent > 1 ? 1 : 0, 1 / 32.0);
    if (const auto* const bezier = std::get_if<Bezier>(&m_shape)) // For a handle at more than 90 % of the width.
        return measure(-bezier->inversion[1] / bezier->inversion[2], 1 / 400.0);
    return 0;
}

template <typename T>
void ZyEnvelopeSegment::ComputeBlock(std::span<T> output, double x, double step) const
{
    const auto compute = [&]<typename Kind>(const Kind& shape) {
        if constexpr (std::is_same_v<Kind, Polynomial>)
            ZyPolynomialRamp(shape.coefficients, GetShare(x), step * m_inverseWidth, output);
        else if constexpr (std::is_same_v<Kind, Bezier>)
            ZyBezierRamp(shape.curve, shape.inversion, GetShare(x), step * m_inverseWidth, output);
        else
        {
            for (std::size_t i = 0; i < output.size(); ++i)
                output[i] = T(m_base + m_height * shape(GetShare(x + static_cast<double>(i) * step)));
        }
    };
    std::visit(compute, m_shape);
}

template void ZyEnvelopeSegment::ComputeBlock(std::span<float>, double, double) const;
template void ZyEnvelopeSegment::ComputeBlock(std::span<double>, double, double) const;
