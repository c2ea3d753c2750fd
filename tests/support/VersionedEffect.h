#pragma once

#include "parameters/ZyPanelParameters.h"
#include "support/TestEffect.h"

#include <map>

/// An effect in two versions. The second one has new parameters that are called like those before them: a group in
/// front of the others, and a setting behind them.
class VersionedEffect final : public TestEffect
{
public:
    explicit VersionedEffect(int version)
    {
        if (version == 2)
            AddLevel("Air", {.name = "Level", .order = zyLaterOrder});
        AddLevel("Low", {.name = "Level"});
        AddLevel("High", {.name = "Level"});
        if (version == 2)
            AddLevel("Meter", {.name = "Level", .isExposed = false});
    }

    void SetLevels(const std::map<std::string, double>& values)
    {
        for (const auto& [group, value] : values)
            m_levels.at(group)->SetValue(value);
    }

    std::map<std::string, double> GetLevels() const
    {
        std::map<std::string, double> values;
        for (const auto& [group, level] : m_levels)
            values[group] = level->GetValue();
        return values;
    }

private:
    void AddLevel(const char* group, ZyParameterInfo info)
    {
        AddParameter<ZyParameterGroup>(ZyParameterInfo{.name = group});
        m_levels[group] = &AddParameter<ZyParameterFloat>(std::move(info), ZyFloatRange{0, 1, 0.5});
    }

    std::map<std::string, ZyParameterFloat*> m_levels; ///< By their groups.
};
