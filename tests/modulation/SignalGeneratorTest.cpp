#include "core/ZyException.h"
#include "modulation/ZySignalGenerator.h"
#include "support/XmlItems.h"

#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>
#include <numbers>

using namespace ZySignalShapes;

namespace
{
using Generator = ZySignalGenerator;

double Sine(double cycles) { return std::sin(2 * std::numbers::pi * cycles); }

double GetDistance(const Period& a, const Period& b)
{
    double distance = 0;
    for (std::size_t i = 0; i < periodLength; ++i)
        distance = std::max<double>(distance, std::abs(a[i] - b[i]));
    return distance;
}

ZyXMLItem Store(const Generator& generator)
{
    ZyXMLItem item("value");
    generator.StoreToXml(item);
    return item;
}

/// 210 samples to a period; the third harmonic has a quarter of the fundamental's amplitude.
std::shared_ptr<ZySampleBuffer> MakeNote(std::size_t length, double level = 0.5)
{
    auto note = std::make_shared<ZySampleBuffer>(1, 44100, length);
    for (std::size_t i = 0; i < length; ++i)
        note->GetChannel(0)[i] = static_cast<float>(
            level * (Sine((static_cast<double>(i) + 0.1) / 210) + Sine((static_cast<double>(i) + 0.1) / 70) / 4));
    return note;
}

ZyHarmonics Generate(const std::function<void(ZyHarmonics&)>& change)
{
    ZyHarmonics harmonics;
    harmonics.seed = 7;
    harmonics.harmonicity = harmonics.slope = 0;
    harmonics.fullness = harmonics.fundamentalMinimum = 1;
    change(harmonics);
    harmonics.Generate();
    return harmonics;
}
} // namespace

TEST(SignalShapes, HoldTheirValues)
{
    const double root = std::sqrt(0.5);
    const std::tuple<int, std::size_t, double> shapes[] = {{0, 1024, 0.0625},
                                                           {1, 5120, -0.5},
                                                           {2, 3072, 0.0625},
                                                           {3, 1024, 0.25},
                                                           {4, 7168, -0.5},
                                                           {5, 1024, root},
                                                           {6, 1024, root / 2 + 0.3},
                                                           {8, 8191, 0},
                                                           {9, 1024, std::sqrt(root)},
                                                           {10, 1024, std::pow(root, 0.2)},
                                                           {10, 4096, 0},
                                                           {11, 0, 0},
                                                           {11, 1, 1 / 15.0},
                                                           {11, 15, 1},
                                                           {11, 4080, 1},
                                                           {11, 4095, 0},
                                                           {11, 4097, -1 / 15.0},
                                                           {12, 6144, 0.25},
                                                           {13, 6144, -0.5},
                                                           {14, 0, 38 * 2 / 32767.0 - 1},
                                                           {15, 0, 0xCCDD1122 % 1000000 * 2e-6 - 1}};
    for (const auto& [shape, sample, value] : shapes)
        EXPECT_NEAR(GetShape(shape)[sample], value, 1e-6) << shape << " " << sample;

    const double third = 1 / 3.0;
    const std::tuple<int, const char*, double> atAThird[] = {
        {0, "Default", 1},
        {4, "Sqr down", 4 / 9.0},
        {12, "Sine down", 0.75},
        {16, "Step right", 1},
        {18, "Saw down", third},
        {19, "Sine saw", 0.75},
        {22, "Wobble 2", std::pow(2 * third, 1.6) * (0.8 + 0.2 * third)},
        {33, "Wobble 1 mirror", std::pow(2 * third, 0.625)},
        {37, "", 1}};
    for (const auto& [shape, name, value] : atAThird)
    {
        EXPECT_EQ(stepShapeNames.GetName(shape), name);
        EXPECT_NEAR(GetStepShape(shape)[341], value, 1e-6) << name;
    }
}

TEST(StepSequence, StepsShareThePeriodAndRiseFromTheirBase)
{
    ZyStepSequence steps;
    steps.count = 3;
    steps.types = {0, 37, 15};
    Period period;
    const auto pick = [&] { return std::array{period[2729], period[2730], period[5460], period[5461], period[8191]}; };
    steps.Render(period, 0.5);
    EXPECT_THAT(pick(), testing::ElementsAre(0.5, -0.5, -0.5, -1, 0.5));
    steps.isBaseLowest = false;
    steps.Render(period, 1);
    EXPECT_THAT(pick(), testing::ElementsAre(1, -1, -1, 0, 1));
}

