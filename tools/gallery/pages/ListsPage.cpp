// Lists and trees of every kind. Each tells its selection, its checks and its order.

#include "core/text/ZyFormatter.h"
#include "gallery/PageParts.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/lists/ZyListBox.h"
#include "gui/lists/ZyTreeControl.h"
#include "richtext/ZyFormatMarkup.h"

namespace
{
// The order matters: AddTracks numbers the names from 0, so "Lead vocal" gets the id 0 and
// "Effects" 11, and the rows set by number in AddLists mean these names.
constexpr const char* tracks[] = {"Lead vocal", "Drumset", "Bass",  "Guitar", "Vocals", "Percussion",
                                  "Piano",      "Strings", "Brass", "Choir",  "Organ",  "Effects"};

// The name serves both as the control's name, which the log lines begin with, and as the caption.
// View is given by the caller, as it can't be deduced from the arguments.
template <typename View>
View& AddView(ZyControl& page, const char* name)
{
    auto& view = ZyAddToLayout<View>(page, name);
    view.SetCaption(name);
    view.SetMinimalClientSize({150, 0});
    view.SetMinimalVisibleRows(6);
    return view;
}

// Goes by row, not by id, so after a move the ids come in their new order. Each id brings its own
// leading space, so the result can follow a word directly: rows 0 and 4 of an unmoved list give "
// 0 4", and no selection gives an empty string.
ZyString JoinIds(const ZyListBox& list, bool isSelectionOnly)
{
    ZyString ids;
    for (int index = 0; index < list.GetItemCount(); ++index)
        if (!isSelectionOnly || list.IsItemSelected(index))
            ids += ZyFormat(" {0}", list.GetItem(index).GetId());
    return ids;
}

// Connects the handlers while the list is still empty; callers fill it through the reference
// returned. Each handler holds its own copy of tell, and with it of the log, because the local
// lambda is gone once this function returns.
ZyListBox& AddList(ZyControl& page, const char* name, const ZyGalleryLog& log)
{
    auto& list = AddView<ZyListBox>(page, name);
    const auto tell = [&list, log](const ZyString& what) { log(list.GetName() + " " + what); };
    list.OnSelectionChanged.Connect(list, [&list, tell] { tell("selected" + JoinIds(list, true)); });
    list.OnMoveFinished.Connect(list, [&list, tell] { tell("order" + JoinIds(list, false)); });
    list.OnEnterPressed.Connect(list, [&list, tell] { tell("entered " + list.GetSelectedText()); });
    list.OnItemChecked.Connect(list, [tell](const ZyOnListItemParams& params) {
        // The event may come without an item, and then nothing is logged. The state is written as
        // the number of its enum value.
        if (params.item)
            tell(ZyFormat("check {0} is {1}", params.item->GetId(), static_cast<int>(params.item->check)));
    });
    return list;
}

// The id is the item count before the item joins, so on an empty list the ids run from 0 to 11 and
// match the rows. Returns the same list, to let the caller go on with it.
ZyListBox& AddTracks(ZyListBox& list)
{
    for (const char* track : tracks)
        list.AddItem(track, list.GetItemCount());
    return list;
}

void AddLists(ZyControl& page, const ZyGalleryLog& log)
{
    // Row 4 is "Vocals", disabled here and in "Checks" to show such a row among enabled ones.
    AddTracks(AddList(page, "List", log)).GetItem(4).isEnabled = false;

    ZyListBox& checks = AddTracks(AddList(page, "Checks", log));
    checks.SetItemChecks(true);
    checks.SetItemCheck(0, ZyCheckBoxState::On);
    checks.SetItemCheck(3, ZyCheckBoxState::Grayed);
    checks.GetItem(4).isEnabled = false;

    ZyListBox& movable = AddTracks(AddList(page, "Movable", log));
    movable.SetMultiSelect(true);
    movable.SetItemsMovable(true);

    ZyListBox& columns = AddList(page, "Columns", log);
    columns.SetColumnCount(3);
    // Each number is both text and id. As 100 isn't a multiple of three, the columns can't all be
    // equally full.
    for (int number = 0; number < 100; ++number)
        columns.AddItem(ZyFormat("{0}", number), number);

    ZyListBox& notes = AddList(page, "Notes", log);
    notes.SetItemHeight(0);
    ZyString note = "Turn it down.";
    for (const char* track : tracks)
    {
        notes.AddItem(ZyContentData::CreateFromSTML(ZyFormatMarkup("<left><b>{0}</b><p>{1}", track, note)),
                      notes.GetItemCount());
        // The note grows after each item, so the first row holds one sentence and the twelfth
        // holds twelve, which gives rows of very different lengths.
        note += " And a bit more.";
    }
}

// Both trees of the page have these same items. The handlers are connected only after the items
// are built, so closing branches here leaves no lines in the log.
ZyTreeControl& AddTree(ZyControl& page, const char* name, const ZyGalleryLog& log)
{
    auto& tree = AddView<ZyTreeControl>(page, name);
    ZyTreeControlItem& root = tree.ResetRoot("Presets");
    ZyTreeControlItem& vocals = root.AddChild("Vocals");
    vocals.AddChild("Lead vocal");
    vocals.AddChild("Choir");
    ZyTreeControlItem& drums = root.AddChild("Drums");
    // The inner AddChild returns the "Close" item, so GetParent leads back to the drum, and it is
    // the drum that gets closed.
    for (const char* drum : {"Kick", "Snare", "Toms", "Overheads"})
        drums.AddChild(drum).AddChild("Close").GetParent()->SetOpen(false);
    drums.SetOpen(false);
    root.AddChild("Unnamed preset");

    // Takes a null item, as when nothing is selected, and then logs nothing.
    const auto tell = [&tree, log](const char* what, const ZyTreeControlItem* item) {
        if (item)
            log(tree.GetName() + " " + what + " " + item->GetKey());
    };
    tree.OnSelectionChanged.Connect(tree, [&tree, tell] { tell("selected", tree.GetSelectedItem()); });
    tree.OnItemChecked.Connect(tree, [tell](const ZyOnTreeItemParams& params) { tell("checked", params.item.Get()); });
    tree.OnItemOpened.Connect(tree, [tell](const ZyOnTreeItemParams& params) {
        // The item is checked before IsOpen is called on it. Without an item the word would be
        // "closed", but tell drops the line anyway.
        tell(params.item && params.item->IsOpen() ? "opened" : "closed", params.item.Get());
    });
    return tree;
}
} // namespace

void FillListsPage(ZyControl& page, const ZyGalleryLog& log)
{
    // The layout has to exist before the views, since ZyAddToLayout places them in a layout of the
    // page.
    page.AddLayout<ZyLayoutGrid>(4).SetVerticalFill(true);
    AddLists(page, log);
    AddTree(page, "Tree", log);
    ZyTreeControl& branches = AddTree(page, "Branches", log);
    // With its root "Presets" hidden, this tree starts at "Vocals", "Drums" and "Unnamed preset".
    branches.SetShowRoot(false);
    branches.SetItemChecks(true);
}
