#pragma once

#include "io/ZyXMLItem.h"

#include <functional>
#include <optional>

// An effect's own settings lie among those of the framework. Where both have one name, as with "Bypass", the effect's
// move into a sub-item, and neither hears of the other.

/// Lets the effect store its own settings into an item that may hold the framework's.
void ZyStoreOwnSettings(ZyXMLItem& settings, const std::function<void(ZyXMLItem&)>& store);

/// The settings as the effect has stored them, without the framework's. Nothing where there are none of the
/// framework's, and where an older version has mixed them: then the effect can read them where they are.
std::optional<ZyXMLItem> ZySeparateOwnSettings(const ZyXMLItem& settings);