TEST(StepSequence, StepsThatAreNotInUseComeBackToo)
{
    ZyStepSequence steps, loaded;
    steps.count = 3;
    steps.values[20] = 0.25;
    steps.types[21] = 5;
    ZyXMLItem item;
    steps.StoreToXml(item);
    loaded.LoadFromXml(item);
    EXPECT_EQ(loaded, steps);
    loaded.LoadFromXml(ParseQuoted("<Step StepItemCount='1' Item0='0.5'/>")); // By an older version.
    steps.count = 1;
    steps.values[0] = 0.5;
    EXPECT_EQ(loaded, steps);
}

TEST(StepSequence, PresetsHoldAllLevelsAndCannotOverrunThem)
{
    ZyStepSequence steps, loaded;
    steps.values[31] = 0.5;
    steps.types[2] = 5;
    ZyXMLItem preset("preset");
    steps.StorePreset(preset, ZyStepSequence::Shapes::With);
    EXPECT_EQ(preset.GetAttribute("Item31"), "0.500000");
    EXPECT_FALSE(preset.HasAttribute("Types1"));
    loaded.LoadPreset(preset, ZyStepSequence::Shapes::Without);
    EXPECT_EQ(loaded.types[2], 0);
    preset.SetAttributeInt("Count", 4000);
    loaded.LoadPreset(preset, ZyStepSequence::Shapes::With);
    steps.count = 32;
    EXPECT_EQ(loaded, steps);
}

TEST(SignalGenerator, SettingsShapeTheWaveform)
{
    struct Case
    {
        const char* attributes;
        const char* children;
        double phase, value;
    };
    // Shape 13 falls evenly from 1 to -1, and so shows from where each value was taken.
    const Case cases[] = {
        {"", "", 0.125, Sine(0.125)},
        {"value='4.5'", "", 0.125, (0.5 + Sine(0.125)) / 2},
        {"value='20'", "", 0, GetShape(15)[0]},
        {"EnvelopeDepth='1'", "", 0.125, 0.5},
        {"EnvelopeDepth='0.5'", "", 0.125, (0.5 + Sine(0.125)) / 2},
        {"", "<Step StepDepth='1' StepItemCount='2' Item0='0.05' Item1='-0.02'/>", 0.75, -0.2},
        {"", "<Step StepDepth='0.5' StepItemCount='1' Item0='1'/>", 0, 1 / 3.0},
        {"EnvelopeDepth='1'", "<Step StepDepth='0.5' StepItemCount='1' Item0='1'/>", 0, 0.5},
        {"value='13'", "<Operations Phase='0.25'/>", 0.5, 0.5},
        {"value='13'", "<Operations Phase='-0.25'/>", 0.5, -0.5},
        {"value='13'", "<Operations Phase='1'/>", 0.25, 0.5},
        {"value='13'", "<Operations Skew='1'/>", 0.25, 0.125},
        {"value='13'", "<Operations FullSkew='0.30103'/>", 0.5, 0.5},
        {"value='13'", "<Operations FullSkew='-0.30103'/>", 0.5, -0.5},
        {"value='13'", "<Operations Halve='0.5'/>", 0.75, 0},
        {"value='13'", "<Operations Halve='9'/>", 0.5, 0.5},
        {"value='13'", "<Operations Harmonic3='1'/>", 0.25, 0},
        {"value='1'", "<Operations Harmonic2='1' HarmonicPhase2='0.25'/>", 0.5, 0.5},
        {"value='13'",
         "<Operations TransformEnable='1'><Transform><Point/><Point x='1' y='0.5'/></Transform></Operations>", 0.5,
         0.5},
        {"",
         "<Operations AmplitudeTransformEnable='1'><AmplitudeTransform><Point x='-1'/><Point x='1' "
         "y='1'/></AmplitudeTransform></Operations>",
         0, 0.5},
        {"value='13' Smoothness='1'", "", 0, 0},
        {"Mode='harmonics'", "<Harmonics Count='1' X0='1' Y0='0.25'/>", 0.125, Sine(0.375)},
        {"Mode='Harmonics'", "<Harmonics Count='2' X1='0.5'/>", 0.125, 1},
    };
    for (const auto& [attributes, children, phase, value] : cases)
    {
        Generator generator;
        generator.LoadFromXml(ParseQuoted(std::string("<g ") + attributes + ">" + children + "</g>"));
        EXPECT_NEAR(generator.GetWaveform().GetValueAt(phase), value, 0.006) << attributes << children;
    }
}

