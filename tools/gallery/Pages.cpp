#include "gallery/Pages.h"

#include "core/ZyException.h"
#include "gallery/Descriptions.h"

// Each has its file in the folder "pages".
ZyGalleryPage::Filler FillWindowsPage;
ZyGalleryPage::Filler FillRichTextPage;
ZyGalleryPage::Filler FillGraphsPage;
ZyGalleryPage::Filler FillEnvelopePage;
ZyGalleryPage::Filler FillGeneratorPage;
ZyGalleryPage::Filler FillButtonsPage;
ZyGalleryPage::Filler FillDisplaysPage;
ZyGalleryPage::Filler FillScrollingPage;
ZyGalleryPage::Filler FillExamplePage;
ZyGalleryPage::Filler FillPresetsPage;
ZyGalleryPage::Filler FillStylePage;
ZyGalleryPage::Filler FillIconsPage;
ZyGalleryPage::Filler FillListsPage;
ZyGalleryPage::Filler FillMenusPage;
ZyGalleryPage::Filler FillStatesPage;
ZyGalleryPage::Filler FillEditsPage;
ZyGalleryPage::Filler FillValuesPage;
ZyGalleryPage::Filler FillMessagesPage;
ZyGalleryPage::Filler FillDialogsPage;

namespace
{
// clang-format off
const ZyGalleryPage pages[] = {
    {"Windows", FillWindowsPage},
    {"RichText", FillRichTextPage},
    {"Graphs", FillGraphsPage},
    {"Envelope", FillEnvelopePage},
    {"Generator", FillGeneratorPage},
    {"Buttons", FillButtonsPage},
    {"Displays", FillDisplaysPage},
    {"Scrolling", FillScrollingPage},
    {"Lists", FillListsPage},
    {"Menus", FillMenusPage},
    {"Example", FillExamplePage},
    {"Presets", FillPresetsPage},
    {"Style", FillStylePage},
    MakeDescribedPage("Layouts"),
    MakeDescribedPage("Form"),
    MakeDescribedPage("Types"),
    MakeDescribedPage("Colors"),
    MakeDescribedPage("Files"),
    MakeDescribedPage("Editors"),
    {"Icons", FillIconsPage},
    {"States", FillStatesPage},
    {"Edits", FillEditsPage},
    {"Values", FillValuesPage},
    {"Messages", FillMessagesPage},
    {"Dialogs", FillDialogsPage},
};
// clang-format on
} // namespace

std::span<const ZyGalleryPage> GetGalleryPages() { return pages; }

const ZyGalleryPage& GetGalleryPage(const ZyString& name)
{
    ZyString names;
    for (const ZyGalleryPage& page : pages)
    {
        if (name == page.name)
            return page;
        names += ZyString(" ") + page.name;
    }
    throw ZyException("The gallery has no page \"" + name + "\". Its pages:" + names);
}
