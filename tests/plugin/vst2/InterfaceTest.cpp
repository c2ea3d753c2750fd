#include "plugin/vst2/ZyVst2Interface.h"

#include <cstddef>
#include <gtest/gtest.h>
#include <pluginterfaces/fst/fst.h>

// An independent description of the same interface, which only this test uses.

#define SAME_NUMBER(name) EXPECT_EQ(static_cast<int>(Vst2::name), static_cast<int>(::name))
#define SAME_PLACE(type, member)                                       \
    EXPECT_EQ(offsetof(Vst2::type, member), offsetof(::type, member)); \
    EXPECT_EQ(sizeof(Vst2::type::member), sizeof(::type::member))

TEST(Vst2Interface, NumbersMatchTheIndependentHeader)
{
    SAME_NUMBER(kEffectMagic);
    SAME_NUMBER(audioMasterAutomate);
    SAME_NUMBER(audioMasterVersion);
    SAME_NUMBER(audioMasterWantMidi);
    SAME_NUMBER(audioMasterGetTime);
    SAME_NUMBER(audioMasterProcessEvents);
    SAME_NUMBER(audioMasterSizeWindow);
    SAME_NUMBER(audioMasterGetCurrentProcessLevel);
    SAME_NUMBER(kVstProcessLevelRealtime);
    SAME_NUMBER(kVstProcessLevelOffline);
    SAME_NUMBER(audioMasterBeginEdit);
    SAME_NUMBER(audioMasterEndEdit);

    SAME_NUMBER(effOpen);
    SAME_NUMBER(effClose);
    SAME_NUMBER(effGetProgramName);
    SAME_NUMBER(effGetParamLabel);
    SAME_NUMBER(effGetParamDisplay);
    SAME_NUMBER(effGetParamName);
    SAME_NUMBER(effSetSampleRate);
    SAME_NUMBER(effSetBlockSize);
    SAME_NUMBER(effMainsChanged);
    SAME_NUMBER(effEditGetRect);
    SAME_NUMBER(effEditOpen);
    SAME_NUMBER(effEditClose);
    SAME_NUMBER(effEditIdle);
    SAME_NUMBER(effGetChunk);
    SAME_NUMBER(effSetChunk);
    SAME_NUMBER(effProcessEvents);
    SAME_NUMBER(effCanBeAutomated);
    SAME_NUMBER(effGetInputProperties);
    SAME_NUMBER(effGetOutputProperties);
    SAME_NUMBER(effSetSpeakerArrangement);
    SAME_NUMBER(effGetEffectName);
    SAME_NUMBER(effGetVendorString);
    SAME_NUMBER(effGetProductString);
    SAME_NUMBER(effCanDo);
    SAME_NUMBER(effGetVstVersion);
    SAME_NUMBER(effGetSpeakerArrangement);
    SAME_NUMBER(effStartProcess);
    SAME_NUMBER(effStopProcess);

    SAME_NUMBER(effFlagsHasEditor);
    SAME_NUMBER(effFlagsCanReplacing);
    SAME_NUMBER(effFlagsProgramChunks);
    SAME_NUMBER(effFlagsIsSynth);
    SAME_NUMBER(effFlagsCanDoubleReplacing);

    SAME_NUMBER(kVstTransportChanged);
    SAME_NUMBER(kVstTransportPlaying);
    SAME_NUMBER(kVstTransportCycleActive);
    SAME_NUMBER(kVstPpqPosValid);
    SAME_NUMBER(kVstTempoValid);
    SAME_NUMBER(kVstBarsValid);
    SAME_NUMBER(kVstCyclePosValid);
    SAME_NUMBER(kVstTimeSigValid);
    SAME_NUMBER(kVstMidiType);
    SAME_NUMBER(kSpeakerArrMono);
    SAME_NUMBER(kSpeakerArrStereo);
}

TEST(Vst2Interface, RecordsLieAsInTheIndependentHeader)
{
    SAME_PLACE(AEffect, magic);
    SAME_PLACE(AEffect, dispatcher);
    SAME_PLACE(AEffect, process);
    SAME_PLACE(AEffect, setParameter);
    SAME_PLACE(AEffect, getParameter);
    SAME_PLACE(AEffect, numPrograms);
    SAME_PLACE(AEffect, numParams);
    SAME_PLACE(AEffect, numInputs);
    SAME_PLACE(AEffect, numOutputs);
    EXPECT_EQ(offsetof(Vst2::AEffect, flags), offsetof(::AEffect, flags));
    SAME_PLACE(AEffect, initialDelay);
    SAME_PLACE(AEffect, object);
    SAME_PLACE(AEffect, user);
    SAME_PLACE(AEffect, uniqueID);
    SAME_PLACE(AEffect, version);
    SAME_PLACE(AEffect, processReplacing);
    SAME_PLACE(AEffect, processDoubleReplacing);

    SAME_PLACE(VstTimeInfo, samplePos);
    SAME_PLACE(VstTimeInfo, ppqPos);
    SAME_PLACE(VstTimeInfo, tempo);
    SAME_PLACE(VstTimeInfo, barStartPos);
    SAME_PLACE(VstTimeInfo, cycleStartPos);
    SAME_PLACE(VstTimeInfo, cycleEndPos);
    SAME_PLACE(VstTimeInfo, timeSigNumerator);
    SAME_PLACE(VstTimeInfo, timeSigDenominator);
    SAME_PLACE(VstTimeInfo, flags);

    SAME_PLACE(VstEvent, type);
    SAME_PLACE(VstEvent, deltaFrames);
    SAME_PLACE(VstMidiEvent, midiData);
    EXPECT_EQ(sizeof(Vst2::VstEvents), offsetof(::VstEvents, events));

    SAME_PLACE(VstPinProperties, label);
    SAME_PLACE(VstPinProperties, flags);
    SAME_PLACE(VstPinProperties, arrangementType);
    SAME_PLACE(VstPinProperties, shortLabel);
    SAME_PLACE(VstSpeakerArrangement, numChannels);
}
