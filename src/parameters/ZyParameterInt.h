#pragma once

#include "parameters/ZyParameter.h"

class ZyParameterInt final : public ZyParameter
{
public:
    ZyParameterInt(ZyParameterInfo info, int minimum, int maximum, int defaultValue);

    ZyParameterType GetParameterType(int) const override { return ZyParameterType::Integer; }
    int GetInteger() const { return static_cast<int>(GetValue()); }

    ZyString FormatValue(double value) const override;
    std::optional<double> ParseValue(const ZyString& text) const override;

    void Load(const ZyXMLItem& item, const ZyString& key) override;
};
