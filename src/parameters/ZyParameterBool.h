#pragma once

#include "parameters/ZyParameter.h"

/// On or off.
class ZyParameterBool final : public ZyParameter
{
public:
    explicit ZyParameterBool(ZyParameterInfo info, bool defaultValue = false);

    ZyParameterType GetParameterType(int) const override { return ZyParameterType::Switch; }
    bool IsOn() const { return GetValue() != 0; }

    ZyString FormatValue(double value) const override { return value != 0 ? "On" : "Off"; }
    std::optional<double> ParseValue(const ZyString& text) const override;

    void Load(const ZyXMLItem& item, const ZyString& key) override;
    /// An effect's switch is tossed from an amount of one half on, and stays below that.
    void Randomize(double amount) override;
};
