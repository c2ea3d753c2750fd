/*
 * Bends a period in place by a chain of operations, and stores and loads their settings. Several
 * steps copy the period first and work out, for each place in the result, which position of the
 * copy to read. As a step builds on the finished output of the one before, the order in Reshape is
 * part of the sound. TransformAmplitude stands apart: it maps values instead of places.
 */
#include "modulation/ZyPeriodOperations.h"

#include "core/ZyRoundHalfUp.h"
#include "dsp/ZyVector.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "modulation/ZyStoredNumbers.h"

#include <algorithm>
#include <cmath>

namespace
{
using ZySignalShapes::Interpolate;
using ZySignalShapes::Period;
using ZySignalShapes::periodLength;

constexpr double lastSample = periodLength - 1;

// StoreToXml and LoadFromXml both walk this table, so a number added here is stored and loaded
// alike.
constexpr std::pair<const char*, double ZyPeriodOperations::*> storedNumbers[] = {
    {"Phase", &ZyPeriodOperations::phase},
    {"Skew", &ZyPeriodOperations::skew},
    {"FullSkew", &ZyPeriodOperations::fullSkew},
    {"Halve", &ZyPeriodOperations::halve}};

ZyString NameHarmonic(const ZyString& prefix, std::size_t index) { return prefix + ZyString::FromUnsigned(index + 2); }

ZyEnvelope MakeIdentity(double lowest)
{
    ZyEnvelope envelope;
    envelope.minX = envelope.minY = lowest;
    envelope.points = {{.x = lowest, .y = lowest}, {.x = 1, .y = 1}};
    for (ZyEnvelope::Point& point : envelope.points)
        point.Set(ZyEnvelope::FixedX, true);
    return envelope;
}

/// The function is given the share of the way to the last sample, and tells the position to read.
void Warp(Period& period, auto getPosition)
{
    const Period source = period;
    for (std::size_t i = 0; i < periodLength; ++i)
        period[i] = Interpolate(source, getPosition(static_cast<double>(i) / lastSample));
}

void Delay(Period& period, double phase)
{
    // Phase 0.25 moves the start a quarter to the right; phase 1 comes to 0 and changes nothing. A
    // negative phase wraps in the unsigned cast, which gives the right rotation as long as
    // periodLength is a power of two.
    const std::size_t samples = static_cast<std::size_t>(ZyRoundHalfUp(phase * periodLength)) % periodLength;
    std::ranges::rotate(period, period.end() - samples);
}

void Skew(Period& period, double skew)
{
    // The cubic keeps 0, 0.5 and 1 in place and has this slope at both ends. With skew 1 the slope
    // is 3, and t = 0.25 reads at 0.4375. There the curve is just level in the middle; a steeper
    // end would make it read backwards.
    const double slope = std::pow(3, skew);
    Warp(period, [=](double t) { return lastSample * (((2 * slope - 2) * t + 3 - 3 * slope) * t + slope) * t; });
}

void SkewFully(Period& period, double skew)
{
    // The power runs from 1 to 10. At skew 1, t = 0.5 reads at 0.001, so the start of the period
    // fills most of it; at -1 it reads at 0.999.
    const double power = std::pow(10, std::abs(skew));
    Warp(period, [=](double t) { return lastSample * (skew > 0 ? std::pow(t, power) : 1 - std::pow(1 - t, power)); });
}

void Halve(Period& period, double halve)
{
    constexpr int half = periodLength / 2;
    // Both parts keep at least two samples, even at the ends of the range. At 0.5 the first half
    // takes up about three quarters of the period.
    const auto middle = static_cast<std::size_t>(half + static_cast<int>((half - 2) * std::clamp(halve, -1.0, 1.0)));
    const Period source = period;
    ZyResampleLinear(std::span(source).first(half), std::span(period).first(middle));
    ZyResampleLinear(std::span(source).last(half), std::span(period).subspan(middle));
}

void AddHarmonics(Period& period, const ZyPeriodOperations& operations)
{
    // Reading from a copy keeps the added harmonics from feeding each other. Index 0 steps through
    // it two samples at a time, and Interpolate wraps the positions past its end.
    const Period source = period;
    for (std::size_t index = 0; index < operations.harmonicLevels.size(); ++index)
    {
        const auto level = static_cast<float>(operations.harmonicLevels[index]);
        const double start = operations.harmonicPhases[index] * periodLength;
        for (std::size_t i = 0; level != 0 && i < periodLength; ++i)
            period[i] += level * Interpolate(source, start + static_cast<double>((index + 2) * i));
    }
}

void Transform(Period& period, const ZyEnvelopeComputer& curve)
{
    // A curve value of 1 means position periodLength, which Interpolate wraps to the first sample.
    Warp(period, [&](double t) { return periodLength * curve.GetValueAt(t); });
}
} // namespace

