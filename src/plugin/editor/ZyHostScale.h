#pragma once

#include "core/ZyVector2D.h"
#include "platform/ZyClock.h"

/// Translates between the editor's pixels and the sizes that its host is told.
///
/// On dense screens some hosts make a multiple of what they are told. That is their doing, not the user's wish: told to
/// them again, it would be multiplied again.
class ZyHostScale
{
public:
    ZySize ToHost(ZySize pixels) const;
    ZySize ToPixels(ZySize told) const;

    /// The host knows that size, and may now make something of it.
    void Tell(ZySize size);
    /// The editor got another size, from its host or from the user by means of the host's window.
    void Learn(ZySize pixels);

private:
    ZySize m_told{1, 1};
    ZyPointF m_factor{1, 1};      ///< The pixels that the host makes of each that it is told.
    ZyClock::Time m_answersUntil; ///< Later sizes are the user's.
};
