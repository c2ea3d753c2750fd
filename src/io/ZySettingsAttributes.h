#pragma once

#include "core/ZyColor.h"
#include "core/text/ZyString.h"

class ZyXMLItem;

// Settings as attributes. Many are left out while they have their usual value, which a missing attribute then stands
// for.

double ZyReadNumber(const ZyXMLItem& item, const ZyString& name, double missing);
/// Brings what lies outside the range to its ends.
int ZyReadInteger(const ZyXMLItem& item, const ZyString& name, int missing, int lowest, int highest);
ZyColor ZyReadColor(const ZyXMLItem& item, const ZyString& name, ZyColor missing); ///< An empty one is missing, too.

/// Only the lowest bit of the number counts.
bool ZyReadLowestBit(const ZyXMLItem& item, const ZyString& name, bool missing);

/// Writes the attribute, or removes it when the value is the usual one.
void ZyWriteUnless(int usual, ZyXMLItem& item, const ZyString& name, int value);
void ZyWriteUnless(double usual, ZyXMLItem& item, const ZyString& name, double value);
