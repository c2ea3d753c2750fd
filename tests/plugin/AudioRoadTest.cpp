#include "core/ZyException.h"
#include "dsp/ZyOverlappingFrames.h"
#include "dsp/ZySignalWindow.h"
#include "plugin/ZyAudioEffectPluginToAudioPluginAdapter.h"
#include "support/ComesTrue.h"
#include "support/DeafHost.h"
#include "support/ErrorReports.h"
#include "support/Noise.h"
#include "support/SideChainEffect.h"
#include "support/TestEffect.h"
#include "support/ValuePlayer.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <numeric>
#include <random>

using testing::DoubleNear;
using testing::Each;
using testing::ElementsAre;

namespace
{
class TestPlugin final : public ZyAudioEffectPluginToAudioPluginAdapter
{
public:
    explicit TestPlugin(int latency = 0, ZyChannelMode mode = ZyChannelMode::LeftRight)
        : TestPlugin(new TestEffect(latency))
    {
        SetChannelMode(mode);
    }
    explicit TestPlugin(TestEffect* testEffect)
        : ZyAudioEffectPluginToAudioPluginAdapter("Test", std::unique_ptr<ZyAudioEffectPlugin>(testEffect), {}),
          effect(*testEffect)
    {
        effect.remembers = true;
        InitProcessing();
    }
    void SetLatency(int latency)
    {
        effect.latency = latency;
        InitProcessing();
    }
    TestEffect& effect;
};

using Stereo = std::array<std::vector<float>, 2>;

Stereo MakeStereoNoise(std::size_t samples) { return {MakeNoise(samples, 7), MakeNoise(samples, 8)}; }

constexpr int someBlocks[] = {0, 1, 64, 511, 512, 513, 3, 5000, 100000, 17};

/// Feeds the plug-in in blocks of changing lengths; `atBlock` runs before each.
template <typename AtBlock>
Stereo Play(ZyAudioPlugin& plugin, const Stereo& input, AtBlock&& atBlock)
{
    Stereo output{std::vector<float>(input[0].size(), 9), std::vector<float>(input[0].size(), 9)};
    int block = 0;
    for (int start = 0, total = static_cast<int>(input[0].size()); start < total; ++block)
    {
        const int samples = std::min(someBlocks[block % std::size(someBlocks)], total - start);
        atBlock(block);
        const float* inputs[] = {input[0].data() + start, input[1].data() + start};
        float* outputs[] = {output[0].data() + start, output[1].data() + start};
        plugin.ProcessAudio(inputs, outputs, samples);
        start += samples;
    }
    return output;
}
Stereo Play(ZyAudioPlugin& plugin, const Stereo& input)
{
    return Play(plugin, input, [](int) {});
}

std::vector<float> MakeLate(const std::vector<float>& samples, int delay)
{
    std::vector<float> late(static_cast<std::size_t>(delay), 0.0f);
    late.insert(late.end(), samples.begin(), samples.end() - delay);
    return late;
}
} // namespace

TEST(AudioRoad, EverythingIsLateByTheReportedLatencyBypassedOrNot)
{
    const Stereo noise = MakeStereoNoise(300000);
    for (const int latency : {0, 1, 64, 700})
    {
        TestPlugin plugin(latency);
        ASSERT_EQ(plugin.GetTotalLatency(), latency);
        const Stereo output = Play(plugin, noise, [&](int block) { plugin.SetBypass(block % 5 > 2); });
        EXPECT_EQ(output[0], MakeLate(noise[0], latency));
        EXPECT_EQ(output[1], MakeLate(noise[1], latency));
    }
}

TEST(AudioRoad, ChannelModesChooseWhatTheEffectHears)
{
    const Stereo noise = MakeStereoNoise(2000);
    const auto mix = [&](float left, float right) {
        std::vector<float> sum;
        for (std::size_t i = 0; i < noise[0].size(); ++i)
            sum.push_back(noise[0][i] * left + noise[1][i] * right);
        return sum;
    };
    const struct
    {
        ZyChannelMode mode;
        std::vector<std::vector<float>> heard;
        float right = 1;
    } cases[] = {
        {ZyChannelMode::LeftRight, {noise[0], noise[1]}},
        {ZyChannelMode::Left, {noise[0]}},
        {ZyChannelMode::Right, {noise[1]}},
        {ZyChannelMode::Mid, {mix(.5f, .5f)}},
        {ZyChannelMode::Side, {mix(.5f, -.5f)}},
        {ZyChannelMode::MidSide, {mix(.5f, .5f), mix(.5f, -.5f)}},
        {ZyChannelMode::LeftRightNegative, {noise[0], mix(0, -1)}, -1},
    };
    for (const auto& [mode, heard, right] : cases)
    {
        SCOPED_TRACE(static_cast<int>(mode));
        TestPlugin plugin(100, mode);
        const Stereo output = Play(plugin, noise);
        ASSERT_EQ(plugin.effect.heard.size(), heard.size());
        const std::vector<float> expected[] = {MakeLate(noise[0], 100), MakeLate(mix(0, right), 100)};
        for (std::size_t i = 0; i < noise[0].size(); ++i)
        {
            for (std::size_t channel = 0; channel < heard.size(); ++channel)
                ASSERT_NEAR(plugin.effect.heard[channel][i], heard[channel][i], 1e-6) << i;
            ASSERT_NEAR(output[0][i], expected[0][i], 1e-6) << i;
            ASSERT_NEAR(output[1][i], expected[1][i], 1e-6) << i;
        }
    }
}

