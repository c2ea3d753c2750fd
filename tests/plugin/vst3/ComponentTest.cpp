#include "host/ZyVst3HostObjects.h"
#include "parameters/ZyParameterADSR.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "support/ComesTrue.h"
#include "support/SideChainEffect.h"
#include "support/TestEffect.h"
#include "support/VersionedEffect.h"

#include <gmock/gmock.h>

#include <future>

using namespace Steinberg;
using namespace Steinberg::Vst;
using testing::ElementsAre;
using Handler = ZyVst3HostHandler;

namespace
{
constexpr ParamID bypass = ZyAudioPluginVST3Adapter::bypassID;
constexpr ParamID firstController = ZyAudioPluginVST3Adapter::firstControllerID;

/// An initialised component around the test effect, with all that a host has for it.
class Vst3Component : public testing::Test
{
protected:
    Vst3Component() { Make({}); }
    ~Vst3Component() override
    {
        component->terminate();
        component = nullptr;
        EXPECT_EQ(handler.GetReferencesHeld(), 0);
    }

    template <typename Effect = TestEffect>
    Effect& Make(const ZyTarvelonAudioEffectPlugin::Options& options)
    {
        component = nullptr;
        auto ownedEffect = std::make_unique<Effect>();
        Effect& made = *ownedEffect;
        effect = &made;
        auto ownedPlugin = std::make_unique<ZyTarvelonAudioEffectPlugin>("Test", std::move(ownedEffect), options);
        plugin = ownedPlugin.get();
        component = owned(new ZyAudioPluginVST3Adapter(std::move(ownedPlugin)));
        component->initialize(&application);
        component->setComponentHandler(&handler);
        return made;
    }

    ParamID FindParameter(const ZyString& title)
    {
        ParameterInfo info{};
        for (int32 i = 0; component->getParameterInfo(i, info) == kResultOk; ++i)
            if (title == info.title)
                return info.id;
        ADD_FAILURE() << "no parameter " << title.ToUTF8();
        return kNoParamId;
    }

    /// A block without buses, as hosts send it to deliver parameters.
    tresult Flush(ParamID id, double value, int32 samples = 0)
    {
        ZyVst3HostParameterChanges changes;
        changes.Add(id, value);
        ProcessData data;
        data.numSamples = samples;
        data.inputParameterChanges = &changes;
        return component->process(data);
    }

    ZyVst3HostApplication application;
    ZyVst3HostHandler handler;
    TestEffect* effect = nullptr;
    ZyTarvelonAudioEffectPlugin* plugin = nullptr;
    IPtr<ZyAudioPluginVST3Adapter> component;
};

struct StereoBlock
{
    static constexpr int samples = 64;

    StereoBlock()
    {
        data.numSamples = samples;
        data.numInputs = data.numOutputs = 1;
        data.inputs = &input;
        data.outputs = &output;
        input.numChannels = output.numChannels = 2;
        input.channelBuffers32 = inputs.data();
        output.channelBuffers32 = outputs.data();
    }

    std::vector<float> left = std::vector<float>(samples, 0.25f), right = std::vector<float>(samples);
    std::vector<float> leftOut = std::vector<float>(samples, 9.0f), rightOut = std::vector<float>(samples, 9.0f);
    std::array<float*, 2> inputs{left.data(), right.data()}, outputs{leftOut.data(), rightOut.data()};
    AudioBusBuffers input, output;
    ProcessData data;
};
} // namespace

TEST_F(Vst3Component, CountsReferencesOverAllInterfaces)
{
    for (const FUID* const id : {&IComponent::iid, &IAudioProcessor::iid, &IEditController::iid, &IMidiMapping::iid,
                                 &IConnectionPoint::iid, &IProcessContextRequirements::iid, &FUnknown::iid})
    {
        void* object = nullptr;
        ASSERT_EQ(component->queryInterface(*id, &object), kResultOk);
        EXPECT_EQ(static_cast<FUnknown*>(object)->release(), 1u);
    }
    void* object = this;
    EXPECT_EQ(component->queryInterface(IBStream::iid, &object), kNoInterface);
    EXPECT_EQ(object, nullptr);
}

TEST_F(Vst3Component, LivesAgainAfterTerminate)
{
    const int32 parameters = component->getParameterCount();
    EXPECT_EQ(component->initialize(&application), kResultOk); // Through the controller, as hosts do.
    EXPECT_EQ(component->getParameterCount(), parameters);
    EXPECT_EQ(component->terminate(), kResultOk);
    EXPECT_EQ(component->terminate(), kResultOk);
    EXPECT_EQ(component->getBusCount(kAudio, kInput), 0);
    EXPECT_EQ(component->initialize(nullptr), kResultOk);
    EXPECT_EQ(component->getParameterCount(), parameters);
    EXPECT_EQ(component->getBusCount(kAudio, kInput), 1);
}

TEST_F(Vst3Component, ListsItsParametersThenBypassThenControllers)
{
    const int32 own = plugin->GetParameterCount();
    ASSERT_EQ(component->getParameterCount(), own + 131);
    ParameterInfo info{};
    component->getParameterInfo(own, info);
    EXPECT_EQ(info.id, bypass);
    EXPECT_EQ(info.stepCount, 1);
    EXPECT_EQ(info.flags, ParameterInfo::kCanAutomate | ParameterInfo::kIsBypass);
    component->getParameterInfo(own + 130, info);
    EXPECT_EQ(info.id, firstController + 129);
    EXPECT_EQ(info.flags, 0);
    EXPECT_EQ(ZyString(info.title), "Controller 130");
    EXPECT_EQ(component->getParameterInfo(own + 131, info), kInvalidArgument);
}

