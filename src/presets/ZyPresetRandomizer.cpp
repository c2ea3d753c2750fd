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
    const ZyXMLItem* const single = ZyFindPresetFolder(list, "Randomizer");
    const ZyXMLItem* const multi = ZyFindPresetFolder(list, "Randomizer Multi");
    if (single && ZyRandomSeed::Draw() % 2 == 0)
        return {*single, false};
    if (multi)
        return {*multi, true};
    return {single ? *single : list, false};
}

bool IsHeads() { return ZyRandomSeed::Draw() % 2 != 0; }

/// Its lists are as long as it says: they and the count only fit together.
bool CountsLists(const ZyXMLItem& item) { return item.HasAttribute("Count") || item.HasAttribute("StepItemCount"); }

std::int64_t CountCrossings(std::int64_t candidates, bool isMulti)
{
    if (isMulti)
        return std::clamp<std::int64_t>(candidates / 2, 1, 8);
    // Just below the cube root, so that 8, 27, 64 and 125 stay on the lower step.
    return std::clamp<std::int64_t>(static_cast<std::int64_t>(std::pow(static_cast<double>(candidates), 0.3333)), 1, 5);
}

ZyXMLItem TakeAtRandom(std::vector<const ZyXMLItem*>& candidates)
{
    const auto drawn = candidates.begin() + ZyRandomSeed::Draw() % std::ssize(candidates);
    ZyXMLItem content = ZyGetPresetContent(**drawn);
    candidates.erase(drawn);
    return content;
}
} // namespace

void ZyMergeSettings(ZyXMLItem& settings, ZyXMLItem& other, bool isRecursive)
{
    if (IsHeads())
        settings.SetText(other.GetText());
    for (const auto& item : settings.GetSubItems())
        if (ZyXMLItem* const match = other.FindSubItem(item->GetName()))
        {
            const auto draw = ZyRandomSeed::Draw() % 8;
            const bool staysWhole = CountsLists(*item) || CountsLists(*match);
            if (draw == 1 || (staysWhole && draw % 2 != 0))
                *item = std::move(*match);
            else if (draw > 1 && !staysWhole && isRecursive)
                ZyMergeSettings(*item, *match);
            other.RemoveSubItem(*match);
        }
    for (const auto& item : other.GetSubItems())
        if (IsHeads())
        {
            ZyXMLItem& added = settings.AddSubItem({});
            added.CopyFrom(*item);
            if (!CountsLists(added))
                added.ClearChildren();
        }
    for (const auto& [name, value] : other.GetAttributes())
        if (IsHeads())
            settings.SetAttribute(name, value);
}

std::optional<ZyPresetMix> ZyMixPresets(const ZyXMLItem& list)
{
    const Source source = ChooseSource(list);
    std::vector<const ZyXMLItem*> candidates = ZyCollectPresets(source.folder);
    const std::int64_t count = std::ssize(candidates);
    if (count < 2)
        return std::nullopt;

    ZyXMLItem settings = TakeAtRandom(candidates);
    for (std::int64_t left = CountCrossings(count, source.isMulti); left > 0; --left)
    {
        ZyXMLItem other = TakeAtRandom(candidates);
        ZyMergeSettings(settings, other);
    }
    settings.GetOrAddSubItem("ActivePreset").SetAttribute("Edit", "1");
    return ZyPresetMix{std::move(settings), source.isMulti ? count * count : count};
}
