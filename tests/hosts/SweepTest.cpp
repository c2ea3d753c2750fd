/*
 * Moves a parameter by pitch bend and judges from the sound when and how smoothly the movements
 * arrive. MakePlugin builds an effect whose output is the parameter's value, PlayBlocks cuts a
 * list of movements into blocks, and PlayInVst2 and PlayInVst3 hand these to the plug-in as a host
 * of that format would. The first two tests play a ramp that rises by 1 / length per sample, so a
 * sample times length tells which moment of the ramp is being heard. The last test plays a single
 * press and release.
 */
#include "host/ZyVst3HostObjects.h"
#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "plugin/vst2/ZyAudioPluginVSTAdapter.h"
#include "plugin/vst3/ZyAudioPluginVST3Adapter.h"
#include "support/TemporarySettings.h"
#include "support/ValuePlayer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numeric>

#include <pluginterfaces/vst/ivstmidicontrollers.h>

namespace
{
// A power of two, so that the block sizes in the tests, powers of two as well, divide it and the
// last block ends exactly at the end of the buffer.
constexpr int length = 1 << 16;

/// Where the pitch bend is moved, and to what.
using Movements = std::vector<std::pair<int, double>>;

/// An effect that plays the parameter that the pitch bend moves.
std::shared_ptr<ZyAudioPlugin> MakePlugin()
{
    // The first controller listens to the pitch bend and is bound to the parameter at index 0, so
    // no other route is needed to move it.
    auto plugin = std::make_shared<ZyTarvelonAudioEffectPlugin>("Test", std::make_unique<ValuePlayer>(true),
                                                                ZyTarvelonAudioEffectPlugin::Options{});
    ZyMIDIControllers& controllers = plugin->GetMIDIControllers();
    controllers.controllersEnabled = true;
    ZyController& controller = controllers.GetController(0);
    controller.enabled.SetValue(true);
    controller.controller = ZyController::pitchBend;
    controller.parameter.Bind(plugin->GetParameterList(), 0);
    return plugin;
}

/// Gives each block its movements, with their times in it.
template <typename PlayBlock>
std::vector<float> PlayBlocks(const Movements& movements, int samples, PlayBlock&& playBlock)
{
    std::vector<float> sound(length);
    // The iterator is kept from block to block, so each movement is handed out once. This needs
    // movements sorted by time.
    auto next = movements.begin();
    for (int start = 0; start < length; start += samples)
    {
        // Times become offsets in the block: with blocks of 512, a movement at 960 falls into the
        // one starting at 512, at offset 448.
        Movements inBlock;
        for (; next != movements.end() && next->first < start + samples; ++next)
            inBlock.emplace_back(next->first - start, next->second);
        // Both channels share one buffer, so the result holds a single sound.
        float* channels[]{sound.data() + start, sound.data() + start};
        playBlock(inBlock, channels);
    }
    return sound;
}

std::vector<float> PlayInVst3(double sampleRate, const Movements& movements, int samples)
{
    using namespace Steinberg::Vst;
    // A new component already counts one reference. owned takes that over without adding another,
    // so the component is freed at the end of the function.
    const auto component = Steinberg::owned(new ZyAudioPluginVST3Adapter(MakePlugin()));
    component->initialize(nullptr);
    // The setup must come before activation. The block size given here is the largest that process
    // will be called with.
    ProcessSetup setup{kOffline, kSample32, samples, sampleRate};
    component->setupProcessing(setup);
    component->setActive(true);
    const auto sound = PlayBlocks(movements, samples, [&](const Movements& inBlock, float** channels) {
        // Made anew for each block, so no movement of an earlier block is repeated.
        ZyVst3HostParameterChanges changes;
        for (const auto& [offset, value] : inBlock)
            changes.Add(ZyAudioPluginVST3Adapter::firstControllerID + kPitchBend, value, offset);
        AudioBusBuffers bus;
        bus.numChannels = 2;
        bus.channelBuffers32 = channels;
        ProcessData data;
        data.numSamples = samples;
        data.numOutputs = 1;
        data.outputs = &bus;
        data.inputParameterChanges = &changes;
        component->process(data);
    });
    component->terminate();
    return sound;
}

std::vector<float> PlayInVst2(double sampleRate, const Movements& movements, int samples)
{
    using namespace Vst2;
    // Captures nothing, so that it converts to the plain function pointer a VST 2 effect calls its
    // host through. Requests it doesn't know get 0.
    const auto answer = [](AEffect*, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float) {
        return opcode == audioMasterVersion                  ? static_cast<std::intptr_t>(kVstVersion)
               : opcode == audioMasterGetCurrentProcessLevel ? static_cast<std::intptr_t>(kVstProcessLevelOffline)
                                                             : 0;
    };
    AEffect* const effect = ZyAudioPluginVSTAdapter::Create(answer, MakePlugin(), {"Test", "ZyQr"});
    effect->dispatcher(effect, effSetSampleRate, 0, 0, nullptr, static_cast<float>(sampleRate));
    effect->dispatcher(effect, effMainsChanged, 0, 1, nullptr, 0);
    const auto sound = PlayBlocks(movements, samples, [&](const Movements& inBlock, float** channels) {
        for (const auto& [offset, value] : inBlock)
        {
            // Pitch bend has 14 bits, sent as two bytes of seven, the lower first. A value of 0.5
            // gives 8191.5, rounded to 8192, and thus the bytes 0 and 64.
            const int bend = static_cast<int>(std::lround(value * 16383));
            VstMidiEvent event{};
            event.event = {kVstMidiType, sizeof event, offset, 0};
            std::ranges::copy(std::array{0xE0, bend & 127, bend >> 7}, event.midiData);
            // Each movement travels in a list of its own, so a block may bring several lists
            // before it is processed. List and event lie on the stack and are gone after the call,
            // so the plug-in can't keep pointers to them.
            struct
            {
                VstEvents head{1, 0};
                void* event;
            } list{.event = &event};
            effect->dispatcher(effect, effProcessEvents, 0, 0, &list, 0);
        }
        effect->processReplacing(effect, nullptr, channels, samples);
    });
    // Closing destroys the effect, so it must not be used afterwards.
    effect->dispatcher(effect, effClose, 0, 0, nullptr, 0);
    return sound;
}

constexpr std::pair<const char*, decltype(&PlayInVst2)> formats[]{{"VST 2", PlayInVst2}, {"VST 3", PlayInVst3}};
} // namespace

