#include "presets/ZyPresetList.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyChangeXMLFile.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "io/ZyXMLEntities.h"

#include <algorithm>

namespace
{
constexpr std::u16string_view rootNameEnd = u"presets";

auto& Require(auto* item, const char* complaint)
{
    if (!item)
        throw ZyException(ZyTranslate(complaint));
    return *item;
}

/// What is found in a const list is const.
auto& FindPreset(auto& list, const ZyXMLItem& seen)
{
    return Require(ZyFindPresetAgain(list, seen),
                   "The preset has been changed or deleted in another window meanwhile. Nothing has been done.");
}

ZyXMLItem& FindFolder(ZyXMLItem& list, const ZyXMLItem& seen)
{
    return Require(ZyFindFolderAgain(list, seen),
                   "The folder has been renamed or deleted in another window meanwhile. Nothing has been done.");
}

/// For what destroys a folder's content: the user has not agreed to lose what came into it since.
ZyXMLItem& FindUnchangedFolder(ZyXMLItem& list, const ZyXMLItem& seen)
{
    ZyXMLItem& folder = FindFolder(list, seen);
    return Require(ZyHoldTheSame(folder, seen) ? &folder : nullptr,
                   "The content of the folder has been changed in another window meanwhile. Nothing has been done.");
}

ZyXMLItem& Remove(ZyXMLItem& item)
{
    ZyXMLItem& folder = Require(item.GetParent(), "The top folder cannot be deleted.");
    folder.RemoveSubItem(item);
    return folder;
}

void ReportDamage(const ZyString& keptPath)
{
    throw ZyException(ZyFormat(ZyTranslate("The preset list is damaged, so a new one begins. The old one has been kept "
                                           "as \"{0}\"."),
                               keptPath),
                      ZyErrorCode::Data);
}

const ZyXMLItem& ChangeNothing(ZyXMLItem& list) { return list; }
} // namespace

ZyString ZyPresetList::GetPath() const
{
    return ZyFile::CombinePath(ZyFile::GetSystemPath(ZySystemFolder::UserData), m_type + "presets.xml");
}

ZyString ZyPresetList::GetRootName() const { return ZyMakeXMLName(m_type + rootNameEnd); }

bool ZyPresetList::IsOfThisType(const ZyXMLItem& root) const
{
    return root.IsNamed(GetRootName()) || root.IsNamed(GetRootName() + rootNameEnd);
}

bool ZyPresetList::IsOfOtherType(const ZyXMLItem& root) const
{
    const std::u16string_view name = root.GetName();
    return name.size() > rootNameEnd.size() && name.ends_with(rootNameEnd) && !IsOfThisType(root);
}

ZyXMLItem ZyPresetList::ReadFile() const
{
    const ZyString path = GetPath();
    return ZyIsFileMissing(path) ? ZyXMLItem(GetRootName()) : ZyXML::ReadFile(path);
}

void ZyPresetList::ImportLegacyPresetList() const
try
{
    const ZyString path = GetPath();
    const ZyString legacyPath = ZyFile::GetSiblingPath(ZyFile::GetDirectory(path), ZyFile::GetFileName(path));
    if (!ZyFile::Exists(legacyPath) || !ZyFile::Exists(path))
        return;
    const ZyXMLItem legacy = ZyXML::ReadFile(legacyPath);
    ZyXMLItem trial = ReadFile();
    if (ZyMergePresets(trial, legacy, 0) > 0)
        ZyChangeXMLFile(
            path, [&legacy](ZyXMLItem& list) { ZyMergePresets(list, legacy, 0); }, ReportDamage);
    ZySetFileAside(legacyPath, ".imported"); // It still holds those presets whose names were taken.
}
catch (const ZyException&)
{
    // The old list stays, and the next reading tries again.
}

ZyListedItem ZyPresetList::Read() const
{
    ImportLegacyPresetList();
    return std::make_shared<ZyXMLItem>(ReadFile());
}

