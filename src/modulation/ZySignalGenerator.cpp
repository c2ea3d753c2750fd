/*
 * Computes one period of an oscillator from its settings, and stores and loads these. In the
 * normal mode a basic shape is blended with the envelope, the steps and the sample, then reshaped,
 * smoothed, scaled by its peak and mapped in amplitude; in the other mode the harmonics are summed
 * instead. ComputeWaveform picks the path and overwrites the one stored result, which
 * ConvertToHarmonics in turn analyses to get from the first mode to the second.
 */
#include "modulation/ZySignalGenerator.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"
#include "dsp/ZySmoothingKernel.h"
#include "dsp/ZyVector.h"
#include "io/ZyHexData.h"
#include "io/ZyXMLItem.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "modulation/ZyStoredNumbers.h"

#include <algorithm>

namespace
{
using ZySignalShapes::Period;
using ZySignalShapes::periodLength;

constexpr int lastShape = ZySignalShapes::shapeCount - 1;

/// A depth close to an end counts as that end.
float Snap(double depth) { return depth < 1e-5 ? 0 : depth >= 0.99999 ? 1 : static_cast<float>(depth); }

void MorphShapes(Period& period, double shape)
{
    // Stops one short of the last shape so that first + 1 exists: shape 15 becomes first 14 with
    // share 1. Shape 3.25 takes 0.75 of shape 3 and 0.25 of shape 4.
    const int first = std::min(static_cast<int>(shape), lastShape - 1);
    const auto share = static_cast<float>(shape - first);
    ZyVectorWeightedSum(period, ZySignalShapes::GetShape(first), 1 - share, ZySignalShapes::GetShape(first + 1), share);
}

void Smooth(Period& period, double smoothness)
{
    ZySmoothingKernel kernel;
    kernel.SetRadius(smoothness * 256);
    // The period is played in a loop, so its end has to be smoothed into its start.
    kernel.Apply(period, ZySmoothingKernel::Ends::Wrap);
}

} // namespace

float ZyWaveform::GetValueAt(double phase) const { return ZySignalShapes::Interpolate(samples, phase * periodLength); }

ZySignalGenerator::ZySignalGenerator()
{
    envelope.minY = -1;
    envelope.points = {{.x = 0}, {.x = 0.25, .y = 1}, {.x = 0.75, .y = -1}, {.x = 1}};
    for (ZyEnvelope::Point* const end : {&envelope.points.front(), &envelope.points.back()})
        end->flags |= ZyEnvelope::FixedX | ZyEnvelope::FixedY;
    ComputeWaveform();
}

void ZySignalGenerator::ComputeWaveform()
{
    // Limits the setting itself, not a copy, since MorphShapes uses it as an index without a
    // check.
    shape = std::clamp<double>(shape, 0, lastShape);
    if (!isCustomSampleEnabled)
        customSampleDepth = 0;
    if (mode == Mode::Harmonics)
        harmonics.Synthesize(m_waveform.samples);
    else
        SynthesizeShape(m_waveform.samples);
}

void ZySignalGenerator::SynthesizeShape(Period& period) const
{
    MixSources(period);
    operations.Reshape(period);
    if (smoothness > 0)
        Smooth(period, smoothness);
    // A peak of 2 is brought down to 1, but below 0.1 the gain stops at 10: a peak of 0.05 gives
    // 0.5, and silence doesn't divide by zero. The amplitude transform relies on values within -1
    // to 1.
    ZyVectorScaleInPlace(period, 1 / std::max(ZyVectorMaxAbs(period), 0.1f));
    operations.TransformAmplitude(period);
}

// The layers are laid over each other in turn, so a later one weakens all before it. With envelope
// and sample at 0.5 and no steps, the shape and the envelope keep 0.25 each. A sample at depth 1
// hides the rest.
void ZySignalGenerator::MixSources(Period& period) const
{
    const float ofEnvelope = Snap(envelopeDepth);
    const float ofSteps = Snap(stepDepth);
    const float ofSample = Snap(customSampleDepth);
    Period layer;
    MorphShapes(period, shape);
    if (ofEnvelope > 0)
    {
        ZyEnvelopeComputer(envelope).ComputeBlock(layer, 0, 1.0 / periodLength);
        ZyVectorWeightedSum(period, period, 1 - ofEnvelope, layer, ofEnvelope);
    }
    if (ofSteps > 0)
    {
        // The levels are scaled by the depth already. Over a pure envelope that is all; else it counts twice.
        steps.Render(layer, stepDepth);
        // At stepDepth 0.5 the levels count by 0.25 in the usual case, and by 0.5 over a pure
        // envelope.
        ZyVectorWeightedSum(period, period, 1 - ofSteps, layer, ofEnvelope == 1 && ofSample == 0 ? 1 : ofSteps);
    }
    if (ofSample > 0)
        ZyVectorWeightedSum(period, period, 1 - ofSample, customSample, ofSample);
}