TEST_F(Vst3Component, ALaterVersionKeepsThePlacesOfTheList)
{
    struct Listed
    {
        ParamID id;
        ZyString title;
        bool operator==(const Listed&) const = default;
    };
    const auto list = [](int version) {
        const auto listed = owned(new ZyAudioPluginVST3Adapter(std::make_shared<ZyTarvelonAudioEffectPlugin>(
            "Test", std::make_unique<VersionedEffect>(version), ZyTarvelonAudioEffectPlugin::Options{})));
        listed->initialize(nullptr);
        std::vector<Listed> all;
        ParameterInfo info{};
        for (int32 place = 0; listed->getParameterInfo(place, info) == kResultOk; ++place)
            all.push_back({info.id, info.title});
        return all;
    };
    std::vector<Listed> before = list(1);
    const ParamID added = before.size() - 131;
    before.push_back({added, "Air - Level"});
    EXPECT_EQ(list(2), before);
}

TEST_F(Vst3Component, ArrangementIsTrueOnlyWhenItIsThenReported)
{
    struct Case
    {
        SpeakerArrangement input, output;
        bool accepted;
        SpeakerArrangement inputThen, outputThen;
    };
    using namespace SpeakerArr;
    for (const Case& each : {Case{kMono, kStereo, true, kMono, kStereo}, Case{k51, kStereo, false, kStereo, kStereo},
                             Case{kStereo, kStereo, true, kStereo, kStereo}, Case{k51, k51, false, kStereo, kStereo},
                             Case{kMono, kMono, true, kMono, kMono}})
    {
        SpeakerArrangement input = each.input, output = each.output;
        EXPECT_EQ(component->setBusArrangements(&input, 1, &output, 1) == kResultTrue, each.accepted);
        component->getBusArrangement(kInput, 0, input);
        component->getBusArrangement(kOutput, 0, output);
        EXPECT_EQ(input, each.inputThen);
        EXPECT_EQ(output, each.outputThen);
        BusInfo info{};
        component->getBusInfo(kAudio, kInput, 0, info);
        EXPECT_EQ(info.channelCount, getChannelCount(input));
    }
}

/// Ardour also has a second channel for a mono side-chain, and it is silent.
TEST_F(Vst3Component, ASideChainMayHaveAnotherWidthThanItsTrack)
{
    for (SpeakerArrangement track : {SpeakerArr::kMono, SpeakerArr::kStereo})
        for (const SpeakerArrangement side : {SpeakerArr::kMono, SpeakerArr::kStereo})
        {
            component->terminate();
            Make<SideChainEffect<TestEffect>>({});
            SpeakerArrangement inputs[]{track, side}, reported = 0;
            EXPECT_EQ(component->setBusArrangements(inputs, 2, &track, 1), kResultTrue);
            component->getBusArrangement(kInput, 1, reported);
            EXPECT_EQ(reported, side);
            component->setActive(true);
            StereoBlock block;
            AudioBusBuffers buses[]{block.input, block.input};
            block.data.inputs = buses;
            block.data.numInputs = 2;
            component->process(block.data);
            const bool isWider = SpeakerArr::getChannelCount(side) > SpeakerArr::getChannelCount(track);
            EXPECT_THAT(block.leftOut, testing::Each(isWider ? 0.125f : 0.25f));
            if (track != SpeakerArr::kMono)
            {
                EXPECT_EQ(block.rightOut, side == SpeakerArr::kMono ? block.left : block.right);
            }
        }
}

TEST_F(Vst3Component, EachSideChainHasABus)
{
    struct Effect : TestEffect
    {
        int GetInputGroupCount() const override { return 3; }
    };
    component->terminate();
    Make<Effect>({});
    ASSERT_EQ(component->getBusCount(kAudio, kInput), 3);
    BusInfo info{};
    component->getBusInfo(kAudio, kInput, 2, info);
    EXPECT_EQ(ZyString(info.name), "Sidechain 2");
}

TEST_F(Vst3Component, ALongNameEndsBetweenTwoCharacters)
{
    static const std::u16string beginning(117, u'a');
    struct Effect : TestEffect
    {
        Effect() { AddParameter<ZyParameterFloat>(ZyParameterInfo{.name = beginning + u"🎹 and more"}, ZyFloatRange{}); }
    };
    component->terminate();
    Make<Effect>({});
    EXPECT_NE(FindParameter("Voices - " + ZyString(beginning)), kNoParamId);
}

TEST_F(Vst3Component, StereoPlaysAgainAfterARefusedArrangement)
{
    SpeakerArrangement mono = SpeakerArr::kMono, surround = SpeakerArr::k51, stereo = SpeakerArr::kStereo;
    component->setBusArrangements(&mono, 1, &mono, 1);
    component->setBusArrangements(&surround, 1, &surround, 1);
    component->setBusArrangements(&stereo, 1, &stereo, 1);
    component->setActive(true);
    StereoBlock block;
    std::ranges::fill(block.right, -0.5f);
    component->process(block.data);
    EXPECT_EQ(block.leftOut, block.left);
    EXPECT_EQ(block.rightOut, block.right);
}

TEST_F(Vst3Component, EveryWidthUpToSurroundPasses)
{
    component->terminate();
    Make({.surround = true});
    for (SpeakerArrangement arrangement :
         {SpeakerArr::kMono, SpeakerArr::kStereo, SpeakerArr::k51, SpeakerArr::k71Music})
    {
        SpeakerArrangement output = arrangement;
        ASSERT_EQ(component->setBusArrangements(&arrangement, 1, &output, 1), kResultTrue);
        component->setActive(true);
        const auto count = static_cast<std::size_t>(SpeakerArr::getChannelCount(arrangement));
        std::vector<std::vector<float>> channels(count * 2, std::vector<float>(StereoBlock::samples, 9));
        std::vector<float*> pointers;
        for (std::size_t channel = 0; channel < count * 2; ++channel)
        {
            if (channel < count)
                std::ranges::fill(channels[channel], 0.1f * static_cast<float>(channel + 1));
            pointers.push_back(channels[channel].data());
        }
        StereoBlock block;
        block.input.numChannels = block.output.numChannels = static_cast<int32>(count);
        block.input.channelBuffers32 = pointers.data();
        block.output.channelBuffers32 = pointers.data() + count;
        component->process(block.data);
        for (std::size_t channel = 0; channel < count; ++channel)
            EXPECT_EQ(channels[count + channel], channels[channel]) << count << " channels, number " << channel;
    }
}

