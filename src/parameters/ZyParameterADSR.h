#pragma once

#include "modulation/ZyADSR.h"
#include "modulation/ZyEnvelopeComputer.h"
#include "parameters/ZyParameterSpecial.h"

struct ZyAutomatedADSR : ZyADSR
{
    double reserved = 0.5; ///< Hosts see it, but it means nothing.

    void StoreToXml(ZyXMLItem& item) const;
    void LoadFromXml(const ZyXMLItem& item);
};

/// An ADSR for the audio thread. Times count from the start of the note.
struct ZyPlayedADSR
{
    ZyEnvelopeComputer curve;
    double releaseStart; ///< Here a held note waits, and one that is let go earlier goes on from here.
    double end;
};

/// The ten numbers of an ADSR for the host, with times of up to 10 seconds.
class ZyParameterADSR final : public ZyParameterSpecial<ZyAutomatedADSR, ZyPlayedADSR>
{
public:
    explicit ZyParameterADSR(Info info, const ZyADSR& first = {});

private:
    void AddTime(const ZyString& name, double ZyADSR::*time);
};
