#pragma once

#include <cstddef>
#include <cstdint>

/// The VST 2.4 interface between a host and a plug-in: the numbers and record layouts that this system uses.
///
/// Names are those that the interface is known by. Texts that cross it are 8-bit and end with a zero byte.
namespace Vst2
{
struct AEffect;

/// Serves both directions: the host's calls into an effect's dispatcher, and the effect's calls back to the host.
using DispatcherFunction = std::intptr_t (*)(AEffect*, std::int32_t opcode, std::int32_t index, std::intptr_t value,
                                             void* pointer, float option);
using ProcessFunction = void (*)(AEffect*, float** inputs, float** outputs, std::int32_t samples);
using DoubleProcessFunction = void (*)(AEffect*, double** inputs, double** outputs, std::int32_t samples);
using SetParameterFunction = void (*)(AEffect*, std::int32_t index, float value);
using GetParameterFunction = float (*)(AEffect*, std::int32_t index);

constexpr std::int32_t MakeCode(char a, char b, char c, char d) { return (a << 24) | (b << 16) | (c << 8) | d; }

constexpr std::int32_t kEffectMagic = MakeCode('V', 's', 't', 'P');
constexpr std::int32_t kVstVersion = 2400;

enum HostOpcode : std::int32_t
{
    audioMasterAutomate = 0,
    audioMasterVersion = 1,
    audioMasterPinConnected = 4, ///< Of the input `index`, with the value 0. The answer 0 means yes, or nothing.
    audioMasterWantMidi = 6,
    audioMasterGetTime = 7,
    audioMasterProcessEvents = 8,
    audioMasterIOChanged = 13,
    audioMasterSizeWindow = 15,
    audioMasterGetCurrentProcessLevel = 23,
    audioMasterGetProductString = 33,
    audioMasterUpdateDisplay = 42,
    audioMasterBeginEdit = 43,
    audioMasterEndEdit = 44,
};

enum EffectOpcode : std::int32_t
{
    effOpen = 0,
    effClose = 1,
    effGetProgramName = 5,
    effGetParamLabel = 6,
    effGetParamDisplay = 7,
    effGetParamName = 8,
    effSetSampleRate = 10,
    effSetBlockSize = 11,
    effMainsChanged = 12,
    effEditGetRect = 13,
    effEditOpen = 14,
    effEditClose = 15,
    effEditIdle = 19,
    effGetChunk = 23,
    effSetChunk = 24,
    effProcessEvents = 25,
    effCanBeAutomated = 26,
    effGetInputProperties = 33,
    effGetOutputProperties = 34,
    effSetSpeakerArrangement = 42,
    effGetEffectName = 45,
    effGetVendorString = 47,
    effGetProductString = 48,
    effCanDo = 51,
    effGetVstVersion = 58,
    effEditKeyDown = 59,
    effEditKeyUp = 60,
    effGetSpeakerArrangement = 69,
    effStartProcess = 71,
    effStopProcess = 72,
};

enum EffectFlags : std::int32_t
{
    effFlagsHasEditor = 1 << 0,
    effFlagsCanReplacing = 1 << 4,
    effFlagsProgramChunks = 1 << 5,
    effFlagsIsSynth = 1 << 8,
    effFlagsCanDoubleReplacing = 1 << 12,
};

struct AEffect
{
    std::int32_t magic;
    DispatcherFunction dispatcher;
    ProcessFunction process; ///< Adds to the outputs.
    SetParameterFunction setParameter;
    GetParameterFunction getParameter;
    std::int32_t numPrograms;
    std::int32_t numParams;
    std::int32_t numInputs;
    std::int32_t numOutputs;
    std::int32_t flags;
    std::intptr_t hostReserved[2];
    std::int32_t initialDelay;
    std::int32_t unusedQualities[2];
    float ioRatio;
    void* object; ///< The plug-in's own.
    void* user;   ///< The host's own.
    std::int32_t uniqueID;
    std::int32_t version;
    ProcessFunction processReplacing;
    DoubleProcessFunction processDoubleReplacing;
    char reserved[56];
};

/// In pixels. Hosts read an editor's size from it.
struct ERect
{
    std::int16_t top;
    std::int16_t left;
    std::int16_t bottom;
    std::int16_t right;
};

/// The fixed sizes of the host's text buffers, with the zero byte. For the parameter texts the interface names eight
/// bytes, but hosts provide more and expect it to be used.
constexpr std::size_t kParameterTextSize = 25;
constexpr std::size_t kEffectNameSize = 32;
constexpr std::size_t kVendorStringSize = 64;
constexpr std::size_t kProductStringSize = 64;

enum TimeFlags : std::int32_t
{
    kVstTransportChanged = 1 << 0,
    kVstTransportPlaying = 1 << 1,
    kVstTransportCycleActive = 1 << 2,
    kVstAutomationWriting = 1 << 6,
    kVstAutomationReading = 1 << 7,
    kVstPpqPosValid = 1 << 9,
    kVstTempoValid = 1 << 10,
    kVstBarsValid = 1 << 11,
    kVstCyclePosValid = 1 << 12,
    kVstTimeSigValid = 1 << 13,
};

/// Where the host's transport is. Positions ending in "Pos" count quarter notes, but samplePos counts samples.
struct VstTimeInfo
{
    double samplePos;
    double sampleRate;
    double nanoSeconds;
    double ppqPos;
    double tempo;
    double barStartPos;
    double cycleStartPos;
    double cycleEndPos;
    std::int32_t timeSigNumerator;
    std::int32_t timeSigDenominator;
    std::int32_t smpteOffset;
    std::int32_t smpteFrameRate;
    std::int32_t samplesToNextClock;
    std::int32_t flags;
};

/// On which thread the host says that it calls.
enum ProcessLevel : std::int32_t
{
    kVstProcessLevelUnknown = 0,
    kVstProcessLevelRealtime = 2,
    kVstProcessLevelOffline = 4,
};

constexpr std::int32_t kVstMidiType = 1;

struct VstEvent
{
    std::int32_t type;
    std::int32_t byteSize;
    std::int32_t deltaFrames; ///< Offset in samples within the block.
    std::int32_t flags;
};

struct VstMidiEvent
{
    VstEvent event;
    std::int32_t noteLength;
    std::int32_t noteOffset;
    std::uint8_t midiData[4];
    std::int8_t detune;
    std::uint8_t noteOffVelocity;
    std::uint8_t reserved[2];
};

/// The pointers to numEvents events follow this head.
struct VstEvents
{
    std::int32_t numEvents;
    std::intptr_t reserved;
};

enum PinFlags : std::int32_t
{
    kVstPinIsActive = 1 << 0,
    kVstPinIsStereo = 1 << 1,
    kVstPinUseSpeaker = 1 << 2,
};

enum SpeakerArrangementType : std::int32_t
{
    kSpeakerArrMono = 0,
    kSpeakerArrStereo = 1,
    kSpeakerArr80Music = 25,
};

struct VstPinProperties
{
    char label[64];
    std::int32_t flags;
    std::int32_t arrangementType;
    char shortLabel[8];
    char reserved[48];
};

/// numChannels speaker records of 112 bytes follow this head; nobody here needs them.
struct VstSpeakerArrangement
{
    std::int32_t type;
    std::int32_t numChannels;
};
} // namespace Vst2
