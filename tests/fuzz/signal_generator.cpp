// Any document is refused, or gives a generator that plays within full scale and can be stored and loaded again.

#include "core/ZyException.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "modulation/ZySignalGenerator.h"
#include "support/XmlItems.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

namespace
{
void CheckWaveform(const ZySignalGenerator& generator)
{
    // The margin of 0.001 leaves room for rounding. NaN fails the comparison and so aborts too.
    if (!std::ranges::all_of(generator.GetWaveform().samples, [](float sample) { return std::abs(sample) < 1.001f; }))
        std::abort();
}

void DrawInOwnRanges(const ZyXMLItem& item)
{
    ZyEnvelope envelope;
    envelope.storesRanges = true;
    envelope.LoadFromXml(item);
    std::array<double, 64> curve;
    // 64 values have 63 steps between them, so the last falls on maxX: a range from 0 to 63 is
    // computed at every whole number.
    ZyEnvelopeComputer(envelope).ComputeBlock(curve, envelope.minX, (envelope.maxX - envelope.minX) / 63);
    if (!std::ranges::is_sorted(envelope.points, {}, &ZyEnvelope::Point::x))
        std::abort();
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    ZySignalGenerator generator;
    try
    {
        const ZyXMLItem item = ReadXml(std::as_bytes(std::span(data, size)));
        // Envelopes are tried singly before the generator loads the document; one refusal ends the
        // run for the whole input.
        for (const ZyXMLItem& envelope : item.GetSubItems("Envelope"))
            DrawInOwnRanges(envelope);
        generator.LoadFromXml(item);
    }
    catch (const ZyException&)
    {
        return 0;
    }
    CheckWaveform(generator);
    generator.harmonics.Generate();
    ZyXMLItem stored("value");
    generator.StoreToXml(stored);
    // Outside of the try block, so a generator that refuses what it has just stored ends the run
    // with an uncaught exception.
    generator.LoadFromXml(stored);
    CheckWaveform(generator);
    return 0;
}