TEST(AudioRoad, AnEffectChangesOnlyTheChannelsThatTheModeNames)
{
    constexpr int latency = 100, samples = 2000;
    constexpr std::array<std::size_t, 7> changed{0b11, 0b01, 0b10, 0b11, 0b11, 0b11, 0b11};
    for (std::size_t mode = 0; mode < changed.size(); ++mode)
    {
        auto effect = std::make_unique<TestEffect>(latency);
        effect->gain.SetValue(0.5);
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::move(effect), {.surround = true});
        plugin.SetChannelMode(static_cast<ZyChannelMode>(mode));
        std::array<std::vector<float>, 8> sound, output;
        std::array<float*, 8> inputs, outputs;
        for (std::size_t channel = 0; channel < 8; ++channel)
        {
            inputs[channel] = (sound[channel] = MakeNoise(samples, static_cast<unsigned>(channel + 1))).data();
            outputs[channel] = (output[channel] = sound[channel]).data();
        }
        plugin.ProcessAudio(inputs.data(), outputs.data(), samples);
        for (std::size_t channel = 0; channel < 8; ++channel)
            EXPECT_EQ(output[channel] != MakeLate(sound[channel], latency), changed[mode] >> channel & 1)
                << mode << ", " << channel;
    }
}

TEST(AudioRoad, HostsMayLeaveChannelsOut)
{
    TestPlugin plugin;
    std::vector<float> left{1, 2, 3}, right{4, 5, 6}, result[2] = {{9, 9, 9}, {9, 9, 9}};
    float* outputs[] = {result[0].data(), result[1].data()};
    const auto process = [&](const float* first, const float* second) {
        const float* inputs[] = {first, second};
        plugin.ProcessAudio(inputs, outputs, 3);
    };
    const std::vector<float> silence(3);

    process(left.data(), nullptr);
    EXPECT_EQ(result[1], left);
    process(nullptr, right.data());
    EXPECT_EQ(result[0], silence);
    EXPECT_EQ(result[1], silence);
    process(left.data(), right.data());
    plugin.ProcessAudio(nullptr, outputs, 3);
    EXPECT_EQ(result[1], silence);

    plugin.SetHostChannelCounts(1, 2);
    process(left.data(), right.data());
    EXPECT_EQ(result[1], left) << "a mono input feeds both channels";
    plugin.SetChannelMode(ZyChannelMode::LeftRightNegative);
    process(left.data(), nullptr);
    EXPECT_EQ(result[0], left);
    EXPECT_EQ(result[1], (std::vector<float>{-1, -2, -3})) << "which are a pair like any other";
    plugin.SetChannelMode(ZyChannelMode::LeftRight);
    plugin.SetHostChannelCounts(0, 2);
    process(left.data(), right.data());
    EXPECT_EQ(result[0], silence);

    plugin.SetHostChannelCounts(2, 2);
    outputs[1] = nullptr;
    process(left.data(), right.data());
    EXPECT_EQ(result[0], left);
    outputs[0] = nullptr;
    process(left.data(), right.data());
}

TEST(AudioRoad, OneBufferForBothChannelsIsAMonoTrackThatIsTreatedAsAWhole)
{
    std::vector<float> sound{2, 4}, left(2), right(2);
    const float* const inputs[] = {sound.data(), sound.data()};
    for (int mode = 0; mode < 7; ++mode)
    {
        TestPlugin plugin(0, ZyChannelMode{mode});
        plugin.effect.gain.SetValue(0.5);
        for (float* const second : {right.data(), left.data()})
        {
            float* const outputs[] = {left.data(), second};
            plugin.ProcessAudio(inputs, outputs, 2);
            EXPECT_EQ(left, (std::vector<float>{1, 2})) << mode;
            EXPECT_EQ(right, (std::vector<float>{1, 2})) << mode;
        }
    }
}

namespace
{
/// What an effect hears of a side-chain whose channels play 1, 2, 3 and so on.
std::vector<float> HearSideChain(ZyAudioPlugin& plugin, int trackChannels, int sideChannels, bool isOneBuffer = false)
{
    constexpr int length = 32;
    ZyAudioRoad::ChannelTable<const float> inputs{};
    ZyAudioRoad::ChannelTable<float> outputs{};
    std::vector<std::vector<float>> track(static_cast<std::size_t>(trackChannels), std::vector<float>(length)), side;
    for (int channel = 0; channel < sideChannels; ++channel)
        side.emplace_back(length, static_cast<float>(channel + 1));
    for (std::size_t channel = 0; channel < side.size(); ++channel)
        inputs[ZyAudioRoad::channelStride + channel] = side[channel].data();
    const std::vector<float> silence(length);
    for (std::size_t channel = 0; channel < track.size(); ++channel)
    {
        inputs[channel] = isOneBuffer ? silence.data() : track[channel].data();
        outputs[channel] = track[channel].data();
    }
    plugin.ProcessAudio(inputs.data(), outputs.data(), length);
    std::vector<float> heard;
    for (const auto& channel : track)
        heard.push_back(channel.back());
    return heard;
}
} // namespace

TEST(AudioRoad, AnEffectHearsAllOfASideChainThatIsWiderThanItsTrack)
{
    for (const int track : {1, 2, 6, 8})
        for (const int side : {1, 2, 6, 8})
        {
            ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<SideChainEffect<>>(),
                                                           {.surround = true});
            plugin.SetChannelMode(ZyChannelMode::Surround);
            plugin.SetHostChannelCounts(track, track);
            std::vector<float> expected;
            for (int channel = 1; channel <= track; ++channel)
                expected.push_back(side > track ? static_cast<float>(side + 1) / 2
                                                : static_cast<float>(std::min(channel, side)));
            EXPECT_EQ(HearSideChain(plugin, track, side), expected) << track << ", " << side;
        }
}

TEST(AudioRoad, OnAMonoTrackInOneBufferAnEffectOfOneChannelHearsBothSidesOfASideChain)
{
    for (int mode = 0; mode < 7; ++mode)
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<SideChainEffect<>>(), {});
        plugin.SetChannelMode(ZyChannelMode{mode});
        const bool hasOneChannel = mode > 0 && mode < 5;
        EXPECT_EQ(HearSideChain(plugin, 2, 2, true),
                  (hasOneChannel ? std::vector{1.5f, 1.5f} : std::vector{1.0f, 2.0f}))
            << mode;
    }
}

