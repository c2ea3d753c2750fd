// A menu bar, menus, tab sets, and the dialog that picks an entry from groups.

#include "core/text/ZyFormatter.h"
#include "gallery/PageParts.h"
#include "gui/base/layouts/ZyLayoutSwitch.h"
#include "gui/controls/ZyStatic.h"
#include "gui/lists/ZyMenuBar.h"
#include "gui/lists/ZyStringListBoxWithTreeWindow.h"
#include "gui/lists/ZyTabSet.h"

namespace
{
// The ids don't repeat across the levels: 0 to 4 here, 10 to 12 in "Presets", 20 and 21 in
// "Recent". The log writes only the id of an item, so a new item needs one that no level has yet.
// Each call builds a new menu, which the caller owns.
std::unique_ptr<ZyMenu> MakeEditMenu()
{
    auto menu = std::make_unique<ZyMenu>("EditMenu");
    // The submenu is filled further down, after more items have joined the menu, so this reference
    // has to stay valid while the menu grows. The same goes for recent below.
    ZyMenu& presets = menu->AddItem("Presets", ZyStdIcon::List, 0).MakeSubmenu();
    menu->AddSeparator();
    menu->AddItem("Copy", ZyStdIcon::ClipboardCopy, 1);
    menu->AddItem("Paste", ZyStdIcon::ClipboardPaste, 2);
    menu->AddItem("Cut", ZyStdIcon::Delete, 3).isEnabled = false;
    menu->AddItem("Clear", ZyStdIcon::Cancel, 4);

    presets.AddItem("Add", "Shows a preset editor providing additional features.", ZyStdIcon::Add, 10);
    ZyMenu& recent = presets.AddItem("Recent", "What was loaded last.", ZyStdIcon::Directory, 11).MakeSubmenu();
    presets.AddItem("Close", "Closes this menu.", ZyStdIcon::Close, 12);
    // An empty image source makes an item without an icon, next to one that has an icon.
    recent.AddItem("Bright", ZyImageSource(), 20);
    recent.AddItem("Warm", ZyStdIcon::Ok, 21);
    return menu;
}

// Ids equal the numbers shown, 0 to 127, and the length makes the menu a test for one with very
// many items.
std::unique_ptr<ZyMenu> MakeLongMenu()
{
    auto menu = std::make_unique<ZyMenu>("ControllerMenu");
    for (int number = 0; number < 128; ++number)
        menu->AddItem(ZyFormat("Controller {0}", number), number);
    return menu;
}

void AddMenuBar(ZyControl& page, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    auto& bar = ZyAddToLayout<ZyMenuBar>(page, "Bar");
    bar.AddEntry("Edit", MakeEditMenu());
    bar.AddEntry("Controllers", MakeLongMenu());
    // This entry and the next get no menu, so there is no item to choose under them.
    bar.AddEntry("Help");
    bar.AddEntry("Disabled").isEnabled = false;
    bar.OnMenu.Connect(bar, [log](const ZyOnMenuParams& params) {
        // Without an item the line says -1, which no item has as its id. Choosing "Warm" under
        // "Edit" gives item 21.
        log(ZyFormat("Bar entry {0} item {1}", params.entry, params.item ? params.item->GetId() : -1));
    });
}

// Logs in two ways: LogChanges reads the selection from the tab set, while OnItem brings the
// number of the tab concerned. The caller adds the tabs later, through the reference returned.
ZyTabSet& AddTabSet(ZyControl& page, const char* name, bool fitsAll, const ZyGalleryLog& log)
{
    ZyBeginRow(page);
    auto& tabs = ZyAddToLayout<ZyTabSet>(page, name, fitsAll);
    LogChanges(tabs, log, &ZyTabSet::GetSelection);
    tabs.OnItem.Connect(tabs, [log](const ZyOnItemParams<int>& tab) { log(ZyFormat("Tab {0} switched", tab.item)); });
    return tabs;
}

void AddTabSets(ZyControl& page, const ZyGalleryLog& log)
{
    ZyTabSet& many = AddTabSet(page, "Many", false, log);
    for (int number = 1; number <= 24; ++number)
        many.AddTab(ZyFormat("Track {0}", number));
    ZyTabSet& fitted = AddTabSet(page, "Fitted", true, log);
    for (const char* band : {"Lows", "Low mids", "High mids", "Highs"})
        fitted.SetTabCheck(fitted.AddTab(band), fitted.GetTabCount() % 2 == 0);

    ZyTabSet& views = AddTabSet(page, "Views", false, log);
    // The switch layout comes after the row of the tab set, so the texts below go into it and not
    // beside the tabs.
    page.AddLayout<ZyLayoutSwitch>();
    for (const char* view : {"Spectrum", "Sonogram", "Collisions", "Loudness"})
    {
        // The text is made before its tab, since AddTab needs its address to tie the two together.
        auto& text = ZyAddToLayout<ZyStatic>(page, view, ZyFormat("The page of the tab {0}.", view), true);
        views.AddTab(view, &text);
    }
}

void ShowMenu(ZyControl& owner, const ZyGalleryLog& log)
{
    // The menu must live until its chosen id has been read, which is after ShowModal returns. The
    // id is read only if something was chosen.
    const auto menu = MakeEditMenu();
    const bool isChosen = menu->ShowModal(&owner) == ZyModalValue::Ok;
    log(isChosen ? ZyFormat("Menu item {0}", menu->GetChosenId()) : "Menu cancelled");
}

// Keys follow the order of adding: "Output" is 0, the parameters of "Band 1" are 1 to 3 and those
// of "Band 2" 4 to 6. An entry put in between shifts the keys after it.
void PickParameter(ZyControl& owner, const ZyGalleryLog& log)
{
    ZyStringListBoxWithTreeWindow picker("ParameterSelector", "Select parameter", "Global");
    ZyStringListBoxWithTree& entries = picker.GetEntries();
    int key = 0;
    entries.AddEntry({"Output"}, key++);
    for (const char* band : {"Band 1", "Band 2"})
        for (const char* parameter : {"Frequency", "Gain", "Width"})
            entries.AddEntry({"Equalizer", band, parameter}, key++);
    // Key 2 is "Gain" of "Band 1". It can be made current only now that the entries exist.
    entries.SetCurrentByKey(2);
    // Cancelling logs nothing. The -1 stands for a confirmation with no current entry.
    if (picker.ShowModal(&owner) == ZyModalValue::Ok)
        log(ZyFormat("Picked {0}", entries.GetCurrentKey().value_or(-1)));
}
} // namespace

void FillMenusPage(ZyControl& page, const ZyGalleryLog& log)
{
    AddMenuBar(page, log);
    ZyBeginRow(page);
    // Both functions need the same signature: the pairs have to be of one type to form the list
    // that the loop runs over.
    for (const auto& [name, show] : {std::pair{"Menu", &ShowMenu}, std::pair{"Pick", &PickParameter}})
    {
        auto& button = ZyAddToLayout<ZyButton>(page, name, name);
        // The handler copies show and log, which end with the loop and the function, but refers to
        // the button, which then serves as the owner of what opens.
        button.OnClick.Connect(button, [&button, show, log] { show(button, log); });
    }
    AddTabSets(page, log);
}
