#pragma once

#include "modulation/ZyAssignmentCount.h"

#include <array>
#include <cstdint>
#include <span>

class ZyXMLItem;

/// A period of equally long steps, each with a level and a shape. A plain value.
struct ZyStepSequence
{
    static constexpr int maxCount = 32;

    /// Eight flat steps, high and low in turn.
    ZyStepSequence();

    int count = 8;                              ///< 1 to maxCount.
    std::array<float, maxCount> values;         ///< -1 to 1 in a generator.
    std::array<std::uint8_t, maxCount> types{}; ///< See ZySignalShapes::GetStepShape.
    bool isBaseLowest = true;                   ///< Shaped steps rise from -1, not from 0.
    ZyAssignmentCount assignments{};

    /// The depth scales the levels.
    void Render(std::span<float> period, double depth) const;

    /// All steps, as part of a generator's settings: hosts automate those that aren't in use, too.
    void StoreToXml(ZyXMLItem& item) const;
    void LoadFromXml(const ZyXMLItem& item);

    /// All levels, but not the base. The steps that an envelope is made from have no shapes.
    enum class Shapes
    {
        With,
        Without
    };
    void StorePreset(ZyXMLItem& preset, Shapes shapes) const;
    /// A failure changes nothing.
    void LoadPreset(const ZyXMLItem& preset, Shapes shapes);

    friend bool operator==(const ZyStepSequence&, const ZyStepSequence&) = default;
};
