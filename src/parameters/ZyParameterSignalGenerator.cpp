#include "parameters/ZyParameterSignalGenerator.h"

#include "core/ZyRoundHalfUp.h"
#include "core/text/ZyUnitTexts.h"
#include "presets/ZyPresetManager.h"
#include "samples/ZySampleFiles.h"

namespace
{
using Scale = ZyParameterSpecialBase::Scale;

constexpr int detailOrder = zyLaterOrder - 1; ///< All but the shape come after an effect's usual parameters.
constexpr std::size_t shapeAdapter = 0;
constexpr std::size_t harmonicsAdapter = 5;
constexpr std::size_t exposedHarmonics = 64;
constexpr double lastShape = ZySignalShapes::shapeCount - 1;
constexpr double lastStepShape = ZySignalShapes::stepShapeCount; ///< One more than there are; it is flat.

std::optional<double> ParseStepShape(const ZyString& text)
{
    const std::optional<int> shape = ZySignalShapes::stepShapeNames.Find(text);
    return shape ? *shape : ZyParseNumber(text);
}

std::optional<double> ToPosition(std::optional<double> shape, double last)
{
    return shape ? std::optional(*shape / last) : std::nullopt;
}

constexpr Scale shapeScale{[](double position) { return ZyFormatShape(position * lastShape); },
                           [](const ZyString& text) { return ToPosition(ZyParseShape(text), lastShape); }};
constexpr Scale stepShapeScale{
    [](double position) { return ZySignalShapes::stepShapeNames.GetName(ZyRoundHalfUp(position * lastStepShape)); },
    [](const ZyString& text) { return ToPosition(ParseStepShape(text), lastStepShape); }};

ZyString Number(const ZyString& name, std::size_t index) { return name + ZyString::FromUnsigned(index + 1); }

auto Find(double ZySignalGenerator::*number)
{
    return [=](auto& generator) -> auto& { return generator.*number; };
}
auto Find(double ZyPeriodOperations::*number)
{
    return [=](auto& generator) -> auto& { return generator.operations.*number; };
}
auto Find(double ZyHarmonics::*number)
{
    return [=](auto& generator) -> auto& { return generator.harmonics.*number; };
}

void RandomizeShape(ZySignalGenerator& generator, double amount)
{
    const auto drawStep = [amount] { return (ZyRandomSeed::DrawShare() * 2 - 1) * amount; };
    generator.shape = std::clamp(generator.shape + drawStep() * lastShape, 0.0, lastShape);
    generator.envelopeDepth = ZyRandomSeed::DrawShare();
    generator.stepDepth = amount < 1 ? std::clamp(generator.stepDepth + drawStep() / 4, 0.0, 1.0)
                                     : std::pow(ZyRandomSeed::DrawShare(), 20);
}

void Regenerate(ZySignalGenerator& generator) { generator.harmonics.Generate(); }

void RandomizeAdapter(ZySignalGenerator& generator, std::size_t adapter, double amount)
{
    if (adapter == shapeAdapter)
        RandomizeShape(generator, amount);
    if (adapter == harmonicsAdapter)
    {
        generator.harmonics.Randomize(amount);
        Regenerate(generator);
    }
}

ZySignalGenerator WithWaveform(ZySignalGenerator generator)
{
    generator.ComputeWaveform();
    return generator;
}

std::shared_ptr<const ZySampleBuffer> ReadSample(const ZyString& path, const std::stop_token& stop)
{
    try
    {
        return std::make_shared<ZySampleBuffer>(ZyLoadAudioFile(path, stop));
    }
    catch (const std::exception&) // The file may be on another computer.
    {
        return nullptr;
    }
}

/// Most projects play without an editor, and few automate a timbre that comes from a sample: only those read it.
std::function<std::function<void(ZySignalGenerator&)>(const std::stop_token&)>
FindMissingSample(const ZySignalGenerator& generator)
{
    if (generator.mode != ZySignalGenerator::Mode::Harmonics || !generator.harmonics.NeedsSample())
        return nullptr;
    return [path = generator.harmonics.sampleFilePath](const std::stop_token& stop) {
        return [path, sample = ReadSample(path, stop)](ZySignalGenerator& present) {
            if (present.harmonics.NeedsSample() && present.harmonics.sampleFilePath == path)
                present.harmonics.TakeSample(sample);
        };
    };
}
} // namespace

ZyParameterSignalGenerator::ZyParameterSignalGenerator(Info info, Harmonics harmonics, const ZySignalGenerator& first)
    : ZyParameterSpecial(std::move(info), WithWaveform(first),
                         {.finish = [](ZySignalGenerator& generator) { generator.ComputeWaveform(); },
                          .prepare = [](const ZySignalGenerator& generator) { return generator.GetWaveform(); },
                          .randomize = RandomizeAdapter,
                          .findMissing = FindMissingSample})
{
    AddShape();
    AddSteps();
    AddTransformations();
    AddShapeHarmonics();
    if (harmonics == Harmonics::Exposed)
    {
        AddAdapter({}, detailOrder);
        AddHarmonicsGenerator();
        AddHarmonics();
    }
    Start();
}