TEST(SignalGenerator, CustomSampleIsSqueezedAndNormalized)
{
    Generator generator;
    EXPECT_THROW(generator.SetCustomSample({}), ZyException);
    generator.customSampleDepth = 1;
    generator.ComputeWaveform();
    EXPECT_EQ(generator.customSampleDepth, 0);

    ZySampleBuffer sample(2, 44100, 4096);
    sample.GetChannel(0)[1] = -0.25;
    sample.GetChannel(1)[0] = 1;
    generator.SetCustomSample(sample);
    generator.customSampleDepth = 1;
    generator.ComputeWaveform();
    EXPECT_EQ(generator.GetWaveform().samples, (Period{0, 0, -1, -1}));
}

TEST(SignalGenerator, HarmonicsResembleTheShapeTheyCameFrom)
{
    Generator generator;
    generator.shape = 7;
    generator.operations.phase = 0.1;
    generator.ComputeWaveform();
    const Period shape = generator.GetWaveform().samples;
    generator.ConvertToHarmonics();
    EXPECT_EQ(generator.mode, Generator::Mode::Harmonics);
    EXPECT_NEAR(generator.harmonics.magnitudes[1], std::sqrt(0.6), 1e-3);
    EXPECT_NEAR(generator.harmonics.phases[0], 0.9, 1e-3);
    EXPECT_LT(GetDistance(generator.GetWaveform().samples, shape), 1e-3);
}

TEST(SignalGenerator, BothModesComeBackWhicheverIsOn)
{
    Generator generator, loaded;
    generator.shape = 2.5;
    generator.smoothness = generator.envelopeDepth = generator.stepDepth = generator.customSampleDepth = 0.25;
    generator.envelope.points[1].c = generator.operations.harmonicPhases[6] = generator.operations.skew = 0.5;
    generator.steps.types[3] = 9;
    generator.steps.isBaseLowest = false;
    generator.currentPreset.index = 4;
    generator.SetCustomSample(*MakeNote(300));
    generator.ComputeWaveform();
    loaded.LoadFromXml(Store(generator));
    EXPECT_EQ(loaded.GetWaveform().samples, generator.GetWaveform().samples);
    EXPECT_EQ(loaded.operations, generator.operations);
    EXPECT_EQ(loaded.currentPreset.index, 4);

    generator.mode = Generator::Mode::Harmonics;
    generator.shape = 7;
    generator.harmonics.seed = 0xFEDCBA9876543210;
    generator.harmonics.postProcessNoise = 0.5;
    generator.harmonics.Generate();
    generator.ComputeWaveform();
    loaded.LoadFromXml(Store(generator));
    EXPECT_EQ(loaded.GetWaveform().samples, generator.GetWaveform().samples);
    loaded.harmonics.Generate();
    EXPECT_EQ(loaded.harmonics.magnitudes, generator.harmonics.magnitudes);

    Generator another;
    another.LoadFromXml(Store(generator));
    for (Generator* const each : {&generator, &another})
    {
        each->mode = Generator::Mode::Normal;
        each->ComputeWaveform();
    }
    EXPECT_EQ(another.GetWaveform().samples, generator.GetWaveform().samples) << "the drawn shape";
}

TEST(SignalGenerator, SettingsOfOneModeLeaveTheOtherAsItWas)
{
    Generator generator;
    generator.shape = 2.5;
    generator.harmonics.magnitudes[3] = 0.5;
    generator.LoadFromXml(ParseQuoted("<g Mode='Harmonics' value='1'><Harmonics Count='1' X0='0.25'/></g>"));
    EXPECT_EQ(generator.shape, 2.5);
    generator.LoadFromXml(ParseQuoted("<g Mode='Normal' value='4'/>"));
    EXPECT_EQ(generator.shape, 4);
    EXPECT_EQ(generator.harmonics.magnitudes[0], 0.25);
}

TEST(SignalGenerator, AnEmptiedCurveStaysEmpty)
{
    Generator generator, loaded;
    generator.envelope.points.clear();
    loaded.LoadFromXml(Store(generator));
    EXPECT_TRUE(loaded.envelope.points.empty());
    Generator mixed;
    mixed.LoadFromXml(ParseQuoted("<g><Envelope/></g>"));
    EXPECT_EQ(mixed.envelope.points.size(), 4) << "a mix of presets has lost the points";
}

