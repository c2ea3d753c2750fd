#include "dialogs/ZyFileListBox.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyNameComparison.h"
#include "dialogs/ZyFileIcon.h"
#include "dialogs/ZyFilePrompts.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

namespace
{
struct Entry
{
    ZyString displayName, name;
};

/// Names that differ only in case have a fixed order, too.
bool IsBefore(const Entry& a, const Entry& b)
{
    const auto order = CompareNames(a.displayName, b.displayName);
    return order != 0 ? order < 0 : a.name < b.name;
}
} // namespace

ZyFileListBoxItem::ZyFileListBoxItem(ZyString name, const ZyString& displayName, bool isFolder)
    : ZyListBoxItem(displayName), m_name(std::move(name)), m_isFolder(isFolder)
{}

void ZyFileListBoxItem::LoadIcon(const ZyString& folder)
{
    if (!std::exchange(m_isIconLoaded, true))
        SetContent(ZyAddFileIcon(GetContent(), ZyFile::CombinePath(folder, m_name)));
}

ZyFileListBox::ZyFileListBox(ZyString name, bool showsFolders, bool showsIcons)
    : ZyListBox(std::move(name)), m_showsFolders(showsFolders), m_showsIcons(showsIcons)
{}

void ZyFileListBox::SetDirectory(ZyString directory, ZyNamedStringListArray filters)
{
    m_directory = directory.IsEmpty() ? "/" : std::move(directory);
    m_filters = std::move(filters);
    ReadDirectory();
}

void ZyFileListBox::ReadDirectory()
{
    RemoveAllItems();
    if (m_showsFolders)
        AddEntries(true);
    AddEntries(false);
}

void ZyFileListBox::AddEntries(bool areFolders)
{
    const bool hidesExtensions = !areFolders && HidesExtensions();
    std::vector<Entry> entries;
    for (ZyString& name : ZyFile::FindFiles(
             m_directory, {.folders = areFolders, .files = !areFolders, .extensions = ZyGetExtensions(m_filters)}))
        entries.push_back({hidesExtensions ? ZyFile::RemoveExtension(name) : name, std::move(name)});
    if (!std::ranges::is_sorted(entries, IsBefore))
        std::ranges::sort(entries, IsBefore);
    for (Entry& entry : entries)
        AddItem(std::make_unique<ZyFileListBoxItem>(std::move(entry.name), entry.displayName, areFolders));
}

void ZyFileListBox::SelectEntry(const ZyString& name)
{
    const int index = FindItemByName(name);
    if (index < 0)
        return;
    SetCurrentIndex(index);
    SelectAll(false);
    SetItemSelected(index, true);
}

const ZyFileListBoxItem* ZyFileListBox::GetSelectedEntry() const
{
    return dynamic_cast<const ZyFileListBoxItem*>(GetSelectedItem());
}

ZyString ZyFileListBox::GetSelectedFileName() const
{
    const ZyFileListBoxItem* entry = GetSelectedEntry();
    return entry && !entry->IsFolder() ? entry->GetName() : ZyString();
}

ZyString ZyFileListBox::GetSelectedPath() const
{
    const ZyString name = GetSelectedFileName();
    return name.IsEmpty() ? name : ZyFile::CombinePath(m_directory, name);
}

void ZyFileListBox::RenameSelectedEntry()
{
    const ZyFileListBoxItem* entry = GetSelectedEntry();
    if (!entry)
        return ZyFilePrompts::TellToSelectFile(*this);
    const ZyString path = ZyFile::CombinePath(m_directory, entry->GetName()), shown = entry->GetContent().GetText();
    const bool isExtensionHidden = shown != entry->GetName();
    const auto answer = ZyFilePrompts::AskForNewName(shown, entry->IsFolder(), *this);
    if (!answer || *answer == shown)
        return;
    const ZyString name = isExtensionHidden ? ZyCompleteExtension(*answer, ZyFile::GetExtension(path)) : *answer;
    ZyFilePrompts::TryChange(*this, [&] {
        ZyFile::Rename(path, ZyFile::GetSiblingPath(path, name));
        ReadDirectory();
        SelectEntry(name);
    });
}

void ZyFileListBox::DeleteSelectedEntry()
{
    const ZyFileListBoxItem* entry = GetSelectedEntry();
    if (!entry)
        return ZyFilePrompts::TellToSelectFile(*this);
    const ZyWeakPointer<ZyListBoxItem> row(GetSelectedItem());
    const ZyString path = ZyFile::CombinePath(m_directory, entry->GetName());
    const bool isFolder = entry->IsFolder();
    if (!ZyFilePrompts::ConfirmDeletion(entry->GetContent().GetText(), isFolder, *this))
        return;
    const auto remove = [&] { isFolder ? ZyFile::DeleteTree(path) : ZyFile::Delete(path); };
    if (ZyFilePrompts::TryChange(*this, remove) && row.Get())
        RemoveItem(FindItem(*row.Get()));
}

int ZyFileListBox::GetItemHeight() const
{
    const int height = ZyListBox::GetItemHeight();
    return m_showsIcons && height > 0 ? std::max(height, zyFileIconRowHeight) : height;
}

void ZyFileListBox::LoadFromXml(const ZyXMLItem& item)
{
    LoadAttributes(item);
    SetCurrentIndex(item.GetAttributeInt("selected", GetCurrentIndex()));
}

void ZyFileListBox::PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index)
{
    auto* entry = dynamic_cast<ZyFileListBoxItem*>(&GetItem(index));
    if (entry && (m_showsIcons || entry->IsFolder()))
        entry->LoadIcon(m_directory);
    ZyListBox::PaintItemContent(drawer, rect, index);
}
