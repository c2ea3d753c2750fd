#include "plugin/ZyTarvelonAudioEffectPlugin.h"
#include "presets/ZyPresetManager.h"
#include "samples/ZySampleFiles.h"
#include "support/AllocationCounter.h"
#include "support/ComesTrue.h"
#include "support/LockCounter.h"
#include "support/TemporarySettings.h"
#include "test-effect/ModulationEffect.h"

#include "support/DeafHost.h"
#include "support/XmlItems.h"

#include <cstdlib>
#include <gmock/gmock.h>
#include <thread>

using testing::ElementsAre;

namespace
{
using Sound = std::vector<float>;

class Modulation : public testing::Test, private DeafHost
{
protected:
    Modulation()
    {
        plugin.SetHostAdapter(this);
        plugin.SetHostSampleRate(4000);
        effect.tone.SetValue(true);
        effect.pitch.SetValue(23.7);
        effect.generator.UpdateEdited();
    }
    ~Modulation() override { plugin.SetHostAdapter(nullptr); }

    int Find(const ZyString& id) const
    {
        const int index = plugin.GetParameterList().Match(id).value_or(-1);
        EXPECT_EQ(plugin.GetParameterID(index), id);
        return index;
    }
    void Set(const ZyString& id, double position) { plugin.SetParameter(Find(id), position); }
    double Get(const ZyString& id) const { return plugin.GetParameter(Find(id)); }

    /// Does at once what the workers are about to do.
    void Settle()
    {
        effect.generator.GetModel();
        effect.envelope.GetModel();
        effect.adsr.GetModel();
    }

    void Play(std::span<float> sound)
    {
        float* const outputs[8] = {sound.data()};
        plugin.ProcessAudio(nullptr, outputs, static_cast<int>(sound.size()));
    }

    /// A second of the tone from its start.
    Sound Listen()
    {
        plugin.ResetProcessing();
        Sound sound(4000);
        Play(sound);
        return sound;
    }

    /// The IDs from the first to the last that change nothing in the sound.
    std::vector<std::string> FindUnheard(const ZyString& first, const ZyString& last)
    {
        std::vector<std::string> unheard;
        for (int index = Find(first), end = Find(last); index <= end; ++index)
        {
            const double position = plugin.GetParameter(index);
            const Sound before = Listen();
            plugin.SetParameter(index, position < 0.5 ? position + 0.07 : position - 0.07);
            Settle();
            if (std::ranges::equal(before, Listen(), [](float a, float b) { return std::abs(a - b) < 1e-6; }))
                unheard.push_back(plugin.GetParameterID(index).ToUTF8());
        }
        return unheard;
    }

    ModulationEffect& effect = *new ModulationEffect;
    ZyTarvelonAudioEffectPlugin plugin{"Test", std::unique_ptr<ModulationEffect>(&effect), {}};
    std::vector<std::string> sent;

private:
    void SendAutomation(int index, double) override { sent.push_back(plugin.GetParameterID(index).ToUTF8()); }
};
} // namespace

TEST_F(Modulation, EveryEntryIsHeard)
{
    EXPECT_THAT(FindUnheard("Tone - Pitch", "Tone - Level"), ElementsAre());
    EXPECT_THAT(FindUnheard("ADSR - Delay", "ADSR - Reserved"), ElementsAre("ADSR - Reserved"));
    // The last point begins no segment.
    EXPECT_THAT(FindUnheard("Envelope - Point 1 X", "Envelope - Point 5 smoothness"),
                ElementsAre("Envelope - Point 5 curvature"));

    ZySignalGenerator& generator = effect.generator.GetEdited();
    generator.steps.count = 32;
    generator.steps.isBaseLowest = false;
    generator.stepDepth = 0.5;
    generator.ComputeWaveform();
    effect.generator.CommitEdit(plugin);
    EXPECT_THAT(FindUnheard("Generator - Shape", "Generator - Smoothness"), ElementsAre());
    EXPECT_THAT(FindUnheard("Generator - Step sequencer - Value 1", "Generator - Shape harmonics - Phase 7"),
                ElementsAre());

    effect.generator.UpdateEdited();
    auto sample = std::make_shared<ZySampleBuffer>(1, 44100, 20000);
    for (std::size_t i = 0; i < sample->GetLength(); ++i)
        sample->GetChannel(0)[i] = static_cast<float>(std::sin(static_cast<double>(i) / 30));
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    generator.harmonics.seed = 1;
    generator.harmonics.count = 64;
    generator.harmonics.sampleRatio = 0.5;
    generator.harmonics.loadedSample = sample;
    generator.harmonics.Generate();
    generator.ComputeWaveform();
    effect.generator.CommitEdit(plugin);
    EXPECT_THAT(FindUnheard("Generator - Generator - Harmonicity", "Generator - Harmonics - Phase 64"), ElementsAre());
}

