#pragma once

#include "core/threads/ZyEvent.h"
#include "io/ZyCurrentPreset.h"
#include "presets/ZyPresetKind.h"
#include "presets/ZyPresetList.h"

#include <atomic>

/// Stores and loads the presets of one object, whose member it usually is. A ZyPresetBar offers them to the user.
///
/// It keeps nothing of the list but which preset is current: each call reads the file anew, so none is for an audio
/// thread.
/// Otherwise it serves every thread that the kind's functions serve.
class ZyPresetManager final : public ZyObject
{
public:
    using Load = std::function<void(const ZyXMLItem& preset)>; ///< As a ZyPresetKind has it.

    explicit ZyPresetManager(ZyPresetKind kind)
        : m_kind(std::move(kind)), m_list(m_kind.type), m_current(m_kind.current ? *m_kind.current : m_ownCurrent)
    {}

    const ZyPresetKind& GetKind() const { return m_kind; }
    const ZyPresetList& GetList() const { return m_list; }

    // The current preset is the one that was loaded or stored last. Stepping goes on from there.

    ZyCurrentPreset GetCurrent() const { return m_current; }
    void SetCurrent(ZyCurrentPreset preset);
    bool IsCurrent(const ZyXMLItem& preset) const;
    /// Where a reading of the list has it, whatever others have added or deleted. Once it is gone, this is what has
    /// taken its place; null when there is nothing.
    const ZyXMLItem* FindCurrent(const ZyXMLItem& list) const;

    /// The object's present settings as a preset. Without a name it has none, or the one that the settings hold.
    ZyXMLItem MakePreset(const ZyString& name = {}) const;
    /// The same to replace another one, whose name and other attributes it keeps. The online exchange takes it as new.
    ZyXMLItem MakeReplacement(const ZyXMLItem& preset) const;

    /// Makes the preset current that was just stored in the list, and tells the object.
    void FinishStoring(const ZyXMLItem& preset);

    /// Takes a preset of the list in either form, and makes it current; a damaged one throws.
    void LoadPreset(const ZyXMLItem& preset);

    /// What the user wants to import. Throws for presets of another kind: where the list names another one, or tells of
    /// online exchanges that this one doesn't have, and where their attributes and elements are hardly called like what
    /// this object stores, unless they name its plug-in. Other versions of it may have stored more, or less.
    ZyForeignPresets ReadArchive(const ZyString& path) const;

    // Without a readable list these do nothing, and answer false or 0.

    // The first two pass over presets that can't be loaded, and throw when there are no others.

    /// Loads the preset so many places on, or back, around the list's ends.
    bool StepPreset(int step) { return StepPreset(step, m_kind.load); }
    bool StepPreset(int step, const Load& load); ///< For who isn't the user, with a function of its own.
    bool LoadRandomPreset();
    /// Loads a mix of at least two presets. Above 0 when it did: how many there were to choose from, squared when
    /// they were those of the folder "Randomizer Multi".
    std::int64_t RandomizeWithPresets();

    /// Posted after each load, and when SetCurrent names another one.
    ZyEvent<ZyEventParams> OnNotify;

private:
    ZyListedItem ReadQuietly() const;
    bool IsOfThisKind(const ZyXMLItem& list) const;
    std::int64_t FindCurrentIndex(const std::vector<const ZyXMLItem*>& presets) const;
    bool LoadNext(const std::vector<const ZyXMLItem*>& presets, std::int64_t first, int direction, const Load& load);
    void Apply(ZyXMLItem settings, const Load& load, ZyCurrentPreset current);

    const ZyPresetKind m_kind;
    const ZyPresetList m_list;
    ZyCurrentPreset m_ownCurrent;
    const std::atomic_ref<ZyCurrentPreset> m_current;
};