TEST(AudioRoad, ASideChainIsAsWideAsItIsWhereOnlyTheInputIsMono)
{
    ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<SideChainEffect<>>(), {});
    for (const int inputs : {0, 1, 2})
    {
        plugin.SetHostChannelCounts(inputs, 2);
        EXPECT_THAT(HearSideChain(plugin, 2, 2), ElementsAre(1, 2)) << inputs;
    }
}

TEST(AudioRoad, InPlaceCrossedAndAccumulatingBuffers)
{
    TestPlugin plugin(0, ZyChannelMode::LeftRightNegative);
    std::vector<float> a{1, 2}, b{3, 4};
    float* straight[] = {a.data(), b.data()};
    float* crossed[] = {b.data(), a.data()};
    plugin.ProcessAudio(straight, crossed, 2);
    EXPECT_EQ(b, (std::vector<float>{1, 2}));
    EXPECT_EQ(a, (std::vector<float>{-3, -4}));

    const std::vector<float> left{1, 2}, right{3, 4};
    const float* inputs[] = {left.data(), right.data()};
    plugin.ProcessAudio(inputs, straight, 2, false);
    EXPECT_EQ(a, (std::vector<float>{-2, -2}));
    plugin.SetBypass(true);
    plugin.ProcessAudio(inputs, straight, 2, false);
    EXPECT_EQ(a, (std::vector<float>{-1, 0}));
}

namespace
{
/// Writes down what it is told.
class Host final : public DeafHost
{
public:
    void SendAutomation(int index, double value) override { edits.emplace_back(index, value); }
    void ReportLatency() override { ++latencyReports; }
    void GenerateMIDIEvent(int, std::span<const std::uint8_t, 3> bytes) override
    {
        notes.emplace_back(bytes.begin(), bytes.end());
    }

    std::vector<std::pair<int, double>> edits;
    std::vector<std::vector<int>> notes;
    std::atomic<int> latencyReports = 0;
};
} // namespace

TEST(AudioRoad, LatencyChangesKeepTheAudioThatIsOnItsWay)
{
    Host host;
    TestPlugin plugin(100);
    plugin.SetHostAdapter(&host);
    plugin.SetBypass(true);
    const Stereo noise = MakeStereoNoise(400);
    const auto play = [&](int start, int samples) {
        return Play(plugin, {std::vector(noise[0].begin() + start, noise[0].begin() + start + samples),
                             std::vector(noise[1].begin() + start, noise[1].begin() + start + samples)})[0];
    };
    play(0, 200);
    plugin.SetLatency(48);
    EXPECT_EQ(play(200, 48), std::vector(noise[0].begin() + 152, noise[0].begin() + 200)) << "the newest are kept";
    plugin.SetLatency(100);
    plugin.InitProcessing();
    EXPECT_EQ(host.latencyReports, 2) << "only changes are reported";
    std::vector<float> expected(noise[0].begin() + 200, noise[0].begin() + 248);
    expected.resize(100);
    expected.push_back(noise[0][248]);
    EXPECT_EQ(play(248, 101), expected);
}

TEST(AudioRoad, TheSoundOfAnEffectGoesOnWhenSettingsAreLoaded)
{
    TestPlugin plugin(100);
    plugin.effect.gain.SetValue(0); // Whatever is heard has passed the effect by.
    const auto state = plugin.StoreState();
    Play(plugin, MakeStereoNoise(300));
    ASSERT_TRUE(plugin.LoadState(state));
    plugin.GenerateRandomSettings(0);
    EXPECT_THAT(Play(plugin, MakeStereoNoise(300))[0], Each(0));

    plugin.effect.SetLatency(50);
    ASSERT_TRUE(plugin.LoadState(state));
    EXPECT_EQ(plugin.GetTotalLatency(), 50);
}

TEST(AudioRoad, AnEffectGetsAnotherProcessorWhenItAsksForOne)
{
    Host host;
    TestPlugin plugin(100);
    plugin.SetHostAdapter(&host);
    plugin.effect.SetLatency(50);
    EXPECT_TRUE(ComesTrue([&] { return host.latencyReports > 0; }));
    EXPECT_EQ(plugin.GetTotalLatency(), 50);

    plugin.SetOffline(true);
    plugin.effect.SetLatency(30);
    Play(plugin, MakeStereoNoise(1));
    EXPECT_EQ(plugin.GetTotalLatency(), 30) << "at once, since the host waits";
    plugin.SetHostAdapter(nullptr);
}

/// Whatever the host sets until then counts for it.
TEST(AudioRoad, InARenderingWorkersLeaveEverythingToTheNextBlock)
{
    Host host;
    TestPlugin plugin(100);
    plugin.SetHostAdapter(&host);
    plugin.SetOffline(true);
    plugin.effect.SetLatency(50); // As its Process may do.
    plugin.GetPresetController().enabled = true;
    plugin.ProcessMIDIController(plugin.GetTime(0), 0, 0, 1);
    std::atomic<bool> hasWorkerComeBy = false;
    ZyErrand other("", [&] { hasWorkerComeBy = true; });
    other.Start();
    other.Request();
    EXPECT_TRUE(ComesTrue([&] { return hasWorkerComeBy.load(); }));
    EXPECT_EQ(plugin.TakePresetSteps(), 1);
    plugin.effect.latency = 30;
    Play(plugin, MakeStereoNoise(1));
    EXPECT_EQ(plugin.GetTotalLatency(), 30);
    plugin.SetHostAdapter(nullptr);
}

/// A worker ends it after a while without a block, and a block may come just then.
TEST(AudioRoad, WorkersRestInARenderingThatGoesOnWhileItIsEnded)
{
    struct Plugin : ZyAudioPlugin
    {
        void SetWorkersResting(bool areResting) override
        {
            if (!areResting && std::exchange(isBlockComing, false))
                SetOffline(true);
            haveToRest = areResting;
        }
        bool isBlockComing = false, haveToRest = false;
    };
    Plugin plugin;
    plugin.SetOffline(true);
    plugin.isBlockComing = true;
    plugin.SetOffline(false);
    EXPECT_TRUE(plugin.haveToRest);
    plugin.SetOffline(false);
    EXPECT_FALSE(plugin.haveToRest);
}

