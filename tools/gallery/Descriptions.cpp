#include "gallery/Descriptions.h"

#include "gallery/PageParts.h"
#include "gui/controls/ZySplitter.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/xml/ZyXmlLoader.h"
#include "io/ZyXMLItem.h"

namespace
{
/// Each with a blank before it.
ZyString GetStoredValues(const ZyControl& control)
{
    ZyXMLItem state;
    control.StoreState(state);
    ZyString values;
    for (const ZyAttribute& attribute : state.GetAttributes())
        values += " " + attribute.value;
    return values;
}

void LogUse(ZyControl& control, const ZyGalleryLog& log)
{
    if (!GetStoredValues(control).IsEmpty())
        control.OnNotify.Connect(control,
                                 [&control, log] { log(control.GetName() + " is" + GetStoredValues(control)); });
    else if (auto* button = dynamic_cast<ZyButton*>(&control))
        LogClicks(*button, log);
    else if (auto* bar = dynamic_cast<ZyMenuBar*>(&control))
        bar->OnMenu.Connect(*bar, [bar, log](const ZyOnMenuParams& choice) {
            log(bar->GetName() + " chose " + ZyString::FromInteger(choice.item ? choice.item->GetId() : choice.entry));
        });
}

/// The children of other kinds are their own parts, such as the scroll bars of a list.
bool HoldsDescribedControls(const ZyControl& control)
{
    const std::type_info& kind = typeid(control);
    return kind == typeid(ZyControl) || kind == typeid(ZyPanel) || kind == typeid(ZyContainer) ||
           kind == typeid(ZySplitter);
}

void LogChildren(const ZyControl& parent, const ZyGalleryLog& log)
{
    for (const auto& child : parent.GetChildren())
    {
        if (child.get() == parent.GetCaptionPanel())
            continue;
        LogUse(*child, log);
        if (HoldsDescribedControls(*child))
            LogChildren(*child, log);
    }
}
} // namespace

void FillFromDescription(ZyControl& page, const ZyString& path, const ZyGalleryLog& log)
{
    ZyXmlLoader::LoadFile(page, path);
    LogChildren(page, log);
}

ZyGalleryPage MakeDescribedPage(const char* name)
{
    const ZyString path = ZyString(ZY_GALLERY_DESCRIPTIONS "/") + name + ".xml";
    return {name, [path](ZyControl& page, const ZyGalleryLog& log) { FillFromDescription(page, path, log); }};
}
