#pragma once

#include "io/values/ZyValue.h"

#include <memory>

class ZyXmlCheck;

/// The value of an element such as <value type="stdfont" value="bold"/>: one of the toolkit's enumerations, or a number
/// of ZyCreateValue. Null for an unknown type.
std::unique_ptr<ZyValue> ZyCreateDescribedValue(const ZyXMLItem& element);

void ZyCheckValue(ZyXmlCheck& check);
