#pragma once

#include "io/ZyXMLItem.h"
#include "plugin/ZyAudioEffectPluginToAudioPluginAdapter.h"
#include "plugin/ZyProductIdentity.h"

/// The shell that all of the maker's plug-ins share: eight slots, "A" to "H", of complete settings to compare.
class ZyTarvelonAudioEffectPlugin final : public ZyAudioEffectPluginToAudioPluginAdapter
{
public:
    static constexpr int slotCount = 8;

    /// Makes the window for an instance and its effect, and may keep the instance for longer than its host does.
    using EditorFactory = std::unique_ptr<ZyEditor> (*)(std::shared_ptr<ZyTarvelonAudioEffectPlugin> plugin);

    /// A new instance of the product around an effect, as the user's settings want it. From the first one on, this
    /// library's own settings are those of the product.
    static std::shared_ptr<ZyTarvelonAudioEffectPlugin> Create(const ZyProductIdentity& product,
                                                               std::unique_ptr<ZyAudioEffectPlugin> effect,
                                                               EditorFactory createEditor = nullptr);

    /// With options of the caller's own, whatever the user has set. All slots begin with the same settings, but for
    /// what the effect keeps of its present ones. Without a factory there is no editor.
    ZyTarvelonAudioEffectPlugin(ZyString name, std::unique_ptr<ZyAudioEffectPlugin> effect, const Options& options,
                                EditorFactory createEditor = nullptr);

    int GetSlot() const;
    /// Keeps the present settings in their slot and takes those of another; the host learns the new values.
    /// A damaged slot throws, and the present one stays chosen.
    void SetSlot(int slot, By by = By::User);
    /// Back to the slot before, and where there is none to "B", or from there to "A".
    void SetPreviousSlot();

    /// New instances begin with what this one holds now. Throws when that cannot be saved.
    void SetDefaultSettingsToCurrent() const;
    /// Whether that would replace defaults with which new instances begin otherwise.
    bool HasOtherDefaultSettings() const;

    /// MIDI program changes choose slots only while an editor shows which one is chosen.
    void SetEditorOpen(bool open) { m_isEditorOpen = open; }
    /// The GUI thread, again and again while an editor is open: does what MIDI has asked for.
    void ProcessUpdate();

    std::unique_ptr<ZyEditor> CreateEditor() override;

    void ProcessProgramChange(ZyMIDITime time, int channel, int program) override;

protected:
    void Store(ZyXMLItem& item) const override;
    void Load(const ZyXMLItem& item) override;

private:
    static constexpr int none = -1;

    struct Slot
    {
        ZyXMLItem settings{};
        bool isUsed = false; ///< Until then its settings follow the effect, as default settings do.
    };

    void CopySlotTo(ZyXMLItem& item, int slot, const ZyXMLItem& present) const;

    const EditorFactory m_createEditor;
    std::array<Slot, slotCount> m_slots; ///< That of the present slot is out of date.
    int m_slot = 0;
    int m_previousSlot = none;
    std::atomic<int> m_requestedSlot = none;
    std::atomic<bool> m_isEditorOpen = false;
};
