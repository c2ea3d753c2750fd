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
        if (AreNamesEqual(enumeration.type, element.GetRequiredAttribute("type")))
            return &enumeration.names;
    return nullptr;
}

/// The id names an attribute in the stored state.
void CheckId(ZyXmlCheck& check)
{
    check.Texts({"id"});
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

template <typename T>
void CheckIfInteger(ZyXmlCheck& check, const ZyValue& value, ZyXmlCheck::Names attributes)
{
    if (dynamic_cast<const ZyValueNumber<T>*>(&value))
        check.Integers(attributes, std::numeric_limits<T>::min(), std::numeric_limits<T>::max());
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
    check.Texts({"format"});
    const ZyXmlCheck::Names attributes{"min", "max", "default", "value", "inc", "maxinc", "step"};
    check.Numbers(attributes);
    CheckRange(check);
    const std::unique_ptr<ZyValue> value = TryNumber(check);
    if (!value)
        check.FailAt("type", "a type of value");
    CheckIfInteger<std::int16_t>(check, *value, attributes);
    CheckIfInteger<std::int32_t>(check, *value, attributes);
    CheckIfInteger<std::int64_t>(check, *value, attributes);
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
    check.Required("type");
    CheckId(check);
    const ZyEnumNames* names = FindEnumeration(check.GetElement());
    if (!names)
        return CheckNumber(check);
    check.Choice("default", *names);
    check.Choice("value", *names);
}
