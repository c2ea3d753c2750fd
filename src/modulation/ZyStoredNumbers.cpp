#include "modulation/ZyStoredNumbers.h"

#include "io/ZySettingsAttributes.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <limits>

namespace
{
ZyString GetEntryName(const ZyString& prefix, std::size_t index) { return prefix + ZyString::FromUnsigned(index); }

ZyString ReadEntry(const ZyXMLItem& item, const ZyString& prefix, std::size_t index)
{
    const ZyString name = GetEntryName(prefix, index);
    const ZyXMLItem* const olderForm = item.FindSubItem(name);
    return olderForm ? olderForm->GetRequiredAttribute("value") : item.GetAttribute(name);
}
} // namespace

double ZyReadLimited(const ZyXMLItem& item, const ZyString& name, double missing, double low, double high)
{
    return std::max(low, std::min(ZyReadNumber(item, name, missing), high));
}

bool ZyReadFlag(const ZyXMLItem& item, const ZyString& name, bool missing)
{
    return static_cast<std::uint8_t>(item.GetAttributeInt(name, missing)) != 0;
}

void ZyStoreFloatList(ZyXMLItem& item, const ZyString& prefix, std::span<const float> values)
{
    for (std::size_t i = 0; i < values.size(); ++i)
        item.SetAttribute(GetEntryName(prefix, i), ZyString::FromDouble(values[i], 6));
}

void ZyLoadFloatList(const ZyXMLItem& item, const ZyString& prefix, std::span<float> values)
{
    constexpr double largest = std::numeric_limits<float>::max();
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = static_cast<float>(std::clamp(ReadEntry(item, prefix, i).ToDouble(), -largest, largest));
}

void ZyStoreByteList(ZyXMLItem& item, const ZyString& prefix, std::span<const std::uint8_t> values)
{
    for (std::size_t i = 0; i < values.size(); ++i)
        ZyWriteUnless(0, item, GetEntryName(prefix, i), values[i]);
}

void ZyLoadByteList(const ZyXMLItem& item, const ZyString& prefix, std::span<std::uint8_t> values)
{
    for (std::size_t i = 0; i < values.size(); ++i)
        values[i] = static_cast<std::uint8_t>(ReadEntry(item, prefix, i).ParseInteger());
}
