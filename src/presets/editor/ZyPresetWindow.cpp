/*
 * Builds the preset window and keeps its tree, list and buttons on one reading of the preset list.
 * The constructor opens the list, and ShowModeless posts m_shown, whose handler tells of a failed
 * opening or else tries the online exchange. Buttons, double-clicks and Enter go through Run,
 * which refreshes, calls the action and deals with its failure. ShowFolder and ShowPreset bring in
 * another reading by way of the tree, and Refresh passes the tree's folder on to the list box.
 */
#include "presets/editor/ZyPresetWindow.h"

#include "core/ZyGuard.h"
#include "core/text/ZyTranslate.h"
#include "gui/base/ZyFindControl.h"
#include "gui/base/ZyStyle.h"
#include "gui/base/layouts/ZyLayoutGrid.h"
#include "gui/base/layouts/ZyLayoutSide.h"
#include "gui/controls/ZyButton.h"
#include "gui/controls/ZyButtonRow.h"
#include "gui/controls/ZySplitter.h"
#include "io/ZyConfigurationFile.h"
#include "presets/ZyPresetElements.h"
#include "presets/ZyPresetExchange.h"
#include "presets/ZyPresetManager.h"
#include "presets/editor/ZyExchangePresetsOnline.h"
#include "presets/editor/ZyPresetFolderTree.h"
#include "presets/editor/ZyPresetListBox.h"

namespace
{
constexpr const char* windowHelp = "<name>Preset management window</name> provides management for your presets.";
constexpr const char* treeHelp = "<name>Folders tree</name> lets you organize your presets into any number of folders. "
                                 "Use the buttons in the bottom to create, rename or delete subfolders.";
constexpr const char* listHelp =
    "<name>Presets list</name> contains all presets available in selected folder. <control>Double-click</control> on a "
    "preset or use <control>Load</control> button to load a preset. Use buttons in the bottom of the list to perform "
    "additional changes.";
constexpr const char* importHelp =
    "<name>Import button</name> fills the selected folder with the presets of a file. They take the place of all that "
    "it holds, subfolders too. To keep that, <control>Add</control> a folder for them first.";
constexpr int usualHeight = 300, leastHeight = 120; ///< Of the list.

/// The room for a view's buttons, which stand in two rows where one is too narrow.
ZyControl& AddButtonBar(ZyControl& view, int buttonCount)
{
    auto& bar = view.AddChild<ZyContainer>("buttons");
    view.AddLayout<ZyLayoutSide>(ZyLayoutSide::Side::Bottom).AddControl(bar);
    view.MoveLastLayoutTo(0); // The scroll bar ends above it.
    // AddButton puts its buttons into the bar's last layout, so this grid has to stay the last
    // one.
    bar.AddLayout<ZyLayoutGrid>(buttonCount).SetRowBreak(1);
    return bar;
}
} // namespace

// Members are made in the order of their declaration. The splitter and both button vectors must
// stay ahead of m_tree and m_listBox, because AddFolderTree and AddListBox already use them.
ZyPresetWindow::ZyPresetWindow(ZyPresetManager& manager, ZyPresetPicture picture)
    : ZyWindow(manager.GetKind().type + "presets"),
      m_manager(manager),
      m_list(manager.GetList()),
      m_splitter(AddChild<ZySplitter>("splitter")),
      m_tree(AddFolderTree()),
      m_listBox(AddListBox(std::move(picture)))
{
    SetCaption(ZyTranslate("Presets"));
    SetHelp(ZyTranslate(windowHelp));
    m_splitter.SetGridSize(2, 1);
    m_splitter.SetControl(0, 0, &m_tree);
    m_splitter.SetControl(1, 0, &m_listBox);
    SetOverlayControl(&m_splitter);
    ZyButtonRow::AddCloseBar(*this);
    m_listBox.SetFocus();
    // A failed opening rules out the exchange for this showing. The message is moved out of the
    // member before it is shown, so that it appears once.
    m_shown.Connect(*this, [this] {
        if (!m_openingFailure)
            return ExchangeIfDue();
        ZyFindControl(*this, "closebutton").SetFocus(); // In the list, an Enter too many would load a preset.
        ShowError(*std::exchange(m_openingFailure, std::nullopt));
    });
    m_manager.OnNotify.Connect(*this, &ZyPresetWindow::ShowLoadedPreset);
    // Comes last, since it selects a folder or preset and refreshes, for which the tree, the list
    // box and their buttons must exist.
    OpenList();
}

// The list asks for 300 but can do with 120, which leaves 180, scaled to the style.
int ZyPresetWindow::GetSpareHeight() const { return GetStyle().ScaleY(usualHeight - leastHeight); }

