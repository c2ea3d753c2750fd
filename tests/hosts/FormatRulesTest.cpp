#include "host/ZyVst3HostObjects.h"
#include "host/ZyVst3Module.h"

#include <array>
#include <atomic>
#include <gtest/gtest.h>
#include <set>
#include <thread>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace
{
/// The product as a strict VST 3 host meets it.
class FormatRules : public testing::Test
{
protected:
    FormatRules() { component->initialize(&application); }
    ~FormatRules() override { component->terminate(); }

    std::u16string GetText(ParamID id, double value)
    {
        String128 text{};
        EXPECT_EQ(controller->getParamStringByValue(id, value, text), kResultOk);
        return text;
    }

    std::vector<std::uint8_t> GetState()
    {
        ZyVst3HostStream stream;
        EXPECT_EQ(component->getState(&stream), kResultOk);
        return stream.bytes;
    }
    void SetState(const std::vector<std::uint8_t>& state)
    {
        ZyVst3HostStream stream(state);
        EXPECT_EQ(component->setState(&stream), kResultOk);
    }

    /// Plays a block that moves every parameter.
    void Play(double value)
    {
        std::array<std::array<float, 64>, 2> audio{};
        std::array channels{audio[0].data(), audio[1].data()};
        AudioBusBuffers bus;
        bus.numChannels = 2;
        bus.channelBuffers32 = channels.data();
        ZyVst3HostParameterChanges changes;
        for (int32 index = 0; index < controller->getParameterCount(); ++index)
        {
            ParameterInfo info{};
            controller->getParameterInfo(index, info);
            changes.Add(info.id, value);
        }
        ProcessData data;
        data.numSamples = 64;
        data.numInputs = data.numOutputs = 1;
        data.inputs = data.outputs = &bus;
        data.inputParameterChanges = &changes;
        EXPECT_EQ(processor->process(data), kResultOk);
    }

    ZyVst3HostApplication application;
    const ZyPluginLibrary library{ZY_BUNDLE};
    const ZyVst3Module module{library};
    const IPtr<IComponent> component = module.MakeComponent();
    const FUnknownPtr<IAudioProcessor> processor{component.get()};
    const FUnknownPtr<IEditController> controller{component.get()};
};
} // namespace

TEST_F(FormatRules, EveryParameterIsSound)
{
    std::set<ParamID> ids;
    for (int32 index = 0; index < controller->getParameterCount(); ++index)
    {
        ParameterInfo info{};
        ASSERT_EQ(controller->getParameterInfo(index, info), kResultOk);
        SCOPED_TRACE(index);
        EXPECT_TRUE(ids.insert(info.id).second);
        EXPECT_NE(info.title[0], 0);
        EXPECT_EQ(info.defaultNormalizedValue, controller->getParamNormalized(info.id));
        for (const double value : {0.0, 0.3, 1.0})
        {
            const std::u16string text = GetText(info.id, value);
            std::u16string withComma = text;
            std::ranges::replace(withComma, u'.', u',');
            for (std::u16string typed : {text, withComma, u' ' + text + u' '})
            {
                double parsed = -1;
                EXPECT_EQ(controller->getParamValueByString(info.id, typed.data(), parsed), kResultOk);
                EXPECT_EQ(GetText(info.id, parsed), text);
            }
        }
    }
    std::u16string nonsense = u"nonsense";
    double untouched = 0.3;
    EXPECT_EQ(controller->getParamValueByString(0, nonsense.data(), untouched), kResultFalse);
    EXPECT_EQ(untouched, 0.3);
}

TEST_F(FormatRules, OldSettingsComeBackToTheByte)
{
    component->setActive(true);
    Play(0.2);
    const auto state = GetState();
    Play(0.9);
    EXPECT_NE(GetState(), state);
    SetState(state);
    EXPECT_EQ(GetState(), state);
}

TEST_F(FormatRules, EverythingMayBeAskedWhileAudioRuns)
{
    const auto state = GetState();
    component->setActive(true);
    std::atomic<bool> isOver = false;
    std::jthread audio([&] {
        for (int block = 0; !isOver; ++block)
            Play(block % 10 / 10.0);
    });
    for (int round = 0; round < 20; ++round)
    {
        SetState(state);
        GetState();
        controller->setParamNormalized(3, 0.5);
        GetText(3, controller->getParamNormalized(3));
        processor->getLatencySamples();
        processor->getTailSamples();
        ProcessSetup setup{kRealtime, kSample32, 64, round % 2 ? 44100.0 : 96000.0};
        EXPECT_EQ(processor->setupProcessing(setup), kResultOk);
    }
    isOver = true;
}
