/*
 * Sends noise through the plug-in in both formats and checks that it leaves bit for bit, apart
 * from the one inversion and the spreading of mono to stereo. The fixture gives each test
 * temporary settings and the loaded library. Tests first write the surround setting with Activate,
 * then create and start plug-ins, and send single blocks through Play. Configure changes the mode
 * and bypass of a plug-in that is already running.
 */
#include "host/ZyHostedPlugin.h"
#include "io/ZyConfigurationFile.h"
#include "plugin/ZyChannelMode.h"
#include "support/Noise.h"
#include "support/TemporarySettings.h"

#include <array>
#include <cstring>
#include <gtest/gtest.h>
#include <limits>

namespace
{
using Channels = std::vector<std::vector<float>>;

constexpr int blockSize = 1000;

/// No two channels sound the same, and each has what no signal should have.
Channels MakeSound(int channelCount)
{
    Channels sound;
    for (int channel = 0; channel < channelCount; ++channel)
    {
        // The seed differs by channel, so swapped channels are noticed. The special values also
        // lie at different places: channel 0 has them at 0 to 2, channel 7 at 70 to 72.
        std::vector<float>& samples = sound.emplace_back(MakeNoise(blockSize, static_cast<unsigned>(channel + 1)));
        const auto place = static_cast<std::size_t>(channel * 10);
        samples[place] = std::numeric_limits<float>::quiet_NaN();
        samples[place + 1] = std::numeric_limits<float>::infinity();
        samples[place + 2] = std::numeric_limits<float>::denorm_min();
    }
    return sound;
}

// The pointers hold only as long as the channels are neither resized nor destroyed.
std::vector<float*> GetPointers(Channels& channels)
{
    std::vector<float*> pointers;
    for (auto& channel : channels)
        pointers.push_back(channel.data());
    return pointers;
}

/// What leaves when this comes in.
Channels Play(ZyHostedPlugin& plugin, Channels input, std::size_t outputCount, bool isInPlace)
{
    // The 9 shows up in the comparison if the plug-in leaves a channel unwritten.
    Channels output(outputCount, std::vector<float>(blockSize, 9));
    // In place, both pointer lists lead to the same samples and outputCount plays no part. The
    // input was passed by value, so the caller's sound survives.
    Channels& used = isInPlace ? input : output;
    plugin.Process(GetPointers(input), GetPointers(used), blockSize);
    // Since used is a reference, returning it without the move would copy all samples.
    return std::move(used);
}

bool HaveSameBits(const std::vector<float>& a, const std::vector<float>& b)
{
    // Comparing floats would fail on NaN, which is unequal to itself, and would take 0 and -0 for
    // the same. Bytes also show whether the denormal number was flushed to zero.
    return std::memcmp(a.data(), b.data(), blockSize * sizeof(float)) == 0;
}

void Configure(ZyHostedPlugin& plugin, ZyChannelMode mode, bool isBypassed)
{
    // A bool becomes "0" or "1" here, as to_string takes it for an int.
    const std::string state = "<settings ChannelMode=\"" + zyChannelModeNames.GetName(mode).ToUTF8() + "\" Bypass=\"" +
                              std::to_string(isBypassed) + "\"/>";
    plugin.SetState({reinterpret_cast<const std::uint8_t*>(state.data()), state.size()});
}

struct Surround : testing::Test, TemporarySettings
{
    static void Activate(bool isOn)
    {
        ZyConfigurationFile::ForAllPlugins().Change(
            [isOn](ZyXMLItem& configuration) { configuration.SetAttributeInt("Surround", isOn); });
    }
    static std::unique_ptr<ZyHostedPlugin> Start(std::unique_ptr<ZyHostedPlugin> plugin, int inputs, int outputs)
    {
        EXPECT_TRUE(plugin->SetChannelCounts(inputs, outputs));
        plugin->Start(48000, blockSize);
        return plugin;
    }

    // Base classes are built before members and destroyed after them, so the library is loaded and
    // unloaded while the temporary settings are in place.
    const ZyPluginLibrary library{ZY_BUNDLE};
};
} // namespace

/// One mode alone changes anything: it inverts the right channel.
TEST_F(Surround, EveryChannelLeavesAsItCameInEveryMode)
{
    Activate(true);
    for (const int count : {1, 2, 6, 8})
    {
        const Channels sound = MakeSound(count);
        const std::array plugins{Start(MakeVst2Plugin(library), count, count),
                                 Start(MakeVst3Plugin(library), count, count)};
        // The bits of the number choose the case: the lowest three the mode, then 8 for bypass, 16
        // for in place and 32 for VST 3. So 45 = 32 + 8 + 5 is mode 5, bypassed, with separate
        // buffers, in VST 3. One instance per format goes through all its 32 cases without a
        // restart.
        for (int number = 0; number < 64; ++number)
        {
            const ZyChannelMode mode{number % 8};
            const bool isBypassed = number & 8, isInPlace = number & 16, isVst3 = number & 32;
            SCOPED_TRACE(testing::Message() << count << " channels, mode " << number % 8 << ", bypassed " << isBypassed
                                            << ", in place " << isInPlace << ", VST 3 " << isVst3);
            ZyHostedPlugin& plugin = *plugins[isVst3];
            Configure(plugin, mode, isBypassed);
            Channels expected = sound;
            // A single channel has no right side to invert, and channels from the third on stay as
            // they are even in this mode.
            if (mode == ZyChannelMode::LeftRightNegative && !isBypassed && count > 1)
                std::ranges::transform(sound[1], expected[1].begin(), std::negate());
            const Channels result = Play(plugin, sound, sound.size(), isInPlace);
            for (std::size_t channel = 0; channel < sound.size(); ++channel)
                EXPECT_TRUE(HaveSameBits(result[channel], expected[channel])) << "number " << channel;
        }
    }
}

TEST_F(Surround, AMonoTrackFeedsBothChannelsOfAStereoOutput)
{
    const Channels sound{MakeNoise(blockSize)};
    for (const bool isActivated : {false, true})
        for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
        {
            Activate(isActivated);
            // This noise has no NaN put into it, so comparing by value will do. The setting is
            // written before the plug-in is made.
            EXPECT_EQ(Play(*Start(make(library), 1, 2), sound, 2, false), (Channels{sound[0], sound[0]}))
                << isActivated;
        }
}
