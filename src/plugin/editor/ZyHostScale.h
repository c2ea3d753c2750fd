#pragma once

#include "core/ZyVector2D.h"
#include "platform/ZyClock.h"
#include "plugin/ZyHostSize.h"

/// Translates between the editor's pixels and the sizes that its host is told.
///
/// On dense screens some hosts make a multiple of what they are told. That is their doing, not the user's wish: told to
/// them again, it would be multiplied again.
///
/// Belongs to the GUI thread.
class ZyHostScale
{
public:
    ZyHostSize ToHost(ZySize pixels) const;
    ZySize ToPixels(ZyHostSize size) const;
    /// The host would make the same of both, give or take what it rounds.
    bool AreAlike(ZySize a, ZySize b) const;

    /// The host knows that size, and may now make something of it.
    void Tell(ZyHostSize size);
    ZyHostSize GetTold() const { return m_told; }
    /// The editor got another size. Returns whether the host has made it of what it was told; it may also come from the
    /// user, by means of the host's window. No host's window gets larger than the screen.
    bool Learn(ZySize pixels, ZySize screen);

private:
    static inline ZyPointF latestFactor{1, 1}; ///< Of all editors, and what a new one expects.

    ZyHostSize m_told{1, 1};
    ZyPointF m_factor = latestFactor; ///< The pixels that the host makes of each that it is told.
    ZyClock::Time m_toldAt;           ///< Sizes that come much later are the user's.
};
