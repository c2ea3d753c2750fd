#include "modulation/ZyHarmonics.h"

#include "dsp/ZyVector.h"
#include "io/ZyHexData.h"
#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZyStoredNumbers.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace
{
using std::numbers::pi;
using ZySignalShapes::periodLength;

struct Setting
{
    const char* name;
    double ZyHarmonics::*value;
    double lowest;
};

constexpr Setting generatorSettings[] = {{"Harmonicity", &ZyHarmonics::harmonicity, -1},
                                         {"Slope", &ZyHarmonics::slope, -1},
                                         {"Fullness", &ZyHarmonics::fullness, 0},
                                         {"FundamentalMinimum", &ZyHarmonics::fundamentalMinimum, 0}};
constexpr Setting postProcessSettings[] = {{"PostProcess.Sharpen", &ZyHarmonics::postProcessSharpen, -1},
                                           {"PostProcess.Noise", &ZyHarmonics::postProcessNoise, 0},
                                           {"PostProcess.Clean", &ZyHarmonics::postProcessClean, 0},
                                           {"PostProcess.Compress", &ZyHarmonics::postProcessCompress, 0},
                                           {"PostProcess.Harmonize", &ZyHarmonics::postProcessHarmonize, 0}};

constexpr auto DrawShare = ZyRandomSeed::DrawShare;
double DrawShareOrNothing() { return DrawShare() > 0.5 ? 0 : DrawShare(); }

void DrawSettings(ZyHarmonics& harmonics)
{
    harmonics.harmonicity = std::sqrt(DrawShare()) * 2 - 1;
    harmonics.slope = std::pow(DrawShare(), 2) * 2 - 1;
    harmonics.fullness = DrawShare();
    harmonics.fundamentalMinimum = std::sqrt(DrawShare());
    harmonics.seed = ZyRandomState::Draw();
    for (const Setting& setting : postProcessSettings)
        harmonics.*setting.value = std::lerp(setting.lowest, 1.0, DrawShareOrNothing());
    harmonics.sampleRatio = DrawShareOrNothing();
    harmonics.awaitsSample = false;
}

void Vary(double& value, double lowest, double amount)
{
    value = std::clamp(value + ZyRandomSeed::DrawLevel() * amount, lowest, 1.0);
}

void SpreadFromZeroToOne(ZyHarmonics::List& levels)
{
    const auto [lowest, highest] = std::ranges::minmax(levels);
    if (highest - lowest < 1e-20f)
        return;
    for (float& level : levels)
        level = (level - lowest) / (highest - lowest);
}

/// The share of a cycle by which a bin's sine is ahead.
float GetSinePhase(std::complex<float> bin)
{
    const double phase = std::fmod(std::arg(bin) / (2 * pi) + 1.25, 1);
    return phase < 0.99999 ? static_cast<float>(phase) : 0;
}

auto GetUsed(auto& list, int count)
{
    return std::span(list).first(static_cast<std::size_t>(std::clamp(count, 1, ZyHarmonics::maxCount)));
}

void LoadLists(const ZyXMLItem& item, std::span<float> magnitudes, std::span<float> phases)
{
    if (const ZyXMLItem* const storedMagnitudes = item.FindSubItem("Magnitudes"))
    {
        const ZyXMLItem missing;
        const ZyXMLItem* const storedPhases = item.FindSubItem("Phases");
        ZyDecodeHexCompressedBlock(*storedMagnitudes, std::as_writable_bytes(magnitudes), true);
        ZyDecodeHexCompressedBlock(storedPhases ? *storedPhases : missing, std::as_writable_bytes(phases), true);
    }
    else
    {
        ZyLoadFloatList(item, "X", magnitudes);
        ZyLoadFloatList(item, "Y", phases);
    }
    ZyVectorClamp(magnitudes, 0, 1);
    ZyVectorClamp(phases, 0, 1);
}
} // namespace