TEST_F(Vst3Component, TakesTheLastPointOfEachParameterAlsoWithoutSamples)
{
    const ParamID gain = FindParameter("Gain");
    component->setActive(true);
    ZyVst3HostParameterChanges changes;
    changes.Add(gain, 0.1, 0);
    changes.Add(gain, 0.75, 50);
    changes.Add(bypass, 1, 0);
    ProcessData data;
    data.inputParameterChanges = &changes;
    EXPECT_EQ(component->process(data), kResultOk);
    EXPECT_DOUBLE_EQ(component->getParamNormalized(gain), 0.75);
    EXPECT_EQ(component->getParamNormalized(bypass), 1);
    EXPECT_EQ(Flush(bypass, 0.5, 32), kResultOk); // Samples, but no buses.
    EXPECT_EQ(component->getParamNormalized(bypass), 0);
}

TEST_F(Vst3Component, ShowsWhatTheHostSetUntilABlockBringsAValue)
{
    const ParamID gain = FindParameter("Gain");
    const double before = plugin->GetParameter(static_cast<int>(gain));
    EXPECT_EQ(component->setParamNormalized(gain, 0.9), kResultOk);
    EXPECT_EQ(component->getParamNormalized(gain), 0.9);
    EXPECT_EQ(plugin->GetParameter(static_cast<int>(gain)), before);
    Flush(gain, 0.2);
    EXPECT_DOUBLE_EQ(component->getParamNormalized(gain), 0.2);
    EXPECT_EQ(component->setParamNormalized(5000, 0.9), kResultFalse);
}

/// While the engine stands, the plug-in gets the host's value later.
TEST_F(Vst3Component, HostAndPluginAgreeOnAValueThatBothHaveJustSet)
{
    const auto edit = [&](double value) { plugin->SendChanges([&] { plugin->SetParameter(0, value); }); };
    const auto undo = [&] { component->setParamNormalized(0, 0.75); };
    const auto save = [&] {
        ZyVst3HostStream stream;
        component->getState(&stream);
    };
    const std::vector<std::function<void()>> orders[] = {
        {[&] { edit(0.25); }, undo},
        {[&] { edit(0.25); }, undo, save},
        {undo, [&] { edit(0.25); }},
        {undo, [&] { edit(0.25); }, [&] { edit(0.5); }},
        {undo, [&] { edit(0.25); }, [&] { edit(0.5); }, save},
    };
    for (const auto& order : orders)
    {
        Flush(0, 0.5);
        for (const auto& step : order)
            step();
        for (int call = 0; call < 50; ++call)
            component->FollowHost();
        const std::vector<Handler::Record> calls = handler.TakeCalls();
        const auto told = std::ranges::find(calls, Handler::Call::Perform, &Handler::Record::call);
        ASSERT_NE(told, calls.end());
        EXPECT_EQ(component->getParamNormalized(0), told->value) << &order - orders;
        EXPECT_EQ(plugin->GetParameter(0), told->value) << &order - orders;
    }
}

/// Hosts bring each edit back with a later block, and some play a curve meanwhile.
TEST_F(Vst3Component, AHeldParameterFollowsTheHostOnlyFromTheReleaseOn)
{
    const auto edit = [&](double value) {
        plugin->SetParameter(0, value);
        plugin->SendEdit(effect->gain);
    };
    plugin->BeginEdit(effect->gain);
    edit(0.25);
    edit(0.375);
    Flush(0, 0.25);
    EXPECT_EQ(plugin->GetParameter(0), 0.375);
    edit(0.5);
    plugin->EndEdit(effect->gain);
    EXPECT_EQ(plugin->GetParameter(0), 0.5);
    component->FollowHost();

    plugin->BeginEdit(effect->gain);
    Flush(0, 0.75);
    EXPECT_EQ(plugin->GetParameter(0), 0.5);
    plugin->EndEdit(effect->gain);
    EXPECT_EQ(plugin->GetParameter(0), 0.75);
    Flush(0, 0.25);
    EXPECT_EQ(plugin->GetParameter(0), 0.25);
}

/// A host that was told of a value brings it back with a later block, when the user may have gone on or let go.
TEST_F(Vst3Component, AnOlderEditThatComesBackLateCountsForNothing)
{
    const auto edit = [&](double value) {
        plugin->SetParameter(0, value);
        plugin->SendEdit(effect->gain);
    };
    for (const bool isHeard : {false, true}) // The newest edit, when the user lets go.
    {
        plugin->BeginEdit(effect->gain);
        edit(0.3);
        component->FollowHost();
        edit(0.6);
        if (isHeard)
            component->FollowHost();
        Flush(0, 0.3f);
        plugin->EndEdit(effect->gain);
        EXPECT_EQ(plugin->GetParameter(0), 0.6) << isHeard;
        Flush(0, 0.3f);
        EXPECT_EQ(plugin->GetParameter(0), 0.6) << isHeard;
        component->FollowHost();
        Flush(0, 0.6f);
        EXPECT_EQ(plugin->GetParameter(0), 0.6) << isHeard;
        Flush(0, 0.8);
        EXPECT_EQ(plugin->GetParameter(0), 0.8) << isHeard;
    }
    // Nobody holds anything while the wheel turns.
    edit(0.7);
    component->FollowHost();
    edit(0.9);
    Flush(0, 0.7f);
    EXPECT_EQ(plugin->GetParameter(0), 0.9);
}