void ZySignalGenerator::SetCustomSample(const ZySampleBuffer& sample)
{
    if (sample.IsEmpty())
        throw ZyException(ZyTranslate("Specified sample is empty"));
    const std::span<const float> channel = sample.GetChannel(0);
    // Takes the nearest earlier sample without interpolating. A channel half as long as the period
    // has its samples used twice; in a longer one some are skipped. Multiplying before dividing
    // keeps the index below the channel's size.
    for (std::size_t i = 0; i < periodLength; ++i)
        customSample[i] = channel[i * channel.size() / periodLength];
    if (const float peak = ZyVectorMaxAbs(customSample); peak > 1e-8)
        ZyVectorScaleInPlace(customSample, 1 / peak);
    isCustomSampleEnabled = true;
}

// Analyses the stored waveform, not the settings, so that waveform must be up to date. The mode
// changes before the second computation, which then sums the harmonics just found.
void ZySignalGenerator::ConvertToHarmonics()
{
    harmonics.Analyse(m_waveform.samples);
    mode = Mode::Harmonics;
    ComputeWaveform();
}

void ZySignalGenerator::StoreToXml(ZyXMLItem& item) const
{
    item.SetAttribute("Mode", modeNames.GetName(mode));
    StoreShape(item);
    harmonics.StoreToXml(item.GetOrAddSubItem("Harmonics"));
    currentPreset.StoreToXml(item);
}

void ZySignalGenerator::StoreShape(ZyXMLItem& item) const
{
    item.SetAttributeDouble("value", shape);
    item.SetAttributeDouble("Smoothness", smoothness);
    item.SetAttributeDouble("EnvelopeDepth", envelopeDepth);
    envelope.StoreToXml(item.GetOrAddSubItem("Envelope"));
    ZyXMLItem& step = item.GetOrAddSubItem("Step");
    step.SetAttributeDouble("StepDepth", stepDepth);
    steps.StoreToXml(step);
    // LoadShape takes the mere presence of this sub-item as the enabled flag, so one left over
    // from an earlier store has to go.
    if (isCustomSampleEnabled)
    {
        ZyXMLItem& sample = item.GetOrAddSubItem("CustomSample");
        sample.SetAttributeDouble("Depth", customSampleDepth);
        ZyEncodeCompressedHexBlock(sample, std::as_bytes(std::span(customSample)), true);
    }
    else
        item.RemoveSubItems("CustomSample");
    operations.StoreToXml(item.GetOrAddSubItem("Operations"));
}

void ZySignalGenerator::LoadFromXml(const ZyXMLItem& item)
{
    // Parsing or decoding may throw halfway, so the changes gather in a copy until the waveform is
    // done.
    ZySignalGenerator loaded = *this;
    const ZyXMLItem* const stored = item.FindSubItem("Harmonics");
    // A mix of presets may name the mode of one and hold the settings of another.
    loaded.mode = stored ? modeNames.Parse<Mode>(item.GetAttribute("Mode")) : Mode::Normal;
    if (stored)
        loaded.harmonics.LoadFromXml(*stored);
    // In the harmonics mode, the Operations sub-item tells whether the item holds the settings of
    // the shape as well.
    if (loaded.mode == Mode::Normal || item.FindSubItem("Operations"))
        loaded.LoadShape(item);
    loaded.currentPreset.LoadFromXml(item);
    loaded.ComputeWaveform();
    *this = std::move(loaded);
}

void ZySignalGenerator::LoadShape(const ZyXMLItem& item)
{
    shape = ZyReadLimited(item, "value", shape, 0, lastShape);
    smoothness = ZyReadLimited(item, "Smoothness", smoothness, 0, 1);
    envelopeDepth = ZyReadLimited(item, "EnvelopeDepth", 0, 0, 1);
    if (const ZyXMLItem* const curve = item.FindSubItem("Envelope"); curve && ZyEnvelope::IsStoredIn(*curve))
        envelope.LoadFromXml(*curve);
    if (const ZyXMLItem* const step = item.FindSubItem("Step"))
    {
        stepDepth = ZyReadLimited(*step, "StepDepth", stepDepth, 0, 1);
        steps.LoadFromXml(*step);
    }
    const ZyXMLItem* const sample = item.FindSubItem("CustomSample");
    isCustomSampleEnabled = sample != nullptr;
    // Counts a removed sample too, not just a new one.
    ++sampleLoadCount;
    if (sample)
    {
        customSampleDepth = ZyReadLimited(*sample, "Depth", customSampleDepth, 0, 1);
        ZyDecodeHexCompressedBlock(*sample, std::as_writable_bytes(std::span(customSample)), true);
        ZyVectorClamp(customSample, -1, 1);
    }
    // An empty item resets the numbers and flags of the operations, which would otherwise survive
    // from before the load.
    const ZyXMLItem none, *const storedOperations = item.FindSubItem("Operations");
    operations.LoadFromXml(storedOperations ? *storedOperations : none);
}
