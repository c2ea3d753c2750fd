#include "gui/style/ZyStyleAttributes.h"

#include "core/ZyException.h"
#include "core/text/ZyEnumNames.h"
#include "core/text/ZyFormatter.h"
#include "drawing/ZyDrawer.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <cmath>

namespace
{
constexpr int largestNumber = 2000;

ZyString GetPlace(const ZyXMLItem& item)
{
    return item.GetParent() ? GetPlace(*item.GetParent()) + "/" + item.GetName() : item.GetName();
}

/// Runs what reads the element, and has its failures name that.
template <typename Read>
decltype(auto) ReadIn(const ZyXMLItem& item, Read read)
try
{
    return read();
}
catch (const ZyException& failure)
{
    throw ZyException(GetPlace(item) + ": " + failure.GetMessage(), failure.GetCode());
}
} // namespace

int ZyReadOffset(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::clamp(item.GetAttributeInt(name, missing), -largestNumber, largestNumber);
}

int ZyReadLength(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::max(0, ZyReadOffset(item, name, missing));
}

ZyPoint ZyReadOffsets(const ZyXMLItem& item, const ZyString& name, ZyPoint missing)
{
    return {ZyReadOffset(item, name + "x", missing.x), ZyReadOffset(item, name + "y", missing.y)};
}

ZySize ZyReadLengths(const ZyXMLItem& item, const ZyString& name, ZySize missing)
{
    return {ZyReadLength(item, name + "x", missing.x), ZyReadLength(item, name + "y", missing.y)};
}

std::uint8_t ZyReadByte(const ZyXMLItem& item, const ZyString& name, std::uint8_t missing)
{
    return static_cast<std::uint8_t>(item.GetAttributeInt(name, missing));
}

double ZyReadFraction(const ZyXMLItem& item, const ZyString& name, double missing)
{
    const double number = ZyReadNumber(item, name, missing);
    return std::isnan(number) ? missing : std::clamp<double>(number, -largestNumber, largestNumber);
}

const ZyXMLItem& ZyGetStyleElement(const ZyXMLItem& parent, const ZyString& name)
{
    return ReadIn(parent, [&]() -> const ZyXMLItem& { return parent.GetRequiredSubItem(name); });
}

const ZyString& ZyGetStyleText(const ZyXMLItem& item, const ZyString& name)
{
    return ReadIn(item, [&]() -> const ZyString& { return item.GetRequiredAttribute(name); });
}

ZyColorOp ZyReadColorOp(const ZyXMLItem& item, const ZyString& name, ZyColorOp missing)
{
    const ZyString text = item.GetAttribute(name);
    return text.IsEmpty() ? missing : ReadIn(item, [&text] { return ZyParseColorOp(text); });
}

ZyBitmapFill ZyReadBitmapFill(const ZyXMLItem& item, const ZyString& name, ZyBitmapFill missing)
{
    const ZyString text = item.GetAttribute(name);
    if (text.IsEmpty())
        return missing;
    if (const auto value = zyBitmapFillNames.Find(text))
        return static_cast<ZyBitmapFill>(*value);
    throw ZyException(GetPlace(item) + ": " + ZyFormat("Invalid ZyBitmapFill identifier to parse ({0}).", text));
}