TEST(AudioRoad, AnEffectIsHeardWithoutAGapWhileItGetsAnotherProcessor)
{
    const std::vector<float> ones(3000, 1), halves(3000, 0.5f);
    const std::pair<const char*, std::function<void(TestPlugin&)>> changes[] = {
        {"less latency", [](TestPlugin& plugin) { plugin.effect.SetLatency(50); }},
        {"more latency", [](TestPlugin& plugin) { plugin.effect.SetLatency(700); }},
        {"no latency", [](TestPlugin& plugin) { plugin.effect.SetLatency(0); }},
        {"latency again", [](TestPlugin& plugin) { plugin.effect.SetLatency(100); }},
        {"one that came too soon",
         [&](TestPlugin& plugin) {
             for (const int latency : {90, 80, 70})
             {
                 plugin.effect.SetLatency(latency);
                 EXPECT_EQ(Play(plugin, {std::vector(64, 1.0f), std::vector(64, 1.0f)})[1], std::vector(64, 0.5f));
             }
         }},
        {"another mode", [](TestPlugin& plugin) { plugin.SetChannelMode(ZyChannelMode::MidSide); }},
        {"other channels", [](TestPlugin& plugin) { plugin.SetChannelMode(ZyChannelMode::Right); }},
        {"the user's wish", [](TestPlugin& plugin) { plugin.ResetProcessing(); }},
        {"the host's wish",
         [](TestPlugin& plugin) {
             plugin.SetOffline(false);
             plugin.InitProcessing();
         }},
    };
    TestPlugin plugin(100);
    plugin.SetOffline(true); // It gets the processor before the next block.
    plugin.effect.gain.SetValue(0.5);
    Play(plugin, {ones, ones});
    for (const auto& [name, change] : changes)
    {
        change(plugin);
        EXPECT_EQ(Play(plugin, {ones, ones})[1], halves) << name;
    }
}

TEST(AudioRoad, AnEffectThatTheHostHasSwitchedOffBeginsInSilence)
{
    const Stereo ones{std::vector<float>(600, 1), std::vector<float>(600, 1)};
    std::vector<float> expected(600, 0.5f);
    std::fill_n(expected.begin(), 100, 0.0f);
    for (const bool isSetUpAnew : {true, false})
    {
        for (const bool isChanging : {false, true})
        {
            TestPlugin plugin(100);
            plugin.effect.gain.SetValue(0.5);
            const auto switchOffAndOn = [&] {
                plugin.EndProcessing();
                if (isSetUpAnew)
                    plugin.InitProcessing();
            };
            Play(plugin, ones);
            if (isChanging)
            {
                plugin.ResetProcessing();
                Play(plugin, {std::vector(50, 1.0f), std::vector(50, 1.0f)});
            }
            switchOffAndOn();
            EXPECT_EQ(Play(plugin, ones)[1], expected) << isSetUpAnew << isChanging;
            plugin.SetBypass(true);
            switchOffAndOn();
            EXPECT_EQ(Play(plugin, ones)[1], MakeLate(ones[1], 100)) << isSetUpAnew << isChanging;
        }
    }
}

/// As the VST 3 interface wants it.
TEST(AudioRoad, AnEffectSoundsOnWhereItsHostSwitchesItOffForANewLatency)
{
    Host host;
    TestPlugin plugin(100);
    plugin.SetHostAdapter(&host);
    plugin.effect.gain.SetValue(0.5);
    const Stereo ones{std::vector<float>(600, 1), std::vector<float>(600, 1)};
    Play(plugin, ones);
    plugin.SetLatency(50);
    plugin.EndProcessing();
    plugin.InitProcessing();
    EXPECT_THAT(Play(plugin, ones)[1], Each(0.5f));
    plugin.SetHostAdapter(nullptr);
}

TEST(AudioRoad, AProcessorIsNotPlayedInAnotherSampleRate)
{
    TestPlugin plugin(100);
    plugin.effect.gain.SetValue(0.5);
    const Stereo ones{std::vector<float>(600, 1), std::vector<float>(600, 1)};
    std::vector<float> expected(600, 0.5f);
    std::fill_n(expected.begin(), 100, 0.0f);
    Play(plugin, ones);
    plugin.SetHostSampleRate(96000);
    plugin.InitProcessing();
    EXPECT_EQ(Play(plugin, ones)[1], expected);
}

namespace
{
/// Halves the sound as a spectral effect would: in windows that overlap, so that its first ones have nothing to overlap
/// with.
class FrameEffect final : public ZyAudioEffectPlugin
{
public:
    void SetLength(std::size_t samples)
    {
        m_length = samples;
        RequestProcessor();
    }

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>(m_length);
    }

private:
    struct Processor final : ZyAudioEffectProcessor
    {
        explicit Processor(std::size_t length)
            : frames(length, length / 2),
              window(ZyComputeSignalWindow(static_cast<int>(length), ZySignalWindow::Hann)),
              sum(2 * length)
        {}
        void Process(const ZyProcessInfo&, const float* const* inputs, float* const* outputs, int samples) override
        {
            for (int i = 0; i < samples; ++i, ++time)
            {
                frames.Feed({inputs[0] + i, 1}, [this](std::span<const float> frame) {
                    for (std::size_t k = 0; k < frame.size(); ++k)
                        sum[(time + 1 + k) % sum.size()] += frame[k] * window[k] / 2;
                });
                outputs[0][i] = outputs[1][i] = std::exchange(sum[time % sum.size()], 0.0f);
            }
        }
        int GetLatency() const override { return static_cast<int>(window.size()); }