TEST(SignalGenerator, FailedLoadSaysWhyAndChangesNothing)
{
    Generator harmonic;
    harmonic.ConvertToHarmonics();
    const auto withCount = [&](int count) {
        ZyXMLItem item = Store(harmonic);
        item.GetRequiredSubItem("Harmonics").SetAttributeInt("Count", count);
        return item;
    };
    const std::pair<ZyXMLItem, const char*> cases[] = {
        {withCount(99999), "Value doesn't have correct format."},
        {withCount(-5), "ZLIB stream has not been terminated."},
        {ParseQuoted("<g value='1'><CustomSample/></g>"), "Source compressed stream has invalid content."},
        {ParseQuoted("<g value='1'><Step><Item0/></Step></g>"), "Could not find required attribute (value)."}};
    for (const auto& each : cases)
    {
        Generator generator;
        EXPECT_THAT([&] { generator.LoadFromXml(each.first); },
                    testing::ThrowsMessage<ZyException>(testing::HasSubstr(each.second)));
        EXPECT_EQ(generator.shape, sine);
        EXPECT_EQ(generator.mode, Generator::Mode::Normal);
    }
}

TEST(HarmonicsGenerator, SeriesFollowsSeedAndSettings)
{
    const ZyHarmonics plain = Generate([](auto&) {});
    EXPECT_EQ(plain.analysisStatus, "Sample not loaded or too short.");
    ZyRandomGenerator<std::uint64_t> random(7 * 2882400018ull * 8);
    random.Advance();
    EXPECT_EQ(plain.phases[0], 0);
    EXPECT_FLOAT_EQ(plain.phases[1], static_cast<float>(static_cast<double>(random.Advance()) / 0x1p64));
    EXPECT_FLOAT_EQ(plain.magnitudes[1], static_cast<float>(static_cast<double>(random.Advance()) / 0x1p64));

    const double fifth = 0.8 - std::pow(2 * (12 * std::log2(3) - 19), 2);
    const std::tuple<double ZyHarmonics::*, double, std::size_t, double> factors[] = {
        {&ZyHarmonics::harmonicity, 1, 127, 1},
        {&ZyHarmonics::harmonicity, 1, 2, std::pow(fifth, 5)},
        {&ZyHarmonics::harmonicity, 0.25, 2, (1 + fifth) / 2},
        {&ZyHarmonics::harmonicity, -0.25, 2, 1 - fifth / 2},
        {&ZyHarmonics::harmonicity, -0.5, 2, 1 - fifth},
        {&ZyHarmonics::slope, 0.5, 64, std::pow(0.25, 2.5)},
        {&ZyHarmonics::slope, -0.5, 64, std::pow(0.75, 2.5)}};
    for (const auto& [setting, value, index, factor] : factors)
        EXPECT_NEAR(Generate([&](auto& h) { h.*setting = value; }).magnitudes[index], plain.magnitudes[index] * factor,
                    1e-6)
            << value;

    const ZyHarmonics sparse = Generate([](auto& h) { h.fullness = 0; });
    for (std::size_t i = 0; i < ZyHarmonics::maxCount; ++i)
        EXPECT_EQ(sparse.magnitudes[i] > 0, plain.magnitudes[i] > 1000 / 1201.0) << i;
}

TEST(HarmonicsGenerator, PostProcessorBendsTheLevels)
{
    const auto plain = Generate([](auto&) {}).magnitudes;
    const auto sharp = Generate([](auto& h) { h.postProcessSharpen = 0.5; }).magnitudes;
    const auto clean = Generate([](auto& h) { h.postProcessClean = 0.5; }).magnitudes;
    const auto dense = Generate([](auto& h) { h.postProcessCompress = 1; }).magnitudes;
    const auto noisy = Generate([](auto& h) { h.postProcessNoise = 0.1; }).magnitudes;
    for (std::size_t i = 0; i < plain.size(); ++i)
    {
        const double level = plain[i];
        EXPECT_NEAR(sharp[i], level * level, 1e-6);
        EXPECT_NEAR(clean[i], level < 0.45 ? 0 : level < 0.5 ? (level - 0.45) * 10 : level, 1e-5);
        EXPECT_NEAR(dense[i], level < 0.001 ? level * 999 : 0.999 + level / 1000, 1e-5);
        EXPECT_NEAR(noisy[i], level, 0.1);
    }
    EXPECT_NE(noisy, plain);

    const auto octaves = Generate(
        [](auto& h) { h.postProcessClean = 1, h.slope = -1, h.harmonicity = -1, h.postProcessHarmonize = 0.5; });
    for (int octave = 0; octave <= 8; ++octave)
        EXPECT_FLOAT_EQ(octaves.magnitudes[(1u << octave) - 1], static_cast<float>(std::pow(0.5, octave)));
}

