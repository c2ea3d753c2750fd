#pragma once

#include "plugin/ZyTransport.h"

#include <array>
#include <atomic>
#include <cstdint>
#include <span>
#include <vector>

/// When a MIDI event happens: samples into the block, and quarter notes into the song.
struct ZyMIDITime
{
    int offset = 0;
    double position = 0;
};

struct ZyMIDINoteEvent
{
    ZyMIDITime time;
    int channel = 0;     ///< 0 to 15; 16 stands for none of them.
    int note = 0;        ///< 0 to 127.
    double velocity = 0; ///< 0..1
    bool on = false;

    // What ProcessNotePerform adds.
    int noteCount = 0;    ///< How often this note is held.
    int channelCount = 0; ///< How many notes the channel holds.
    bool sustain = false; ///< The pedal holds the note on; its release follows later.
};

/// Decodes MIDI, balances notes and pedals, and passes every event on to its listeners.
///
/// All of it belongs to the audio thread, which also keeps the song's time in GetTransport.
class ZyMIDIProcessor
{
public:
    static constexpr int wholeChannel = 255; ///< The note of an aftertouch that concerns the whole channel.

    ZyMIDIProcessor() = default;
    virtual ~ZyMIDIProcessor() = default;
    ZyMIDIProcessor(const ZyMIDIProcessor&) = delete;
    ZyMIDIProcessor& operator=(const ZyMIDIProcessor&) = delete;

    ZyTransport& GetTransport() { return m_transport; }
    const ZyTransport& GetTransport() const { return m_transport; }

    /// The moment that lies `offset` samples into the block.
    ZyMIDITime GetTime(int offset) const;

    /// Takes one complete message as it came over the wire. Returns whether it was of use; one that is cut short or of
    /// an unknown kind is not. What comes `offset` samples into the block counts as one sample earlier, unless it is at
    /// the very start, and the velocity v as (v - 1) / 127.
    bool ProcessMIDIEvent(int offset, std::span<const std::uint8_t> bytes);

    /// The way for notes that a host delivers already decoded. Counts them and calls ProcessNote; a release of a note
    /// that nobody holds is dropped.
    void ProcessNotePerform(ZyMIDINoteEvent event);

    /// For a pedal whose channel is not known.
    void SetSustainOfAll(ZyMIDITime time, bool down);

    virtual void ProcessNote(const ZyMIDINoteEvent& event);
    virtual void ProcessAllNotesOff(ZyMIDITime time);
    virtual void ProcessResetAll(ZyMIDITime time, int channel);
    virtual void ProcessAftertouch(ZyMIDITime time, int channel, int note, double value);
    virtual void ProcessProgramChange(ZyMIDITime time, int channel, int program);
    virtual void ProcessVolume(ZyMIDITime time, int channel, double value);
    virtual void ProcessPan(ZyMIDITime time, int channel, double value);
    virtual void ProcessPitchBend(ZyMIDITime time, int channel, double value); ///< -1..1
    /// Returns whether the controller has a meaning here.
    virtual bool ProcessMIDIController(ZyMIDITime time, int channel, int controller, double value);

    /// Listeners hear the channels whose bits are set. Add them before processing starts.
    void AddListener(ZyMIDIProcessor& listener, std::uint32_t channelMask = 0xFFFFFFFF);
    /// Any thread. A listener that is switched off hears nothing but ProcessAllNotesOff.
    void SetListening(bool isListening) { m_isListening = isListening; }
    bool IsListening() const { return m_isListening; }

    // The last that came on any channel.
    double GetVolume() const { return m_volume; }
    double GetPan() const { return m_pan; }             ///< -1..1
    double GetPitchBend() const { return m_pitchBend; } ///< -1..1

protected:
    /// In which GetTime counts its offsets.
    virtual double GetSampleRate() const { return 44100; }

private:
    static constexpr int channelCount = 17;
    static constexpr int noteCount = 128;

    struct Listener
    {
        ZyMIDIProcessor* processor;
        std::uint32_t channelMask;
    };
    struct Channel
    {
        std::array<int, noteCount> held{};
        std::array<int, noteCount> sustainedReleases{};
        int heldNotes = 0;
        bool sustain = false;
    };

    template <typename Call>
    void Forward(int channel, Call&& call);
    void SetSustain(ZyMIDITime time, int channel, bool down);
    void Release(ZyMIDITime time, int channel, int note);

    ZyTransport m_transport;
    double m_volume = 0.5, m_pan = 0, m_pitchBend = 0;
    std::vector<Listener> m_listeners;
    std::atomic<bool> m_isListening = true;
    std::array<Channel, channelCount> m_channels;
};
