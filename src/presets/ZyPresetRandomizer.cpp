#include "presets/ZyPresetRandomizer.h"

#include "core/ZyRandom.h"
#include "presets/ZyPresetElements.h"

#include <algorithm>
#include <cmath>

namespace
{
struct Source
{
    const ZyXMLItem& folder;
    bool isMulti;
};

Source ChooseSource(const ZyXMLItem& list)
{
    const ZyXMLItem* const single = list.FindSubItemWithAttribute("Directory", "Name", "Randomizer");
    const ZyXMLItem* const multi = list.FindSubItemWithAttribute("Directory", "Name", "Randomizer Multi");
    if (single && ZyRandomSeed::Draw() % 2 == 0)
        return {*single, false};
    if (multi)
        return {*multi, true};
    return {single ? *single : list, false};
}

std::int64_t CountCrossings(std::int64_t candidates, bool isMulti)
{
    if (isMulti)
        return std::clamp<std::int64_t>(candidates / 2, 1, 8);
    // Just below the cube root, so that 8, 27, 64 and 125 stay on the lower step.
    return std::clamp<std::int64_t>(static_cast<std::int64_t>(std::pow(static_cast<double>(candidates), 0.3333)), 1, 5);
}

ZyXMLItem TakeAtRandom(std::vector<ZyXMLItem*>& candidates)
{
    const auto drawn = candidates.begin() + ZyRandomSeed::Draw() % std::ssize(candidates);
    ZyXMLItem content = ZyGetPresetContent(**drawn);
    candidates.erase(drawn);
    return content;
}
} // namespace

std::optional<ZyPresetMix> ZyMixPresets(const ZyXMLItem& list)
{
    const Source source = ChooseSource(list);
    std::vector<ZyXMLItem*> candidates = CollectPresets(source.folder);
    const std::int64_t count = std::ssize(candidates);
    if (count < 2)
        return std::nullopt;

    ZyXMLItem settings = TakeAtRandom(candidates);
    for (std::int64_t left = CountCrossings(count, source.isMulti); left > 0; left--)
    {
        ZyXMLItem other = TakeAtRandom(candidates);
        settings.Merge(other);
    }
    settings.GetOrAddSubItem("ActivePreset").SetAttribute("Edit", "1");
    return ZyPresetMix{std::move(settings), source.isMulti ? count * count : count};
}
