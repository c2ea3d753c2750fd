#include "presets/ZyMakePresetSubmission.h"

#include "core/ZyDateTime.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyXML.h"
#include "presets/ZyPresetManager.h"

namespace
{
void StoreAuthor(ZyXMLItem& item, const ZyPresetAuthor& author)
{
    for (const auto& [name, value] :
         {std::pair("Name", author.name), std::pair("Email", author.email), std::pair("WWW", author.website)})
        if (!value.IsEmpty())
            item.SetAttribute(name, value);
    item.SetText(author.notes);
}
} // namespace

ZyNote ZyMakePresetSubmission(const ZyPresetManager& manager, const ZyPresetAuthor& author)
{
    ZyXMLItem document("TESTINGPRESET");
    document.AddSubItem({}) = manager.MakePreset("TEST " + author.name);
    StoreAuthor(document.AddSubItem("AUTHOR"), author);
    ZyMemoryStream attachment;
    ZyXML::Write(document, attachment);

    const ZyString& type = manager.GetKind().type;
    return ZyMakePresetNote(author, attachment, (type + " (preset)").ToUpper(),
                            type + "presets" + ZyDateTime::Now().ToString() + ".xml");
}
