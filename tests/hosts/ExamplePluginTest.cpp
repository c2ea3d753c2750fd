/*
 * Runs the example plugin through both the VST2 and VST3 hosts, in mono and stereo, and checks the
 * samples it writes back over its own input at full gain.
 */
#include "host/ZyHostedPlugin.h"
#include "support/TemporarySettings.h"

#include <array>
#include <gmock/gmock.h>

using testing::Each;
using testing::FloatNear;

TEST(ExamplePlugin, MakesMonoAndStereoTracksLouderAndClipsThem)
{
    const TemporarySettings home;
    const ZyPluginLibrary library(ZY_EXAMPLE_PLUGIN);
    for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
        for (const int channelCount : {1, 2})
        {
            const auto plugin = make(library);
            EXPECT_TRUE(plugin->HasEditor());
            ASSERT_TRUE(plugin->SetChannelCounts(channelCount, channelCount));
            plugin->Start(48000, 64);
            ASSERT_EQ(plugin->GetParameterName(0), "Gain");
            plugin->SetParameter(0, 1);
            std::array<float, 64> left{}, right{};
            const std::array tracks{left.data(), right.data()};
            const auto channels = std::span(tracks).first(static_cast<std::size_t>(channelCount));
            // This block of zeros lets the glide end, as each sample checked below must have the
            // final gain.
            plugin->Process(channels, channels, 64); // The gain glides.
            // 0.1585 / 0.01 is about 15.85, or 24 dB; -0.5 would reach about -7.9, so it clips to
            // -1.
            for (const auto& [input, output] : {std::pair{0.01f, 0.1585f}, {-0.5f, -1.0f}})
            {
                left.fill(input);
                // In mono the right array isn't passed on, so it's prefilled with the expected
                // output and must stay unchanged.
                right.fill(channelCount == 2 ? input : output);
                plugin->Process(channels, channels, 64);
                EXPECT_THAT(left, Each(FloatNear(output, 1e-4f)));
                EXPECT_THAT(right, Each(FloatNear(output, 1e-4f)));
            }
            plugin->Stop();
        }
}