TEST_F(Modulation, RequestsReadBackAtOnceAndAreHeardWithoutHelp)
{
    const Sound before = Listen();
    Set("Generator - Shape", 1);
    EXPECT_EQ(Get("Generator - Shape"), 1);
    EXPECT_TRUE(ComesTrue([&] { return Listen() != before; }));
}

TEST_F(Modulation, OfflineRequestsAreHeardFromTheNextBlockOnHoweverTheyCame)
{
    ZySignalGenerator generator;
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    effect.generator.SetModel(generator);
    plugin.SetOffline(true);
    std::vector<Sound> renderings;
    for (int round = 0; round < 20; ++round)
    {
        Set("Generator - Harmonics - Level 3", 0.25); // The next one would replace it, if it came later.
        if (round % 2)
            std::this_thread::yield();
        Set("Generator - Generator - Fullness", 1);
        Set("Envelope - Point 2 Y", 0.125);
        renderings.push_back(Listen());
        Set("Generator - Generator - Fullness", 0.5);
        Set("Envelope - Point 2 Y", 0.5);
        EXPECT_NE(Listen(), renderings.back());
    }
    EXPECT_THAT(renderings, testing::Each(renderings.front()));

    const Sound before = Listen();
    plugin.SetOffline(false);
    Set("Envelope - Point 2 Y", 1);
    EXPECT_TRUE(ComesTrue([&] { return Listen() != before; }));
}

TEST_F(Modulation, ANoteWaitsWhereItsReleaseBegins)
{
    ZyAutomatedADSR adsr;
    adsr.sustain = 0.75;
    adsr.delay = 0.5;
    effect.adsr.SetModel(adsr);
    const ZyPlayedADSR& played = effect.adsr.GetPlayed();
    EXPECT_NEAR(played.curve.GetValueAt(played.releaseStart), 0.75, 1e-9);
    EXPECT_LT(played.curve.GetValueAt(played.releaseStart + 0.01), 0.75);
    EXPECT_NEAR(played.end - played.releaseStart, adsr.release, 1e-9);

    Set("ADSR - Release", 0);
    Settle();
    const ZyPlayedADSR& abrupt = effect.adsr.GetPlayed();
    EXPECT_NEAR(abrupt.curve.GetValueAt(abrupt.releaseStart), 0.75, 1e-9);
    EXPECT_EQ(abrupt.curve.GetValueAt(abrupt.end), 0);
}

TEST(NewInstance, StandsAtTheDefaultsThatTheHostIsTold)
{
    const ZyTarvelonAudioEffectPlugin plugin("Test", std::make_unique<ModulationEffect>(), {});
    for (int index = 0; index < plugin.GetParameterCount(); ++index)
        EXPECT_EQ(plugin.GetParameterDefaultValue(index), plugin.GetParameter(index))
            << plugin.GetParameterID(index).ToUTF8();
}

