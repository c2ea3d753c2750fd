#include "presets/ZyPresetElements.h"

#include "core/ZyException.h"
#include "core/text/ZyNameComparison.h"
#include "core/threads/ZyThrowWhenStopped.h"
#include "io/ZyXML.h"
#include "io/ZyXMLItemTreeIterator.h"

#include <algorithm>
#include <limits>
#include <unordered_set>
#include <utility>

namespace
{
constexpr const char* compressionMark = "compressed";

bool IsSetting(const ZyAttribute& attribute) { return !ZyAreNamesEqual(attribute.name, zyExchangeIndex); }

bool HaveSameChildren(const ZyXMLItem& a, const ZyXMLItem& b)
{
    return std::ranges::equal(a.GetSubItems(), b.GetSubItems(),
                              [](const auto& inA, const auto& inB) { return ZyHoldTheSame(*inA, *inB); });
}

bool AreWrittenAlike(const ZyXMLItem& a, const ZyXMLItem& b)
{
    auto ofA = a.GetAttributes() | std::views::filter(IsSetting),
         ofB = b.GetAttributes() | std::views::filter(IsSetting);
    return a.GetText() == b.GetText() && std::ranges::equal(ofA, ofB) && HaveSameChildren(a, b);
}

bool AreAlikeInside(const ZyXMLItem& a, const ZyXMLItem& b)
try
{
    return AreWrittenAlike(ZyGetPresetContent(a), ZyGetPresetContent(b));
}
catch (const ZyException&)
{
    return false;
}

std::size_t GetPosition(const ZyXMLItem& item)
{
    const auto siblings = item.GetParent()->GetSubItems();
    return static_cast<std::size_t>(std::ranges::find(siblings, &item) - siblings.begin());
}

// What is found in a const item is const.

template <typename Item>
Item* FindSame(Item& folder, const ZyXMLItem& seen)
{
    auto&& items = folder.GetSubItems();
    const std::size_t position = GetPosition(seen);
    for (std::size_t i = 0; i < items.size(); ++i)
        if (Item& item = *items[(position + i) % items.size()]; ZyHoldTheSame(item, seen))
            return &item;
    return nullptr;
}

template <typename Item>
std::vector<Item*> FindNamesakes(Item& parent, const ZyXMLItem& folder)
{
    std::vector<Item*> found;
    for (Item& other : ZyGetPresetFolders(parent))
        if (other.GetAttribute("Name") == folder.GetAttribute("Name"))
            found.push_back(&other);
    return found;
}

template <typename Item>
Item* FindFolderAgain(Item& list, const ZyXMLItem& folder)
{
    if (!folder.GetParent())
        return &list;
    Item* const parent = FindFolderAgain(list, *folder.GetParent());
    if (!parent)
        return nullptr;
    const auto before = FindNamesakes(*folder.GetParent(), folder);
    const auto now = FindNamesakes(*parent, folder);
    if (before.size() == 1 && now.size() == 1)
        return now.front();
    if (Item* const same = FindSame(*parent, folder))
        return same;
    return now.size() == before.size() ? now[std::ranges::find(before, &folder) - before.begin()] : nullptr;
}

template <typename Item>
Item* FindPresetAgain(Item& list, const ZyXMLItem& preset)
{
    Item* const folder = FindFolderAgain(list, *preset.GetParent());
    return folder ? FindSame(*folder, preset) : nullptr;
}

template <typename Item>
std::vector<Item*> Collect(Item& folder)
{
    std::vector<Item*> presets;
    for (Item& preset : ZyGetPresets(folder))
        presets.push_back(&preset);
    for (Item& subfolder : ZyGetPresetFolders(folder))
    {
        const auto inner = Collect(subfolder);
        presets.insert(presets.end(), inner.begin(), inner.end());
    }
    return presets;
}

int AddMarkedCopy(ZyXMLItem& target, const ZyXMLItem& item, int exchangeIndex)
{
    ZyXMLItem& copy = target.AddSubItem({});
    copy.CopyFrom(item);
    const auto presets = ZyIsPreset(copy) ? std::vector{&copy} : ZyCollectPresets(copy);
    for (ZyXMLItem* preset : presets)
        preset->SetAttributeInt(zyExchangeIndex, exchangeIndex);
    return static_cast<int>(presets.size());
}

/// A folder into which others are merged. Its tables serve as often as a source repeats the folder's name.
class MergedFolder
{
public:
    explicit MergedFolder(ZyXMLItem& target) : m_target(target)
    {
        for (ZyXMLItem& folder : ZyGetPresetFolders(target))
            m_folders.try_emplace(folder.GetAttribute("Name"), Subfolder{&folder});
        NotePresets(target);
    }