void ZyParameterSignalGenerator::AddShape()
{
    AddAdapter();
    Add("Shape", shapeScale, Span(0, lastShape, Find(&ZySignalGenerator::shape)));
    AddUnipolar("Custom morph", Find(&ZySignalGenerator::envelopeDepth));
    AddUnipolar("Step sequencer", Find(&ZySignalGenerator::stepDepth));
    AddUnipolar("Smoothness", Find(&ZySignalGenerator::smoothness));
}

void ZyParameterSignalGenerator::AddSteps()
{
    AddAdapter("Step sequencer", detailOrder);
    for (std::size_t i = 0; i < ZyStepSequence::maxCount; ++i)
        AddBipolar(
            Number("Value ", i), [i](auto& generator) -> auto& { return generator.steps.values[i]; });

    AddAdapter("Step sequencer", detailOrder);
    for (std::size_t i = 0; i < ZyStepSequence::maxCount; ++i)
    {
        const auto get = [i](const ZySignalGenerator& generator) { return generator.steps.types[i] / lastStepShape; };
        const auto set = [i](ZySignalGenerator& generator, double position) {
            generator.steps.types[i] = static_cast<std::uint8_t>(ZyRoundHalfUp(position * lastStepShape));
        };
        Add(Number("Shape ", i), stepShapeScale, {get, set});
    }
}

void ZyParameterSignalGenerator::AddTransformations()
{
    AddAdapter("Transformations", detailOrder);
    AddBipolar("Phase", Find(&ZyPeriodOperations::phase));
    AddBipolar("Skew", Find(&ZyPeriodOperations::skew));
    AddBipolar("Full skew", Find(&ZyPeriodOperations::fullSkew));
    AddBipolar("Halve", Find(&ZyPeriodOperations::halve));
}

void ZyParameterSignalGenerator::AddShapeHarmonics()
{
    AddAdapter("Shape harmonics", detailOrder);
    for (std::size_t i = 0; i < ZyPeriodOperations::harmonicCount; ++i)
    {
        AddBipolar(
            Number("Level ", i), [i](auto& model) -> auto& { return model.operations.harmonicLevels[i]; });
        AddUnipolar(
            Number("Phase ", i), [i](auto& model) -> auto& { return model.operations.harmonicPhases[i]; });
    }
}

void ZyParameterSignalGenerator::AddHarmonicsGenerator()
{
    AddBipolar("Generator - Harmonicity", Find(&ZyHarmonics::harmonicity), Regenerate);
    AddBipolar("Generator - Slope", Find(&ZyHarmonics::slope), Regenerate);
    AddUnipolar("Generator - Fullness", Find(&ZyHarmonics::fullness), Regenerate);
    AddUnipolar("Generator - Fundamental minimum", Find(&ZyHarmonics::fundamentalMinimum), Regenerate);
    AddUnipolar("Generator - Sample ratio", Find(&ZyHarmonics::sampleRatio), Regenerate);
    AddBipolar("Post-processor - Sharpen", Find(&ZyHarmonics::postProcessSharpen), Regenerate);
    AddUnipolar("Post-processor - Noise", Find(&ZyHarmonics::postProcessNoise), Regenerate);
    AddUnipolar("Post-processor - Clean", Find(&ZyHarmonics::postProcessClean), Regenerate);
    AddUnipolar("Post-processor - Compress", Find(&ZyHarmonics::postProcessCompress), Regenerate);
    AddUnipolar("Post-processor - Harmonize", Find(&ZyHarmonics::postProcessHarmonize), Regenerate);
}

void ZyParameterSignalGenerator::AddHarmonics()
{
    for (std::size_t i = 0; i < exposedHarmonics; ++i)
    {
        AddUnipolar(
            Number("Harmonics - Level ", i), [i](auto& model) -> auto& { return model.harmonics.magnitudes[i]; });
        AddUnipolar(
            Number("Harmonics - Phase ", i), [i](auto& model) -> auto& { return model.harmonics.phases[i]; });
    }
}

void ZyParameterSignalGenerator::MixPresets()
{
    const auto load = [this](const ZyXMLItem& preset) {
        ZySignalGenerator generator = GetModel();
        generator.LoadFromXml(preset);
        SetModel(std::move(generator));
    };
    ZyPresetManager({.type = ZySignalGenerator::presetType, .store = {}, .load = load}).RandomizeWithPresets();
}
