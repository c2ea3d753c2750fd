#include "presets/ZyPresetManager.h"

#include "core/ZyException.h"
#include "core/ZyRandom.h"
#include "core/ZyWrap.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetRandomizer.h"

#include <algorithm>
#include <unordered_set>

namespace
{
/// An index more than a hundred rounds before the list's start means the first preset.
std::int64_t LimitIndex(std::int64_t index, std::int64_t count) { return index < -100 * count ? 0 : index; }

ZyCurrentPreset MakeCurrent(const ZyXMLItem& preset) { return {ZyGetPresetIndex(preset), ZyGetPresetMark(preset)}; }

using NameSet = std::unordered_set<ZyString, ZyNameHash, ZyNameEqual>;

/// Of attributes and elements alike, since older versions have stored some as the other. Those that presets of all
/// kinds may have are left out.
NameSet ListNames(ZyXMLItem preset)
{
    ZyCurrentPreset::RemoveFromXml(preset);
    NameSet names;
    for (const ZyAttribute& attribute : preset.GetAttributes())
        names.insert(attribute.name);
    for (const auto& item : preset.GetSubItems())
        names.insert(item->GetName());
    names.erase("name");
    return names;
}

/// Whether a quarter of a preset's names are known: presets of two kinds may both have a "Mode", and large ones have
/// all that a small kind has. An older version may have stored only a few.
bool AreKnown(const NameSet& theirs, const NameSet& own)
{
    const auto known = static_cast<std::size_t>(
        std::ranges::count_if(theirs, [&own](const ZyString& name) { return own.contains(name); }));
    return known > 0 && 4 * known >= theirs.size();
}
} // namespace

ZyXMLItem ZyPresetManager::MakePreset(const ZyString& name) const
{
    ZyXMLItem named;
    if (!name.IsEmpty())
        named.SetAttribute("name", name);
    return MakeReplacement(named);
}

ZyXMLItem ZyPresetManager::MakeReplacement(const ZyXMLItem& preset) const
{
    ZyXMLItem replacement = ZyMakeBlankPreset(preset);
    m_kind.store(replacement);
    ZyCurrentPreset::ResetInXml(replacement); // Else the same settings would make another preset each time.
    return replacement;
}

void ZyPresetManager::FinishStoring(const ZyXMLItem& preset)
{
    m_current = MakeCurrent(preset);
    if (m_kind.onStored)
        m_kind.onStored();
}

void ZyPresetManager::LoadPreset(const ZyXMLItem& preset)
{
    Apply(ZyGetPresetContent(preset), m_kind.load, MakeCurrent(preset));
}

void ZyPresetManager::SetCurrent(ZyCurrentPreset preset)
{
    if (m_current.exchange(preset) != preset)
        OnNotify.Post({this});
}

bool ZyPresetManager::IsCurrent(const ZyXMLItem& preset) const { return MakeCurrent(preset) == m_current; }

/// The nearest one, since other folders may hold copies.
std::int64_t ZyPresetManager::FindCurrentIndex(const std::vector<const ZyXMLItem*>& presets) const
{
    const ZyCurrentPreset current = m_current;
    const std::int64_t count = std::ssize(presets), start = std::clamp<std::int64_t>(current.index, 0, count);
    for (std::int64_t distance = 0; current.mark != 0 && distance <= count; ++distance)
        for (const std::int64_t index : {start - distance, start + distance})
            if (index >= 0 && index < count &&
                ZyGetPresetMark(*presets[static_cast<std::size_t>(index)]) == current.mark)
                return index;
    return current.index;
}

const ZyXMLItem* ZyPresetManager::FindCurrent(const ZyXMLItem& list) const
{
    const auto presets = ZyCollectPresets(list);
    const auto index = static_cast<std::size_t>(FindCurrentIndex(presets));
    return index < presets.size() ? presets[index] : nullptr;
}

void ZyPresetManager::Apply(ZyXMLItem settings, const Load& load, ZyCurrentPreset current)
{
    ZyCurrentPreset::RemoveFromXml(settings); // It tells where the list stood when the preset was stored.
    load(settings);
    m_current = current;
    OnNotify.Post({this});
}

ZyForeignPresets ZyPresetManager::ReadArchive(const ZyString& path) const
{
    ZyForeignPresets archive = ZyPresetList::ReadArchive(path);
    const bool isExchanged = archive.list.HasAttribute(zyLastExchange) && !m_kind.exchangesOnline;
    if (isExchanged || m_list.IsOfOtherType(archive.list) || !IsOfThisKind(archive.list))
        throw ZyException(ZyFormat(ZyTranslate("File \"{0}\" holds no presets of this kind."), path),
                          ZyErrorCode::Data);
    return archive;
}

bool ZyPresetManager::IsOfThisKind(const ZyXMLItem& list) const
{
    constexpr int mostExamined = 100; // Each may take a while to unpack.
    ZyXMLItem all, own;
    m_kind.store(all);
    (m_kind.storeOwn ? m_kind.storeOwn : m_kind.store)(own);
    const NameSet names = ListNames(std::move(own)), allNames = ListNames(std::move(all));
    const auto isCommon = [&](const ZyString& name) { return allNames.contains(name) && !names.contains(name); };
    const bool namesKind = m_list.IsOfThisType(list); // Only a whole list does, not a folder of it.
    const auto presets = ZyCollectPresets(list);
    const auto isAlike = [&](const ZyXMLItem* preset) {
        try
        {
            ZyXMLItem content = ZyGetPresetContent(*preset);
            if (namesKind || content.GetAttribute(zySettingsOwner) == m_list.GetType())
                return true;
            NameSet theirs = ListNames(std::move(content));
            std::erase_if(theirs, isCommon); // Presets of other kinds have it, too.
            return AreKnown(theirs, names);
        }
        catch (const ZyException&)
        {
            return false;
        }
    };
    return names.empty() || presets.empty() || std::ranges::any_of(presets | std::views::take(mostExamined), isAlike);
}

ZyListedItem ZyPresetManager::ReadQuietly() const
try
{
    return m_list.Read();
}
catch (const ZyException&)
{
    return std::make_shared<ZyXMLItem>();
}

bool ZyPresetManager::StepPreset(int step, const Load& load)
{
    const ZyListedItem list = ReadQuietly();
    const auto presets = ZyCollectPresets(*list);
    return LoadNext(presets, LimitIndex(FindCurrentIndex(presets) + step, std::ssize(presets)), step < 0 ? -1 : 1,
                    load);
}

bool ZyPresetManager::LoadRandomPreset()
{
    const ZyListedItem list = ReadQuietly();
    return LoadNext(ZyCollectPresets(*list), ZyRandomSeed::Draw(), 1, m_kind.load);
}

/// Passes over what can't be loaded.
bool ZyPresetManager::LoadNext(const std::vector<const ZyXMLItem*>& presets, std::int64_t first, int direction,
                               const Load& load)
{
    const std::int64_t count = std::ssize(presets);
    for (std::int64_t skipped = 0; skipped < count; ++skipped)
        try
        {
            const int index = ZyWrap(first + direction * skipped, count);
            Apply(ZyGetPresetContent(*presets[index]), load, {index, ZyGetPresetMark(*presets[index])});
            return true;
        }
        catch (const ZyException&)
        {
            if (skipped == count - 1)
                throw;
        }
    return false;
}

std::int64_t ZyPresetManager::RandomizeWithPresets()
{
    std::optional<ZyPresetMix> mix = ZyMixPresets(*ReadQuietly());
    if (!mix)
        return 0;
    Apply(std::move(mix->settings), m_kind.load, m_current);
    return mix->variety;
}