void ZyHarmonics::Randomize(double amount)
{
    if (amount >= 1)
        return DrawSettings(*this);
    for (const Setting& setting : generatorSettings)
        Vary(this->*setting.value, setting.lowest, amount);
    for (const Setting& setting : postProcessSettings)
        Vary(this->*setting.value, setting.lowest, amount);
    Vary(sampleRatio, 0, amount);
    wantsOthers = true;
}

void ZyHarmonics::Analyse(const ZySignalShapes::Period& period)
{
    periodPlan = ZyFFTPlan(periodLength);
    ZyFFT fft(periodLength);
    std::ranges::copy(period, fft.GetSignal().begin());
    fft.Forward();
    const auto bins = fft.GetSpectrum().subspan(1, maxCount);
    std::ranges::transform(bins, magnitudes.begin(), [](auto bin) { return std::sqrt(std::abs(bin)); });
    SpreadFromZeroToOne(magnitudes);
    for (std::size_t i = 0; i < bins.size(); ++i)
        phases[i] = magnitudes[i] > 0.001f ? GetSinePhase(bins[i]) : 0;
}

void ZyHarmonics::Synthesize(ZySignalShapes::Period& period)
{
    periodPlan = ZyFFTPlan(periodLength);
    ZyFFT fft(periodLength);
    std::ranges::fill(fft.GetSpectrum(), 0);
    for (std::size_t i = 0; i < GetUsed(magnitudes, count).size(); ++i)
        fft.GetSpectrum()[i + 1] =
            std::polar(magnitudes[i] * magnitudes[i], static_cast<float>(2 * pi * (phases[i] - 0.25)));
    fft.Inverse();
    const float peak = ZyVectorMaxAbs(fft.GetSignal());
    ZyVectorScaleCopy(period, fft.GetSignal(), peak > 1e-10f ? 1 / peak : 1);
}

void ZyHarmonics::StoreToXml(ZyXMLItem& item) const
{
    item.SetAttributeInt("Count", count);
    ZyEncodeCompressedHexBlock(item.GetOrAddSubItem("Magnitudes"), std::as_bytes(GetUsed(magnitudes, count)), true);
    ZyEncodeCompressedHexBlock(item.GetOrAddSubItem("Phases"), std::as_bytes(GetUsed(phases, count)), true);
    for (const Setting& setting : generatorSettings)
        item.SetAttributeDouble(setting.name, this->*setting.value);
    item.SetAttribute("Seed", ZyString::FromUnsigned(seed));
    item.SetAttributeDouble("SampleRatio", sampleRatio);
    item.SetAttributeDouble("SamplePosition", samplePosition);
    item.SetAttribute("SampleFilePath", sampleFilePath);
    for (const Setting& setting : postProcessSettings)
        ZyWriteUnless(0.0, item, setting.name, this->*setting.value);
}

void ZyHarmonics::LoadFromXml(const ZyXMLItem& item)
{
    count = ZyReadInteger(item, "Count", count, 1, maxCount);
    LoadLists(item, GetUsed(magnitudes, count), GetUsed(phases, count));
    for (const Setting& setting : generatorSettings)
        this->*setting.value = ZyReadLimited(item, setting.name, this->*setting.value, setting.lowest, 1);
    if (const ZyString* const text = item.FindAttribute("Seed"))
        seed = static_cast<std::uint64_t>(text->ParseInteger());
    sampleRatio = ZyReadLimited(item, "SampleRatio", sampleRatio, 0, 1);
    samplePosition = ZyReadLimited(item, "SamplePosition", samplePosition, 0, 1);
    if (const ZyString path = item.GetAttribute("SampleFilePath", sampleFilePath); path != sampleFilePath)
    {
        sampleFilePath = path;
        loadedSample = analysedPeriod = nullptr;
        analysisStatus.Clear();
    }
    awaitsSample = !loadedSample && !sampleFilePath.IsEmpty() && sampleRatio > 0;
    wantsOthers = false;
    sampleFile = SampleFile::Unread;
    ++loadCount;
    for (const Setting& setting : postProcessSettings)
        this->*setting.value = ZyReadLimited(item, setting.name, 0, setting.lowest, 1);
}
