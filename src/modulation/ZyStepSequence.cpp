#include "modulation/ZyStepSequence.h"

#include "dsp/ZyVector.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZySignalShapes.h"
#include "modulation/ZyStoredNumbers.h"

#include <algorithm>

namespace
{
int LimitCount(int count) { return std::clamp(count, 1, ZyStepSequence::maxCount); }

auto GetUsed(auto& list, int count) { return std::span(list).first(static_cast<std::size_t>(LimitCount(count))); }

void LoadTypes(ZyStepSequence& steps, const ZyXMLItem& item, int count)
{
    ZyLoadByteList(item, "Types", GetUsed(steps.types, count));
    std::ranges::replace_if(
        steps.types, [](int type) { return type > ZySignalShapes::stepShapeCount; }, 0);
}
} // namespace

ZyStepSequence::ZyStepSequence()
{
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = i % 2 == 0 ? 1 : -1;
}

void ZyStepSequence::Render(std::span<float> period, double depth) const
{
    const auto steps = static_cast<std::size_t>(LimitCount(count));
    const double base = isBaseLowest ? -1 : 0;
    for (std::size_t i = 0; i < steps; ++i)
    {
        const std::size_t start = period.size() * i / steps;
        const std::size_t length = period.size() * (i + 1) / steps - start;
        const ZySignalShapes::Step& shape = ZySignalShapes::GetStepShape(types[i]);
        const double height = values[i] * depth - base;
        for (std::size_t j = 0; j < length; ++j)
            period[start + j] = static_cast<float>(base + shape[j * shape.size() / length] * height);
    }
}

void ZyStepSequence::StoreToXml(ZyXMLItem& item) const
{
    item.ClearChildren(); // Lists in the older form would be preferred to these.
    item.SetAttributeInt("StepItemCount", count);
    ZyWriteUnless(1, item, "StepBaseLowest", isBaseLowest);
    ZyStoreFloatList(item, "Item", values);
    ZyStoreByteList(item, "Types", types);
}

void ZyStepSequence::LoadFromXml(const ZyXMLItem& item)
{
    count = LimitCount(item.GetAttributeInt("StepItemCount", count));
    isBaseLowest = ZyReadFlag(item, "StepBaseLowest", true);
    // Older versions stored only the steps in use.
    const int stored = item.HasAttribute("Item" + ZyString::FromInteger(maxCount - 1)) ? maxCount : count;
    ZyLoadFloatList(item, "Item", GetUsed(values, stored));
    ZyVectorClamp(values, -1, 1);
    LoadTypes(*this, item, stored);
}

void ZyStepSequence::StorePreset(ZyXMLItem& preset, Shapes shapes) const
{
    preset.SetAttributeInt("Count", count);
    ZyStoreFloatList(preset, "Item", values);
    if (shapes == Shapes::With)
        ZyStoreByteList(preset, "Types", GetUsed(types, count));
}

void ZyStepSequence::LoadPreset(const ZyXMLItem& preset, Shapes shapes)
{
    ZyStepSequence loaded = *this;
    loaded.count = LimitCount(preset.GetAttributeInt("Count", count));
    ZyLoadFloatList(preset, "Item", loaded.values);
    if (shapes == Shapes::With)
    {
        ZyVectorClamp(loaded.values, -1, 1);
        LoadTypes(loaded, preset, loaded.count);
    }
    *this = loaded;
}
