#pragma once

#include "parameters/ZyParameter.h"

/// How the host's positions spread over a parameter's range.
enum class ZyParameterScale
{
    Linear,
    Square,
    FourthPower,
};

struct ZyFloatRange
{
    double minimum = 0;
    double maximum = 1;
    double defaultValue = 0;
    ZyParameterScale scale = ZyParameterScale::Linear;
    bool isWhole = false; ///< It takes whole numbers only.
};

class ZyParameterFloat final : public ZyParameter
{
public:
    ZyParameterFloat(ZyParameterInfo info, const ZyFloatRange& range);

    ZyParameterType GetParameterType(int) const override { return ZyParameterType::Float; }
    ZyParameterScale GetScale() const { return m_scale; }
    ZyString FormatValue(double value) const override;
    std::optional<double> ParseValue(const ZyString& text) const override;

protected:
    double ToPosition(double value) const override;
    double ToValue(double position) const override;

private:
    const ZyParameterScale m_scale;
};