TEST(HarmonicsGenerator, FindsTheHarmonicsOfASampleOfAnyLength)
{
    for (const std::size_t length : {8192, 12000, 60000})
        for (const double position : {-1.0, 0.2, 1.0})
        {
            const ZyHarmonics found =
                Generate([&](auto& h) { h.loadedSample = MakeNote(length), h.samplePosition = position; });
            EXPECT_THAT(found.analysisStatus.ToUTF8(), testing::EndsWith("length of a period 211 samples")) << length;
            EXPECT_FLOAT_EQ(found.magnitudes[0], 1);
            EXPECT_NEAR(found.magnitudes[1], 0, 0.02);
            EXPECT_NEAR(found.magnitudes[2], 0.5, 0.02);
            ASSERT_TRUE(found.analysedPeriod);

            ZyHarmonics other = found;
            other.LoadFromXml(ParseQuoted("<h SampleFilePath='other.wav'/>"));
            EXPECT_EQ(other.analysisStatus, "") << "The sample has gone.";
        }

    const ZyHarmonics silent = Generate([](auto& h) { h.loadedSample = MakeNote(20000, 0); });
    EXPECT_EQ(silent.analysisStatus, "Unable to detect sample pitch.");
    EXPECT_EQ(silent.magnitudes, Generate([](auto&) {}).magnitudes);
}

TEST(HarmonicsGenerator, ATimbreFromASampleStaysUntilTheSampleIsThere)
{
    Generator generator, loaded;
    generator.harmonics = Generate([](auto& h) { h.loadedSample = MakeNote(20000), h.sampleFilePath = "a.wav"; });
    loaded.LoadFromXml(Store(generator));
    ZyHarmonics& harmonics = loaded.harmonics;
    const auto timbre = harmonics.magnitudes;
    harmonics.sampleRatio = harmonics.fullness = 0;
    harmonics.Generate();
    EXPECT_EQ(harmonics.magnitudes, timbre);
    EXPECT_EQ(harmonics.analysisStatus, "Sample not loaded or too short.");

    harmonics.loadedSample = MakeNote(20000);
    harmonics.sampleRatio = 1;
    harmonics.Generate();
    EXPECT_FLOAT_EQ(harmonics.magnitudes[2], generator.harmonics.magnitudes[2]);
    harmonics.LoadFromXml(ParseQuoted("<h SampleFilePath='b.wav'/>"));
    harmonics.Randomize(1);
    harmonics.Generate();
    EXPECT_NE(harmonics.magnitudes, timbre) << "the user wants another timbre";
}

TEST(HarmonicsGenerator, AVariedTimbreWaitsOnlyWhileItsFileMayBeThere)
{
    for (const bool isFileThere : {true, false})
    {
        ZyHarmonics harmonics;
        harmonics.LoadFromXml(ParseQuoted("<h X0='1' X5='0.5' SampleFilePath='a.wav'/>"));
        const auto timbre = harmonics.magnitudes;
        harmonics.Randomize(0.1);
        harmonics.Generate();
        EXPECT_EQ(harmonics.magnitudes, timbre);
        harmonics.TakeSample(isFileThere ? MakeNote(20000) : nullptr);
        EXPECT_NE(std::exchange(harmonics.magnitudes, timbre), timbre);
        harmonics.Randomize(0.1);
        harmonics.Generate();
        EXPECT_NE(harmonics.magnitudes, timbre);
    }
}

TEST(HarmonicsGenerator, SurvivesOddSampleRates)
{
    const auto note = MakeNote(9000);
    for (const double rate : {1.0, 50.0, 3000.0, 1e6, 2e9})
    {
        auto sample = std::make_shared<ZySampleBuffer>(1, rate, note->GetLength());
        std::ranges::copy(note->GetChannel(0), sample->GetChannel(0).begin());
        EXPECT_FLOAT_EQ(std::ranges::max(Generate([&](auto& h) { h.loadedSample = sample; }).magnitudes), 1) << rate;
    }
}

TEST(HarmonicsGenerator, RandomizingVariesOrReplaces)
{
    ZyRandomSeed::GetGenerator().Seed(1);
    int unsharpened = 0;
    for (int round = 0; round < 200; ++round)
    {
        ZyHarmonics harmonics;
        const std::uint64_t seed = harmonics.seed;
        harmonics.Randomize(0.1);
        EXPECT_EQ(harmonics.seed, seed);
        EXPECT_THAT(harmonics.slope, testing::AllOf(testing::DoubleNear(-0.5, 0.1), testing::Ne(-0.5)));
        EXPECT_LE(harmonics.sampleRatio, 1);
        EXPECT_GE(harmonics.postProcessNoise, 0);
        harmonics.Randomize(1);
        EXPECT_NE(harmonics.seed, seed);
        unsharpened += harmonics.postProcessSharpen == -1;
    }
    EXPECT_NEAR(unsharpened, 100, 25);
}