TEST_F(Modulation, EntriesShowAndParseTheirTexts)
{
    const std::tuple<const char*, const char*, double, const char*> cases[] = {
        {"Generator - Shape", "7.5", 0.5, "50% More harmonics, 50% Disharmonics"},
        {"Generator - Step sequencer - Value 32", "50", 0.75, "50.0%"},
        {"Generator - Step sequencer - Shape 2", "Sine saw", 19 / 37.0, "Sine saw"},
        {"Generator - Step sequencer - Shape 2", "40", 1, ""},
        {"Generator - Shape harmonics - Level 1", "-50", 0.25, "-50.0%"},
        {"Generator - Shape harmonics - Phase 1", "25", 0.25, "25.0%"},
        {"ADSR - Attack", "625", 0.5, "625 ms"},
        {"ADSR - Attack shape", "-100", 0, "-100.0%"},
        {"ADSR - Reserved", "0.3", 0.3, "0.300000"},
        {"Envelope - Point 2 curvature", "0,0 %", 0.5, "0.00%"}};
    for (const auto& [id, typed, position, shown] : cases)
    {
        EXPECT_NEAR(plugin.ParseParameterValueName(Find(id), typed).value_or(-1), position, 1e-9) << id;
        EXPECT_FALSE(plugin.ParseParameterValueName(Find(id), "nonsense")) << id;
        Set(id, position);
        Settle();
        EXPECT_NEAR(Get(id), position, 1e-7) << id;
        EXPECT_EQ(plugin.GetParameterValueName(Find(id)).ToUTF8(), shown) << id;
    }
}

TEST_F(Modulation, EnvelopePointsKeepTheirOrderAndTheirLocks)
{
    ZyEnvelope envelope;
    envelope.points = {{0.2, 0.5, ZyEnvelope::Locked}, {0.4, 0.5, ZyEnvelope::FixedY}, {0.6, 0.5}};
    effect.envelope.SetModel(envelope);
    for (const char* entry : {"1 X", "1 curvature", "2 X", "2 Y"})
        Set(ZyString("Envelope - Point ") + entry, 0);
    Set("Envelope - Point 4 Y", 1);
    envelope.points[1].x = 0.2 + 1e-10;
    EXPECT_EQ(effect.envelope.GetModel(), envelope);
    EXPECT_EQ(Get("Envelope - Point 4 Y"), 0);
    EXPECT_EQ(plugin.GetParameterValueName(Find("Envelope - Point 4 Y")), "");
    EXPECT_EQ(plugin.GetParameterValueNameFrom01(Find("Envelope - Point 4 Y"), 0.5), "50.0%");

    Set("Envelope - Point 3 X", 0.9);
    Set("Envelope - Point 2 X", 0.8);
    Settle();
    EXPECT_DOUBLE_EQ(Get("Envelope - Point 2 X"), 0.8);
}

TEST_F(Modulation, OneHarmonicDoesNotDropAWaitingChangeOfTheSettings)
{
    ZyHarmonics expected = effect.generator.GetModel().harmonics;
    expected.fullness = 1;
    expected.Generate();
    expected.magnitudes[2] = 0.25;
    Set("Generator - Generator - Fullness", 1);
    Set("Generator - Harmonics - Level 3", 0.25);
    EXPECT_EQ(effect.generator.GetModel().harmonics.magnitudes, expected.magnitudes);

    Set("Generator - Generator - Fullness", 1); // As hosts repeat it.
    EXPECT_EQ(effect.generator.GetModel().harmonics.magnitudes, expected.magnitudes);
}

TEST_F(Modulation, EditsAndAutomationDoNotUndoEachOther)
{
    ZySignalGenerator& edited = effect.generator.GetEdited();
    edited.steps.values[4] = 0.5;
    Set("Generator - Smoothness", 0.25);
    Settle();
    EXPECT_TRUE(effect.generator.UpdateEdited());
    EXPECT_FALSE(effect.generator.UpdateEdited());
    EXPECT_EQ(edited.smoothness, 0.25);

    Set("Generator - Custom morph", 0.75);
    effect.generator.CommitEdit(plugin);
    EXPECT_THAT(sent, ElementsAre("Generator - Step sequencer - Value 5"));
    EXPECT_EQ(Get("Generator - Step sequencer - Value 5"), 0.75);
    EXPECT_EQ(Get("Generator - Custom morph"), 0.75);
    EXPECT_TRUE(effect.generator.UpdateEdited());
    EXPECT_EQ(edited.GetWaveform().samples, effect.generator.GetModel().GetWaveform().samples);
}

