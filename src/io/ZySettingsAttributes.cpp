#include "io/ZySettingsAttributes.h"

#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cmath>

double ZyReadNumber(const ZyXMLItem& item, const ZyString& name, double missing)
{
    const ZyString* const text = item.FindAttribute(name);
    return text ? text->ToDouble() : missing;
}

int ZyReadInteger(const ZyXMLItem& item, const ZyString& name, int missing, int lowest, int highest)
{
    return std::clamp(item.GetAttributeInt(name, missing), lowest, highest);
}

bool ZyReadLowestBit(const ZyXMLItem& item, const ZyString& name, bool missing)
{
    const ZyString* text = item.FindAttribute(name);
    return text ? (text->ParseInteger() & 1) != 0 : missing;
}

ZyColor ZyReadColor(const ZyXMLItem& item, const ZyString& name, ZyColor missing)
{
    const ZyString* text = item.FindAttribute(name);
    return text && !text->IsEmpty() ? ZyColor::ParseHex(*text) : missing;
}

void ZyWriteUnless(int usual, ZyXMLItem& item, const ZyString& name, int value)
{
    if (value == usual)
        item.RemoveAttribute(name);
    else
        item.SetAttributeInt(name, value);
}

void ZyWriteUnless(double usual, ZyXMLItem& item, const ZyString& name, double value)
{
    if (std::abs(value - usual) < 1e-50)
        item.RemoveAttribute(name);
    else
        item.SetAttributeDouble(name, value);
}