ZyPeriodOperations::ZyPeriodOperations() : transform(MakeIdentity(0)), amplitudeTransform(MakeIdentity(-1)) {}

void ZyPeriodOperations::Reshape(Period& period) const
{
    Delay(period, phase);
    if (skew != 0)
        Skew(period, skew);
    if (fullSkew != 0)
        SkewFully(period, fullSkew);
    if (halve != 0)
        Halve(period, halve);
    AddHarmonics(period, *this);
    if (isTransformEnabled)
        Transform(period, ZyEnvelopeComputer(transform));
}

void ZyPeriodOperations::TransformAmplitude(Period& period) const
{
    if (!isAmplitudeTransformEnabled)
        return;
    const ZyEnvelopeComputer curve(amplitudeTransform);
    for (float& value : period)
        value = static_cast<float>(std::clamp(curve.GetValueAt(value), -1.0, 1.0));
}

void ZyPeriodOperations::StoreToXml(ZyXMLItem& item) const
{
    for (const auto& [name, number] : storedNumbers)
        ZyWriteUnless(0.0, item, name, this->*number);
    for (std::size_t i = 0; i < harmonicCount; ++i)
    {
        ZyWriteUnless(0.0, item, NameHarmonic("Harmonic", i), harmonicLevels[i]);
        ZyWriteUnless(0.0, item, NameHarmonic("HarmonicPhase", i), harmonicPhases[i]);
    }
    ZyWriteUnless(0, item, "TransformEnable", isTransformEnabled);
    ZyWriteUnless(0, item, "AmplitudeTransformEnable", isAmplitudeTransformEnabled);
    transform.StoreToXml(item.GetOrAddSubItem("Transform"));
    amplitudeTransform.StoreToXml(item.GetOrAddSubItem("AmplitudeTransform"));
}

// Absent numbers and flags fall back to the values that StoreToXml leaves out, but an absent curve
// leaves the present one in place.
void ZyPeriodOperations::LoadFromXml(const ZyXMLItem& item)
{
    for (const auto& [name, number] : storedNumbers)
        this->*number = ZyReadLimited(item, name, 0, -1, 1);
    for (std::size_t i = 0; i < harmonicCount; ++i)
    {
        harmonicLevels[i] = ZyReadLimited(item, NameHarmonic("Harmonic", i), 0, -1, 1);
        harmonicPhases[i] = ZyReadLimited(item, NameHarmonic("HarmonicPhase", i), 0, 0, 1);
    }
    isTransformEnabled = ZyReadFlag(item, "TransformEnable", false);
    isAmplitudeTransformEnabled = ZyReadFlag(item, "AmplitudeTransformEnable", false);
    if (const ZyXMLItem* const curve = item.FindSubItem("Transform"))
        transform.LoadFromXml(*curve);
    if (const ZyXMLItem* const curve = item.FindSubItem("AmplitudeTransform"))
        amplitudeTransform.LoadFromXml(*curve);
}
