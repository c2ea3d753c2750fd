#pragma once

#include "parameters/ZyMIDIControllers.h"
#include "plugin/ZyTimedQueue.h"

#include <variant>

/// Gives MIDI events to the controllers when the audio has come to them: then a note is heard, however short it is.
/// The audio thread's.
class ZyTimedControllers
{
public:
    // As ZyMIDIControllers takes them.
    struct Movement
    {
        int channel, controller;
        double value;
    };
    struct Note
    {
        int channel, note;
        double velocity;
        bool on, sustained;
    };
    using Event = std::variant<Movement, Note>;

    explicit ZyTimedControllers(ZyMIDIControllers& controllers) : m_controllers(controllers) {}

    /// `offset` counts from the end of the audio so far. What happens right there moves its parameter at once, also
    /// while no audio follows. Nothing waits for controllers that are off.
    void Add(int offset, const Event& event);

    /// So many samples have passed. Applies what is due, and returns how many samples the next event is away.
    int PassTime(int samples);

    /// Where a parameter glides next, for a stretch of so many samples; nothing when no movement of it waits.
    ///
    /// It goes to where the last movement of the stretch takes it. Without any, it goes to its value, or if it is there
    /// already, on to the next movement, unless that is more than another stretch away.
    std::optional<ZyGoal> Foresee(const ZyParameter& parameter, int samples) const;

private:
    void Apply(const Event& event);
    void ApplyFirst();

    ZyMIDIControllers& m_controllers;
    std::int64_t m_now = 0; ///< In samples.
    ZyTimedQueue<Event> m_waiting{2048};
};