TEST_F(Modulation, AHarmonicThatTheHostHoldsStaysInTheEditor)
{
    for (const double fullness : {0.9, 1.0})
    {
        Set("Generator - Generator - Fullness", fullness);
        Set("Generator - Harmonics - Level 2", 0.25);
        Settle();
        EXPECT_TRUE(effect.generator.UpdateEdited());
        EXPECT_EQ(effect.generator.GetEdited().harmonics.magnitudes, effect.generator.GetModel().harmonics.magnitudes);
    }
    effect.generator.CommitEdit(plugin);
    EXPECT_THAT(sent, ElementsAre());
}

TEST_F(Modulation, RepeatedValuesPrepareNothingNew)
{
    const auto automate = [this] {
        Set("Generator - Smoothness", 0.3);
        Set("Generator - Step sequencer - Shape 1", 0.5); // Between two shapes.
        Settle();
        return &effect.generator.GetPlayed();
    };
    const ZyWaveform* const first = automate();
    EXPECT_EQ(automate(), first);
}

TEST_F(Modulation, AProjectWithRoundedValuesKeepsTheHarmonicsThatTheUserDrew)
{
    ZySignalGenerator generator;
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    generator.harmonics.fullness = generator.harmonics.fundamentalMinimum = 1 / 3.0;
    generator.harmonics.magnitudes = {1, 0.5, 0.25};
    effect.generator.SetModel(generator);
    for (int index = 0; index < plugin.GetParameterCount(); ++index)
        plugin.SetParameterFromHost(index, ZyString::FromDouble(plugin.GetParameter(index), 6).ToDouble());
    EXPECT_EQ(effect.generator.GetModel().harmonics.magnitudes, generator.harmonics.magnitudes);
}

TEST_F(Modulation, StateLeavesTheLoadedSample)
{
    ZySignalGenerator generator;
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    generator.shape = 2;
    generator.harmonics.sampleFilePath = "note.wav";
    generator.harmonics.loadedSample = std::make_shared<ZySampleBuffer>();
    effect.generator.SetModel(generator);
    ASSERT_TRUE(plugin.LoadState(plugin.StoreState()));
    EXPECT_EQ(effect.generator.GetModel().shape, 2);
    EXPECT_EQ(effect.generator.GetModel().harmonics.loadedSample, generator.harmonics.loadedSample);
}