TEST(Sweep, IsHeardAtItsTimeAndSmoothInBothFormats)
{
    const TemporarySettings home;
    constexpr int glideStep = 32;
    for (const double sampleRate : {44100, 192000})
        for (const int distance : {48, 384, 960, 4800})
        {
            Movements sweep;
            // The value at a time is that time divided by length, so the last movement stays below
            // 1.
            for (int time = 0; time < length; time += distance)
                sweep.emplace_back(time, static_cast<double>(time) / length);
            for (const int samples : {64, 512, 2048, 8192})
                for (const auto& [format, play] : formats)
                {
                    SCOPED_TRACE(testing::Message() << format << " at " << sampleRate << " Hz, a movement each "
                                                    << distance << " samples, in blocks of " << samples);
                    const auto sound = play(sampleRate, sweep, samples);
                    double latest = 0, sum = 0, widest = 0;
                    // Skips the first 8192 samples, the longest block tested, so that the start
                    // doesn't count. It also makes sure that there is a sample before this one.
                    for (int time = 8192; time < length; ++time)
                    {
                        // If sample 10000 holds 9600 / 65536, the sound is 400 samples late.
                        const double late = time - static_cast<double>(sound[time]) * length;
                        latest = std::max(latest, late);
                        sum += late;
                        widest = std::max(widest, static_cast<double>(sound[time] - sound[time - 1]) * length);
                    }
                    // Just before a new movement the latest one is almost a whole distance old,
                    // and two glide steps are allowed on top. For a distance of 960 the limit is
                    // 1024.
                    EXPECT_LE(latest, distance + 2 * glideStep);
                    // Values held between movements are late by half a distance on average. The
                    // limit is a little wider: 640 samples for a distance of 960.
                    EXPECT_LE(sum / (length - 8192), 0.6 * distance + 2 * glideStep);
                    // Each block, or 2048 samples of a long one, has at most one movement more than its share.
                    EXPECT_LE(widest, glideStep * (1.1 + distance / std::min<double>(samples, 2048)));
                }
        }
}

/// As if each block brought only its last movement.
TEST(Sweep, IsNoLaterThanAStraightLineThroughEachBlock)
{
    const TemporarySettings home;
    for (const int distance : {400, 960, 2400, 4800, 7200})
        for (const int first : {0, 1234, 5000, 7777})
        {
            Movements sweep;
            for (int time = first; time < length; time += distance)
                sweep.emplace_back(time, static_cast<double>(time - first) / length);
            for (const int samples : {512, 2048, 4096, 8192})
                for (const auto& [format, play] : formats)
                {
                    const auto sound = play(48000, sweep, samples);
                    double sum = 0, straight = 0, last = 0;
                    for (int end = samples; end <= length; end += samples)
                    {
                        // The age of the ramp at the block's last sample, or 0 while it hasn't
                        // begun.
                        const int past = std::max(0, end - 1 - first);
                        // Rounds down to the latest movement. With a distance of 960, a first
                        // movement at 1234 and blocks of 2048, the second block ends at 4096: past
                        // is 2861, and the value is 1920 / 65536.
                        const double next = static_cast<double>(past - past % distance) / length;
                        // Adds the area under a line from the previous block's final value to this
                        // one's. The exchange yields the old value while storing the new one for
                        // the next block.
                        straight += (std::exchange(last, next) + next) / 2 * samples;
                        sum += std::accumulate(sound.begin() + end - samples, sound.begin() + end, 0.0);
                    }
                    // On a rising ramp, a later sound has a smaller sum. A delay of some samples
                    // costs about that many times the final value, which is nearly 1 if the ramp
                    // starts at 0, so 96 allows for about 96 samples.
                    EXPECT_GE(sum, straight - 96) << format << ", a movement each " << distance << " samples from "
                                                  << first << " on, in blocks of " << samples;
                }
        }
}

/// Such as that of a button.
TEST(Sweep, AShortPressIsHeardHoweverLongTheBlocksAre)
{
    const TemporarySettings home;
    for (const int pressed : {2500, 5000})
        for (const int start : {8192, 8193, 10000, 12000, 13500, 14500, 16000, 16383})
            for (const int samples : {64, 512, 2048, 8192})
                for (const auto& [format, play] : formats)
                {
                    SCOPED_TRACE(testing::Message() << format << ", pressed at " << start << " for " << pressed
                                                    << " samples, in blocks of " << samples);
                    const auto sound = play(44100, {{0, 0}, {start, 1}, {start + pressed, 0}}, samples);
                    // The glide needn't reach 1 fully, but it must come close even in the shorter
                    // press.
                    EXPECT_GT(std::ranges::max(sound), 0.95);
                    // The latest release is at 21383, long before the end, so the glide must have
                    // come to rest at exactly 0.
                    EXPECT_EQ(sound.back(), 0);
                }
}
