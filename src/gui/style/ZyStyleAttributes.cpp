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

int ReadOffset(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::clamp(item.GetAttributeInt(name, missing), -largestNumber, largestNumber);
}

int ReadLength(const ZyXMLItem& item, const ZyString& name, int missing)
{
    return std::max(0, ReadOffset(item, name, missing));
}

ZyPoint ReadOffsets(const ZyXMLItem& item, const ZyString& name, ZyPoint missing)
{
    return {ReadOffset(item, name + "x", missing.x), ReadOffset(item, name + "y", missing.y)};
}

ZySize ReadLengths(const ZyXMLItem& item, const ZyString& name, ZySize missing)
{
    return {ReadLength(item, name + "x", missing.x), ReadLength(item, name + "y", missing.y)};
}

std::uint8_t ReadByte(const ZyXMLItem& item, const ZyString& name, std::uint8_t missing)
{
    return static_cast<std::uint8_t>(item.GetAttributeInt(name, missing));
}

double ReadFraction(const ZyXMLItem& item, const ZyString& name, double missing)
{
    const double number = ReadNumber(item, name, missing);
    return std::isnan(number) ? missing : std::clamp<double>(number, -largestNumber, largestNumber);
}

const ZyXMLItem& GetElement(const ZyXMLItem& parent, const ZyString& name)
{
    return ReadIn(parent, [&]() -> const ZyXMLItem& { return parent.GetRequiredSubItem(name); });
}

const ZyString& GetText(const ZyXMLItem& item, const ZyString& name)
{
    return ReadIn(item, [&]() -> const ZyString& { return item.GetRequiredAttribute(name); });
}

ZyColorOp ReadColorOp(const ZyXMLItem& item, const ZyString& name, ZyColorOp missing)
{
    const ZyString text = item.GetAttribute(name);
    return text.IsEmpty() ? missing : ReadIn(item, [&text] { return ParseColorOp(text); });
}

ZyBitmapFill ReadBitmapFill(const ZyXMLItem& item, const ZyString& name, ZyBitmapFill missing)
{
    const ZyString text = item.GetAttribute(name);
    if (text.IsEmpty())
        return missing;
    if (const auto value = zyBitmapFillNames.Find(text))
        return static_cast<ZyBitmapFill>(*value);
    throw ZyException(GetPlace(item) + ": " + ZyFormat("Invalid ZyBitmapFill identifier to parse ({0}).", text));
}