TEST_F(Modulation, AutomationOfATimbreFromASampleReadsItsFileWithoutAnEditor)
{
    const TemporaryFolder folder;
    const std::string file = folder.GetPath() / "note.flac";
    ASSERT_EQ(std::system(("sox -n -r 44100 " + file + " synth 1 sawtooth 220 tremolo 3").c_str()), 0);
    ZySignalGenerator generator;
    generator.mode = ZySignalGenerator::Mode::Harmonics;
    generator.harmonics.count = ZyHarmonics::maxCount; // The others aren't stored.
    generator.harmonics.sampleFilePath = file;
    generator.harmonics.TakeSample(std::make_shared<ZySampleBuffer>(ZyLoadAudioFile(file)));
    generator.ComputeWaveform();
    effect.generator.SetModel(generator);
    const auto project = plugin.StoreState();

    const std::pair<const char*, double ZyHarmonics::*> moved[] = {
        {"Generator - Post-processor - Sharpen", &ZyHarmonics::postProcessSharpen},
        {"Generator - Post-processor - Harmonize", &ZyHarmonics::postProcessHarmonize},
        {"Generator - Generator - Sample ratio", &ZyHarmonics::sampleRatio},
    };
    const auto reopen = [&] {
        effect.generator.SetModel({}); // It forgets the sample.
        ASSERT_TRUE(plugin.LoadState(project));
        EXPECT_EQ(effect.generator.GetModel().harmonics.loadedSample, nullptr) << "opening a project stays quick";
    };
    for (const bool isOffline : {true, false})
    {
        plugin.SetOffline(isOffline);
        for (const auto& [id, setting] : moved)
        {
            ZySignalGenerator expected = generator;
            expected.harmonics.*setting = 0.25;
            expected.harmonics.Generate();
            expected.ComputeWaveform();
            reopen();
            Set(id, setting == &ZyHarmonics::postProcessSharpen ? 0.625 : 0.25);
            const auto hasArrived = [&] {
                plugin.SetOffline(isOffline); // As hosts say with each block: files take long.
                Listen();
                return testing::Value(effect.generator.GetPlayed().samples,
                                      testing::Pointwise(testing::FloatNear(1e-4f), expected.GetWaveform().samples));
            };
            EXPECT_TRUE(!isOffline || hasArrived()) << id;
            EXPECT_TRUE(ComesTrue(hasArrived)) << id;
            EXPECT_TRUE(effect.generator.UpdateEdited());
            EXPECT_TRUE(effect.generator.GetEdited().harmonics.loadedSample) << "an editor has it too";
        }
    }

    std::filesystem::remove(file);
    plugin.SetOffline(true);
    reopen();
    Set("Generator - Post-processor - Sharpen", 0.625);
    Listen();
    const ZyHarmonics left = effect.generator.GetModel().harmonics;
    EXPECT_EQ(left.sampleFilePath.ToUTF8(), file);
    EXPECT_THAT(left.magnitudes, testing::Pointwise(testing::FloatNear(1e-6f), generator.harmonics.magnitudes));
    plugin.GenerateRandomSettings(0.1);
    EXPECT_TRUE(ComesTrue([&] { return effect.generator.GetModel().harmonics.magnitudes != left.magnitudes; }));
}

TEST_F(Modulation, APresetOfTheToneBringsItsSoundBackAndLeavesTheRest)
{
    const TemporarySettings home;
    ZyPresetManager& presets = *effect.GetGroupPresets(effect.tone);
    const Sound stored = Listen();
    presets.GetList().AddPreset(ZyXMLItem(), presets.MakePreset("Low"));
    effect.tone.SetValue(false);
    effect.pitch.SetValue(500);
    effect.level.SetValue(1);
    effect.voices.SetValue(7);

    ASSERT_TRUE(presets.StepPreset(1));
    EXPECT_THAT(Listen(), testing::Pointwise(testing::FloatNear(1e-4f), stored));
    EXPECT_EQ(effect.voices.GetValue(), 7);
    EXPECT_THAT(sent, testing::Contains("Tone - Pitch"));
}

TEST_F(Modulation, StateHoldsGeneratorEnvelopeAndADSRAndADamagedOneIsRefused)
{
    Set("ADSR - Release", 0.25);
    Set("ADSR - Reserved", 0.75);
    Set("Generator - Transformations - Skew", 0.75);
    Set("Envelope - Point 2 Y", 0.125);
    const auto state = plugin.StoreState();
    const Sound stored = Listen();
    Set("ADSR - Release", 1);
    Set("ADSR - Reserved", 1);
    Set("Generator - Transformations - Skew", 0);
    Set("Envelope - Point 2 Y", 1);
    effect.level.SetValue(1);

    ZyXMLItem settings = ReadXml(state);
    settings.GetRequiredSubItem("SpecialParameter").AddSubItem("CustomSample");
    ZyMemoryStream damaged;
    ZyXML::Write(settings, damaged);
    EXPECT_FALSE(plugin.LoadState(damaged.GetData()));
    EXPECT_EQ(Get("Envelope - Point 2 Y"), 1);
    EXPECT_EQ(Get("Tone - Level"), 1);

    ASSERT_TRUE(plugin.LoadState(state));
    effect.generator.CommitEdit(plugin); // An editor that has not seen the state yet.
    EXPECT_EQ(Listen(), stored);
    EXPECT_DOUBLE_EQ(Get("ADSR - Release"), 0.25);
    EXPECT_EQ(Get("ADSR - Reserved"), 0.75);
    EXPECT_TRUE(effect.generator.UpdateEdited());
    EXPECT_EQ(effect.generator.GetEdited().operations.skew, 0.5);
}

