#include "plugin/ZyTarvelonAudioEffectPlugin.h"

#include "io/ZyXMLItem.h"
#include "plugin/ZyEditor.h"
#include "plugin/ZyPluginSettings.h"

namespace
{
ZyString GetSlotName(int slot) { return "Preset" + ZyString::FromInteger(slot); }
} // namespace

ZyTarvelonAudioEffectPlugin::ZyTarvelonAudioEffectPlugin(ZyString name, std::unique_ptr<ZyAudioEffectPlugin> effect,
                                                         const Options& options, EditorFactory createEditor)
    : ZyAudioEffectPluginToAudioPluginAdapter(std::move(name), std::move(effect), options), m_createEditor(createEditor)
{
    for (ZyXMLItem& slot : m_slots)
        StoreSettings(slot);
}

int ZyTarvelonAudioEffectPlugin::GetSlot() const
{
    const std::lock_guard guard(m_lock);
    return m_slot;
}

void ZyTarvelonAudioEffectPlugin::SetSlot(int slot)
{
    if (slot < 0 || slot >= slotCount || slot == GetSlot())
        return;
    ChangeSettings([&] {
        if (slot == m_slot) // The host has just loaded a state into it.
            return;
        ZyXMLItem present;
        StoreSettings(present);
        LoadSettings(m_slots[static_cast<std::size_t>(slot)]);
        m_slots[static_cast<std::size_t>(m_slot)] = std::move(present);
        m_previousSlot = std::exchange(m_slot, slot);
    });
    SendAllParameters();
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

std::unique_ptr<ZyEditor> ZyTarvelonAudioEffectPlugin::CreateEditor()
{
    if (!m_createEditor)
        return nullptr;
    return m_createEditor(std::static_pointer_cast<ZyTarvelonAudioEffectPlugin>(shared_from_this()));
}

void ZyTarvelonAudioEffectPlugin::ProcessProgramChange(ZyMIDITime time, int channel, int program)
{
    ZyAudioEffectPluginToAudioPluginAdapter::ProcessProgramChange(time, channel, program);
    if (m_isEditorOpen)
        m_requestedSlot = program % slotCount;
}

void ZyTarvelonAudioEffectPlugin::ProcessUpdate() { SetSlot(m_requestedSlot.exchange(none)); }

void ZyTarvelonAudioEffectPlugin::Store(ZyXMLItem& item) const
{
    item.SetAttributeInt("PresetIndex", m_slot);
    for (int slot = 0; slot < slotCount; slot++)
    {
        if (slot == m_slot)
            continue;
        ZyXMLItem& stored = item.GetOrAddSubItem(GetSlotName(slot));
        stored.CopyFrom(m_slots[static_cast<std::size_t>(slot)]);
        stored.SetName(GetSlotName(slot));
    }
    ZyAudioEffectPluginToAudioPluginAdapter::Store(item);
}

void ZyTarvelonAudioEffectPlugin::Load(const ZyXMLItem& item)
{
    ZyAudioEffectPluginToAudioPluginAdapter::Load(item);
    const int slot = item.GetAttributeInt("PresetIndex", m_slot);
    if (slot >= 0 && slot < slotCount)
        m_slot = slot;
    for (int i = 0; i < slotCount; i++)
    {
        if (const ZyXMLItem* const stored = item.FindSubItem(GetSlotName(i)); stored && i != m_slot)
            m_slots[static_cast<std::size_t>(i)].CopyFrom(*stored);
    }
}
