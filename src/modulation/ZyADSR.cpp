#include "modulation/ZyADSR.h"

#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZyStoredNumbers.h"

#include <algorithm>
#include <cmath>

namespace
{
using Point = ZyEnvelope::Point;

constexpr double longestTime = 1e9;

constexpr struct
{
    const char* name;
    double ZyADSR::*value;
    double lowest, highest;
} storedNumbers[] = {{"Delay", &ZyADSR::delay, 0, longestTime},
                     {"Attack", &ZyADSR::attack, 0, longestTime},
                     {"Hold", &ZyADSR::hold, 0, longestTime},
                     {"Decay", &ZyADSR::decay, 0, longestTime},
                     {"Release", &ZyADSR::release, 0, longestTime},
                     {"Sustain", &ZyADSR::sustain, 0, 1},
                     {"Smoothing", &ZyADSR::smoothing, 0, 1},
                     {"AttackShape", &ZyADSR::attackShape, -1, 1},
                     {"DecayShape", &ZyADSR::decayShape, -1, 1},
                     {"ReleaseShape", &ZyADSR::releaseShape, -1, 1},
                     {"TimeScale", &ZyADSR::timeScale, 1 / longestTime, longestTime}};

ZyEnvelope BuildFromNumbers(const ZyADSR& adsr)
{
    const double attackStart = adsr.timeScale * adsr.delay;
    const double holdStart = attackStart + adsr.timeScale * adsr.attack;
    const double decayStart = holdStart + adsr.timeScale * adsr.hold;
    const double sustainStart = decayStart + adsr.timeScale * adsr.decay;

    ZyEnvelope envelope;
    envelope.maxX = adsr.GetReleaseStart() + adsr.timeScale * adsr.release;
    const auto add = [&](double x, double y, double curvature, double smoothing) {
        envelope.points.push_back({.x = x, .y = y, .c = curvature, .smoothX1 = smoothing, .smoothX2 = smoothing});
    };
    add(0, 0, -adsr.attackShape, 0);
    if (attackStart > 0)
        add(attackStart, 0, -adsr.attackShape, adsr.smoothing);
    add(holdStart, 1, adsr.decayShape, adsr.smoothing);
    if (decayStart - 1e-20 > holdStart)
        add(decayStart, 1, adsr.decayShape, adsr.smoothing);
    if (adsr.sustain != 1)
        add(sustainStart, adsr.sustain, 0, adsr.smoothing);
    add(adsr.GetReleaseStart(), adsr.sustain, adsr.releaseShape, 0);
    add(envelope.maxX, 0, 0, 0);
    return envelope;
}

/// Lets the release start at the level at which the attack ends, and its other points fill the range.
void JoinRelease(ZyEnvelope& release, double level)
{
    std::vector<Point>& points = release.points;
    if (const double start = points.front().y; std::abs(start) >= 1e-50)
    {
        for (Point& point : points)
            point.y *= level / start;
    }
    const auto [lowest, highest] = std::ranges::minmax(points, {}, &Point::y);
    if (highest.y - lowest.y <= 1e-20)
        return;
    for (std::size_t i = 1; i < points.size(); ++i)
        points[i].y = (points[i].y + release.minY - lowest.y) * (release.maxY - release.minY) / (highest.y - lowest.y);
}

ZyEnvelope BuildFromCurves(const ZyADSR& adsr)
{
    ZyEnvelope envelope = adsr.customAttack;
    for (Point& point : envelope.points)
        point.x *= adsr.timeScale * adsr.attack;

    ZyEnvelope release = adsr.customRelease;
    if (!envelope.points.empty() && !release.points.empty())
        JoinRelease(release, envelope.points.back().y);
    for (Point point : release.points)
    {
        point.x = adsr.GetReleaseStart() + point.x * adsr.timeScale * adsr.release;
        envelope.points.push_back(point);
    }
    envelope.minX = 0;
    envelope.maxX = adsr.GetReleaseStart() + adsr.timeScale * adsr.release;
    envelope.Normalize();
    return envelope;
}
} // namespace

ZyEnvelope ZyADSR::BuildEnvelope() const { return hasCustomShape ? BuildFromCurves(*this) : BuildFromNumbers(*this); }

double ZyADSR::GetReleaseStart() const
{
    return timeScale * ((hasCustomShape ? attack : delay + attack + hold + decay) + sustainTime);
}

void ZyADSR::StoreToXml(ZyXMLItem& item) const
{
    for (const auto& stored : storedNumbers)
        item.SetAttributeDouble(stored.name, this->*stored.value);
    ZyWriteUnless(0, item, "CustomShape", hasCustomShape);
    customAttack.StoreToXml(item.GetOrAddSubItem("CustomAttack"));
    customRelease.StoreToXml(item.GetOrAddSubItem("CustomRelease"));
}

void ZyADSR::LoadFromXml(const ZyXMLItem& item)
{
    for (const auto& [name, value, lowest, highest] : storedNumbers)
        this->*value = ZyReadLimited(item, name, this->*value, lowest, highest);
    hasCustomShape = ZyReadFlag(item, "CustomShape", false);
    if (const ZyXMLItem* const curve = item.FindSubItem("CustomAttack"))
        customAttack.LoadFromXml(*curve);
    if (const ZyXMLItem* const curve = item.FindSubItem("CustomRelease"))
        customRelease.LoadFromXml(*curve);
}