/// A host may bring no edit back, but undo one soon. The editor may have been closed by then.
TEST_F(Vst3Component, AnOlderEditWithWhichTheHostStaysCounts)
{
    for (const double value : {0.3, 0.6})
    {
        plugin->SetParameter(0, value);
        plugin->SendEdit(effect->gain);
        component->FollowHost();
    }
    Flush(0, 0.3);
    EXPECT_TRUE(ComesTrue([&] { return plugin->GetParameter(0) == 0.3; }));
}

TEST_F(Vst3Component, WhatTheHostSetsAfterAPresetCountsAtOnceWhateverThePresetsHad)
{
    for (const double value : {0.25, 0.75})
    {
        ZyXMLItem preset;
        Flush(0, value);
        plugin->CopySettingsTo(preset);
        Flush(0, 0.5);
        plugin->ApplySettings(preset);
        component->FollowHost();
        std::this_thread::sleep_for(ZySharedValue::doubt); // A quicker host may only have brought the preset back.
    }
    Flush(0, 0.25);
    EXPECT_EQ(plugin->GetParameter(0), 0.25);
}

/// Its main thread comes by at any time, and it brings back what it is told then.
TEST_F(Vst3Component, EachExportGetsTheSameValuesAtTheSameTimes)
{
    ZyXMLItem presets[2];
    for (ZyXMLItem& preset : presets)
    {
        Flush(0, &preset == presets ? 0.25 : 0.75);
        plugin->CopySettingsTo(preset);
    }
    const auto render = [&](int blocksBetweenCalls) {
        Flush(0, 0.5);
        ProcessSetup setup{kOffline, kSample32, 64, 44100};
        component->setupProcessing(setup);
        handler.TakeCalls();
        std::vector<double> values;
        for (int block = 0; block < 40; ++block)
        {
            if (block % 10 == 0)
                plugin->ApplySettings(presets[block / 10 % 2]);
            if (block % 10 == 5)
                Flush(0, block < 20 ? 0.25 : 0.5);
            if (block % blocksBetweenCalls == 0)
                component->FollowHost();
            for (const Handler::Record& call : handler.TakeCalls())
                if (call.call == Handler::Call::Perform)
                    Flush(call.id, call.value);
            Flush(1, 0);
            values.push_back(plugin->GetParameter(0));
        }
        return values;
    };
    const std::vector<double> expected = render(1);
    EXPECT_EQ(expected[14], 0.75);
    EXPECT_EQ(expected[15], 0.25);
    for (const int blocks : {3, 7, 11, 100})
        EXPECT_EQ(render(blocks), expected) << blocks;
}

TEST_F(Vst3Component, HostAndPluginAgreeOnAHeldValueWhateverElseIsChosenMeanwhile)
{
    const std::function<void()> choices[] = {
        [&] { plugin->SetSlot(1); },
        [&] { plugin->SetChannelMode(ZyChannelMode::Left); },
        [&] { plugin->ResetProcessing(); },
    };
    for (const auto& choose : choices)
    {
        component->FollowHost();
        handler.TakeCalls();
        plugin->BeginEdit(effect->gain);
        double inHost = plugin->GetParameter(0) == 0.75 ? 0.25 : 0.75;
        Flush(0, inHost);
        choose();
        plugin->EndEdit(effect->gain);
        component->FollowHost();
        for (const Handler::Record& call : handler.TakeCalls())
            if (call.call == Handler::Call::Perform && call.id == 0)
                inHost = call.value;
        EXPECT_EQ(plugin->GetParameter(0), inHost) << &choose - choices;
    }
}

TEST_F(Vst3Component, AnEditThatComesBackRoundedChangesNothing)
{
    const ParamID gain = FindParameter("Gain");
    plugin->SetParameter(static_cast<int>(gain), 0.1);
    Flush(gain, 0.1f);
    EXPECT_EQ(plugin->GetParameter(static_cast<int>(gain)), 0.1);
    Flush(gain, 0.1001f);
    EXPECT_NEAR(plugin->GetParameter(static_cast<int>(gain)), 0.1001, 1e-6);
}

TEST_F(Vst3Component, MarksSilentOutputsAndOnlyThem)
{
    component->setActive(true);
    StereoBlock block;
    EXPECT_EQ(component->process(block.data), kResultOk);
    EXPECT_EQ(block.leftOut, block.left);
    EXPECT_EQ(block.output.silenceFlags, 2u);
}

TEST_F(Vst3Component, InactiveBusesMayHaveNullBuffers)
{
    component->setActive(true);
    StereoBlock block;
    float* none[2] = {};
    std::array<AudioBusBuffers, 2> inputs{block.input, {}};
    inputs[1].numChannels = 2;
    inputs[1].channelBuffers32 = none;
    block.data.inputs = inputs.data();
    block.data.numInputs = 2;
    EXPECT_EQ(component->process(block.data), kResultOk);
    EXPECT_EQ(block.leftOut, block.left);
    block.output.channelBuffers32 = none;
    EXPECT_EQ(component->process(block.data), kResultOk);
    inputs[0].channelBuffers32 = nullptr;
    block.output.channelBuffers32 = nullptr;
    EXPECT_EQ(component->process(block.data), kResultOk);
}

TEST_F(Vst3Component, RefusesDoublePrecision)
{
    EXPECT_EQ(component->canProcessSampleSize(kSample64), kResultFalse);
    ProcessSetup setup{kRealtime, kSample64, 64, 48000};
    EXPECT_EQ(component->setupProcessing(setup), kResultFalse);
}

