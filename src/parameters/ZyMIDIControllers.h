#pragma once

#include "parameters/ZyNoteController.h"

#include <array>
#include <deque>
#include <span>
#include <utility>

/// The MIDI and note controllers of one plug-in, which move its host parameters. Their own settings are host
/// parameters too.
class ZyMIDIControllers
{
public:
    static constexpr int count = 32; ///< Of each kind.

    explicit ZyMIDIControllers(ZyParameterList& parameters);

    /// Makes the controllers' settings host parameters, behind those that are there.
    void AddToParameters();
    /// Each controller finds its parameter again by name.
    void FollowTemporaryParameters();

    ZyController& GetController(int index) { return m_controllers[static_cast<std::size_t>(index)]; }
    ZyNoteController& GetNoteController(int index) { return m_noteControllers[static_cast<std::size_t>(index)]; }

    // The audio thread. Channels count from 1, values lie in 0..1, a bend in -1..1 moves the pitch by a semitone.
    void ApplyController(int channel, int controller, double value);
    void ApplyPitchBend(int channel, double bend);
    void ApplyNote(int channel, int note, double velocity, bool on, bool sustained);
    /// Those that ApplyController would move a parameter with, in its order; the last one that hears a movement wins.
    using Movers = std::array<const ZyController*, count>;
    std::span<const ZyController* const> FindMovers(const ZyParameter& parameter, Movers& room) const;
    /// Whether any controller, of either kind, may move a parameter.
    bool AreMoving(const ZyParameter& parameter) const;
    /// Whether notes have moved parameters since the last call.
    bool HaveNotesMoved() { return std::exchange(m_haveNotesMoved, false); }

    void ForgetHeldNotes() { m_heldNotes = 0; }

    /// The sub-items "Controllers" and "NoteControllers", with the controllers of which anything has changed.
    void Store(ZyXMLItem& item) const;
    /// What happens to those that are set up here, but not stored or stored as disabled: a project had them like that.
    /// But a preset may be older than they are, and must not erase what the user has set up.
    enum class Others
    {
        Reset,
        SwitchOff
    };
    /// Those that are on and move one of the parameters `kept` stay as they are.
    void Load(const ZyXMLItem& item, Others others = Others::Reset, std::span<const int> kept = {});

    std::atomic<bool> controllersEnabled = false;
    std::atomic<bool> noteControllersEnabled = false;

private:
    void MoveByNote(int parameter, double position);
    void ApplyPitch(ZyNoteController& controller);

    ZyParameterList& m_parameters;
    std::deque<ZyController> m_controllers;
    std::deque<ZyNoteController> m_noteControllers;
    std::atomic<int> m_heldNotes = 0;
    int m_lastNote = 0;
    double m_bend = 0;
    bool m_haveNotesMoved = false;
};
