#pragma once

#include "modulation/ZySignalGenerator.h"
#include "parameters/ZyParameterSpecial.h"

/// A signal generator for the host: its shape, steps, step shapes, transformations, shape harmonics and, if wanted,
/// the harmonics generator and the first 64 harmonics.
class ZyParameterSignalGenerator final : public ZyParameterSpecial<ZySignalGenerator, ZyWaveform>
{
public:
    enum class Harmonics
    {
        Hidden,
        Exposed
    };

    ZyParameterSignalGenerator(Info info, Harmonics harmonics, const ZySignalGenerator& first = {});

private:
    void MixPresets() override;
    void AddShape();
    void AddSteps();
    void AddTransformations();
    void AddShapeHarmonics();
    void AddHarmonicsGenerator();
    void AddHarmonics();
};