ZyPresetFolderTree& ZyPresetWindow::AddFolderTree()
{
    auto& tree = m_splitter.AddChild<ZyPresetFolderTree>("tree");
    tree.SetCaption(ZyTranslate("Folders"), ZyCaptionType::Small);
    tree.SetHelp(ZyTranslate(treeHelp));
    tree.OnSelectionChanged.Connect(*this, [this] { Refresh(); });
    tree.OnItemOpened.Connect(*this, [this] { Refresh(); }); // Closing may take the selection along.
    ZyControl& buttons = AddButtonBar(tree, 5);
    AddButton(buttons, "Add", ZyStdIcon::Add, &ZyPresetWindow::OnNewFolder);
    // Kept for Refresh, which disables them at the top folder, as that can be neither renamed nor
    // deleted.
    m_subfolderButtons = {&AddButton(buttons, "Rename", ZyStdIcon::Pencil, &ZyPresetWindow::OnRenameFolder),
                          &AddButton(buttons, "Delete", ZyStdIcon::Delete, &ZyPresetWindow::OnDeleteFolder)};
    AddButton(buttons, "Export", ZyStdIcon::Save, &ZyPresetWindow::OnExportDirectory);
    AddButton(buttons, "Import", ZyStdIcon::Load, &ZyPresetWindow::OnImportDirectory).SetHelp(ZyTranslate(importHelp));
    return tree;
}

ZyPresetListBox& ZyPresetWindow::AddListBox(ZyPresetPicture picture)
{
    auto& list = m_splitter.AddChild<ZyPresetListBox>("listbox", std::move(picture));
    list.SetCaption(ZyTranslate("Presets"), ZyCaptionType::Small);
    list.SetHelp(ZyTranslate(listHelp));
    list.SetMinimalClientSize({150, usualHeight});
    const auto load = [this] { Run(&ZyPresetWindow::OnLoadPreset); };
    // A double-click that misses the current row loads nothing.
    list.OnDoubleClick.Connect(*this, [load, &list](const ZyOnClickParams& click) {
        if (list.HitsCurrentItem(click))
            load();
    });
    list.OnEnterPressed.Connect(*this, load);
    ZyControl& buttons = AddButtonBar(list, 4);
    // Kept in a variable because "Add" stands between this button and the others that need a
    // preset, and "Add" itself must work in an empty folder.
    ZyButton& loadButton = AddButton(buttons, "Load", ZyStdIcon::Load, &ZyPresetWindow::OnLoadPreset);
    AddButton(buttons, "Add", ZyStdIcon::Add, &ZyPresetWindow::OnAddPreset);
    m_presetButtons = {&loadButton, &AddButton(buttons, "Replace", ZyStdIcon::Save, &ZyPresetWindow::OnReplacePreset),
                       &AddButton(buttons, "Delete", ZyStdIcon::Delete, &ZyPresetWindow::OnDeletePreset)};
    return list;
}

// The control's name is the untranslated caption in lower case, so "Add" is called "add" in every
// language. The bar must already have its layout.
ZyButton& ZyPresetWindow::AddButton(ZyControl& bar, const char* caption, ZyStdIcon icon, Action action)
{
    auto& button =
        bar.AddChild<ZyButton>(ZyString(caption).ToLower(), ZyContentData(ZyTranslate(caption)).SetImage(icon));
    button.OnClick.Connect(*this, [this, action] { Run(action); });
    bar.GetLastLayout()->AddControl(button);
    return button;
}

void ZyPresetWindow::OpenList()
{
    // This empty element lets the window open even where the list can't be read. If only the check
    // of the configuration fails, `top` is the real list by then. Either way the message waits in
    // m_openingFailure until the window is shown.
    ZyListedItem top = std::make_shared<ZyXMLItem>();
    try
    {
        top = m_list.Open();
        if (m_manager.GetKind().exchangesOnline)
            ZyConfigurationFile::ForAllPlugins().Check(); // It says whether and where.
    }
    catch (const ZyException& failure)
    {
        m_openingFailure = failure.GetMessage();
    }
    // The preset stays pending beyond this call, so that a stored selection loaded later can't
    // displace it.
    if (const ZyXMLItem* const current = m_manager.FindCurrent(*top))
        m_pendingPreset = {top, current};
    m_pendingPreset ? ShowPreset(m_pendingPreset) : ShowFolder(top);
}