        ZyOverlappingFrames frames;
        std::vector<float> window, sum;
        std::size_t time = 0;
    };

    std::size_t m_length = 1024;
};
} // namespace

TEST(AudioRoad, ASpectralEffectIsHeardAtItsLevelWhileItGetsOtherFrames)
{
    FrameEffect& effect = *new FrameEffect;
    ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::unique_ptr<FrameEffect>(&effect), {});
    plugin.SetOffline(true);
    const std::vector<float> ones(20000, 1);
    Play(plugin, {ones, ones});
    for (const std::size_t length : {4096, 512, 2048})
    {
        effect.SetLength(length);
        EXPECT_THAT(Play(plugin, {ones, ones})[0], Each(testing::FloatNear(0.5f, 0.005f))) << length;
    }
}

TEST(AudioRoad, OnlyAfterABypassTheInputIsHeardUntilTheEffectIsReady)
{
    const Stereo ones{std::vector<float>(300, 1), std::vector<float>(300, 1)};
    const auto expect = [](float first) {
        std::vector<float> sound(300, 0.5f);
        std::fill_n(sound.begin(), 100, first);
        return sound;
    };
    TestPlugin plugin(100);
    plugin.effect.gain.SetValue(0.5);
    EXPECT_EQ(Play(plugin, ones)[0], expect(0));
    plugin.SetBypass(true);
    EXPECT_EQ(Play(plugin, ones)[0], ones[0]);
    plugin.SetBypass(false);
    EXPECT_EQ(Play(plugin, ones)[0], expect(1));
    plugin.SetOffline(true);
    plugin.InitProcessing();
    EXPECT_EQ(Play(plugin, ones)[0], expect(0)) << "each rendering is the same, whatever was played before";
}

namespace
{
/// Plays a level while a note is held, as late as it says.
class LateSynth final : public ZyAudioEffectPlugin
{
public:
    static constexpr int latency = 256;

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>(m_notes);
    }
    ZyMIDIProcessor* GetMIDIListener() override { return &m_notes; }

private:
    struct Notes final : ZyMIDIProcessor
    {
        void ProcessNote(const ZyMIDINoteEvent& event) override { waiting.push_back(event); }
        std::vector<ZyMIDINoteEvent> waiting;
    };
    struct Processor final : ZyAudioEffectProcessor
    {
        explicit Processor(Notes& source) : notes(source) {}
        void Process(const ZyProcessInfo& info, const float* const*, float* const* outputs, int samples) override
        {
            for (int i = 0; i < samples; ++i)
            {
                std::erase_if(notes.waiting, [&](const ZyMIDINoteEvent& event) {
                    const bool isDue = event.time.offset <= info.offset + i;
                    if (isDue)
                        isHeld = event.on;
                    return isDue;
                });
                outputs[0][i] = static_cast<float>(isHeld);
            }
            delay.Process({outputs[0], static_cast<std::size_t>(samples)});
            std::copy_n(outputs[0], samples, outputs[1]);
        }
        void Interrupt() override
        {
            notes.waiting.clear();
            isHeld = false;
        }
        int GetLatency() const override { return latency; }

        Notes& notes;
        ZyDelayLine delay{latency};
        bool isHeld = false;
    };

    Notes m_notes;
};
} // namespace

TEST(AudioRoad, NotesAreHeardWholeWhileAnEffectGetsAnotherProcessor)
{
    constexpr int length = 300, distance = 531, notes = 12;
    for (const int block : {64, 256, 1000, 4096})
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<LateSynth>(), {});
        int nextChange = 1;
        std::vector<float> sound(static_cast<std::size_t>(notes * distance / block + 2) * block),
            expected(sound.size());
        for (int start = 0; start < static_cast<int>(sound.size()); start += block)
        {
            if (start >= nextChange && start % distance >= length) // It can't know of notes that began before it.
            {
                plugin.ResetProcessing();
                nextChange = start + 1000;
            }
            for (int time = start; time < start + block; ++time)
            {
                const int note = time / distance, place = time % distance;
                if (note < notes && (place == 0 || place == length))
                    plugin.ProcessNotePerform({.time = plugin.GetTime(time - start), .note = 60, .on = place == 0});
                if (note < notes && place < length && time + LateSynth::latency < static_cast<int>(expected.size()))
                    expected[static_cast<std::size_t>(time + LateSynth::latency)] = 1;
            }
            float* const outputs[] = {sound.data() + start, nullptr};
            plugin.ProcessAudio(nullptr, outputs, block);
        }
        EXPECT_EQ(sound, expected) << block;
    }
}

namespace
{
/// Writes down the notes of each run, and forgets whatever else it was told.
class RunNotes final : public ZyAudioEffectPlugin
{
public:
    struct Note
    {
        int time, number;
        bool operator==(const Note&) const = default;
    };

    std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
    {
        return std::make_unique<Processor>(*this);
    }
    ZyMIDIProcessor* GetMIDIListener() override { return &m_listener; }

    std::vector<Note> played;

private:
    struct Listener final : ZyMIDIProcessor
    {
        void ProcessNote(const ZyMIDINoteEvent& event) override
        {
            told.push_back({event.time.offset, event.note * 16 + event.channel});
        }
        std::vector<Note> told;
    };
    struct Processor final : ZyAudioEffectProcessor
    {
        explicit Processor(RunNotes& owner) : effect(owner) {}
        void Process(const ZyProcessInfo& info, const float* const*, float* const*, int samples) override
        {
            for (const Note& note : std::exchange(effect.m_listener.told, {}))
                if (note.time >= info.offset && note.time < info.offset + samples)
                    effect.played.push_back({start + note.time - info.offset, note.number});
            start += samples;
        }
        RunNotes& effect;
        int start = 0;
    };

    Listener m_listener;
};
} // namespace

