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

int ZyReadStyleOffset(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::clamp(item.GetAttributeInt(name, missing), -largestNumber, largestNumber);
}

int ZyReadStyleLength(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::max(0, ZyReadStyleOffset(item, name, missing));
}

ZyPoint ZyReadStyleOffsets(const ZyXMLItem& item, const ZyString& name, ZyPoint missing)
{
    return {ZyReadStyleOffset(item, name + "x", missing.x), ZyReadStyleOffset(item, name + "y", missing.y)};
}

ZySize ZyReadStyleLengths(const ZyXMLItem& item, const ZyString& name, ZySize missing)
{
    return {ZyReadStyleLength(item, name + "x", missing.x), ZyReadStyleLength(item, name + "y", missing.y)};
}

std::uint8_t ZyReadStyleByte(const ZyXMLItem& item, const ZyString& name, std::uint8_t missing)
{
    return static_cast<std::uint8_t>(item.GetAttributeInt(name, missing));
}

double ZyReadStyleFraction(const ZyXMLItem& item, const ZyString& name, double missing)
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

ZyColorOp ZyReadStyleColorOp(const ZyXMLItem& item, const ZyString& name, ZyColorOp missing)
{
    const ZyString text = item.GetAttribute(name);
    return text.IsEmpty() ? missing : ReadIn(item, [&text] { return ZyParseColorOp(text); });
}

ZyBitmapFill ZyReadStyleBitmapFill(const ZyXMLItem& item, const ZyString& name, ZyBitmapFill missing)
{
    const ZyString text = item.GetAttribute(name);
    if (text.IsEmpty())
        return missing;
    if (const auto value = zyBitmapFillNames.Find(text))
        return static_cast<ZyBitmapFill>(*value);
    throw ZyException(GetPlace(item) + ": " + ZyFormat("Invalid ZyBitmapFill identifier to parse ({0}).", text));
}