TEST_F(Vst3Component, StateGoesThroughAStreamThatMovesThreeBytesAtATime)
{
    const ParamID gain = FindParameter("Gain");
    Flush(gain, 0.3);
    Flush(bypass, 1);
    ZyVst3HostStream stream({}, 3);
    ASSERT_EQ(component->getState(&stream), kResultOk);
    Flush(gain, 0.8);
    Flush(bypass, 0);
    stream.seek(0, IBStream::kIBSeekSet, nullptr);
    ASSERT_EQ(component->setState(&stream), kResultOk);
    EXPECT_NEAR(component->getParamNormalized(gain), 0.3, 1e-6);
    EXPECT_EQ(component->getParamNormalized(bypass), 1);
}

TEST_F(Vst3Component, StateStoredWithoutABlockHoldsEveryValueThatTheHostSet)
{
    std::map<ParamID, double> values{{bypass, 1}};
    for (int index = 0; index < plugin->GetParameterCount(); ++index)
        values[static_cast<ParamID>(index)] = plugin->GetParameter(index) < 0.5 ? 1 : 0;
    for (const auto& [id, value] : values)
        component->setParamNormalized(id, value);
    ZyVst3HostStream stream;
    ASSERT_EQ(component->getState(&stream), kResultOk);

    component->terminate();
    Make({});
    stream.seek(0, IBStream::kIBSeekSet, nullptr);
    ASSERT_EQ(component->setState(&stream), kResultOk);
    for (const auto& [id, value] : values)
        EXPECT_NEAR(component->getParamNormalized(id), value, 1e-6) << id;
}

/// Some save on a thread of their own, while the editor's timer brings the plug-in what an undo has set.
TEST_F(Vst3Component, StateStoredWhileValuesArriveHoldsAllOfThem)
{
    struct SlowEffect final : TestEffect
    {
        void ParameterChanged(const ZyParameter&) override
        {
            if (const auto call = std::exchange(onChange, nullptr))
                call();
        }
        std::function<void()> onChange;
    };
    SlowEffect& slow = Make<SlowEffect>({});
    component->setParamNormalized(0, 0.75);
    component->setParamNormalized(1, 1);
    ZyVst3HostStream first, second;
    std::future<tresult> saved;
    slow.onChange = [&] {
        saved = std::async(std::launch::async, [&] { return component->getState(&second); });
        saved.wait_for(std::chrono::milliseconds(50));
    };
    ASSERT_EQ(component->getState(&first), kResultOk);
    ASSERT_EQ(saved.get(), kResultOk);
    EXPECT_EQ(second.bytes, first.bytes);
}

TEST_F(Vst3Component, AValueThatALaterBlockOvertookIsNotStored)
{
    const ParamID gain = FindParameter("Gain");
    component->setParamNormalized(gain, 0.9);
    Flush(gain, 0.2);
    ZyVst3HostStream stream;
    ASSERT_EQ(component->getState(&stream), kResultOk);
    EXPECT_DOUBLE_EQ(plugin->GetParameter(static_cast<int>(gain)), 0.2);
}

TEST_F(Vst3Component, RefusesStateThatIsNotItsOwn)
{
    const ParamID gain = FindParameter("Gain");
    Flush(gain, 0.3);
    ZyVst3HostStream empty, foreign({1, 2, 3, 4, 5, 6, 7, 8});
    EXPECT_EQ(component->setState(&empty), kResultFalse);
    EXPECT_EQ(component->setState(&foreign), kResultFalse);
    EXPECT_EQ(component->setState(nullptr), kInvalidArgument);
    EXPECT_DOUBLE_EQ(component->getParamNormalized(gain), 0.3);
}

TEST_F(Vst3Component, EditsReachTheHostWholeOnItsOwnThread)
{
    handler.onCall = [&] { component->getParamNormalized(0); }; // A host may ask at once what the value is.
    std::thread([&] {
        plugin->SendChanges([&] {
            plugin->SetParameter(0, 0.75);
            plugin->SetParameter(1, 1);
        });
    }).join();
    EXPECT_TRUE(handler.TakeCalls().empty());
    component->getParamNormalized(0);
    EXPECT_THAT(handler.TakeCalls(),
                ElementsAre(Handler::Record{Handler::Call::Begin, 0, 0},
                            Handler::Record{Handler::Call::Perform, 0, 0.75}, Handler::Record{Handler::Call::End, 0, 0},
                            Handler::Record{Handler::Call::Begin, 1, 0}, Handler::Record{Handler::Call::Perform, 1, 1},
                            Handler::Record{Handler::Call::End, 1, 0}));
}

/// Each edit is a step of the host's undo, and may be recorded.
TEST_F(Vst3Component, SlotsAndPresetsTellOnlyOfWhatTheyChange)
{
    const ParamID gain = FindParameter("Gain");
    const double usual = component->getParamNormalized(gain);
    const auto expectEdit = [&](double value) {
        component->getParamNormalized(0);
        EXPECT_THAT(handler.TakeCalls(), ElementsAre(Handler::Record{Handler::Call::Begin, gain, 0},
                                                     Handler::Record{Handler::Call::Perform, gain, value},
                                                     Handler::Record{Handler::Call::End, gain, 0}));
        EXPECT_TRUE(handler.TakeDirty());
    };
    Flush(gain, 0.75);
    ZyXMLItem preset;
    plugin->CopySettingsTo(preset);
    plugin->SetSlot(1);
    expectEdit(usual);
    plugin->ApplySettings(preset);
    expectEdit(0.75);
}