    int Merge(const ZyXMLItem& source, int exchangeIndex, const std::stop_token& stop)
    {
        int count = 0;
        for (const ZyXMLItem& preset : ZyGetPresets(source))
            if (!IsKnown(preset))
                count += AddMarkedCopy(m_target, preset, exchangeIndex);
        NotePresets(source); // Not before, since namesakes in one folder are all new.
        for (const ZyXMLItem& folder : ZyGetPresetFolders(source))
        {
            ZyThrowWhenStopped(stop);
            count += MergeFolder(folder, exchangeIndex, stop);
        }
        return count;
    }

private:
    struct Subfolder
    {
        ZyXMLItem* item;
        std::unique_ptr<MergedFolder> merged{}; ///< From the first time on.
    };

    void NotePresets(const ZyXMLItem& folder)
    {
        for (const ZyXMLItem& preset : ZyGetPresets(folder))
            if (const ZyString* const name = preset.FindAttribute("name"))
                m_presets.insert(*name);
    }

    bool IsKnown(const ZyXMLItem& preset) const
    {
        const auto isSame = [&preset](const ZyXMLItem& own) { return ZyHoldTheSame(own, preset); };
        const ZyString* const name = preset.FindAttribute("name");
        return name ? m_presets.contains(*name) : std::ranges::any_of(ZyGetPresets(m_target), isSame);
    }

    int MergeFolder(const ZyXMLItem& folder, int exchangeIndex, const std::stop_token& stop)
    {
        const ZyString name = folder.GetAttribute("Name");
        const auto own = m_folders.find(name);
        if (own == m_folders.end())
        {
            const int count = AddMarkedCopy(m_target, folder, exchangeIndex);
            m_folders.try_emplace(name, Subfolder{m_target.GetSubItems().back().get()});
            return count;
        }
        Subfolder& subfolder = own->second;
        if (!subfolder.merged)
            subfolder.merged = std::make_unique<MergedFolder>(*subfolder.item);
        return subfolder.merged->Merge(folder, exchangeIndex, stop);
    }

    ZyXMLItem& m_target;
    std::unordered_set<ZyString, ZyNameHash, ZyNameEqual> m_presets;
    ZyNameMap<Subfolder> m_folders; ///< The first of each name.
};

/// What a compressed preset has but for its text. The mark of an exchange stays outside, where the next one looks for
/// it: else it would send the preset back.
ZyXMLItem MakeCompressed(const ZyXMLItem& preset)
{
    ZyXMLItem compressed(preset.GetName());
    compressed.SetAttribute(compressionMark, "1");
    for (const ZyString& name : {ZyString("name"), ZyString(zyExchangeIndex)})
        if (const ZyString* const value = preset.FindAttribute(name))
            compressed.SetAttribute(name, *value);
    return compressed;
}
} // namespace

bool ZyIsPreset(const ZyXMLItem& item) { return item.IsNamed("preset"); }
bool ZyIsPresetFolder(const ZyXMLItem& item) { return item.IsNamed("Directory"); }

const ZyXMLItem* ZyFindPresetFolder(const ZyXMLItem& parent, const ZyString& name)
{
    for (const ZyXMLItem& folder : ZyGetPresetFolders(parent))
        if (ZyAreNamesEqual(folder.GetAttribute("Name"), name))
            return &folder;
    return nullptr;
}

ZyXMLItem& ZyAddPresetFolder(ZyXMLItem& parent, const ZyString& name)
{
    ZyXMLItem& folder = parent.AddSubItem("Directory");
    folder.SetAttribute("Name", name);
    return folder;
}

ZyXMLItem ZyMakeBlankPreset(const ZyXMLItem& replaced)
{
    ZyXMLItem preset("preset");
    preset.SetAttributes(replaced.GetAttributes());
    preset.RemoveAttribute(compressionMark);
    preset.RemoveAttribute(zyExchangeIndex);
    return preset;
}

