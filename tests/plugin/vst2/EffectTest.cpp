#include "parameters/ZyParameterADSR.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/vst2/ZyAudioPluginVSTAdapter.h"
#include "support/ComesTrue.h"
#include "support/MainLoop.h"
#include "support/Noise.h"
#include "support/SideChainEffect.h"
#include "support/TestEffect.h"

#include <clocale>
#include <cstring>
#include <gmock/gmock.h>
#include <thread>

using namespace Vst2;
using testing::ElementsAre;

namespace
{
struct HostCall
{
    std::int32_t opcode, index;
    float option;
    bool operator==(const HostCall&) const = default;
};

// The host callback has no place for an object of its own before the effect exists.
std::intptr_t hostVersion;
std::vector<HostCall> hostCalls;
VstTimeInfo* hostTime;
const char* hostName = "";
std::intptr_t hostLevel;
std::atomic<int> latencyReports;
std::vector<bool> connectedInputs; ///< Of hosts that can tell, such as Ardour.

std::intptr_t AnswerAsHost(AEffect* effect, std::int32_t opcode, std::int32_t index, std::intptr_t value, void* pointer,
                           float option)
{
    switch (opcode)
    {
    case audioMasterVersion:
        return hostVersion;
    case audioMasterGetTime:
        return reinterpret_cast<std::intptr_t>(hostTime);
    case audioMasterIOChanged: // Any thread.
        ++latencyReports;
        return 0;
    case audioMasterGetCurrentProcessLevel:
        return hostLevel;
    case audioMasterPinConnected:
        return value == 0 && static_cast<std::size_t>(index) < connectedInputs.size() &&
               !connectedInputs[static_cast<std::size_t>(index)];
    case audioMasterGetProductString:
        std::strcpy(static_cast<char*>(pointer), hostName);
        return 1;
    default:
        break;
    }
    hostCalls.push_back({opcode, index, option});
    if (opcode == audioMasterBeginEdit || opcode == audioMasterAutomate) // A host may ask at once what the value means.
    {
        char text[64];
        effect->dispatcher(effect, effGetParamDisplay, index, 0, text, 0);
    }
    if (opcode == audioMasterAutomate) // Or give it back.
        effect->setParameter(effect, index, option);
    return 0;
}

class Vst2Effect : public testing::Test
{
protected:
    Vst2Effect()
    {
        hostVersion = kVstVersion;
        hostTime = nullptr;
        hostLevel = 0;
        connectedInputs.clear();
        Make({});
    }
    ~Vst2Effect() override { Dispatch(effClose); }

    template <typename Effect = TestEffect>
    Effect& Make(const ZyTarvelonAudioEffectPlugin::Options& options)
    {
        if (effect)
            Dispatch(effClose);
        auto ownedEffect = std::make_unique<Effect>();
        Effect& made = *ownedEffect;
        testEffect = &made;
        auto ownedPlugin = std::make_unique<ZyTarvelonAudioEffectPlugin>("Test", std::move(ownedEffect), options);
        plugin = ownedPlugin.get();
        effect = ZyAudioPluginVSTAdapter::Create(AnswerAsHost, std::move(ownedPlugin), {"Test", "ZyQr"});
        hostCalls.clear();
        latencyReports = 0;
        return made;
    }

    std::intptr_t Dispatch(std::int32_t opcode, std::int32_t index = 0, std::intptr_t value = 0,
                           void* pointer = nullptr, float option = 0)
    {
        return effect->dispatcher(effect, opcode, index, value, pointer, option);
    }
    std::string GetText(std::int32_t opcode, std::int32_t index = 0)
    {
        char text[64];
        std::memset(text, 'x', sizeof text);
        Dispatch(opcode, index, 0, text);
        return text;
    }
    void PressKey()
    {
        VstMidiEvent note{};
        note.event = {kVstMidiType, sizeof note, 0, 0};
        std::ranges::copy(std::array{0x90, 60, 100}, note.midiData);
        struct
        {
            VstEvents head{1, 0};
            void* event;
        } list{.event = &note};
        Dispatch(effProcessEvents, 0, 0, &list);
    }
    void PlayAt(std::intptr_t level)
    {
        hostLevel = level;
        std::vector<float> sound(64);
        float* channels[]{sound.data(), sound.data()};
        effect->processReplacing(effect, channels, channels, 64);
        Dispatch(effEditIdle);
    }
    int FindParameter(const ZyString& title)
    {
        int index = 0;
        while (index < plugin->GetParameterCount() && plugin->GetParameterID(index) != title)
            ++index;
        return index;
    }

