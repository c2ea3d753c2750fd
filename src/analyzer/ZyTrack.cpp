#include "analyzer/ZyTrack.h"

#include "core/text/ZyShorten.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

#include <algorithm>

namespace
{
constexpr const char* names[ZyTrackLook::nameCount] = {
    "Lead vocal", "Drumset", "Bass",  "Guitar", "Vocals", "Percussion", "Acoustic guitar",
    "Keyboard",   "Piano",   "Organ", "Pad",    "Lead",   "Synth",      "Strings",
    "Orchestra",  "Effects", "A",     "B",      "C",      "D",          "E",
    "F",          "G",       "H",     "I",      "J",      "K",          "L",
    "M",          "N",       "O",     "P",      "Q",      "R",          "S",
    "T",          "U",       "V",     "W",      "X",      "Y",          "Z"};

/// Any two of the first eight stay apart also for eyes that see no red, no green or no blue.
constexpr std::uint32_t colors[ZyTrackLook::nameCount] = {
    0x20BCB2, 0xC34FA4, 0x5374EE, 0xBC96FF, 0xF2BA2C, 0xFB8274, 0x8FF3AD, 0xF3C6F4, 0xE9E950, 0xA0B7E8, 0x92AC06,
    0xDB551D, 0xFE8DC5, 0xC27B86, 0x7A8753, 0xB5C59B, 0x088DA9, 0x9BE8FD, 0x16940F, 0xD38D08, 0x9455D3, 0x08D378,
    0x7F71A2, 0xFDD3A9, 0xA9D324, 0x8694CC, 0x08E1DA, 0x08B06A, 0xA2A271, 0xA96A1D, 0xE1A9A9, 0xEF5571, 0xBE5563,
    0x089471, 0x1D9BE1, 0xE171DA, 0xB078C5, 0xC594BE, 0xE1A9FD, 0x639B94, 0xFDA263, 0x9B78F6};
} // namespace

ZyTrackLook ZyTrackLook::GetDefault(int nameIndex)
{
    return {.nameIndex = nameIndex,
            .name = names[nameIndex],
            .color = ZyColor::FromRGB(colors[nameIndex]),
            .showArea = nameIndex < 4,
            .thickLine = nameIndex >= 4 && nameIndex < 16};
}

void ZyTrackLook::Store(ZyXMLItem& item) const
{
    ZyWriteUnless(0, item, "NameIndex", nameIndex);
    item.SetAttribute("NameOverride", name);
    StoreGraph(item);
}

void ZyTrackLook::StorePreset(ZyXMLItem& preset) const
{
    preset.SetAttribute("Name", name);
    StoreGraph(preset);
}

void ZyTrackLook::StoreGraph(ZyXMLItem& item) const
{
    item.SetAttribute("Color", color.ToHexString());
    item.SetAttributeInt("ShowArea", showArea);
    item.SetAttributeInt("ThickLine", thickLine);
}

void ZyTrackLook::Load(const ZyXMLItem& item)
{
    if (const ZyString* const stored = item.FindAttribute("NameOverride"))
    {
        name = *stored;
        nameIndex = item.GetAttributeInt("NameIndex");
    }
    else // Older versions kept a number or a text in one place.
    {
        name = item.GetAttribute("Name");
        nameIndex = item.GetAttributeInt("Name", nameIndex);
    }
    nameIndex = std::clamp(nameIndex, 0, nameCount - 1);
    LoadGraph(item);
}

void ZyTrackLook::LoadPreset(const ZyXMLItem& preset)
{
    name = preset.GetAttribute("Name", name);
    LoadGraph(preset);
}

void ZyTrackLook::LoadGraph(const ZyXMLItem& item)
{
    if (const ZyString* const stored = item.FindAttribute("Color"))
        color = ZyColor::ParseHex(*stored);
    showArea = item.GetAttributeBool("ShowArea", showArea);
    thickLine = item.GetAttributeBool("ThickLine", thickLine);
}

ZyTrackLook ZyTrack::GetLook() const
{
    const std::lock_guard guard(m_lock);
    return m_look;
}

int ZyTrack::GetNameIndex() const
{
    const std::lock_guard guard(m_lock);
    return m_look.nameIndex;
}

void ZyTrack::SetLook(ZyTrackLook look)
{
    look.name = ZyCut(look.name, ZyTrackLook::longestName);
    const std::lock_guard guard(m_lock);
    m_look = std::move(look);
}
