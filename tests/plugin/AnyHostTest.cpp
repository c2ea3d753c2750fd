#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "support/AllocationCounter.h"
#include "support/TestEffect.h"

#include <gtest/gtest.h>

#include <random>
#include <thread>

namespace
{
constexpr int latency = 700;
constexpr int mostSamples = 100'000;

/// Never the same, so that a sample out of place shows.
float GetSample(std::int64_t time, int channel)
{
    return time < 0 ? 0 : static_cast<float>((time * 2 + channel) % 16'777'213);
}
/// Plays blocks of any length, with buffers of their own or in place.
void Play(ZyAudioPlugin& plugin)
{
    std::minstd_rand random(5);
    std::vector<float> inputs[] = {std::vector<float>(mostSamples), std::vector<float>(mostSamples)};
    std::vector<float> others[] = {std::vector<float>(mostSamples), std::vector<float>(mostSamples)};
    std::int64_t time = 0;
    for (int block = 0; block < 1500; ++block)
    {
        const int samples = static_cast<int>(random() % (block % 100 == 0 ? mostSamples + 1 : 1 << block % 12));
        auto& outputs = random() % 2 == 0 ? inputs : others;
        for (int channel = 0; channel < 2; ++channel)
            for (int i = 0; i < samples; ++i)
                inputs[channel][static_cast<std::size_t>(i)] = GetSample(time + i, channel);
        const float* const inputPointers[] = {inputs[0].data(), inputs[1].data()};
        float* const outputPointers[] = {outputs[0].data(), outputs[1].data()};
        plugin.ProcessAudio(inputPointers, outputPointers, samples);
        for (int channel = 0; channel < 2; ++channel)
            for (int i = 0; i < samples; ++i)
                ASSERT_EQ(outputPointers[channel][i], GetSample(time + i - latency, channel)) << block << ": " << i;
        time += samples;
    }
}
} // namespace

/// Other threads switch the bypass, ask for other processors, save and load all the while. Not one sample may be lost,
/// changed or out of place.
TEST(AnyHost, GetsEverySampleAtItsTime)
{
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<TestEffect>(latency, 300), {});
    std::atomic<bool> isPlaying = true;
    const auto meanwhile = [&](auto&& act) {
        return std::jthread([&isPlaying, act] {
            for (int round = 0; isPlaying; ++round)
                act(round);
        });
    };
    const auto bypassing = meanwhile([&](int round) { plugin.SetBypass(round % 3 == 0); });
    const auto restarting =
        meanwhile([&](int round) { round % 2 == 0 ? plugin.InitProcessing() : plugin.ResetProcessing(); });
    const auto saving = meanwhile([&](int) { EXPECT_TRUE(plugin.LoadState(plugin.StoreState())); });

    Play(plugin);
    isPlaying = false;
}

/// Not even in the first block, nor when others have changed everything, nor with more MIDI than there is room for.
TEST(AnyHost, GetsItsBlocksWithoutAllocations)
{
    ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<TestEffect>(latency), {});
    plugin.GetMIDIControllers().controllersEnabled = plugin.GetMIDIControllers().noteControllersEnabled = true;
    plugin.SetEditorOpen(true);
    std::vector<float> channel(mostSamples, 0.5f);
    float* const buffers[] = {channel.data(), channel.data()};
    for (int round = 0; round < 3; ++round)
    {
        const int before = allocationCount;
        for (int offset = 0; offset < 2000; ++offset)
            for (const std::uint8_t status : {0x90, 0xB0, 0xC0, 0xD0, 0xE0, 0x80})
                plugin.ProcessMIDIEvent(offset, std::to_array<std::uint8_t>({status, 64, 100}));
        plugin.SetParameter(0, round / 2.0);
        plugin.ProcessAudio(buffers, buffers, mostSamples, round != 1);
        EXPECT_EQ(allocationCount, before) << round;
        ASSERT_TRUE(plugin.LoadState(plugin.StoreState()));
    }
}
