/*
 * Plays constant sounds through the side-chain effect in both plug-in formats and compares what
 * leaves with exact values. Each combination of format, track width and connection gets a new
 * plug-in, which is set up, started, given one block and stopped. The buffers outlive the
 * plug-in's use of them, so the side-chain may be connected by pointer before it is filled.
 */
#include "host/ZyHostedPlugin.h"
#include "support/TemporarySettings.h"

#include <array>
#include <gmock/gmock.h>

using testing::Each;

TEST(SideChain, IsHeardOnMonoAndStereoTracksAndSilentWhereNothingIsConnected)
{
    const TemporarySettings home;
    const ZyPluginLibrary library(ZY_SIDE_CHAIN_EFFECT);
    for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
        for (const int channelCount : {1, 2})
            for (const bool isConnected : {false, true})
            {
                const auto plugin = make(library);
                std::array<float, 64> left{}, right{}, sideLeft{}, sideRight{};
                ASSERT_TRUE(plugin->SetChannelCounts(channelCount, channelCount));
                if (isConnected)
                    plugin->ConnectSideChain({sideLeft.data(), sideRight.data()});
                plugin->Start(48000, 64);
                left.fill(0.5f);
                right.fill(0.5f);
                sideLeft.fill(0.25f);
                sideRight.fill(-0.125f);
                const std::array tracks{left.data(), right.data()};
                const auto channels = std::span(tracks).first(static_cast<std::size_t>(channelCount));
                plugin->Process(channels, channels, 64);
                // On mono the two sides are averaged: (0.25 - 0.125) / 2 = 0.0625.
                const float heard = channelCount == 1 ? 0.0625f : 0.25f; // A mono track hears both sides.
                EXPECT_THAT(left, Each(isConnected ? heard : 0.0f));
                // A mono track is given only the left buffer, so the right one must still hold its
                // 0.5.
                EXPECT_THAT(right, Each(channelCount == 1 ? 0.5f : isConnected ? -0.125f : 0.0f));
                plugin->Stop();
            }
}
