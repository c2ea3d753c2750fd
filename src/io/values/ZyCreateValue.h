#pragma once

#include "io/values/ZyValue.h"

#include <memory>

/// The number that an XML element describes, such as <value type="frequency" id="Cutoff" min="50" max="5000"/>. It
/// keeps its variable itself. Null for another type; throws when there is no type.
std::unique_ptr<ZyValue> ZyCreateValue(const ZyXMLItem& element);
