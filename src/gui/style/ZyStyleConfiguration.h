#pragma once

class ZyTexturedStyle;

// The user's style, which "Style.cfg" keeps for all instances and hosts. GUI thread.

/// Makes the user's style the default one of all windows, unless it is already, and returns it. No missing or broken
/// file makes it fail.
ZyTexturedStyle& ZyStartStyle();

/// Keeps for the next start what has changed of the style's settings since they were read or kept last: the others may
/// have been chosen in another host meanwhile. Throws when that cannot be written.
void ZyStoreStyleConfiguration(const ZyTexturedStyle& style);

/// The next start has the original style again. Throws when that cannot be arranged.
void ZyDeleteStyleConfiguration();
