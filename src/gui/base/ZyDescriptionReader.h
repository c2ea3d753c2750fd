#pragma once

#include <memory>

class ZyControl;
class ZyValue;
class ZyXMLItem;

/// Builds what stands inside a control's element of a description. The room gui/xml sets it before the program starts;
/// a program without descriptions leaves it empty.
struct ZyDescriptionReader
{
    void (*loadChildren)(ZyControl& control, const ZyXMLItem& element) = nullptr;
    std::unique_ptr<ZyValue> (*createValue)(const ZyXMLItem& element) = nullptr;
};
inline constinit ZyDescriptionReader zyDescriptionReader;
