#pragma once

#include "modulation/ZyEnvelope.h"

class ZyXMLItem;

/// The course of a note's level from its start to its end, as ten numbers or as two drawn curves. A plain value.
struct ZyADSR
{
    /// For how long the envelope shows the sustain, in units of the time scale.
    static constexpr double sustainTime = 0.05;

    double delay = 0; ///< The five times are in units of the time scale.
    double attack = 0.01;
    double hold = 0;
    double decay = 0.1;
    double release = 0.2;
    double sustain = 0.5;   ///< A level, 0 to 1.
    double smoothing = 0;   ///< 0 to 1.
    double attackShape = 0; ///< The three shapes are curvatures, -1 to 1.
    double decayShape = 0;
    double releaseShape = 0;
    double timeScale = 1;

    /// The curves, with x from 0 to 1, take the place of all numbers but attack and release.
    bool hasCustomShape = false;
    ZyEnvelope customAttack;
    ZyEnvelope customRelease;

    /// The whole course over the time since the note's start.
    ZyEnvelope BuildEnvelope() const;
    /// Where in that envelope a held note waits, and its release begins.
    double GetReleaseStart() const;

    void StoreToXml(ZyXMLItem& item) const;
    void LoadFromXml(const ZyXMLItem& item);

    friend bool operator==(const ZyADSR&, const ZyADSR&) = default;
};