ZyForeignPresets::ZyForeignPresets(ZyStream& document, const std::stop_token& stop)
{
    constexpr ZyXML::Limits small{100, 4}; // Would take no less memory when it is compressed, and so can wait.
    constexpr std::size_t mostNameless = 100'000;
    std::size_t nameless = 0; // Parts of presets without a name, which stay as they are as long as there is room.
    list = ZyXML::ReadList(document, "preset", [&](ZyXMLItem& preset, const ZyXML::Limits& size) {
        ZyThrowWhenStopped(stop);
        const bool isCompressed = ZyIsCompressed(preset);
        const std::int64_t bytes = isCompressed ? size.bytes / 2 : size.bytes; // Two digits stand for each.
        if (bytes > ZyXML::settingsLimits.bytes || size.parts > ZyXML::settingsLimits.parts)
        {
            ++leftOut;
            return false;
        }
        const bool isSmall = size.bytes <= small.bytes && size.parts <= small.parts;
        if (isCompressed)
        {
            ZyXMLItem compressed = MakeCompressed(preset); // Nothing else would ever be read.
            compressed.SetText(preset.GetText());
            preset = std::move(compressed);
        }
        else if (!isSmall && (preset.HasAttribute("name") || (nameless += size.parts) > mostNameless))
            ZyCompressPreset(preset);
        return true;
    });
    ZyCompressPresets(list);
}

bool ZyIsCompressed(const ZyXMLItem& preset) { return preset.HasAttribute(compressionMark); }

void ZyCompressPreset(ZyXMLItem& preset)
{
    ZyXMLItem compressed = MakeCompressed(preset);
    ZyXML::StoreAsHexText(compressed, preset, ZyXML::settingsLimits);
    preset = std::move(compressed);
}

int ZyCompressPresets(ZyXMLItem& root)
{
    int count = 0;
    ZyXMLItemTreeIterator items(root);
    while (ZyXMLItem* item = items.Next())
    {
        if (!ZyIsPreset(*item))
            continue;
        if (!item->HasAttribute("name"))
            return 0;
        if (ZyIsCompressed(*item))
            continue;
        ZyCompressPreset(*item);
        ++count;
    }
    return count;
}

std::vector<ZyXMLItem*> ZyCollectPresets(ZyXMLItem& folder) { return Collect(folder); }
std::vector<const ZyXMLItem*> ZyCollectPresets(const ZyXMLItem& folder) { return Collect(folder); }

ZyXMLItem ZyGetPresetContent(const ZyXMLItem& preset)
{
    if (ZyIsCompressed(preset))
        return ZyXML::ReadHexText(preset, ZyXML::settingsLimits);
    ZyXMLItem content;
    content.CopyFrom(preset);
    return content;
}

const ZyXMLItem& ZyGetTopFolder(const ZyXMLItem& item)
{
    return item.GetParent() ? ZyGetTopFolder(*item.GetParent()) : item;
}

int ZyGetPresetIndex(const ZyXMLItem& preset)
{
    const auto presets = ZyCollectPresets(ZyGetTopFolder(preset));
    return static_cast<int>(std::ranges::find(presets, &preset) - presets.begin());
}

ZyString ZyGetCompressedText(const ZyXMLItem& preset)
{
    if (ZyIsCompressed(preset))
        return preset.GetText();
    ZyXMLItem compressed;
    compressed.CopyFrom(preset);
    ZyCompressPreset(compressed);
    return compressed.GetText();
}

int ZyGetPresetMark(const ZyXMLItem& preset)
{
    return static_cast<int>(ZyHashName(ZyGetCompressedText(preset)) % std::numeric_limits<int>::max()) + 1;
}

bool ZyHoldTheSame(const ZyXMLItem& a, const ZyXMLItem& b)
{
    if (!a.GetParent() && !b.GetParent())
        return HaveSameChildren(a, b); // The attributes of a list tell of its exchanges.
    if (!a.IsNamed(b.GetName()) || a.GetAttribute("name") != b.GetAttribute("name"))
        return false;
    return ZyIsCompressed(a) == ZyIsCompressed(b) ? AreWrittenAlike(a, b) : AreAlikeInside(a, b);
}

const ZyXMLItem* ZyFindFolderAgain(const ZyXMLItem& list, const ZyXMLItem& folder)
{
    return FindFolderAgain(list, folder);
}
ZyXMLItem* ZyFindFolderAgain(ZyXMLItem& list, const ZyXMLItem& folder) { return FindFolderAgain(list, folder); }

const ZyXMLItem* ZyFindPresetAgain(const ZyXMLItem& list, const ZyXMLItem& preset)
{
    return FindPresetAgain(list, preset);
}
ZyXMLItem* ZyFindPresetAgain(ZyXMLItem& list, const ZyXMLItem& preset) { return FindPresetAgain(list, preset); }

int ZyMergePresets(ZyXMLItem& target, const ZyXMLItem& source, int exchangeIndex, const std::stop_token& stop)
{
    const int count = MergedFolder(target).Merge(source, exchangeIndex, stop);
    ZyThrowWhenStopped(stop);
    return count;
}
