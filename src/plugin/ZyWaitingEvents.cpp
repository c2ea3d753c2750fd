#include "plugin/ZyWaitingEvents.h"

#include "core/ZyGuardAndReport.h"

void ZyWaitingEvents::SetListener(ZyMIDIProcessor& listener)
{
    m_listener = &listener;
    m_waiting.Reserve(capacity);
}

void ZyWaitingEvents::Tell(int end)
{
    ForgetEarlier();
    for (const auto& entry : m_waiting.GetAll())
    {
        if (entry.time >= m_blockStart + end)
            return;
        TellOne(entry);
    }
}

void ZyWaitingEvents::Drop(int end)
{
    while (m_waiting.GetFirst() && m_waiting.GetFirst()->time < m_blockStart + end)
        m_waiting.DropFirst();
}

void ZyWaitingEvents::EndBlock(int samples) { m_blockStart += samples; }

void ZyWaitingEvents::TellOne(const ZyTimedQueue<Waiting>::Entry& entry)
{
    Waiting waiting = entry.event;
    waiting.event.time.offset = static_cast<int>(entry.time - m_blockStart);
    if (waiting.isForAll || m_listener->IsListening())
        ZyGuardAndReport("ZyWaitingEvents::Tell", [&] { waiting.call(*m_listener, waiting.event); });
}

void ZyWaitingEvents::ForgetEarlier()
{
    if (m_hadBreak.exchange(false))
        m_waiting.Clear();
}

void ZyWaitingEvents::Keep(const ZyMIDINoteEvent& event, Call call, bool isForAll)
{
    if (!m_listener)
        return;
    ForgetEarlier();
    if (m_waiting.IsFull()) // Too early is better than never.
    {
        TellOne(*m_waiting.GetFirst());
        m_waiting.DropFirst();
    }
    m_waiting.Add(m_blockStart + event.time.offset, {call, event, isForAll});
}

void ZyWaitingEvents::ProcessNote(const ZyMIDINoteEvent& event)
{
    Keep(event, [](auto& listener, const auto& note) { listener.ProcessNote(note); });
}

void ZyWaitingEvents::ProcessAllNotesOff(ZyMIDITime time)
{
    Keep(
        {.time = time}, [](auto& listener, const auto& event) { listener.ProcessAllNotesOff(event.time); }, true);
}

void ZyWaitingEvents::ProcessResetAll(ZyMIDITime time, int channel)
{
    Keep({.time = time, .channel = channel},
         [](auto& listener, const auto& event) { listener.ProcessResetAll(event.time, event.channel); });
}

void ZyWaitingEvents::ProcessAftertouch(ZyMIDITime time, int channel, int note, double value)
{
    Keep({.time = time, .channel = channel, .note = note, .velocity = value}, [](auto& listener, const auto& event) {
        listener.ProcessAftertouch(event.time, event.channel, event.note, event.velocity);
    });
}

void ZyWaitingEvents::ProcessProgramChange(ZyMIDITime time, int channel, int program)
{
    Keep({.time = time, .channel = channel, .note = program}, [](auto& listener, const auto& event) {
        listener.ProcessProgramChange(event.time, event.channel, event.note);
    });
}

void ZyWaitingEvents::ProcessVolume(ZyMIDITime time, int channel, double value)
{
    Keep({.time = time, .channel = channel, .velocity = value},
         [](auto& listener, const auto& event) { listener.ProcessVolume(event.time, event.channel, event.velocity); });
}

void ZyWaitingEvents::ProcessPan(ZyMIDITime time, int channel, double value)
{
    Keep({.time = time, .channel = channel, .velocity = value},
         [](auto& listener, const auto& event) { listener.ProcessPan(event.time, event.channel, event.velocity); });
}

void ZyWaitingEvents::ProcessPitchBend(ZyMIDITime time, int channel, double value)
{
    Keep({.time = time, .channel = channel, .velocity = value}, [](auto& listener, const auto& event) {
        listener.ProcessPitchBend(event.time, event.channel, event.velocity);
    });
}

bool ZyWaitingEvents::ProcessMIDIController(ZyMIDITime time, int channel, int controller, double value)
{
    Keep({.time = time, .channel = channel, .note = controller, .velocity = value},
         [](auto& listener, const auto& event) {
             listener.ProcessMIDIController(event.time, event.channel, event.note, event.velocity);
         });
    return false;
}
