#pragma once

#include "core/text/ZyEnumNames.h"
#include "parameters/ZyController.h"

/// What a note does to its parameter. Stored by name.
enum class ZyNoteControllerMode
{
    Linear = 0, ///< The pitch, from 20 Hz to 20 kHz.
    Logarithmic = 1,
    OnOff = 2,
    OnOffAllOctaves = 3,
    Switch = 4,
    SwitchAllOctaves = 5,
};
inline constexpr auto zyNoteControllerModeNames = ZyEnumNames::UpTo<ZyNoteControllerMode::SwitchAllOctaves>(
    u"Linear|Logarithmic|On/Off|On/Off (all octaves)|Switch|Switch (all octaves)");

/// Moves one host parameter with notes. Any thread may use it.
class ZyNoteController
{
public:
    explicit ZyNoteController(int number); ///< From 1 on; it is part of the parameters' names.

    bool Hears(int midiChannel) const { return enabled.IsOn() && (channel == 0 || channel == midiChannel); }
    bool FollowsPitch() const { return mode <= ZyNoteControllerMode::Logarithmic; }

    /// Where the parameter goes with a pitch, given as a note with its bend in semitones.
    double MapPitch(double note) const;

    /// Where it goes when a key is pressed or released; nothing when the key does not concern it.
    std::optional<double> MapKey(int key, bool on, double present) const;

    void Store(ZyXMLItem& item) const;
    void Load(const ZyXMLItem& item, const ZyParameterList& parameters);

    ZyParameterBool enabled;
    ZyParameterFloat value;
    ZyParameterFloat maxValue;
    std::atomic<ZyNoteControllerMode> mode = ZyNoteControllerMode::Logarithmic;
    std::atomic<int> channel = 0; ///< 1 to 16, or 0 for all.
    std::atomic<int> note = 48;
    ZyParameterBinding parameter;
};