TEST(AudioRoad, EveryNoteIsToldWithItsRunHoweverManyABlockHas)
{
    constexpr int length = 4096;
    for (const int block : {64, 1000, length})
    {
        auto owned = std::make_unique<RunNotes>();
        RunNotes& effect = *owned;
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::move(owned), {});
        std::vector<RunNotes::Note> expected;
        std::vector<float> sound(length);
        float* const outputs[] = {sound.data(), nullptr};
        for (int start = 0, samples = 0; start < length; start += samples)
        {
            samples = std::min(block, length - start);
            for (const int channel : {0, 1}) // As two devices would send them: one after the other.
                for (int offset = 0; offset < samples; ++offset)
                    plugin.ProcessNotePerform({.time = plugin.GetTime(offset),
                                               .channel = channel,
                                               .note = (start + offset) % 128,
                                               .on = true});
            for (int time = start; time < start + samples; ++time)
                for (const int channel : {0, 1})
                    expected.push_back({time, time % 128 * 16 + channel});
            plugin.ProcessAudio(nullptr, outputs, samples);
        }
        EXPECT_TRUE(effect.played == expected) << block << ": " << effect.played.size();
    }
}

TEST(AudioRoad, NotesFromBeforeABreakAreNotPlayedAfterIt)
{
    TestPlugin plugin;
    const auto playNote = [&](int offset) {
        plugin.ProcessNotePerform({.time = plugin.GetTime(offset), .note = 60, .on = true});
    };
    Play(plugin, MakeStereoNoise(1));
    playNote(10); // Beyond the block, or while the host has switched it off.
    plugin.InitProcessing();
    Play(plugin, MakeStereoNoise(100));
    EXPECT_EQ(plugin.effect.notes.played, 0);

    playNote(10);
    plugin.InitProcessing();
    playNote(0);
    Play(plugin, MakeStereoNoise(100));
    EXPECT_EQ(plugin.effect.notes.played, 1);
}

TEST(AudioRoad, AnEffectThatFailsOnANoteStillPlays)
{
    struct Effect : TestEffect
    {
        struct : ZyMIDIProcessor
        {
            void ProcessNote(const ZyMIDINoteEvent&) override { throw std::out_of_range("note"); }
        } listener;
        ZyMIDIProcessor* GetMIDIListener() override { return &listener; }
    };
    TestPlugin plugin(new Effect);
    plugin.ProcessNotePerform({.time = plugin.GetTime(0), .note = 60, .on = true});
    const Stereo noise = MakeStereoNoise(100);
    EXPECT_EQ(Play(plugin, noise), noise);
}

TEST(AudioRoad, WhatAnEffectThrowsIsReported)
{
    struct Effect : TestEffect
    {
        struct Processor final : ZyAudioEffectProcessor
        {
            void Process(const ZyProcessInfo&, const float* const*, float* const*, int) override
            {
                throw ZyException("No sound.");
            }
        };
        struct : ZyMIDIProcessor
        {
            void ProcessNote(const ZyMIDINoteEvent&) override { throw ZyException("No note."); }
        } listener;
        std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels&, double) override
        {
            return std::make_unique<Processor>();
        }
        ZyMIDIProcessor* GetMIDIListener() override { return &listener; }
    };
    const FailOnErrorReports reports;
    const ExpectedError note("No note."), sound("No sound.");
    TestPlugin plugin(new Effect);
    plugin.ProcessNotePerform({.time = plugin.GetTime(0), .note = 60, .on = true});
    EXPECT_EQ(Play(plugin, MakeStereoNoise(100)), (Stereo{std::vector<float>(100), std::vector<float>(100)}));
}

TEST(AudioRoad, OnlyAnEffectThatFailsAtItsSampleRateIsPassedBy)
{
    struct Effect : TestEffect
    {
        std::unique_ptr<ZyAudioEffectProcessor> InitProcessing(const ZyEffectChannels& channels, double rate) override
        {
            return fails ? throw ZyException("No memory.") : TestEffect::InitProcessing(channels, rate);
        }
        bool fails = false;
    };
    auto* const effect = new Effect;
    TestPlugin plugin(effect);
    effect->gain.SetValue(2);
    const Stereo noise = MakeStereoNoise(100), louder = Play(plugin, noise);
    effect->fails = true;
    plugin.ResetProcessing();
    EXPECT_EQ(Play(plugin, noise), louder) << "The processor in use goes on.";
    plugin.SetHostSampleRate(96000);
    plugin.InitProcessing();
    EXPECT_EQ(Play(plugin, noise), noise);
}

TEST(AudioRoad, NotesMoveParametersAtTheirTimeHoweverShortTheyAre)
{
    constexpr int block = 512, length = 240, distance = 1999, hits = 24;
    for (const bool isInterpolated : {false, true})
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(isInterpolated), {});
        ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
        controllers.noteControllersEnabled = true;
        ZyNoteController& controller = controllers.GetNoteController(0);
        controller.enabled.SetValue(true);
        controller.mode = ZyNoteControllerMode::OnOff;
        controller.parameter.Bind(plugin.GetParameterList(), 0);

        std::vector<float> sound(static_cast<std::size_t>(hits * distance / block + 1) * block);
        for (int start = 0; start < static_cast<int>(sound.size()); start += block)
        {
            for (int offset = 0; offset < block; ++offset)
                if (const int place = (start + offset) % distance; place == 0 || place == length)
                    plugin.ProcessNotePerform(
                        {.time = plugin.GetTime(offset), .note = controller.note, .on = place == 0});
            float* const outputs[] = {sound.data() + start, nullptr};
            plugin.ProcessAudio(nullptr, outputs, block);
        }
        for (int hit = 0; hit < hits; ++hit)
        {
            const auto start = sound.begin() + hit * distance;
            if (isInterpolated)
                EXPECT_GT(*std::max_element(start, start + length), 0.7f) << hit;
            else
                EXPECT_EQ(std::accumulate(start, start + distance, 0.0f), length) << hit;
        }
    }
}

