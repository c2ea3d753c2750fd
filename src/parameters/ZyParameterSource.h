#pragma once

#include "parameters/ZyParameter.h"

#include <memory>
#include <vector>

class ZyPresetManager;

/// How the automatic panel shares its room between the parameters ("standard") and two areas for other controls
/// ("user" and "right").
enum class ZyPanelArrangement
{
    Plain,           ///< "user" lies below the parameters, and there is no "right".
    TwoColumns,      ///< "right" lies beside both; the columns grow by their minimal widths.
    TwoColumnsFixed, ///< The same, but "right" doesn't grow.
    DockedRight,     ///< "right" is a strip at the side, and the other two take the rest.
    DockedLeft,      ///< The other two are a strip at the side, and "right" takes the rest.
};

/// What the automatic panel shows. The panel asks again and again, so a source needs to know nothing of it.
class ZyParameterSource
{
public:
    using Parameters = std::vector<std::shared_ptr<ZyParameter>>;

    /// All that there are at this moment.
    virtual Parameters ListParameters() const = 0;
    /// The control of a parameter that means nothing just now is disabled.
    virtual bool IsParameterUsed(const ZyParameter&) const { return true; }
    /// The presets of the group that begins with that parameter, or null.
    virtual ZyPresetManager* GetGroupPresets(const ZyParameter& /*first*/) const { return nullptr; }
    virtual ZyPanelArrangement GetArrangement() const { return ZyPanelArrangement::Plain; }

protected:
    ~ZyParameterSource() = default;
};
