#pragma once

#include "plugin/ZyMIDIProcessor.h"
#include "plugin/ZyTimedQueue.h"

/// Keeps the MIDI events of an effect until the run of samples in which they happen. The audio thread's.
///
/// An effect has one listener, but for a moment two processors may play. So the listener hears a run's events before
/// each of them, and both find the same. Of more events than it has room for, the first are told before their run.
class ZyWaitingEvents final : public ZyMIDIProcessor
{
public:
    /// Before processing starts.
    void SetListener(ZyMIDIProcessor& listener);
    /// Any thread: what waits now doesn't happen any more.
    void Interrupt() { m_hadBreak = true; }

    // `end` is that of the run, and counts from the start of the block as the events do.
    void Tell(int end);
    void Drop(int end);
    /// What comes later than the block belongs to the next one.
    void EndBlock(int samples);

    void ProcessNote(const ZyMIDINoteEvent& event) override;
    void ProcessAllNotesOff(ZyMIDITime time) override;
    void ProcessResetAll(ZyMIDITime time, int channel) override;
    void ProcessAftertouch(ZyMIDITime time, int channel, int note, double value) override;
    void ProcessProgramChange(ZyMIDITime time, int channel, int program) override;
    void ProcessVolume(ZyMIDITime time, int channel, double value) override;
    void ProcessPan(ZyMIDITime time, int channel, double value) override;
    void ProcessPitchBend(ZyMIDITime time, int channel, double value) override;
    bool ProcessMIDIController(ZyMIDITime time, int channel, int controller, double value) override;

private:
    static constexpr std::size_t capacity = 8192;

    /// Others than notes have their number in `note`, and their value in `velocity`.
    using Call = void (*)(ZyMIDIProcessor& listener, const ZyMIDINoteEvent& event);
    struct Waiting
    {
        Call call;
        ZyMIDINoteEvent event;
        bool isForAll; ///< Also for a listener that is switched off.
    };

    void Keep(const ZyMIDINoteEvent& event, Call call, bool isForAll = false);
    void TellOne(const ZyTimedQueue<Waiting>::Entry& entry);
    void ForgetEarlier();

    ZyMIDIProcessor* m_listener = nullptr;
    ZyTimedQueue<Waiting> m_waiting; ///< Without memory where nobody listens.
    std::int64_t m_blockStart = 0;   ///< On the time of the queue.
    std::atomic<bool> m_hadBreak = false;
};