TEST(AudioRoad, ControllersMoveParametersAtTheirTimeHoweverManyEventsABlockHas)
{
    ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(false), {});
    ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
    controllers.controllersEnabled = true;
    controllers.GetController(0).enabled.SetValue(true);
    controllers.GetController(0).parameter.Bind(plugin.GetParameterList(), 0);
    std::vector<float> sound(4096), expected(sound.size());
    for (std::size_t time = 0; time < sound.size(); time += 4)
    {
        const bool isUp = time / 4 % 2 == 1;
        plugin.ProcessMIDIController(plugin.GetTime(static_cast<int>(time)), 0, 1, isUp);
        std::fill_n(expected.begin() + static_cast<std::ptrdiff_t>(time), 4, static_cast<float>(isUp));
    }
    float* const outputs[] = {sound.data(), nullptr};
    plugin.ProcessAudio(nullptr, outputs, static_cast<int>(sound.size()));
    EXPECT_EQ(sound, expected);
}

TEST(AudioRoad, WhatMIDIMovesGlidesWhereverInABlockItComes)
{
    std::mt19937 random(7);
    for (const int block : {64, 147, 512, 1024})
    {
        for (const bool byNotes : {false, true})
        {
            ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(true), {});
            ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
            controllers.controllersEnabled = !byNotes;
            controllers.GetController(0).enabled.SetValue(true);
            controllers.GetController(0).parameter.Bind(plugin.GetParameterList(), 0);
            controllers.noteControllersEnabled = byNotes;
            controllers.GetNoteController(0).enabled.SetValue(true);
            controllers.GetNoteController(0).mode = ZyNoteControllerMode::OnOff;
            controllers.GetNoteController(0).parameter.Bind(plugin.GetParameterList(), 0);

            std::vector<float> sound(static_cast<std::size_t>(block), 0.0f);
            float* const outputs[] = {sound.data(), nullptr};
            float last = 0, widest = 0;
            for (int move = 0; move < 2000; ++move)
            {
                const auto value = static_cast<std::uint8_t>(move % 2 * 127);
                const std::uint8_t turn[] = {0xB0, 1, value}, key[] = {0x90, 48, value};
                plugin.ProcessMIDIEvent(static_cast<int>(random() % static_cast<unsigned>(block)),
                                        byNotes ? key : turn);
                for (int following = 0; following < 3; ++following)
                {
                    plugin.ProcessAudio(nullptr, outputs, block);
                    for (const float level : sound)
                        widest = std::max(widest, std::abs(level - std::exchange(last, level)));
                }
                ASSERT_EQ(last, move % 2) << "it arrives";
            }
            const int way = byNotes ? std::min(block, 256) : block;
            EXPECT_LE(widest, static_cast<float>(plugin.GetGlideStep()) / static_cast<float>(way) + 1e-6)
                << block << ", " << byNotes;
        }
    }
}

TEST(AudioRoad, WhateverMovesAParameterItGlidesToWhereItWasMovedLast)
{
    std::mt19937 random(7);
    for (const int block : {256, 1024, 8192})
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(true), {});
        plugin.SetHostSampleRate(block == 256 ? 0 : 44100); // Some may say it late.
        ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
        controllers.controllersEnabled = controllers.noteControllersEnabled = true;
        controllers.GetController(0).enabled.SetValue(true);
        controllers.GetController(0).parameter.Bind(plugin.GetParameterList(), 0);
        controllers.GetNoteController(0).enabled.SetValue(true);
        controllers.GetNoteController(0).mode = ZyNoteControllerMode::OnOff;
        controllers.GetNoteController(0).parameter.Bind(plugin.GetParameterList(), 0);

        std::vector<float> sound(static_cast<std::size_t>(block));
        float* const outputs[] = {sound.data(), nullptr};
        float last = 0, widest = 0;
        for (int round = 0; round < 1000; ++round)
        {
            if (random() % 4 == 0)
                plugin.SetParameter(0, static_cast<double>(random() % 100) / 99);
            for (auto events = random() % 6; events > 0; --events)
            {
                const auto value = static_cast<std::uint8_t>(random() % 128);
                const std::uint8_t turn[] = {0xB0, 1, value}, key[] = {0x90, 48, value};
                plugin.ProcessMIDIEvent(static_cast<int>(random() % static_cast<unsigned>(block)),
                                        random() % 2 ? turn : key);
                plugin.ProcessMIDIController({.offset = block / 2}, 0, 1, std::nan(""));
            }
            for (int following = 0; following < 3; ++following)
            {
                plugin.ProcessAudio(nullptr, outputs, block);
                for (const float level : sound)
                    widest = std::max(widest, std::abs(level - std::exchange(last, level)));
            }
            ASSERT_NEAR(last, plugin.GetParameter(0), 1e-5) << block << ", " << round;
        }
        EXPECT_LE(widest, 1 / 8.0 + 1e-6) << block;
    }
}

TEST(AudioRoad, ASweepIsHeardAtItsTimeHoweverLongTheBlocksAre)
{
    constexpr int length = 32768, distance = 128, latest = 640;
    for (const int block : {256, 1024, 8192})
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(true), {});
        ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
        controllers.controllersEnabled = true;
        controllers.GetController(0).enabled.SetValue(true);
        controllers.GetController(0).parameter.Bind(plugin.GetParameterList(), 0);
        std::vector<float> sound(static_cast<std::size_t>(block));
        float* const outputs[] = {sound.data(), nullptr};
        double lag = 0;
        for (int start = 0; start < length; start += block)
        {
            for (int offset = 0; offset < block; offset += distance)
                plugin.ProcessMIDIController(plugin.GetTime(offset), 0, 1,
                                             static_cast<double>(start + offset) / length);
            plugin.ProcessAudio(nullptr, outputs, block);
            for (int offset = 0; offset < block; ++offset)
                lag = std::max(lag, start + offset - static_cast<double>(sound[offset]) * length);
        }
        EXPECT_LE(lag, latest) << block;
    }
}