TEST_F(Vst3Component, AHostThatLoadsAStateHearsOfThePresetThatComesRightAfter)
{
    struct SlowEffect final : TestEffect
    {
        std::function<void()> PrepareLoad(const ZyXMLItem&) override
        {
            if (const auto call = std::exchange(onLoad, nullptr))
                call();
            return [] {};
        }
        std::function<void()> onLoad;
    };
    SlowEffect& slow = Make<SlowEffect>({});
    ZyVst3HostStream state;
    Flush(0, 0.75);
    component->getState(&state);
    state.seek(0, IBStream::kIBSeekSet, nullptr);
    Flush(0, 0.25);
    ZyXMLItem preset;
    plugin->CopySettingsTo(preset);

    std::future<void> user;
    slow.onLoad = [&] {
        user = std::async(std::launch::async, [&] { plugin->ApplySettings(preset); });
        user.wait_for(std::chrono::milliseconds(50));
    };
    ASSERT_EQ(component->setState(&state), kResultOk);
    double known = component->getParamNormalized(0);
    user.get();
    component->getParamNormalized(0);
    for (const Handler::Record& each : handler.TakeCalls())
        if (each.call == Handler::Call::Perform && each.id == 0)
            known = each.value;
    EXPECT_EQ(known, 0.25);
}

TEST_F(Vst3Component, AHostThatKnowsOnlyEditsHearsOfOneWhenASettingHasChanged)
{
    constexpr ParamID bypass = ZyAudioPluginVST3Adapter::bypassID;
    handler.knowsOnlyEdits = true;
    effect->ReportEdit();
    component->getParamNormalized(0);
    EXPECT_THAT(handler.TakeCalls(), ElementsAre(Handler::Record{Handler::Call::Begin, bypass, 0},
                                                 Handler::Record{Handler::Call::Perform, bypass, 0},
                                                 Handler::Record{Handler::Call::End, bypass, 0}));
}

/// In Qtractor another one would be a step of the undo that changes nothing.
TEST_F(Vst3Component, AHostThatKnowsOnlyEditsHearsOfNoOtherWhereAPresetHasSome)
{
    handler.knowsOnlyEdits = true;
    Flush(0, 0.25);
    plugin->SetSlot(1);
    component->getParamNormalized(0);
    EXPECT_THAT(handler.TakeCalls(), ElementsAre(Handler::Record{Handler::Call::Begin, 0, 0},
                                                 Handler::Record{Handler::Call::Perform, 0, 0.5},
                                                 Handler::Record{Handler::Call::End, 0, 0}));
}

TEST_F(Vst3Component, AHostThatKnowsOnlyEditsReadsTheLoadedValuesWhileItLoadsThem)
{
    struct Synth : TestEffect
    {
        ZyParameterADSR& note = AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Note"});
    };
    component->terminate();
    Make<Synth>({});
    handler.knowsOnlyEdits = true;
    const auto getAll = [&] {
        std::vector<double> values;
        for (int id = 0; id < plugin->GetParameterCount(); ++id)
            values.push_back(component->getParamNormalized(static_cast<ParamID>(id)));
        return values;
    };
    const auto setAll = [&](double value) {
        for (int id = 0; id < plugin->GetParameterCount(); ++id)
            component->setParamNormalized(static_cast<ParamID>(id), value);
    };
    setAll(1);
    ZyVst3HostStream stream;
    ASSERT_EQ(component->getState(&stream), kResultOk);
    const std::vector<double> stored = getAll();
    setAll(0);
    stream.seek(0, IBStream::kIBSeekSet, nullptr);

    std::vector<double> read;
    handler.onCall = [&] { read = getAll(); };
    ASSERT_EQ(component->setState(&stream), kResultOk);
    EXPECT_THAT(handler.TakeCalls(), ElementsAre(Handler::Record{Handler::Call::Restart, kParamValuesChanged, 0}));
    EXPECT_THAT(read, testing::Pointwise(testing::DoubleNear(1e-6), stored));
}

TEST_F(Vst3Component, LoadedSettingsOutdateEditsThatStillWait)
{
    ZyVst3HostStream stream;
    ASSERT_EQ(component->getState(&stream), kResultOk);
    plugin->SendChanges([&] { plugin->SetParameter(0, 0.75); });
    stream.seek(0, IBStream::kIBSeekSet, nullptr);
    ASSERT_EQ(component->setState(&stream), kResultOk);
    EXPECT_TRUE(handler.TakeCalls().empty());

    const double stored = plugin->GetParameter(0);
    plugin->BeginEdit(effect->gain);
    Flush(0, 0.75);
    stream.seek(0, IBStream::kIBSeekSet, nullptr);
    ASSERT_EQ(component->setState(&stream), kResultOk);
    plugin->EndEdit(effect->gain);
    EXPECT_EQ(plugin->GetParameter(0), stored);
}

TEST_F(Vst3Component, ReportsANewLatencyUnlessTheHostIsAboutToAsk)
{
    effect->latency = 100;
    component->setActive(true);
    component->getParamNormalized(0);
    EXPECT_TRUE(handler.TakeCalls().empty());
    EXPECT_EQ(component->getLatencySamples(), 100u);
    effect->SetLatency(30); // As a preset does that a trigger chose: the host need not call for it.
    std::vector<Handler::Record> calls;
    while (calls.empty())
        calls = handler.TakeCalls();
    EXPECT_THAT(calls, ElementsAre(Handler::Record{Handler::Call::Restart, kLatencyChanged, 0}));
    EXPECT_EQ(component->getLatencySamples(), 30u);
}

TEST_F(Vst3Component, AHostThatSetsAnActivePluginUpAnewHearsOfItsLatency)
{
    effect->latency = 100;
    component->setActive(true);
    const auto expectReport = [&](int latency, const auto& setUp) {
        effect->latency = latency;
        setUp();
        EXPECT_TRUE(ComesTrue([&] { return !handler.TakeCalls().empty(); })) << latency;
        EXPECT_EQ(component->getLatencySamples(), static_cast<uint32>(latency));
    };
    ProcessSetup setup{kRealtime, kSample32, 64, 96000};
    expectReport(200, [&] { component->setupProcessing(setup); });
    SpeakerArrangement mono = SpeakerArr::kMono;
    expectReport(50, [&] { component->setBusArrangements(&mono, 1, &mono, 1); });
}

