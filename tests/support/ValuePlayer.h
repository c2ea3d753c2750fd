#pragma once

#include "parameters/ZyParameterFloat.h"
#include "plugin/ZyAudioEffectPlugin.h"

#include <algorithm>

/// Plays the value of its one parameter.
class ValuePlayer final : public ZyAudioEffectPlugin
{
public:
    explicit ValuePlayer(bool isInterpolated)
        : value(AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = "Value", .isInterpolated = isInterpolated},
                                               ZyFloatRange{}))
    {}

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>(value);
    }

    ZyParameterFloat& value;

private:
    struct Processor final : ZyAudioEffectProcessor
    {
        explicit Processor(const ZyParameter& parameter) : value(parameter) {}
        void Process(const ZyProcessInfo&, const float* const*, float* const* outputs, int samples) override
        {
            for (const int channel : {0, 1})
                std::fill_n(outputs[channel], samples, static_cast<float>(value.GetProcessedValue()));
        }
        const ZyParameter& value;
    };
};
