#include "parameters/ZyParameterADSR.h"

#include "core/ZyRandom.h"
#include "core/text/ZyUnitTexts.h"
#include "io/ZySettingsAttributes.h"

#include <cmath>

namespace
{
using Scale = ZyParameterSpecialBase::Scale;

constexpr double longestTime = 10;

double ToSeconds(double position) { return longestTime * std::pow(position, 4); }
/// A longer time, which only the effect can set, is the last position.
double ToPosition(double seconds) { return std::min(std::pow(seconds / longestTime, 0.25), 1.0); }

constexpr Scale timeScale{[](double position) { return ZyFormatTime(ToSeconds(position)); },
                          [](const ZyString& text) {
                              const std::optional<double> seconds = ZyParseTime(text);
                              return seconds ? std::optional(ToPosition(std::max(*seconds, 0.0))) : std::nullopt;
                          }};
constexpr Scale plainScale{[](double position) { return ZyString::FromDouble(position, 6); }, ZyParseNumber};

auto Find(double ZyAutomatedADSR::*number)
{
    return [=](auto& adsr) -> auto& { return adsr.*number; };
}

ZyPlayedADSR Prepare(const ZyAutomatedADSR& adsr)
{
    const ZyEnvelope envelope = adsr.BuildEnvelope();
    // A release that takes no time has already ended where it starts: a held note waits just before.
    const double releaseStart = std::nextafter(adsr.GetReleaseStart(), 0.0);
    return {ZyEnvelopeComputer(envelope), releaseStart, envelope.maxX};
}

void DrawSettings(ZyAutomatedADSR& adsr, std::size_t, double)
{
    const auto drawSmall = [] { return std::pow(ZyRandomSeed::DrawShare(), 2); };
    adsr.attack = drawSmall() * 0.1;
    adsr.hold = drawSmall() * 0.01;
    adsr.decay = drawSmall() * 0.1;
    adsr.release = drawSmall() * longestTime;
    adsr.sustain = ZyRandomSeed::DrawShare();
    adsr.smoothing = drawSmall();
    for (double* const shape : {&adsr.attackShape, &adsr.decayShape, &adsr.releaseShape})
    {
        const double size = drawSmall();
        *shape = ZyRandomSeed::Draw() & 1 ? -size : size;
    }
}
} // namespace

void ZyAutomatedADSR::StoreToXml(ZyXMLItem& item) const
{
    ZyADSR::StoreToXml(item);
    ZyWriteUnless(0.5, item, "Reserved", reserved);
}

void ZyAutomatedADSR::LoadFromXml(const ZyXMLItem& item)
{
    ZyADSR::LoadFromXml(item);
    reserved = std::clamp(ZyReadNumber(item, "Reserved", 0.5), 0.0, 1.0);
}

ZyParameterADSR::ZyParameterADSR(Info info, const ZyADSR& first)
    : ZyParameterSpecial(std::move(info), {first},
                         {.finish = [](ZyAutomatedADSR&) {}, .prepare = Prepare, .randomize = DrawSettings})
{
    AddAdapter();
    AddTime("Delay", &ZyADSR::delay);
    AddTime("Attack", &ZyADSR::attack);
    AddTime("Hold", &ZyADSR::hold);
    AddTime("Decay", &ZyADSR::decay);
    AddTime("Release", &ZyADSR::release);
    AddUnipolar("Sustain", Find(&ZyADSR::sustain));
    AddUnipolar("Smoothing", Find(&ZyADSR::smoothing));
    AddBipolar("Attack shape", Find(&ZyADSR::attackShape));
    AddBipolar("Decay shape", Find(&ZyADSR::decayShape));
    AddBipolar("Release shape", Find(&ZyADSR::releaseShape));
    Add("Reserved", plainScale, Span(0, 1, Find(&ZyAutomatedADSR::reserved)));
    Start();
}

void ZyParameterADSR::AddTime(const ZyString& name, double ZyADSR::*time)
{
    Add(name, timeScale,
        {[=](const ZyADSR& adsr) { return ToPosition(adsr.*time); },
         [=](ZyADSR& adsr, double position) { adsr.*time = ToSeconds(position); }});
}