// Pointers into the old reading mean nothing in the new one, so the selection is looked up again:
// first the preset, then its folder, and the top folder if both are gone.
void ZyPresetWindow::ReadListAgain()
try
{
    const ZyListedItem top = m_list.Read();
    const ZyListedItem selected = m_listBox.GetSelectedPreset();
    if (const ZyXMLItem* const preset = selected ? ZyFindPresetAgain(*top, *selected) : nullptr)
        return ShowPreset({top, preset});
    const ZyXMLItem* const folder = ZyFindFolderAgain(*top, *m_tree.GetSelectedFolder());
    ShowFolder({top, folder ? folder : top.get()});
}
catch (const ZyException&)
{
    // What was read last is still worth showing, and an action on it tells what is wrong.
}

/// By MIDI or the host, perhaps with another slot: "Replace" is meant for that one.
void ZyPresetWindow::ShowLoadedPreset()
try
{
    // If the selected preset is the current one already, the list isn't read and the view stays as
    // it is.
    const ZyListedItem selected = m_listBox.GetSelectedPreset();
    if (!IsOpen() || (selected && m_manager.IsCurrent(*selected)))
        return;
    const ZyListedItem top = m_list.Read();
    if (const ZyXMLItem* const current = m_manager.FindCurrent(*top))
        ShowPreset({top, current});
}
catch (const ZyException&)
{
    // As above.
}

void ZyPresetWindow::ShowFolder(const ZyListedItem& folder)
{
    m_tree.ShowFolder(folder);
    Refresh();
}

// The folder has to come first, because only that gives the list box the rows of this reading,
// among which the preset is then found by its address. The preset must have a parent.
void ZyPresetWindow::ShowPreset(const ZyListedItem& preset)
{
    ShowFolder({preset, preset->GetParent()});
    m_listBox.SelectPreset(*preset);
}

// The tree decides: its folder determines the rows and which buttons work. Calling this often
// costs little, as the list box ignores a folder that it shows already. The rows are counted after
// ShowPresets, so that the count belongs to the new folder. Needs a tree that has shown a folder
// before.
void ZyPresetWindow::Refresh()
{
    const ZyListedItem folder = m_tree.GetSelectedFolder();
    m_listBox.ShowPresets(folder);
    for (ZyButton* const button : m_subfolderButtons)
        button->Enable(folder->GetParent() != nullptr);
    for (ZyButton* const button : m_presetButtons)
        button->Enable(m_listBox.GetItemCount() > 0);
}

void ZyPresetWindow::LoadState(const ZyXMLItem& state)
{
    ZyWindow::LoadState(state);
    // The stored state may have selected another folder, so the pending preset is shown again. It
    // stays pending here; ShowModeless clears it.
    if (m_pendingPreset)
        return ShowPreset(m_pendingPreset);
    Refresh();
    // Only now does the list hold the presets of the stored folder.
    const ZyXMLItem* const splitter = state.FindSubItem("splitter");
    if (const ZyXMLItem* const list = splitter ? splitter->FindSubItem("listbox") : nullptr)
        m_listBox.LoadState(*list);
}

void ZyPresetWindow::ShowModeless(ZyControl* owner)
{
    ZyWindow::ShowModeless(owner);
    // From here on nothing is pending, and a later LoadState follows the stored selection.
    if (const ZyListedItem preset = std::exchange(m_pendingPreset, nullptr))
        ShowPreset(preset);
    m_listBox.ScrollToCurrentFrom(0); // Only now does it know how many rows fit.
    m_shown.Post({this});
}

// Asks step by step whether there is anything to do: the window must still be open, the kind must
// offer the exchange and want it now, a host must be configured, and the interval must have
// passed. Only then does the user see a progress window.
void ZyPresetWindow::ExchangeIfDue()
{
    const ZyPresetKind& kind = m_manager.GetKind();
    if (!IsOpen() || !kind.exchangesOnline || !kind.exchangesOnline() || ZyWebService::Load().host.IsEmpty())
        return;
    if (!ZyPresetExchange::IsDue(ZyGetTopFolder(*m_tree.GetSelectedFolder()), ZyDateTime::Now(),
                                 kind.exchangeIntervalDays))
        return;
    // The user came for the presets, and hears nothing of a failure.
    ZyGuard("ZyExchangePresetsOnline", [this] { ZyExchangePresetsOnline(m_list, *this); });
    // The window may have been closed during the exchange. Its result isn't looked at, so the list
    // is read again after a cancel or a failure too.
    if (IsOpen())
        ReadListAgain();
}

// After a failure the list is read again first, so that the message appears over what is stored
// now. ReadListAgain keeps its own ZyException to itself, and the user hears of the failure that
// came first.
void ZyPresetWindow::Run(Action action)
try
{
    Refresh(); // News of another selection may still be on their way.
    (this->*action)();
}
catch (const ZyException& failure)
{
    ReadListAgain();
    ShowError(failure.GetMessage());
}
