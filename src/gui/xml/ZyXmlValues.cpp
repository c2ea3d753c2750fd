#include "gui/xml/ZyXmlValues.h"

#include "core/ZyException.h"
#include "core/text/ZyNameComparison.h"
#include "core/threads/ZyThread.h"
#include "gui/base/ZyControlType.h"
#include "gui/base/ZyStyleParts.h"
#include "gui/base/windows/ZyModalValue.h"
#include "gui/xml/ZyLocaleNames.h"
#include "gui/xml/ZyXmlCheck.h"
#include "io/ZyXMLEntities.h"
#include "io/values/ZyCreateValue.h"
#include "io/values/ZyValueEnum.h"
#include "io/values/ZyValueNumber.h"
#include "richtext/ZySTMLItem.h"

#include <algorithm>
#include <limits>

namespace
{
struct Enumeration
{
    std::u16string_view type;
    const ZyEnumNames& names;
};

constexpr Enumeration enumerations[] = {
    {u"stdicon", zyStdIconNames},
    {u"stdbitmap", zyStdBitmapNames},
    {u"stdcursor", zyStdCursorNames},
    {u"stdfont", zyStdFontNames},
    {u"stdcolor", zyStdColorNames},
    {u"horizontalobjectlayout", zyHorizontalObjectLayoutNames},
    {u"verticalobjectlayout", zyVerticalObjectLayoutNames},
    {u"language", zyLanguageNames},
    {u"country", zyCountryNames},
    {u"threadpriority", ZyThread::priorityNames},
    {u"controltype", zyControlTypeNames},
    {u"captiontype", zyCaptionTypeNames},
    {u"modalvalue", zyModalValueNames},
    {u"checkboxstate", zyCheckBoxStateNames},
};

const ZyEnumNames* FindEnumeration(const ZyXMLItem& element)
{
    for (const Enumeration& enumeration : enumerations)
        if (ZyAreNamesEqual(enumeration.type, element.GetRequiredAttribute("type")))
            return &enumeration.names;
    return nullptr;
}

/// The id names an attribute in the stored state.
void CheckId(ZyXmlCheck& check)
{
    check.Allow(ZyAttributeTable::Text("id"));
    const ZyString* id = check.GetElement().FindAttribute("id");
    if (id && (id->IsEmpty() || std::ranges::any_of(std::u16string_view(*id), ZyBreaksXMLName)))
        check.FailAt("id", "a name that an attribute can have");
}

/// Throws with the element's place what the value says of its definition, such as of a broken format.
std::unique_ptr<ZyValue> TryNumber(const ZyXmlCheck& check)
{
    try
    {
        return ZyCreateValue(check.GetElement());
    }
    catch (const ZyException& failure)
    {
        check.Fail(failure.GetMessage());
    }
}

constexpr const char* numbers[] = {"min", "max", "default", "value", "inc", "maxinc", "step"};

template <typename T>
void CheckIfInteger(ZyXmlCheck& check, const ZyValue& value)
{
    using Limits = std::numeric_limits<T>;
    if (dynamic_cast<const ZyValueNumber<T>*>(&value))
        for (const char* name : numbers)
            check.Allow(ZyAttributeTable::Integer(name, Limits::min(), Limits::max()));
}

void CheckRange(const ZyXmlCheck& check)
{
    const ZyString *minimum = check.GetElement().FindAttribute("min"),
                   *maximum = check.GetElement().FindAttribute("max");
    if (minimum && maximum && minimum->ToDouble() > maximum->ToDouble())
        check.FailAt("max", "at least " + *minimum);
}

void CheckNumber(ZyXmlCheck& check)
{
    check.Allow(ZyAttributeTable::Text("format"));
    for (const char* name : numbers)
        check.Allow(ZyAttributeTable::Number(name));
    CheckRange(check);
    const std::unique_ptr<ZyValue> value = TryNumber(check);
    if (!value)
        check.FailAt("type", "a type of value");
    CheckIfInteger<std::int16_t>(check, *value);
    CheckIfInteger<std::int32_t>(check, *value);
    CheckIfInteger<std::int64_t>(check, *value);
}
} // namespace

std::unique_ptr<ZyValue> ZyCreateDescribedValue(const ZyXMLItem& element)
{
    const ZyEnumNames* names = FindEnumeration(element);
    if (!names)
        return ZyCreateValue(element);
    auto value = std::make_unique<ZyValueEnum>(0, *names);
    value->ReadDefinition(element);
    return value;
}

void ZyCheckValue(ZyXmlCheck& check)
{
    check.Require("type");
    CheckId(check);
    const ZyEnumNames* names = FindEnumeration(check.GetElement());
    if (!names)
        return CheckNumber(check);
    check.Allow(ZyAttributeTable::Choice("default", *names));
    check.Allow(ZyAttributeTable::Choice("value", *names));
}