    AEffect* effect = nullptr;
    TestEffect* testEffect = nullptr;
    ZyTarvelonAudioEffectPlugin* plugin = nullptr;
};
} // namespace

TEST_F(Vst2Effect, DescribesItself)
{
    EXPECT_EQ(effect->magic, kEffectMagic);
    EXPECT_EQ(effect->uniqueID, 0x5A795172); // "ZyQr"
    EXPECT_EQ(effect->flags, effFlagsCanReplacing | effFlagsProgramChunks);
    EXPECT_EQ(effect->numInputs, 2);
    EXPECT_EQ(effect->numOutputs, 2);
    EXPECT_EQ(effect->numParams, plugin->GetParameterCount());
    EXPECT_EQ(Dispatch(effGetVstVersion), 2400);
    EXPECT_EQ(GetText(effGetEffectName), "Test");
    EXPECT_EQ(GetText(effGetVendorString), "Tarvelon");
    EXPECT_EQ(GetText(effGetProgramName), "");
    EXPECT_EQ(Dispatch(effCanBeAutomated), 1);
    EXPECT_EQ(Dispatch(12345), 0);
}

TEST_F(Vst2Effect, AnswersWhatItCanDo)
{
    const auto canDo = [&](const char* ability) { return Dispatch(effCanDo, 0, 0, const_cast<char*>(ability)); };
    EXPECT_EQ(canDo("receiveVstMidiEvent"), 1);
    EXPECT_EQ(canDo("sendVstEvents"), -1);
    EXPECT_EQ(canDo("canMono"), 1);
    EXPECT_EQ(canDo("bypass"), -1);
    EXPECT_EQ(canDo("CanMono"), 0);
}

TEST_F(Vst2Effect, LongParameterNamesGiveWayToTheParametersOwn)
{
    EXPECT_EQ(GetText(effGetParamName, FindParameter("Gain")), "Gain");
    EXPECT_EQ(GetText(effGetParamName, FindParameter("MIDI controllers - Controller 3 Enabled")),
              "Controller 3 Enabled");
    EXPECT_EQ(GetText(effGetParamName, 100000), "");
}

TEST_F(Vst2Effect, OldHostsGetStereo)
{
    hostVersion = 2200;
    Make({.surround = true});
    EXPECT_EQ(effect->numInputs, 2);
    EXPECT_EQ(effect->numOutputs, 2);
    hostVersion = kVstVersion;
    Make({.surround = true});
    EXPECT_EQ(effect->numInputs, 8);
    VstPinProperties pin{};
    EXPECT_EQ(Dispatch(effGetInputProperties, 7, 0, &pin), 1);
    EXPECT_EQ(pin.flags, kVstPinIsActive | kVstPinUseSpeaker);
    EXPECT_EQ(pin.arrangementType, kSpeakerArr80Music);
    EXPECT_EQ(Dispatch(effGetInputProperties, 8, 0, &pin), 0);
}

TEST_F(Vst2Effect, ReplacesOrAddsAsAsked)
{
    std::vector<float> left{0.5f, -0.25f}, right{0.125f, 1}, leftOut{1, 1}, rightOut{2, 2};
    float *inputs[]{left.data(), right.data()}, *outputs[]{leftOut.data(), rightOut.data()};
    effect->process(effect, inputs, outputs, 2);
    EXPECT_THAT(leftOut, ElementsAre(1.5f, 0.75f));
    EXPECT_THAT(rightOut, ElementsAre(2.125f, 3));
    effect->processReplacing(effect, inputs, outputs, 2);
    EXPECT_EQ(leftOut, left);
    EXPECT_EQ(rightOut, right);
    effect->processReplacing(effect, nullptr, outputs, 2);
    EXPECT_THAT(leftOut, ElementsAre(0, 0));
    effect->processReplacing(effect, inputs, nullptr, 2);
}

