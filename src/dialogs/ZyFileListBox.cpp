#include "dialogs/ZyFileListBox.h"

#include "core/files/ZyFile.h"
#include "dialogs/ZyFileIcon.h"
#include "dialogs/ZyFilePrompts.h"
#include "gui/lists/ZyListAttributes.h"
#include "io/ZyXMLItem.h"

#include <algorithm>
#include <utility>

namespace
{
bool IsBefore(const ZyListBoxItem& first, const ZyListBoxItem& second)
{
    const auto &a = static_cast<const ZyFileListBoxItem&>(first), &b = static_cast<const ZyFileListBoxItem&>(second);
    if (a.IsFolder() != b.IsFolder())
        return a.IsFolder();
    if (a.GetDisplayName() == b.GetDisplayName()) // Their hidden extensions differ in case.
        return a.GetName() < b.GetName();
    return ZyFile::IsListedBefore(a.GetDisplayName(), b.GetDisplayName());
}
} // namespace

ZyFileListBoxItem::ZyFileListBoxItem(ZyString name, ZyString displayName, bool isFolder)
    : ZyListBoxItem(ZyFilePrompts::MakeShowable(displayName)),
      m_name(std::move(name)),
      m_displayName(std::move(displayName)),
      m_isFolder(isFolder)
{}

void ZyFileListBoxItem::LoadIcon(const ZyString& folder)
{
    if (const int size = ZyGetFileIconSize(); std::exchange(m_iconSize, size) != size)
        SetContent(ZyAddFileIcon(GetContent(), ZyFile::CombinePath(folder, m_name)));
}

ZyFileListBox::ZyFileListBox(ZyString name, bool showsFolders, bool showsIcons)
    : ZyListBox(std::move(name)), m_showsFolders(showsFolders), m_showsIcons(showsIcons)
{
    EnableChildren(false);
}

/// The buttons below the list change its current entry.
void ZyFileListBox::Refresh()
{
    EnableChildren(GetItemCount() > 0);
    ZyListBox::Refresh();
}

void ZyFileListBox::SetDirectory(ZyString directory, ZyNamedStringListArray filters)
{
    m_directory = directory.IsEmpty() ? "/" : std::move(directory);
    m_filters = std::move(filters);
    m_hidesExtensions = ZyGetOnlyExtension(m_filters).has_value();
    RemoveAllItems();
    if (m_showsFolders)
        AddEntries(true);
    AddEntries(false);
}

void ZyFileListBox::AddEntries(bool areFolders)
{
    std::vector<std::unique_ptr<ZyFileListBoxItem>> entries;
    for (const ZyString& name : ZyFile::FindFiles(
             m_directory, {.folders = areFolders, .files = !areFolders, .extensions = ZyGetExtensions(m_filters)}))
        entries.push_back(CreateEntry(name, areFolders));
    const auto isBefore = [](const auto& a, const auto& b) { return IsBefore(*a, *b); };
    if (!std::ranges::is_sorted(entries, isBefore))
        std::ranges::sort(entries, isBefore);
    for (auto& entry : entries)
        AddItem(std::move(entry));
}

std::unique_ptr<ZyFileListBoxItem> ZyFileListBox::CreateEntry(const ZyString& name, bool isFolder) const
{
    const bool hidesExtension = !isFolder && m_hidesExtensions;
    return std::make_unique<ZyFileListBoxItem>(name, hidesExtension ? ZyFile::RemoveExtension(name) : name, isFolder);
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
    const ZyWeakPointer<ZyListBoxItem> row(GetSelectedItem());
    const ZyString path = ZyFile::CombinePath(m_directory, entry->GetName()), shown = entry->GetDisplayName();
    const bool isExtensionHidden = shown != entry->GetName();
    const auto answer = ZyFilePrompts::AskForNewName(shown, entry->IsFolder(), *this);
    if (!answer || *answer == shown)
        return;
    const ZyString name = isExtensionHidden ? ZyCompleteExtension(*answer, ZyFile::GetExtension(path)) : *answer;
    const ZyString newPath = ZyFile::GetSiblingPath(path, name);
    if (!ZyFilePrompts::TryChange(*this, [&] { ZyFile::Rename(path, newPath); }) || !row.Get())
        return;
    auto renamed = CreateEntry(ZyFile::GetFileName(newPath), entry->IsFolder());
    renamed->check = entry->check;
    RemoveItem(FindItem(*row.Get()));
    if (ZyFile::GetDirectory(newPath) == ZyFile::GetDirectory(path)) // A name with separators has moved it.
        ShowRenamed(std::move(renamed));
}

/// Also where the filters don't admit the new name: who has dropped the extension must be able to bring it back.
void ZyFileListBox::ShowRenamed(std::unique_ptr<ZyFileListBoxItem> entry)
{
    const ZyFileListBoxItem& renamed = AddItem(std::move(entry));
    SortItems(IsBefore);
    SelectEntry(renamed.GetName());
    EnsureVisible(GetCurrentIndex());
}

void ZyFileListBox::DeleteSelectedEntry()
{
    const ZyFileListBoxItem* entry = GetSelectedEntry();
    if (!entry)
        return ZyFilePrompts::TellToSelectFile(*this);
    const ZyWeakPointer<ZyListBoxItem> row(GetSelectedItem());
    const ZyString path = ZyFile::CombinePath(m_directory, entry->GetName());
    const bool isFolder = entry->IsFolder();
    if (!ZyFilePrompts::ConfirmDeletion(path, entry->GetDisplayName(), isFolder, *this))
        return;
    const auto remove = [&] { isFolder ? ZyFile::DeleteTree(path) : ZyFile::Delete(path); };
    if (ZyFilePrompts::TryChange(*this, remove) && row.Get())
        RemoveItem(FindItem(*row.Get()));
}

int ZyFileListBox::GetItemHeight() const
{
    const int height = ZyListBox::GetItemHeight();
    return m_showsIcons && height > 0 ? std::max(height, ZyGetFileIconRowHeight(GetStyle())) : height;
}

void ZyFileListBox::LoadFromXml(const ZyXMLItem& item)
{
    LoadAttributes(item);
    SetCurrentIndex(item.GetAttributeInt(ZyListBoxAttributes().current, GetCurrentIndex()));
}

void ZyFileListBox::PaintItemContent(ZyDrawer& drawer, const ZyRect& rect, int index)
{
    auto* entry = dynamic_cast<ZyFileListBoxItem*>(&GetItem(index));
    if (entry && (m_showsIcons || entry->IsFolder()))
        entry->LoadIcon(m_directory);
    ZyListBox::PaintItemContent(drawer, rect, index);
}
