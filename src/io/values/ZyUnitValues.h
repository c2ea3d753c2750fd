#pragma once

#include "core/text/ZyUnitTexts.h"
#include "io/values/ZyValueStepDouble.h"

// Numbers that know what they mean: each has a usual range and the texts of its quantity.

/// In Hz, on a logarithmic scale.
class ZyValueFrequency final : public ZyValueNumber<double>
{
public:
    explicit ZyValueFrequency(ZyValueRef<double> variable = 1000.0, double minimum = 20, double maximum = 20'000)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatFrequency, ZyParseFrequency})
    {
        SetScale(ZyValueScale::Logarithmic);
        SetIncrements(1, 100);
    }
};

/// In Hz, on a linear scale.
class ZyValueFrequencyLinear final : public ZyValueNumber<double>
{
public:
    explicit ZyValueFrequencyLinear(ZyValueRef<double> variable = 1000.0, double minimum = 20, double maximum = 20'000)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatFrequency, ZyParseFrequency})
    {}
};

/// The decimal logarithm of a frequency in Hz.
class ZyValueFrequencyLog final : public ZyValueNumber<double>
{
public:
    explicit ZyValueFrequencyLog(ZyValueRef<double> variable = 2.0, double minimum = 1.3010299956639813,
                                 double maximum = 4.301029995663981)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatLogFrequency, ZyParseLogFrequency})
    {}
};

/// A factor, shown in decibels.
class ZyValueVolume final : public ZyValueNumber<double>
{
public:
    explicit ZyValueVolume(ZyValueRef<double> variable = 1.0, double minimum = 0, double maximum = 1)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatLevel, ZyParseLevel})
    {
        SetIncrements(0.0004f, 0.1f);
    }
};

/// From -1, the left, to 1.
class ZyValuePan final : public ZyValueNumber<double>
{
public:
    explicit ZyValuePan(ZyValueRef<double> variable = 0.0, double minimum = -1, double maximum = 1)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatPan, ZyParsePan})
    {
        SetIncrements(0.01f, 0.1f);
    }
};

/// The ratio of two frequencies.
class ZyValuePitch final : public ZyValueNumber<double>
{
public:
    explicit ZyValuePitch(ZyValueRef<double> variable = 1.0, double minimum = 0.25, double maximum = 4)
        : ZyValueNumber(std::move(variable), minimum, maximum)
    {
        SetIncrements(0.1f, 1);
        SetFormat("{0;+.02}");
    }
};

/// In seconds, shown in milliseconds.
class ZyValueTimeMS final : public ZyValueNumber<double>
{
public:
    explicit ZyValueTimeMS(ZyValueRef<double> variable = 1.0, double minimum = 0, double maximum = 1)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatTime, ZyParseTime})
    {
        SetIncrements(0.001f, 0.01f);
    }
};

/// 1 is 100 %.
class ZyValuePercents final : public ZyValueNumber<double>
{
public:
    explicit ZyValuePercents(ZyValueRef<double> variable = 0.0, double minimum = 0, double maximum = 1)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatPercent, ZyParsePercent})
    {}
};

class ZyValueStepPercents final : public ZyValueStepDouble
{
public:
    ZyValueStepPercents(ZyValueRef<double> variable, double minimum, double maximum, double step)
        : ZyValueStepDouble(std::move(variable), minimum, maximum, step, {ZyFormatPercent, ZyParsePercent})
    {}
};

/// A part of a turn, shown as an angle.
class ZyValueDegreesFrom01 final : public ZyValueNumber<double>
{
public:
    explicit ZyValueDegreesFrom01(ZyValueRef<double> variable = 0.0, double minimum = 0, double maximum = 1)
        : ZyValueNumber(std::move(variable), minimum, maximum, {ZyFormatDegrees, ZyParseDegrees})
    {}
};

/// A position between the shapes of the signal generator.
class ZyValueSignalGeneratorShape final : public ZyValueNumber<double>
{
public:
    explicit ZyValueSignalGeneratorShape(ZyValueRef<double> variable = 5.0)
        : ZyValueNumber(std::move(variable), 0, zySignalGeneratorShapeNames.GetCount() - 1,
                        {ZyFormatShape, ZyParseShape})
    {}
};

/// A key, shown as "C4".
class ZyValueMIDINote final : public ZyValueNumber<int>
{
public:
    explicit ZyValueMIDINote(ZyValueRef<int> variable = 48)
        : ZyValueNumber(std::move(variable), 0, 127, {ZyFormatMIDINote, ZyParseMIDINote})
    {}
};