ZyListedItem ZyPresetList::Open() const
{
    const auto list = std::make_shared<ZyXMLItem>();
    try
    {
        ImportLegacyPresetList();
        *list = ReadFile();
    }
    catch (const ZyException&)
    {
        return Change(ChangeNothing);
    }
    try
    {
        return ZyCompressPresets(*list) > 0 ? Change(ChangeNothing) : list;
    }
    catch (const ZyException&)
    {
        return list; // A list that cannot be written still has presets to load.
    }
}

ZyListedItem ZyPresetList::ReadPreset(const ZyXMLItem& preset) const
{
    const ZyListedItem list = Open();
    return {list, &FindPreset(*list, preset)};
}

ZyListedItem ZyPresetList::Change(const std::function<const ZyXMLItem&(ZyXMLItem&)>& change) const
{
    const ZyXMLItem* below = nullptr; // The root moves, while all other elements keep their addresses.
    const auto changeAndCompress = [&](ZyXMLItem& list) {
        if (const ZyXMLItem& changed = change(list); &changed != &list)
            below = &changed;
        if (list.GetName().IsEmpty())
            list.SetName(GetRootName());
        ZyCompressPresets(list);
    };
    const auto saved = std::make_shared<ZyXMLItem>(ZyChangeXMLFile(GetPath(), changeAndCompress, ReportDamage));
    return {saved, below ? below : saved.get()};
}

ZyListedItem ZyPresetList::AddPreset(const ZyXMLItem& folder, ZyXMLItem preset) const
{
    return Change([&](ZyXMLItem & list) -> auto& {
        return FindFolder(list, folder).AddSubItem({}) = std::move(preset);
    });
}

ZyListedItem ZyPresetList::ReplacePreset(const ZyXMLItem& preset, ZyXMLItem replacement) const
{
    return Change([&](ZyXMLItem & list) -> auto& { return FindPreset(list, preset) = std::move(replacement); });
}

ZyListedItem ZyPresetList::DeletePreset(const ZyXMLItem& preset) const
{
    return Change([&](ZyXMLItem & list) -> auto& { return Remove(FindPreset(list, preset)); });
}

ZyListedItem ZyPresetList::AddFolder(const ZyXMLItem& parent, const ZyString& name) const
{
    return Change([&](ZyXMLItem & list) -> auto& { return ZyAddPresetFolder(FindFolder(list, parent), name); });
}

ZyListedItem ZyPresetList::RenameFolder(const ZyXMLItem& folder, const ZyString& name) const
{
    return Change([&](ZyXMLItem & list) -> auto& {
        ZyXMLItem& renamed = FindFolder(list, folder);
        renamed.SetAttribute("Name", name);
        return renamed;
    });
}

ZyListedItem ZyPresetList::DeleteFolder(const ZyXMLItem& folder) const
{
    return Change([&](ZyXMLItem & list) -> auto& { return Remove(FindUnchangedFolder(list, folder)); });
}

void ZyPresetList::ExportFolder(const ZyXMLItem& folder, const ZyString& path) const
{
    ZyXMLItem list = ReadFile();
    ZyXML::WriteFile(FindFolder(list, folder), path);
}

ZyForeignPresets ZyPresetList::ReadArchive(const ZyString& path)
{
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    ZyForeignPresets archive(file);
    const auto& items = archive.list.GetSubItems();
    const auto refuse = [&path](const char* complaint) {
        throw ZyException(ZyFormat(ZyTranslate(complaint), path), ZyErrorCode::Data);
    };
    const bool isEmpty = items.empty() && archive.list.GetText().IsEmpty();
    if (archive.leftOut > 0 && ZyCollectPresets(archive.list).empty())
        refuse("The presets in file \"{0}\" are too large.");
    if (!isEmpty &&
        std::ranges::none_of(items, [](const auto& item) { return ZyIsPreset(*item) || ZyIsPresetFolder(*item); }))
        refuse("File \"{0}\" holds no presets.");
    return archive;
}

ZyListedItem ZyPresetList::ImportFolder(const ZyXMLItem& folder, const ZyXMLItem& archive) const
{
    return Change([&](ZyXMLItem & list) -> auto& {
        ZyXMLItem& filled = FindUnchangedFolder(list, folder);
        filled.ClearChildren();
        for (const auto& item : archive.GetSubItems())
            filled.AddSubItem({}).CopyFrom(*item);
        return filled;
    });
}
