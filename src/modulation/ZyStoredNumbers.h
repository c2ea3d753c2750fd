#pragma once

#include "core/text/ZyString.h"

#include <cstdint>
#include <span>

class ZyXMLItem;

// The forms in which envelopes and generators keep their numbers in XML.

double ZyReadLimited(const ZyXMLItem& item, const ZyString& name, double missing, double low, double high);
/// Only the number's lowest byte counts.
bool ZyReadFlag(const ZyXMLItem& item, const ZyString& name, bool missing);

// Lists as numbered attributes: "Item0", "Item1" and so on. A missing one is 0. Older files have sub-items of these
// names with an attribute "value" instead; one without it throws.

void ZyStoreFloatList(ZyXMLItem& item, const ZyString& prefix, std::span<const float> values);
void ZyLoadFloatList(const ZyXMLItem& item, const ZyString& prefix, std::span<float> values);
/// Leaves out the zeros.
void ZyStoreByteList(ZyXMLItem& item, const ZyString& prefix, std::span<const std::uint8_t> values);
void ZyLoadByteList(const ZyXMLItem& item, const ZyString& prefix, std::span<std::uint8_t> values);
