#pragma once

#include "core/ZyObject.h"
#include "plugin/ZyProcessInfo.h"

/// The part of an effect that works on the audio thread, made elsewhere for one sample rate and one number of channels.
///
/// Process neither waits, allocates, throws nor touches a file; it reads parameters with GetProcessedValue. Constructor
/// and destructor run on other threads, the destructor possibly long after the next processor has taken over and after
/// the effect is gone. Where there is latency, both still process each run for a moment, the next one first. The
/// effect's MIDI listener hears the events of the run before each of them.
class ZyAudioEffectProcessor : public ZyObject
{
public:
    /// Channels lie in eights: channel c of group g is entry g * 8 + c. The inputs stay as they are; every channel that
    /// the effect treats is written to the outputs.
    virtual void Process(const ZyProcessInfo& info, const float* const* inputs, float* const* outputs, int samples) = 0;

    /// Some audio passed the effect by, as in bypass: the next samples don't go on where the last ones ended.
    virtual void Interrupt() {}

    /// In samples; it stays the same for the life of the processor.
    virtual int GetLatency() const { return 0; }
    /// The most samples that Process takes at once; it stays the same for the life of the processor.
    virtual int GetMaximumBlockSize() const { return 0x7FFFFFFF; }
};