/// Ardour holds the lock that it needs for that, and would wait for itself.
TEST_F(Vst3Component, APresetsLatencyIsNotToldInsideTheCallThatLoadsIt)
{
    struct LateEffect final : TestEffect
    {
        std::function<void()> PrepareLoad(const ZyXMLItem&) override
        {
            return [this] { SetLatency(30); };
        }
    };
    Make<LateEffect>({});
    ZyVst3HostStream preset;
    ASSERT_EQ(component->getState(&preset), kResultOk);
    component->setActive(true);
    preset.seek(0, IBStream::kIBSeekSet, nullptr);
    handler.onCall = [loader = std::this_thread::get_id()] { EXPECT_NE(std::this_thread::get_id(), loader); };
    ASSERT_EQ(component->setState(&preset), kResultOk);
    component->getParamNormalized(0); // The host still has the lock.
    std::vector<Handler::Record> calls;
    EXPECT_TRUE(ComesTrue([&] {
        calls = handler.TakeCalls();
        return !calls.empty();
    }));
    EXPECT_THAT(calls, ElementsAre(Handler::Record{Handler::Call::Restart, kLatencyChanged, 0}));
}

TEST_F(Vst3Component, RequestsAreMetBeforeTheBlockWhileTheHostRendersOffline)
{
    for (const bool isToldWithEachBlock : {false, true})
    {
        ProcessSetup setup{isToldWithEachBlock ? kRealtime : kOffline, kSample32, 64, 48000};
        component->setupProcessing(setup);
        StereoBlock block;
        block.data.processMode = isToldWithEachBlock ? kOffline : kRealtime;
        for (const int latency : {64, 32, 16})
        {
            effect->SetLatency(latency);
            component->process(block.data);
            EXPECT_EQ(component->getLatencySamples(), static_cast<uint32>(latency));
        }
    }
}

/// The workers do what still waits, and the editor shows it, though no block comes.
TEST_F(Vst3Component, RenderingEndsWhenTheHostSwitchesOff)
{
    struct Synth : TestEffect
    {
        ZyParameterADSR& note = AddSpecialParameter<ZyParameterADSR>(ZyParameterADSR::Info{.name = "Note"});
    };
    component->terminate();
    ZyParameterADSR& note = Make<Synth>({}).note;
    ProcessSetup setup{kOffline, kSample32, 64, 48000};
    component->setupProcessing(setup);
    StereoBlock block;
    component->process(block.data);
    Flush(FindParameter("Note - Sustain"), 0.25);
    component->setActive(false);
    while (note.GetEdited().sustain != 0.25)
        note.UpdateEdited();
}

/// A host may take only the second way.
TEST_F(Vst3Component, SwitchedOffAndOnItHasForgottenWhatWasPlayed)
{
    struct Late : TestEffect
    {
        Late() : TestEffect(32) {}
    };
    component->terminate();
    Make<Late>({});
    component->setActive(true);
    StereoBlock block;
    const std::function<void(bool)> switches[] = {
        [&](bool isOn) { component->setActive(isOn); },
        [&](bool isOn) { component->setProcessing(isOn); },
    };
    for (const auto& switchAudio : switches)
    {
        component->process(block.data);
        switchAudio(false);
        switchAudio(true);
        component->process(block.data);
        EXPECT_EQ(std::ranges::count(block.leftOut, 0.0f), 32);
    }
}

TEST_F(Vst3Component, MapsTheControllersThatExist)
{
    ParamID id = 0;
    EXPECT_EQ(component->getMidiControllerAssignment(0, 15, 7, id), kResultOk);
    EXPECT_EQ(id, firstController + 7);
    EXPECT_NE(component->getMidiControllerAssignment(1, 0, 7, id), kResultOk);
    EXPECT_NE(component->getMidiControllerAssignment(0, -1, 7, id), kResultOk);
    EXPECT_NE(component->getMidiControllerAssignment(0, 0, 130, id), kResultOk);
}

/// Hosts bring the pedal as a parameter, beside the notes.
TEST_F(Vst3Component, APedalHoldsTheSameNotesHoweverLongTheBlocksAre)
{
    struct Player : ZyAudioPlugin
    {
        void ProcessNote(const ZyMIDINoteEvent& event) override
        {
            played.push_back({start + event.time.offset, event.on, event.sustain});
        }
        std::vector<std::array<int, 3>> played;
        int start = 0;
    };
    constexpr int length = 100;
    constexpr std::pair<int, bool> pedal[]{{0, true}, {50, false}, {60, true}, {90, false}};
    constexpr std::pair<int, bool> key[]{{10, true}, {20, false}, {55, true}, {70, false}};
    for (const int samples : {1, 25, length})
    {
        auto owner = std::make_unique<Player>();
        Player& player = *owner;
        const auto instance = owned(new ZyAudioPluginVST3Adapter(std::move(owner)));
        for (; player.start < length; player.start += samples)
        {
            const auto forEachInBlock = [&](const auto& moves, auto&& add) {
                for (const auto& [time, isDown] : moves)
                    if (time >= player.start && time < player.start + samples)
                        add(time - player.start, isDown);
            };
            ZyVst3HostParameterChanges changes;
            ZyVst3HostEvents notes;
            forEachInBlock(pedal, [&](int offset, bool isDown) { changes.Add(firstController + 64, isDown, offset); });
            forEachInBlock(key, [&](int offset, bool isDown) {
                Event note{};
                note.sampleOffset = offset;
                note.type = isDown ? Event::kNoteOnEvent : Event::kNoteOffEvent;
                note.noteOn.pitch = note.noteOff.pitch = 60;
                note.noteOn.channel = note.noteOff.channel = 2; // The pedal's is not told.
                notes.addEvent(note);
            });
            ProcessData data;
            data.inputParameterChanges = &changes;
            data.inputEvents = &notes;
            instance->process(data);
        }
        using Note = std::array<int, 3>;
        EXPECT_THAT(player.played, ElementsAre(Note{10, 1, 1}, Note{20, 0, 1}, Note{50, 0, 0}, Note{55, 1, 0},
                                               Note{70, 0, 1}, Note{90, 0, 0}))
            << samples;
    }
}

