#include "host/ZyVst3HostObjects.h"
#include "host/ZyVst3Module.h"
#include "plugin/vst2/ZyVst2Interface.h"
#include "support/AllocationCounter.h"
#include "support/LockCounter.h"

#include <array>
#include <gtest/gtest.h>

using namespace Steinberg;
using namespace Steinberg::Vst;

namespace
{
template <typename Call>
int CountUnwantedCalls(Call&& call)
{
    const int before = allocationCount + lockCount;
    call();
    return allocationCount + lockCount - before;
}
} // namespace

TEST(AudioThread, NeitherAllocatesNorLocks)
{
    constexpr int samples = 700;
    std::array<std::array<float, samples>, 2> audio{};
    std::array channels{audio[0].data(), audio[1].data()};
    const ZyPluginLibrary library(ZY_BUNDLE);

    auto* const makeEffect = library.Find<Vst2::AEffect*(Vst2::DispatcherFunction)>("VSTPluginMain");
    Vst2::AEffect* const effect =
        makeEffect([](Vst2::AEffect*, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float) {
            return static_cast<std::intptr_t>(opcode == Vst2::audioMasterVersion ? Vst2::kVstVersion
                                              : opcode == Vst2::audioMasterGetCurrentProcessLevel
                                                  ? Vst2::kVstProcessLevelRealtime
                                                  : 0);
        });
    const int inVst2 = CountUnwantedCalls([&] {
        for (int block = 0; block < 100; ++block)
        {
            effect->setParameter(effect, block, 0.5f);
            effect->processReplacing(effect, channels.data(), channels.data(), samples);
        }
    });
    EXPECT_EQ(inVst2, 0);
    void* chunk = nullptr;
    EXPECT_GT(CountUnwantedCalls([&] { effect->dispatcher(effect, Vst2::effGetChunk, 0, 0, &chunk, 0); }), 0);
    effect->dispatcher(effect, Vst2::effClose, 0, 0, nullptr, 0);

    const ZyVst3Module module(library);
    const IPtr<IComponent> component = module.MakeComponent();
    component->initialize(nullptr);
    component->setActive(true);
    const FUnknownPtr<IAudioProcessor> processor(component.get());
    AudioBusBuffers bus;
    bus.numChannels = 2;
    bus.channelBuffers32 = channels.data();
    ZyVst3HostParameterChanges changes;
    for (int id = 0; id < 50; ++id)
        changes.Add(static_cast<ParamID>(id), 0.25);
    ProcessData data;
    data.numSamples = samples;
    data.numInputs = data.numOutputs = 1;
    data.inputs = data.outputs = &bus;
    data.inputParameterChanges = &changes;
    const int inVst3 = CountUnwantedCalls([&] {
        for (int block = 0; block < 100; ++block)
            processor->process(data);
    });
    EXPECT_EQ(inVst3, 0);
    component->terminate();
}
