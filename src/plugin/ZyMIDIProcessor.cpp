#include "plugin/ZyMIDIProcessor.h"

#include <algorithm>

namespace
{
double ReadValue(std::uint8_t byte) { return (byte & 127) / 127.0; }

ZyMIDINoteEvent ReadNote(ZyMIDITime time, int channel, bool on, std::uint8_t note, std::uint8_t velocity)
{
    const int level = std::max(0, (velocity & 127) - 1);
    return {.time = time, .channel = channel, .note = note & 127, .velocity = level / 127.0, .on = on && velocity != 0};
}

std::size_t GetMessageLength(int kind) { return kind == 0xC0 || kind == 0xD0 ? 2 : 3; }
} // namespace

ZyMIDITime ZyMIDIProcessor::GetTime(int offset) const
{
    return {offset, m_transport.songPosition + offset * m_transport.tempo / (GetSampleRate() * 60)};
}

bool ZyMIDIProcessor::ProcessMIDIEvent(int offset, std::span<const std::uint8_t> bytes)
{
    const int kind = bytes.empty() ? 0 : bytes[0] & 0xF0;
    if (kind < 0x80 || kind == 0xF0 || bytes.size() < GetMessageLength(kind))
        return false;
    const int channel = bytes[0] & 0x0F;
    const ZyMIDITime time = GetTime(std::max(1, offset) - 1);
    switch (kind)
    {
    case 0x80:
    case 0x90:
        ProcessNotePerform(ReadNote(time, channel, kind == 0x90, bytes[1], bytes[2]));
        return true;
    case 0xA0:
        ProcessAftertouch(time, channel, bytes[1] & 127, ReadValue(bytes[2]));
        return true;
    case 0xB0:
        return ProcessMIDIController(time, channel, bytes[1] & 127, ReadValue(bytes[2]));
    case 0xC0:
        ProcessProgramChange(time, channel, bytes[1] & 127);
        return false;
    case 0xD0:
        ProcessAftertouch(time, channel, wholeChannel, ReadValue(bytes[1]));
        return true;
    default:
        ProcessPitchBend(time, channel, ((bytes[2] & 127) * 128 + (bytes[1] & 127)) / 8191.5 - 1);
        return true;
    }
}

void ZyMIDIProcessor::ProcessNotePerform(ZyMIDINoteEvent event)
{
    if (event.channel < 0 || event.channel >= channelCount || event.note < 0 || event.note >= noteCount)
        return;
    Channel& channel = m_channels[event.channel];
    int& held = channel.held[event.note];
    int& sustainedReleases = channel.sustainedReleases[event.note];
    if (!event.on && held == sustainedReleases)
        return;
    if (!event.on && channel.sustain)
        ++sustainedReleases;
    else
    {
        held += event.on ? 1 : -1;
        channel.heldNotes += event.on ? 1 : -1;
    }
    event.noteCount = held;
    event.channelCount = channel.heldNotes;
    event.sustain = channel.sustain;
    ProcessNote(event);
}

template <typename Call>
void ZyMIDIProcessor::Forward(int channel, Call&& call)
{
    for (const Listener& listener : m_listeners)
    {
        if (listener.processor->m_isListening && (listener.channelMask >> (channel & 31) & 1))
            call(*listener.processor);
    }
}

void ZyMIDIProcessor::ProcessNote(const ZyMIDINoteEvent& event)
{
    Forward(event.channel, [&](ZyMIDIProcessor& listener) { listener.ProcessNote(event); });
}

void ZyMIDIProcessor::ProcessAllNotesOff(ZyMIDITime time)
{
    for (const Listener& listener : m_listeners)
        listener.processor->ProcessAllNotesOff(time);
    for (int channel = 0; channel < channelCount; ++channel)
    {
        m_channels[channel].sustainedReleases.fill(0);
        for (int note = 0; note < noteCount && m_channels[channel].heldNotes > 0; ++note)
        {
            while (m_channels[channel].held[note] > 0)
                Release(time, channel, note);
        }
    }
}

void ZyMIDIProcessor::ProcessResetAll(ZyMIDITime time, int channel)
{
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessResetAll(time, channel); });
    ProcessAllNotesOff(time);
}

void ZyMIDIProcessor::ProcessAftertouch(ZyMIDITime time, int channel, int note, double value)
{
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessAftertouch(time, channel, note, value); });
}

void ZyMIDIProcessor::ProcessProgramChange(ZyMIDITime time, int channel, int program)
{
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessProgramChange(time, channel, program); });
}

void ZyMIDIProcessor::ProcessVolume(ZyMIDITime time, int channel, double value)
{
    m_volume = value;
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessVolume(time, channel, value); });
}

void ZyMIDIProcessor::ProcessPan(ZyMIDITime time, int channel, double value)
{
    m_pan = value;
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessPan(time, channel, value); });
}

void ZyMIDIProcessor::ProcessPitchBend(ZyMIDITime time, int channel, double value)
{
    m_pitchBend = value;
    Forward(channel, [&](ZyMIDIProcessor& listener) { listener.ProcessPitchBend(time, channel, value); });
}

bool ZyMIDIProcessor::ProcessMIDIController(ZyMIDITime time, int channel, int controller, double value)
{
    Forward(channel,
            [&](ZyMIDIProcessor& listener) { listener.ProcessMIDIController(time, channel, controller, value); });
    switch (controller)
    {
    case 7:
        ProcessVolume(time, channel, value);
        return true;
    case 10:
        ProcessPan(time, channel, value * 2 - 1);
        return true;
    case 64:
        SetSustain(time, channel, value >= 0.5);
        return true;
    case 123:
        ProcessAllNotesOff(time);
        return true;
    case 126:
        ProcessResetAll(time, channel);
        return true;
    default:
        return false;
    }
}

void ZyMIDIProcessor::AddListener(ZyMIDIProcessor& listener, std::uint32_t channelMask)
{
    m_listeners.push_back({&listener, channelMask});
}

void ZyMIDIProcessor::SetSustain(ZyMIDITime time, int channel, bool down)
{
    if (channel < 0 || channel >= channelCount)
        return;
    m_channels[channel].sustain = down;
    for (int note = 0; note < noteCount && !down; ++note)
    {
        for (int& releases = m_channels[channel].sustainedReleases[note]; releases > 0; --releases)
            Release(time, channel, note);
    }
}

void ZyMIDIProcessor::SetSustainOfAll(ZyMIDITime time, bool down)
{
    for (int channel = 0; channel < channelCount; ++channel)
        SetSustain(time, channel, down);
}

void ZyMIDIProcessor::Release(ZyMIDITime time, int channel, int note)
{
    Channel& state = m_channels[channel];
    const int held = --state.held[note];
    const int heldNotes = --state.heldNotes;
    ProcessNote({.time = time, .channel = channel, .note = note, .noteCount = held, .channelCount = heldNotes});
}