TEST_F(Vst2Effect, TakesOnlyTheValidPartsOfTheTransport)
{
    VstTimeInfo time{};
    time.ppqPos = 10;
    time.tempo = 77;
    time.barStartPos = 4.5;
    time.timeSigNumerator = 3;
    time.timeSigDenominator = 4;
    time.flags = kVstPpqPosValid | kVstBarsValid | kVstTransportPlaying;
    hostTime = &time;
    float sample = 0, *channels[]{&sample, &sample};
    effect->processReplacing(effect, channels, channels, 1);
    const ZyTransport& transport = plugin->GetTransport();
    EXPECT_EQ(transport.songPosition, 10);
    EXPECT_EQ(transport.tempo, 120);
    EXPECT_EQ(transport.barStart, 4.5) << "as after a bar in eighths";
    EXPECT_EQ(transport.numerator, 4);
    EXPECT_TRUE(transport.HasJumped());
}

TEST_F(Vst2Effect, KnowsTheSongsPositionInSamplesWhileThatPlays)
{
    const double nothing = std::numeric_limits<double>::quiet_NaN();
    const struct
    {
        std::int32_t flags;
        double told;
        std::optional<std::int64_t> known;
    } blocks[] = {
        {kVstTransportPlaying, 0, 0}, // Already the first block.
        {0, 500, std::nullopt},
        {kVstTransportPlaying, 500, 500},
        {kVstTransportPlaying, 501.0000001, 501},
        {kVstTransportPlaying, -48'000, -48'000}, // It counts in.
        {kVstTransportPlaying, -48'000, std::nullopt},
        {kVstTransportPlaying, nothing, std::nullopt},
        {kVstTransportPlaying, 1e300, std::nullopt},
        {kVstTransportPlaying, 7, 7},
    };
    VstTimeInfo time{};
    hostTime = &time;
    float sample = 0, *channels[]{&sample, &sample};
    for (const auto& block : blocks)
    {
        time.flags = block.flags;
        time.samplePos = block.told;
        effect->processReplacing(effect, channels, channels, 1);
        EXPECT_EQ(plugin->GetTransport().samplePosition, block.known) << block.told;
    }
    hostTime = nullptr;
    effect->processReplacing(effect, channels, channels, 1);
    EXPECT_EQ(plugin->GetTransport().samplePosition, std::nullopt);
}

TEST_F(Vst2Effect, ChunkIsKeptUntilTheNextAndRestoresTheSettings)
{
    const int gain = FindParameter("Gain");
    effect->setParameter(effect, gain, 0.25f);
    void* chunk = nullptr;
    const std::intptr_t size = Dispatch(effGetChunk, 0, 0, &chunk);
    ASSERT_GT(size, 0);
    EXPECT_EQ(std::memcmp(chunk, "\x78\xDA", 2), 0);
    effect->setParameter(effect, gain, 0.75f);
    EXPECT_EQ(Dispatch(effSetChunk, 1, size, chunk), 1);
    EXPECT_FLOAT_EQ(effect->getParameter(effect, gain), 0.25f);
    EXPECT_EQ(Dispatch(effSetChunk, 0, size / 2, chunk), 0);
    EXPECT_EQ(Dispatch(effSetChunk, 0, 0, chunk), 0);
    EXPECT_FLOAT_EQ(effect->getParameter(effect, gain), 0.25f);
}

TEST_F(Vst2Effect, EditsReachTheHostWholeOnItsOwnThread)
{
    const int gain = FindParameter("Gain");
    const auto change = [&] { plugin->SetParameter(gain, 0.1); }; // Not a value that the host's precision can hold.
    std::thread([&] { plugin->SendChanges(change); }).join();
    Dispatch(effStartProcess); // From the audio thread.
    EXPECT_TRUE(hostCalls.empty());
    Dispatch(effEditIdle);
    std::erase(hostCalls, HostCall{audioMasterUpdateDisplay, 0, 0});
    EXPECT_THAT(hostCalls,
                ElementsAre(HostCall{audioMasterBeginEdit, gain, 0}, HostCall{audioMasterAutomate, gain, 0.1f},
                            HostCall{audioMasterEndEdit, gain, 0}));
    effect->setParameter(effect, gain, 0.1f); // Other hosts give it back later.
    EXPECT_EQ(plugin->GetParameter(gain), 0.1) << "what came back was no change";
}

TEST_F(Vst2Effect, WhatTheHostSetsAfterAPresetCountsAtOnceWhateverThePresetsHad)
{
    for (const double value : {0.25, 0.75})
    {
        ZyXMLItem preset;
        plugin->SetParameter(0, value);
        plugin->CopySettingsTo(preset);
        plugin->SetParameter(0, 0.5);
        plugin->ApplySettings(preset);
        Dispatch(effEditIdle);
        std::this_thread::sleep_for(ZySharedValue::doubt); // A quicker host may only have brought the preset back.
    }
    effect->setParameter(effect, 0, 0.25f);
    EXPECT_EQ(plugin->GetParameter(0), 0.25);
}

/// It would bring the edit back at another place in each export.
TEST_F(Vst2Effect, AHostHearsOfNoEditWhileItRenders)
{
    const auto getEditsOf = [&](std::intptr_t level) {
        PlayAt(level);
        return std::ranges::count(std::exchange(hostCalls, {}), audioMasterAutomate, &HostCall::opcode);
    };
    plugin->SendChanges([&] { plugin->SetParameter(0, 0.25); });
    EXPECT_EQ(getEditsOf(kVstProcessLevelOffline), 0);
    EXPECT_EQ(getEditsOf(kVstProcessLevelUnknown), 1);
}

TEST_F(Vst2Effect, ACallFromAnotherThreadBringsTheMainLoopWhatWaits)
{
    MainLoop loop;
    Make({});
    std::thread([&] {
        plugin->ReportStateChange();
        GetText(effGetParamDisplay);
    }).join();
    EXPECT_TRUE(hostCalls.empty());
    EXPECT_TRUE(ComesTrue([&] {
        loop.Run();
        return !hostCalls.empty();
    }));
    EXPECT_THAT(hostCalls, ElementsAre(HostCall{audioMasterUpdateDisplay, 0, 0}));
}

TEST_F(Vst2Effect, ChangedStateIsAnEditOnlyToAHostThatBelievesNothingElse)
{
    const auto report = [&](const char* name) {
        hostName = name;
        plugin->ReportStateChange();
        Dispatch(effEditIdle);
        return std::exchange(hostCalls, {});
    };
    plugin->SetParameter(0, 0.25);
    EXPECT_THAT(report("Qtractor"), testing::Contains(HostCall{audioMasterAutomate, 0, 0.25f}));
    EXPECT_THAT(report("Another"), ElementsAre(HostCall{audioMasterUpdateDisplay, 0, 0}));
}

/// Qtractor then reads all values, and its undo would bring back the new ones. An edit that only marks the project as
/// changed would be a step of that undo, too.
TEST_F(Vst2Effect, AHostHearsOfAllEditsBeforeItLooksAtTheState)
{
    hostName = "Qtractor";
    int slot = 0;
    for (const std::intptr_t level : {kVstProcessLevelUnknown, kVstProcessLevelOffline})
    {
        plugin->SetParameter(0, 0.25);
        plugin->SetParameter(1, 1);
        PlayAt(level);
        plugin->SetSlot(++slot);
        PlayAt(level);
        PlayAt(kVstProcessLevelUnknown);
        const auto voices = static_cast<float>(plugin->GetParameterDefaultValue(1));
        EXPECT_THAT(std::exchange(hostCalls, {}),
                    ElementsAre(HostCall{audioMasterBeginEdit, 0, 0}, HostCall{audioMasterAutomate, 0, 0.5f},
                                HostCall{audioMasterEndEdit, 0, 0}, HostCall{audioMasterBeginEdit, 1, 0},
                                HostCall{audioMasterAutomate, 1, voices}, HostCall{audioMasterEndEdit, 1, 0},
                                HostCall{audioMasterUpdateDisplay, 0, 0}))
            << level;
    }
}

/// To find out whether a button has changed the state takes a while, in which the host may call.
TEST_F(Vst2Effect, AButtonsEditsAreNoOtherStepOfTheUndoWheneverTheHostCalls)
{
    struct Effect : TestEffect
    {
        void Store(ZyXMLItem&) const override
        {
            if (onStore)
                onStore();
        }
        std::function<void()> onStore;
    };
    hostName = "Qtractor";
    Make<Effect>({}).onStore = [&] { Dispatch(effEditIdle); };
    plugin->SendChanges([&] { plugin->SetParameter(0, 0.25); });
    Dispatch(effEditIdle);
    EXPECT_THAT(hostCalls, ElementsAre(HostCall{audioMasterBeginEdit, 0, 0}, HostCall{audioMasterAutomate, 0, 0.25f},
                                       HostCall{audioMasterEndEdit, 0, 0}, HostCall{audioMasterUpdateDisplay, 0, 0}));
}

TEST_F(Vst2Effect, RequestsAreMetBeforeTheBlockWhileTheHostRendersOffline)
{
    std::vector<float> sound(44100);
    float* channels[]{sound.data(), sound.data()};
    for (const bool isTold : {true, false})
    {
        hostLevel = isTold ? kVstProcessLevelOffline : kVstProcessLevelUnknown;
        effect->processReplacing(effect, channels, channels, isTold ? 1 : 44100); // A second in no time.
        for (const int latency : {64, 32, 16})
        {
            testEffect->SetLatency(latency);
            effect->processReplacing(effect, channels, channels, 1);
            EXPECT_EQ(plugin->GetTotalLatency(), latency) << isTold;
        }
    }
}

/// The workers do again what the host sets, and the editor shows it, though no block comes.
TEST_F(Vst2Effect, RenderingEndsWhenTheHostSwitchesOff)
{
    struct Synth : TestEffect
    {
        ZyParameterADSR& note = AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Note"});
    };
    ZyParameterADSR& note = Make<Synth>({}).note;
    std::vector<float> sound(44100);
    float* channels[]{sound.data(), sound.data()};
    for (int second = 0; second < 2; ++second) // In no time.
        effect->processReplacing(effect, channels, channels, 44100);
    Dispatch(effMainsChanged, 0, 0);
    effect->setParameter(effect, FindParameter("Note - Sustain"), 0.25f);
    while (note.GetEdited().sustain != 0.25)
        note.UpdateEdited();
}

/// Qtractor stands still after an export, and sets what its user undoes.
TEST_F(Vst2Effect, RenderingEndsAlsoWhereTheHostSendsNothingMore)
{
    struct Synth : TestEffect
    {
        ZyParameterADSR& note = AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Note"});
    };
    std::vector<float> sound(44100);
    float* channels[]{sound.data(), sound.data()};
    for (const bool isTold : {true, false})
    {
        ZyParameterADSR& note = Make<Synth>({}).note;
        hostLevel = isTold ? kVstProcessLevelOffline : kVstProcessLevelUnknown;
        for (int second = 0; second < 2; ++second) // In no time.
            effect->processReplacing(effect, channels, channels, 44100);
        hostLevel = kVstProcessLevelUnknown;
        for (const float value : {0.25f, 0.5f})
        {
            effect->setParameter(effect, FindParameter("Note - Sustain"), value);
            EXPECT_TRUE(ComesTrue([&] {
                note.UpdateEdited();
                return note.GetEdited().sustain == value;
            })) << value;
        }
    }
}

TEST_F(Vst2Effect, ReportsItsLatency)
{
    testEffect->latency = 64;
    Dispatch(effMainsChanged, 0, 1);
    EXPECT_EQ(effect->initialDelay, 64);
    EXPECT_EQ(latencyReports, 1);

    testEffect->SetLatency(32); // As a preset does that a trigger chose: the host need not call for it.
    EXPECT_TRUE(ComesTrue([&] { return latencyReports == 2; }));
    EXPECT_EQ(std::atomic_ref(effect->initialDelay), 32);
}

TEST_F(Vst2Effect, RefusesMoreChannelsThanItHas)
{
    VstSpeakerArrangement mono{kSpeakerArrMono, 1}, wide{kSpeakerArr80Music, 8};
    const auto arrange = [&](VstSpeakerArrangement* input, VstSpeakerArrangement* output) {
        return Dispatch(effSetSpeakerArrangement, 0, reinterpret_cast<std::intptr_t>(input), output);
    };
    EXPECT_EQ(arrange(&wide, &mono), 0);
    EXPECT_EQ(arrange(&mono, &mono), 1);
    EXPECT_EQ(arrange(nullptr, nullptr), 1);
}

TEST_F(Vst2Effect, PlaysNotesThatTheHostSends)
{
    VstMidiEvent note{}, controller{};
    note.event = {kVstMidiType, sizeof note, 5, 0};
    std::ranges::copy(std::array{0x90, 60, 100}, note.midiData);
    controller.event = {kVstMidiType, sizeof controller, 6, 0};
    std::ranges::copy(std::array{0xB0, 7, 64}, controller.midiData);
    struct
    {
        VstEvents head{2, 0};
        void* events[2];
    } list{.events = {&note, &controller}};
    EXPECT_EQ(Dispatch(effProcessEvents, 0, 0, &list), 1);
    auto& adapter = static_cast<ZyAudioEffectPluginToAudioPluginAdapter&>(*plugin);
    EXPECT_EQ(adapter.TakePlayedNote().number, 60);
    EXPECT_EQ(adapter.TakeMovedController().number, 7);
}

TEST_F(Vst2Effect, ANoteWithTheFirstBlockAfterAPauseIsPlayed)
{
    std::array<float, 64> sound{};
    std::array buffers{sound.data(), sound.data()};
    for (int pause = 1; pause <= 3; ++pause)
    {
        Dispatch(effMainsChanged, 0, 0);
        Dispatch(effMainsChanged, 0, 1);
        PressKey();
        effect->processReplacing(effect, buffers.data(), buffers.data(), static_cast<int>(sound.size()));
        EXPECT_EQ(testEffect->notes.played, pause);
    }
}

TEST_F(Vst2Effect, ARenderingThatBeginsWithANoteHasNothingOfWhatWasPlayedBefore)
{
    testEffect->latency = 32;
    Dispatch(effMainsChanged, 0, 1);
    std::array<float, 64> ones{}, sound{};
    ones.fill(1);
    std::array inputs{ones.data(), ones.data()}, outputs{sound.data(), sound.data()};
    effect->processReplacing(effect, inputs.data(), outputs.data(), static_cast<int>(sound.size()));
    Dispatch(effMainsChanged, 0, 0);
    hostLevel = kVstProcessLevelOffline;
    Dispatch(effMainsChanged, 0, 1);
    PressKey();
    effect->processReplacing(effect, inputs.data(), outputs.data(), static_cast<int>(sound.size()));
    EXPECT_EQ(std::ranges::count(sound, 0.0f), 32);
}

TEST_F(Vst2Effect, SwitchedOffAndOnItHasForgottenWhatWasPlayed)
{
    struct Late : TestEffect
    {
        Late() : TestEffect(32) {}
    };
    Make<Late>({});
    std::array<float, 64> ones{}, sound{};
    ones.fill(1);
    std::array inputs{ones.data(), ones.data()}, outputs{sound.data(), sound.data()};
    for (int round = 0; round < 2; ++round)
    {
        effect->processReplacing(effect, inputs.data(), outputs.data(), static_cast<int>(sound.size()));
        EXPECT_EQ(std::ranges::count(sound, 0.0f), 32) << round;
        Dispatch(effMainsChanged, 0, 0);
        Dispatch(effMainsChanged, 0, 1);
    }
}

TEST_F(Vst2Effect, NamesAreInTheEncodingOfTheHostsLocale)
{
    struct Drum : TestEffect
    {
        ZyParameterBool& big = AddParameter<ZyParameterBool>(ZyParameterInfo{.name = "Größe 日", .endsGroup = true});
    };
    AEffect* const drum =
        ZyAudioPluginVSTAdapter::Create(AnswerAsHost,
                                        std::make_shared<ZyTarvelonAudioEffectPlugin>(
                                            "Test", std::make_unique<Drum>(), ZyTarvelonAudioEffectPlugin::Options{}),
                                        {"Test", "ZyQr"});
    const std::string before = std::setlocale(LC_CTYPE, nullptr);
    for (const auto& [locale, name] : {std::pair{"C.UTF-8", "Größe 日"}, {"C", "Gro?e ?"}})
    {
        ASSERT_TRUE(std::setlocale(LC_CTYPE, locale));
        char text[64];
        drum->dispatcher(drum, effGetParamName, 3, 0, text, 0);
        EXPECT_STREQ(text, name);
    }
    std::setlocale(LC_CTYPE, before.c_str());
    drum->dispatcher(drum, effClose, 0, 0, nullptr, 0);
}

namespace
{
/// A track as Ardour plays it: inputs without a signal get silence, and it tells nothing but what it is asked.
struct Vst2Track : Vst2Effect
{
    using Sound = std::vector<std::vector<float>>;

    /// The sound of the channels that are connected, in blocks that are no multiple of anything.
    Sound Play(const Sound& channels)
    {
        const std::size_t length = channels[0].size();
        Sound inputs(static_cast<std::size_t>(effect->numInputs), std::vector<float>(length));
        Sound outputs(static_cast<std::size_t>(effect->numOutputs), std::vector<float>(length, 9));
        std::size_t next = 0;
        for (std::size_t pin = 0; pin < inputs.size(); ++pin)
            if (pin >= connectedInputs.size() || connectedInputs[pin])
                inputs[pin] = channels.at(next++);
        for (std::size_t start = 0; start < length; start += 100)
        {
            std::vector<float*> from, to;
            for (auto& input : inputs)
                from.push_back(input.data() + start);
            for (auto& output : outputs)
                to.push_back(output.data() + start);
            effect->processReplacing(effect, from.data(), to.data(),
                                     static_cast<int>(std::min<std::size_t>(100, length - start)));
        }
        return outputs;
    }
};
} // namespace

TEST_F(Vst2Track, AMonoTrackIsOneChannelInEveryModeAndHeardOnBothSides)
{
    const std::vector<float> sound = MakeNoise(1000);
    std::vector<float> half(sound);
    for (float& sample : half)
        sample /= 2;
    for (int mode = 0; mode < 7; ++mode)
    {
        connectedInputs = {false, false}; // While the project loads.
        TestEffect& made = Make({});
        made.gain.SetValue(0.5);
        made.remembers = true;
        plugin->SetChannelMode(ZyChannelMode{mode});
        Dispatch(effMainsChanged, 0, 1);
        connectedInputs = {true, false};
        hostLevel = kVstProcessLevelOffline; // So that it is so from the first sample on.
        EXPECT_THAT(Play({sound}), ElementsAre(half, half)) << mode;
        EXPECT_THAT(made.heard, ElementsAre(sound)) << mode;
    }
}

TEST_F(Vst2Track, ASurroundPluginTreatsAsManyChannelsAsTheTrackHas)
{
    for (const std::size_t width : {1, 2, 6, 8})
    {
        connectedInputs.assign(8, false);
        TestEffect& made = Make({.surround = true});
        made.remembers = true;
        plugin->SetChannelMode(ZyChannelMode::Surround);
        std::fill_n(connectedInputs.begin(), width, true);
        hostLevel = kVstProcessLevelOffline;
        Sound sound;
        for (std::size_t channel = 0; channel < width; ++channel)
            sound.push_back(MakeNoise(300, static_cast<unsigned>(channel + 1)));
        Sound expected = sound;
        if (width == 1)
            expected.push_back(sound[0]);
        expected.resize(8, std::vector<float>(300));
        EXPECT_EQ(Play(sound), expected) << width;
        EXPECT_EQ(made.heard, sound) << width;
    }
}

/// The host says nothing: the next block simply has another width.
TEST_F(Vst2Track, ATrackMayBecomeStereoAndMonoAgainWhileItPlays)
{
    for (const int latency : {0, 64, 700})
    {
        connectedInputs = {true, false};
        Make({});
        testEffect->latency = latency;
        Dispatch(effMainsChanged, 0, 1);
        Sound expected(2, std::vector<float>(static_cast<std::size_t>(latency))), heard(2);
        unsigned seed = 0;
        const auto play = [&](bool isStereo) {
            connectedInputs = {true, isStereo};
            Sound channels;
            for (int channel = 0; channel <= isStereo; ++channel)
                channels.push_back(MakeNoise(1000, ++seed));
            const Sound output = Play(channels);
            for (const std::size_t side : {0, 1})
            {
                const std::vector<float>& channel = channels[isStereo ? side : 0];
                expected[side].insert(expected[side].end(), channel.begin(), channel.end());
                heard[side].insert(heard[side].end(), output[side].begin(), output[side].end());
            }
        };
        play(false);
        for (const bool isStereo : {true, false, true, false})
        {
            const void* const former = testEffect->newest;
            ASSERT_TRUE(ComesTrue([&] {
                play(isStereo);
                return testEffect->newest != former;
            })) << "a worker makes a processor for as many channels";
        }
        play(false);
        for (const std::size_t side : {0, 1})
        {
            expected[side].resize(heard[side].size());
            EXPECT_TRUE(heard[side] == expected[side]) << latency << ", " << side;
        }
    }
}

TEST_F(Vst2Track, AnEffectGoesOnWhereTheHostTellsTheWidthThatItHasArranged)
{
    connectedInputs = {false, false}; // While the project loads.
    VstSpeakerArrangement mono{kSpeakerArrMono, 1};
    Dispatch(effSetSpeakerArrangement, 0, reinterpret_cast<std::intptr_t>(&mono), &mono);
    Dispatch(effMainsChanged, 0, 1);
    hostLevel = kVstProcessLevelOffline; // A new processor would come at once.
    const void* const processor = testEffect->newest;
    connectedInputs = {true, false};
    Play({MakeNoise(300)});
    EXPECT_EQ(testEffect->newest, processor);
}

TEST_F(Vst2Track, ASideChainIsHeardWholeWhateverTheWidthOfItsTrack)
{
    const std::vector<float> sound = MakeNoise(300), side = MakeNoise(300, 2), other = MakeNoise(300, 3), silence(300);
    std::vector<float> mean;
    std::ranges::transform(side, other, std::back_inserter(mean), [](float a, float b) { return (a + b) / 2; });
    const struct
    {
        std::vector<bool> connected;
        Sound inputs, outputs;
    } cases[] = {
        {{true, true, true, false}, {sound, sound, side}, {side, side}},
        {{true, true, true, true}, {sound, sound, side, other}, {side, other}},
        {{true, true, false, false}, {sound, sound}, {silence, silence}},
        {{true, false, true, false}, {sound, side}, {side, side}},
        {{true, false, true, true}, {sound, side, other}, {mean, mean}},
        {{true, false, false, false}, {sound}, {silence, silence}},
    };
    for (const auto& [connected, inputs, outputs] : cases)
    {
        connectedInputs = connected;
        Make<SideChainEffect<TestEffect>>({});
        hostLevel = kVstProcessLevelOffline;
        EXPECT_EQ(Play(inputs), outputs) << testing::PrintToString(connected);
    }
}
