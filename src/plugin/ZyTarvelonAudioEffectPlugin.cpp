#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include "core/ZyGuard.h"
#include "io/ZyCurrentPreset.h"
#include "io/ZyXML.h"
#include "platform/ZyProductName.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyPluginSettings.h"
#include "presets/ZyPresetElements.h"

#include <span>

namespace
{
ZyString GetSlotName(int slot) { return "Preset" + ZyString::FromInteger(slot); }

/// Like a compressed preset. An effect's own attribute of that name lies elsewhere.
bool IsPacked(const ZyXMLItem& slot) { return ZyIsCompressed(slot) && !slot.GetText().IsEmpty(); }

std::size_t CountParts(const ZyXMLItem& item)
{
    std::size_t count = 1 + item.GetAttributes().size();
    for (const auto& subItem : item.GetSubItems())
        count += CountParts(*subItem);
    return count;
}

/// Whether the slots of a project are packed one by one. Versions that can't unpack them refuse compressed projects
/// with more parts. Packed, they open with the present slot, and the others are kept.
bool IsLarge(const ZyXMLItem& project) { return CountParts(project) > 100'000; }

void Pack(ZyXMLItem& slot)
{
    if (!IsPacked(slot) && CountParts(slot) <= ZyXML::settingsLimits.parts)
        ZyCompressPreset(slot);
}
} // namespace

std::shared_ptr<ZyTarvelonAudioEffectPlugin>
ZyTarvelonAudioEffectPlugin::Create(const ZyProductIdentity& product, std::unique_ptr<ZyAudioEffectPlugin> effect,
                                    EditorFactory createEditor)
{
    ZySetProductName(product.name);
    std::optional<ZyXMLItem> defaultSettings = ZyPluginSettings::GetDefaultSettings();
    if (defaultSettings)
    {
        ZyXMLItem present;
        effect->StoreSettings(present);
        effect->AdaptDefaults(*defaultSettings, present);
    }
    return std::make_shared<ZyTarvelonAudioEffectPlugin>(
        product.name, std::move(effect),
        Options{.surround = ZyPluginSettings::HasSurround(),
                .ordersParameters = ZyPluginSettings::OrdersParameters(),
                .defaultSettings = defaultSettings ? &*defaultSettings : nullptr,
                .maker = product.maker,
                .version = product.version},
        createEditor);
}

ZyTarvelonAudioEffectPlugin::ZyTarvelonAudioEffectPlugin(ZyString name, std::unique_ptr<ZyAudioEffectPlugin> effect,
                                                         const Options& options, EditorFactory createEditor)
    : ZyAudioEffectPluginToAudioPluginAdapter(std::move(name), std::move(effect), options), m_createEditor(createEditor)
{
    StoreSettings(m_slots.front().settings);
    for (Slot& slot : std::span(m_slots).subspan(1)) // Copying is much faster.
        slot.settings.CopyFrom(m_slots.front().settings);
}

int ZyTarvelonAudioEffectPlugin::GetSlot() const
{
    const std::lock_guard guard(m_lock);
    return m_slot;
}

void ZyTarvelonAudioEffectPlugin::SetSlot(int slot, By by)
{
    if (slot < 0 || slot >= slotCount || slot == GetSlot())
        return;
    ChangeForHost(by, [&] {
        if (slot == m_slot) // The host has just loaded a state into it.
            return;
        ZyXMLItem present("settings");
        StoreSettings(present);
        ZyXMLItem next;
        CopySlotTo(next, slot, present);
        LoadSettings(next);
        Slot& left = m_slots[static_cast<std::size_t>(m_slot)];
        if (IsPacked(left.settings)) // Else a project that is made to harm would grow with each slot.
            Pack(present);
        left = {std::move(present), true};
        m_previousSlot = std::exchange(m_slot, slot);
    });
}

void ZyTarvelonAudioEffectPlugin::CopySlotTo(ZyXMLItem& item, int slot, const ZyXMLItem& present) const
{
    const Slot& source = m_slots[static_cast<std::size_t>(slot)];
    if (IsPacked(source.settings))
        item = ZyGetPresetContent(source.settings);
    else
        item.CopyFrom(source.settings);
    if (!source.isUsed)
        GetEffect().AdaptDefaults(item, present);
}

void ZyTarvelonAudioEffectPlugin::SetPreviousSlot()
{
    int slot;
    {
        const std::lock_guard guard(m_lock);
        const int other = m_slot == 1 ? 0 : 1;
        slot = m_previousSlot == none || m_previousSlot == m_slot ? other : m_previousSlot;
    }
    SetSlot(slot);
}

void ZyTarvelonAudioEffectPlugin::SetDefaultSettingsToCurrent() const
{
    ZyXMLItem settings("Settings");
    {
        const std::lock_guard guard(m_lock);
        Store(settings);
    }
    ZyPluginSettings::SetDefaultSettings(settings);
}

bool ZyTarvelonAudioEffectPlugin::HasOtherDefaultSettings() const
{
    std::optional<ZyXMLItem> defaults = ZyPluginSettings::GetDefaultSettings();
    if (!defaults)
        return false;
    ZyXMLItem present("Settings");
    {
        const std::lock_guard guard(m_lock);
        ZyAudioEffectPluginToAudioPluginAdapter::Store(present);
    }
    // Whoever has just stored a preset has changed nothing.
    ZyCurrentPreset::RemoveFromXml(present);
    ZyCurrentPreset::RemoveFromXml(*defaults);
    // New instances take neither the slots nor what belongs to a track.
    defaults->RemoveAttribute("PresetIndex");
    defaults->RemoveAttribute("UsedPresets");
    for (int slot = 0; slot < slotCount; ++slot)
        defaults->RemoveSubItems(GetSlotName(slot));
    GetEffect().AdaptDefaults(*defaults, present);
    return !(*defaults == present);
}

std::unique_ptr<ZyEditor> ZyTarvelonAudioEffectPlugin::CreateEditor()
{
    if (!m_createEditor)
        return nullptr;
    return ZyReportThrown(
        [&] { return m_createEditor(std::static_pointer_cast<ZyTarvelonAudioEffectPlugin>(shared_from_this())); });
}

void ZyTarvelonAudioEffectPlugin::ProcessProgramChange(ZyMIDITime time, int channel, int program)
{
    ZyAudioEffectPluginToAudioPluginAdapter::ProcessProgramChange(time, channel, program);
    if (m_isEditorOpen)
        m_requestedSlot = program % slotCount;
}

void ZyTarvelonAudioEffectPlugin::ProcessUpdate() { SetSlot(m_requestedSlot.exchange(none), By::Song); }

void ZyTarvelonAudioEffectPlugin::Store(ZyXMLItem& item) const
{
    item.SetAttributeInt("PresetIndex", m_slot);
    std::u16string used;
    for (int slot = 0; slot < slotCount; ++slot)
    {
        used += slot == m_slot || m_slots[static_cast<std::size_t>(slot)].isUsed ? u'1' : u'0';
        if (slot != m_slot)
            item.GetOrAddSubItem(GetSlotName(slot)); // In front of the other sub-items.
    }
    item.SetAttribute("UsedPresets", used);
    ZyAudioEffectPluginToAudioPluginAdapter::Store(item);
    for (int slot = 0; slot < slotCount; ++slot)
    {
        if (slot == m_slot)
            continue;
        ZyXMLItem& stored = item.GetOrAddSubItem(GetSlotName(slot));
        if (const ZyXMLItem& settings = m_slots[static_cast<std::size_t>(slot)].settings; IsPacked(settings))
            stored.CopyFrom(settings);
        else
            CopySlotTo(stored, slot, item);
        stored.SetName(GetSlotName(slot));
    }
    if (IsLarge(item))
        for (int slot = 0; slot < slotCount; ++slot)
            if (slot != m_slot)
                Pack(item.GetRequiredSubItem(GetSlotName(slot)));
}

void ZyTarvelonAudioEffectPlugin::Load(const ZyXMLItem& item)
{
    ZyAudioEffectPluginToAudioPluginAdapter::Load(item);
    GetEffect().JoinProject();
    const int slot = item.GetAttributeInt("PresetIndex", m_slot);
    if (slot >= 0 && slot < slotCount)
        m_slot = slot;
    const ZyString used = item.GetAttribute("UsedPresets"); // Older versions don't tell: then all count as used.
    const bool isLarge = IsLarge(item);
    for (int i = 0; i < slotCount; ++i)
    {
        const ZyXMLItem* const stored = item.FindSubItem(GetSlotName(i));
        if (!stored || i == m_slot)
            continue;
        const auto place = static_cast<std::size_t>(i);
        m_slots[place].settings.CopyFrom(*stored);
        if (isLarge)
            Pack(m_slots[place].settings);
        m_slots[place].isUsed = place >= used.GetLength() || used[place] != u'0';
    }
}
