#include "parameters/ZyParameterEnvelope.h"

#include "core/text/ZyFormatter.h"

#include <cmath>

namespace
{
constexpr std::size_t exposedPoints = 5;

double GetShare(double value, double lowest, double highest)
{
    return highest > lowest ? (value - lowest) / (highest - lowest) : 0;
}

double GetX(const ZyEnvelope& envelope, std::size_t i)
{
    return GetShare(envelope.points[i].x, envelope.minX, envelope.maxX);
}
void SetX(ZyEnvelope& envelope, std::size_t i, double position)
{
    envelope.MovePointX(i, std::lerp(envelope.minX, envelope.maxX, position));
}

double GetY(const ZyEnvelope& envelope, std::size_t i)
{
    return GetShare(envelope.points[i].y, envelope.minY, envelope.maxY);
}
void SetY(ZyEnvelope& envelope, std::size_t i, double position)
{
    envelope.points[i].y = std::lerp(envelope.minY, envelope.maxY, position);
}

double GetCurvature(const ZyEnvelope& envelope, std::size_t i) { return (envelope.points[i].c + 1) / 2; }
void SetCurvature(ZyEnvelope& envelope, std::size_t i, double position) { envelope.points[i].c = 2 * position - 1; }

double GetSmoothness(const ZyEnvelope& envelope, std::size_t i) { return envelope.points[i].smoothX1; }
void SetSmoothness(ZyEnvelope& envelope, std::size_t i, double position)
{
    envelope.points[i].smoothX1 = envelope.points[i].smoothX2 = position;
}
} // namespace

struct ZyParameterEnvelope::Property
{
    const char* name;
    const Scale& scale;
    double (*get)(const ZyEnvelope&, std::size_t point);
    void (*set)(ZyEnvelope&, std::size_t point, double position);
    int fixingFlag = 0;
};

ZyParameterEnvelope::ZyParameterEnvelope(Info info, const ZyEnvelope& first)
    : ZyParameterSpecial(std::move(info), first,
                         {.finish = [](ZyEnvelope&) {}, // No entry can disorder the points.
                          .prepare = [](const ZyEnvelope& envelope) { return ZyEnvelopeComputer(envelope); },
                          .randomize = [](ZyEnvelope&, std::size_t, double) {}})
{
    AddAdapter();
    for (std::size_t point = 0; point < exposedPoints; ++point)
    {
        AddProperty(point, {"Point {0} X", unipolar, GetX, SetX, ZyEnvelope::FixedX});
        AddProperty(point, {"Point {0} Y", unipolar, GetY, SetY, ZyEnvelope::FixedY});
        AddProperty(point, {"Point {0} curvature", bipolar, GetCurvature, SetCurvature});
        AddProperty(point, {"Point {0} smoothness", unipolar, GetSmoothness, SetSmoothness});
    }
    Start();
}

void ZyParameterEnvelope::AddProperty(std::size_t point, const Property& property)
{
    const auto isAbsent = [=](const ZyEnvelope& envelope) { return point >= envelope.points.size(); };
    const auto get = [=](const ZyEnvelope& envelope) { return isAbsent(envelope) ? 0 : property.get(envelope, point); };
    const auto set = [=](ZyEnvelope& envelope, double position) {
        if (!isAbsent(envelope) && !envelope.points[point].Has(ZyEnvelope::Locked | property.fixingFlag))
            property.set(envelope, point, position);
    };
    Add(ZyFormat(property.name, point + 1), property.scale, {.get = get, .set = set, .isAbsent = isAbsent});
}