TEST_F(Vst3Component, TakesOnlyTheValidPartsOfTheTransport)
{
    ProcessContext context{};
    context.state = ProcessContext::kTempoValid | ProcessContext::kTimeSigValid | ProcessContext::kBarPositionValid |
                    ProcessContext::kPlaying;
    context.tempo = 90;
    context.timeSigNumerator = 6;
    context.timeSigDenominator = 8;
    context.barPositionMusic = 2.75;
    context.projectTimeMusic = 77;
    ProcessData data;
    data.processContext = &context;
    component->process(data);
    const ZyTransport& transport = plugin->GetTransport();
    EXPECT_EQ(transport.tempo, 90);
    EXPECT_EQ(transport.barStart, 2.75) << "as after a bar in sixteenths";
    EXPECT_EQ(transport.songPosition, 0);
    EXPECT_TRUE(transport.IsPlaying());
}

TEST_F(Vst3Component, KnowsTheSongsPositionInSamplesAndTheHostsCountWhileItStands)
{
    const struct
    {
        uint32 state;
        std::int64_t counted;
        std::optional<std::int64_t> known;
    } blocks[] = {
        {ProcessContext::kPlaying | ProcessContext::kContTimeValid, 77, 1000},
        {ProcessContext::kContTimeValid, 77, 77},
        {0, 77, std::nullopt},
        {ProcessContext::kPlaying, 77, 1000},
        {ProcessContext::kContTimeValid, 1000, std::nullopt}, // It only repeats where the song stands.
        {ProcessContext::kPlaying, 1000, 1000},
    };
    StereoBlock block;
    ProcessContext context{};
    context.projectTimeSamples = 1000;
    block.data.processContext = &context;
    for (const auto& [state, counted, known] : blocks)
    {
        context.continousTimeSamples = counted;
        context.state = state;
        component->process(block.data);
        EXPECT_EQ(plugin->GetTransport().samplePosition, known) << state;
    }
    block.data.processContext = nullptr;
    component->process(block.data);
    EXPECT_EQ(plugin->GetTransport().samplePosition, std::nullopt);
}

TEST_F(Vst3Component, KnowsTheBarAlsoWhereItsHostOnlyCountsThem)
{
    struct Block
    {
        int numerator;
        double position, told, start;
    };
    const std::pair<const char16_t*, std::vector<Block>> hosts[] = {
        {u"Ardour", {{12, 5.12, 4, 0}, {12, 6.5, 8, 6}, {12, 21, 16, 18}, {6, 7.25, 12, 6}, {8, 4, 8, 4}}},
        {u"Made of Ardour", {{12, 1, 4, 0}, {12, 5.12, 4, 0}}},
        {u"Another", {{12, 5.12, 4, 4}, {12, 21, 16, 16}}},
        {u"With a count-in", {{8, -1, 0, -4}, {12, 5.12, 4, 4}}},
        {u"Late after a jump", {{8, 1, 4, 0}, {8, 5, 4, 4}, {12, 9, 8, 8}}},
    };
    for (const auto& [name, blocks] : hosts)
    {
        component->terminate();
        ZyVst3HostApplication host(name);
        component->initialize(&host);
        for (const auto& [numerator, position, told, start] : blocks)
        {
            ProcessContext context{};
            context.state = ProcessContext::kTimeSigValid | ProcessContext::kBarPositionValid |
                            ProcessContext::kProjectTimeMusicValid | ProcessContext::kPlaying;
            context.timeSigNumerator = numerator;
            context.timeSigDenominator = 8;
            context.projectTimeMusic = position;
            context.barPositionMusic = told;
            ProcessData data;
            data.processContext = &context;
            component->process(data);
            EXPECT_EQ(plugin->GetTransport().barStart, start) << ZyString(name).ToUTF8() << " at " << position;
        }
    }
}

TEST_F(Vst3Component, NotesPlayedInAnswerToMIDIReachTheHost)
{
    struct Octaver : ZyAudioPlugin
    {
        void ProcessNote(const ZyMIDINoteEvent& event) override
        {
            GenerateNote(event.time.offset, event.channel, event.note + 12, event.velocity, event.on);
        }
    };
    const auto octaver = owned(new ZyAudioPluginVST3Adapter(std::make_unique<Octaver>()));
    Event note{};
    note.sampleOffset = 17;
    note.type = Event::kNoteOnEvent;
    note.noteOn = {2, 60, 0, 1, 0, -1};
    ZyVst3HostEvents played, answers;
    played.addEvent(note);
    StereoBlock block;
    block.data.inputEvents = &played;
    block.data.outputEvents = &answers;
    octaver->process(block.data);
    ASSERT_EQ(answers.events.size(), 1u);
    EXPECT_EQ(answers.events[0].sampleOffset, 17);
    EXPECT_EQ(answers.events[0].noteOn.pitch, 72);
}

TEST_F(Vst3Component, ANoteWithTheFirstBlockAfterAPauseIsPlayed)
{
    Event note{};
    note.type = Event::kNoteOnEvent;
    note.noteOn = {0, 60, 0, 1, 0, -1};
    ZyVst3HostEvents played;
    played.addEvent(note);
    StereoBlock block;
    block.data.inputEvents = &played;
    for (int pause = 1; pause <= 3; ++pause)
    {
        component->setActive(false);
        component->setActive(true);
        component->process(block.data);
        EXPECT_EQ(effect->notes.played, pause);
    }
}
