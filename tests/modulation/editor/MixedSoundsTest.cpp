/*
 * Merges the stored XML of two differently set up generators, in four pairings with twenty seeds
 * each, and checks that the mix loads without throwing and that its waveform peaks above 0.5.
 */
#include "core/ZyRandom.h"
#include "modulation/ZySignalGenerator.h"
#include "presets/ZyPresetRandomizer.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace
{
ZyXMLItem Store(const ZySignalGenerator& generator)
{
    ZyXMLItem item("value");
    generator.StoreToXml(item);
    return item;
}
} // namespace

TEST(PresetMix, OfAnyTwoSoundsLoadsAndIsHeard)
{
    ZySignalGenerator shape, curve, harmonic, rich;
    curve.envelopeDepth = 1;
    for (ZySignalGenerator* const generator : {&harmonic, &rich})
        generator->ConvertToHarmonics();
    rich.harmonics.count = 64;
    for (const auto& [first, second] : {std::pair(&shape, &rich), {&rich, &shape}, {&rich, &curve}, {&harmonic, &rich}})
        for (std::uint32_t seed = 0; seed < 20; ++seed)
        {
            // The product wraps in 32 bits and puts neighbouring seeds far apart: 1 becomes
            // 2654435761 and 2 becomes 1013904226.
            ZyRandomSeed::GetGenerator().Seed(seed * 2'654'435'761u);
            ZyXMLItem mix = Store(*first), other = Store(*second);
            ZyMergeSettings(mix, other);
            ZySignalGenerator loaded;
            ASSERT_NO_THROW(loaded.LoadFromXml(mix));
            ASSERT_GT(std::ranges::max(loaded.GetWaveform().samples), 0.5f);
        }
}