TEST(AudioRoad, ASweepGoesOnWhileNotesMoveOtherParameters)
{
    std::vector<float> alone, sound(4096);
    for (const bool hasNotes : {false, true})
    {
        ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(true), {});
        plugin.SetGlideStep(32);
        const ZyParameterList& parameters = plugin.GetParameterList();
        ZyMIDIControllers& controllers = plugin.GetMIDIControllers();
        controllers.controllersEnabled = controllers.noteControllersEnabled = true;
        controllers.GetController(0).enabled.SetValue(true);
        controllers.GetController(0).parameter.Bind(parameters, 0);
        controllers.GetNoteController(0).enabled.SetValue(true);
        controllers.GetNoteController(0).parameter.Bind(
            parameters, parameters.FindID("MIDI controllers - Controller 32 Value").value());
        for (int offset = 0; offset < 4096; offset += 128)
        {
            plugin.ProcessMIDIController(plugin.GetTime(offset), 0, 1, offset / 4096.0);
            if (hasNotes)
                plugin.ProcessNotePerform({.time = plugin.GetTime(offset + 50), .note = offset / 64, .on = true});
        }
        float* const outputs[] = {sound.data(), nullptr};
        plugin.ProcessAudio(nullptr, outputs, 4096);
        if (!hasNotes)
            alone = sound;
    }
    constexpr float step = 32 / 4096.0f;
    EXPECT_THAT(sound, testing::Pointwise(testing::FloatNear(step), alone));
}

TEST(AudioRoad, ARenderingBeginsWithTheValuesThatItIsTold)
{
    ZyAudioEffectPluginToAudioPluginAdapter plugin("Test", std::make_unique<ValuePlayer>(true), {});
    std::vector<float> sound(1024);
    float* const outputs[] = {sound.data(), nullptr};
    plugin.SetParameter(0, 1);
    plugin.ProcessAudio(nullptr, outputs, 1024);
    plugin.SetOffline(true);
    plugin.InitProcessing();
    plugin.SetParameter(0, 0);
    plugin.ProcessAudio(nullptr, outputs, 1024);
    EXPECT_THAT(sound, Each(0));
}

TEST(AudioRoad, RunsTellWhereTheyLieInTheBlock)
{
    TestPlugin plugin(new TestEffect(0, 64));
    Play(plugin, MakeStereoNoise(65)); // Blocks of 1 and 64 samples.
    plugin.effect.offsets.clear();
    std::vector<float> sound(200);
    float* const channels[] = {sound.data(), sound.data()};
    plugin.ProcessAudio(channels, channels, 200);
    EXPECT_THAT(plugin.effect.offsets, ElementsAre(0, 64, 128, 192));
}

TEST(AudioRoad, ParametersGlideInLongBlocksOnly)
{
    TestPlugin plugin;
    plugin.SetGlideStep(256);
    const Stereo noise = MakeStereoNoise(1024);
    const auto play = [&](double gain, int samples) {
        plugin.effect.gains.clear();
        plugin.SetParameter(0, gain / 2);
        std::vector<float> output(1024);
        const float* inputs[] = {noise[0].data(), noise[1].data()};
        float* outputs[] = {output.data(), output.data()};
        plugin.ProcessAudio(inputs, outputs, samples);
        return plugin.effect.gains;
    };
    EXPECT_THAT(play(0.5, 1024), Each(0.5)) << "the first block starts where it is";
    EXPECT_THAT(play(0.2, 256), ElementsAre(0.2));
    EXPECT_THAT(play(0.6, 1024),
                ElementsAre(DoubleNear(.2, 1e-9), DoubleNear(.3, 1e-9), DoubleNear(.4, 1e-9), DoubleNear(.5, 1e-9)));
    EXPECT_THAT(play(0.6, 1024), Each(0.6));
}

TEST(AudioRoad, EffectsGetNoMoreThanTheyTake)
{
    TestPlugin plugin(new TestEffect(0, 64));
    Play(plugin, MakeStereoNoise(1000));
    EXPECT_THAT(plugin.effect.blocks, Each(testing::Le(64)));
    EXPECT_EQ(std::accumulate(plugin.effect.blocks.begin(), plugin.effect.blocks.end(), 0), 1000);
}

TEST(AudioRoad, TheHostHearsOfEditsAndNotes)
{
    Host host;
    TestPlugin plugin;
    plugin.SetHostAdapter(&host);
    plugin.effect.voices.SetValue(8);
    EXPECT_TRUE(host.edits.empty()) << "what the host itself may have set";
    plugin.SendEdit(plugin.effect.voices);
    plugin.SendEdit(plugin.effect.hidden);
    EXPECT_THAT(host.edits, ElementsAre(std::pair(1, 1.0)));
    plugin.GenerateNote(0, 3, 60, 0.999, true);
    plugin.GenerateNote(0, 3, 60, 1, false);
    EXPECT_THAT(host.notes, ElementsAre(ElementsAre(0x93, 60, 126), ElementsAre(0x83, 60, 127)));
}

TEST(AudioRoad, OnlyAnEffectThatWantsTheTransportLearnsTheTempo)
{
    struct TempoReader : ZyAudioEffectProcessor
    {
        explicit TempoReader(double& place) : tempo(place) {}
        void Process(const ZyProcessInfo& info, const float* const*, float* const*, int) override
        {
            tempo = info.tempo;
        }
        double& tempo;
    };
    struct Plugin : ZyAudioPlugin
    {
        explicit Plugin(bool wantsTransport) { m_wantsTransport = wantsTransport; }
        std::unique_ptr<ZyAudioEffectProcessor> CreateProcessor(const ZyEffectChannels&, double) override
        {
            return std::make_unique<TempoReader>(tempo);
        }
        double tempo = 0;
    };
    for (const bool wantsTransport : {false, true})
    {
        Plugin plugin(wantsTransport);
        plugin.InitProcessing();
        Play(plugin, MakeStereoNoise(1));
        EXPECT_EQ(plugin.tempo, wantsTransport ? 120 : -1);
    }
}