TEST_F(Modulation, RandomSettingsStayInTheirRanges)
{
    const ZySignalGenerator first = effect.generator.GetModel();
    const ZyEnvelope envelope = effect.envelope.GetModel();
    bool hasOtherTimbres = false; // One of them may well be a plain sine, as the first is.
    for (int round = 0; round < 40; ++round)
    {
        plugin.GenerateRandomSettings(round % 4 ? 0.9 : 1);
        EXPECT_THAT(effect.generator.GetModel().stepDepth, testing::DoubleNear(0.5, 0.5));
        EXPECT_LE(effect.adsr.GetModel().attack, 0.1);
        hasOtherTimbres |= effect.generator.GetModel().harmonics.magnitudes != first.harmonics.magnitudes;
    }
    EXPECT_NE(effect.generator.GetModel().envelopeDepth, first.envelopeDepth);
    EXPECT_TRUE(hasOtherTimbres);
    EXPECT_EQ(effect.generator.GetModel().steps, first.steps);
    EXPECT_EQ(effect.envelope.GetModel(), envelope);
    EXPECT_EQ(effect.adsr.GetModel().delay, 0);
}

TEST_F(Modulation, AudioThreadNeitherLocksNorAllocatesWhileOthersEditAndStore)
{
    std::vector<int> entries;
    for (int index = 0; index < plugin.GetParameterCount(); ++index)
    {
        const std::string id = plugin.GetParameterID(index).ToUTF8();
        if (id.starts_with("Generator") || id.starts_with("Envelope") || id.starts_with("ADSR"))
            entries.push_back(index);
    }
    const auto count = static_cast<int>(entries.size());
    ASSERT_EQ(count, 4 + 32 + 32 + 4 + 14 + 138 + 20 + 11);
    plugin.InitProcessing();
    std::atomic<int> blocks = 0;
    std::jthread audio([&](std::stop_token stop) {
        std::array<float, 64> sound;
        const int before = allocationCount + lockCount;
        for (; !stop.stop_requested(); ++blocks)
        {
            plugin.SetParameter(entries[static_cast<std::size_t>(blocks % count)], blocks % 101 / 100.0);
            Play(sound);
        }
        EXPECT_EQ(allocationCount + lockCount, before);
    });
    std::jthread host([&](std::stop_token stop) {
        while (!stop.stop_requested())
            plugin.StoreState();
    });
    for (std::size_t round = 0; round < 30 || blocks < 4 * count; ++round)
    {
        effect.generator.UpdateEdited();
        effect.generator.GetEdited().steps.count = static_cast<int>(round % 32 + 1);
        effect.generator.CommitEdit(plugin);
        effect.envelope.UpdateEdited();
        effect.envelope.GetEdited().points.resize(round % 7, {1, 1, ZyEnvelope::FixedX});
        effect.envelope.CommitEdit(plugin);
    }
}

TEST(LaterVersion, WhatItAddsLeavesTheHostsNumbers)
{
    struct Later : ModulationEffect
    {
        ZyParameterBool& pulse = AddParameter<ZyParameterBool>(ZyParameterInfo{.name = "Pulse", .order = zyLaterOrder});
        ZyParameterADSR& fade =
            AddSpecialParameter<ZyParameterADSR>(ZyParameterSpecialBase::Info{.name = "Fade", .order = zyLaterOrder});
    };
    const ZyTarvelonAudioEffectPlugin before("Test", std::make_unique<ModulationEffect>(), {});
    const ZyTarvelonAudioEffectPlugin later("Test", std::make_unique<Later>(), {});
    EXPECT_EQ(later.GetParameterCount(), before.GetParameterCount() + 12);
    for (int index = 0; index < before.GetParameterCount(); ++index)
        ASSERT_EQ(later.GetParameterID(index), before.GetParameterID(index)) << index;
}
