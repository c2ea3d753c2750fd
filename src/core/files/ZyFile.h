#pragma once

#include "core/text/ZyString.h"
#include "platform/ZySystemFolders.h"

#include <filesystem>
#include <functional>
#include <vector>

/// Paths and the file system. Folders in a path are separated by "/"; every other character belongs to a name.
///
/// The empty path stands for the whole computer: it lists the mounted volumes and can be neither changed nor deleted.
/// Names are matched exactly, as the system does it. Failures throw and name the path.
namespace ZyFile
{
/// For calls of the system and of other libraries. Paths that were listed lead back to their file even when their
/// names are no UTF-8: each byte that is none travels as a character of its own, from U+10FE80 to U+10FEFF.
std::filesystem::path ToNative(const ZyString& path);
ZyString FromNative(const std::filesystem::path& path);

ZyString GetCurrentDirectory();
/// Without a separator at its end, unless it is the root.
ZyString GetAbsolutePath(const ZyString& path);
/// A relative path that begins with "../" climbs out of the base, as far as the base has folders.
ZyString CombinePath(const ZyString& base, const ZyString& relative);
/// The way from a base folder to a path, such as "../b.txt". Without a common folder, the path itself.
ZyString GetRelativePath(const ZyString& path, const ZyString& base);
ZyString GetDirectory(const ZyString& path); ///< The part before the last separator.
ZyString GetSiblingPath(const ZyString& path, const ZyString& relative);
ZyString GetFileName(const ZyString& path);
/// Cuts any text down to what a file may be called.
ZyString MakeFileName(ZyString name);
ZyString GetNameWithoutExtension(const ZyString& path);
ZyString GetExtension(const ZyString& path); ///< Without its dot.
ZyString RemoveExtension(const ZyString& path);
ZyString AppendExtension(const ZyString& path, const ZyString& extension);
ZyString ReplaceExtension(const ZyString& path, const ZyString& extension);

bool Exists(const ZyString& path);
bool IsDirectory(const ZyString& path);
bool IsAccessibleFolder(const ZyString& path); ///< A folder that the user may list.
bool HasSubfolder(const ZyString& folder);     ///< Reads no further than to the first one.
/// In bytes. Nothing for what is no ordinary file, such as a folder, or a pipe, whose reader may wait for ever.
std::optional<std::uintmax_t> GetFileSize(const ZyString& path);

/// The two folders for data end in the maker's own folder, which may have to be created.
ZyString GetSystemPath(ZySystemFolder folder);

struct FindOptions
{
    bool folders = false;
    bool files = true;
    bool recursive = false;
    std::vector<ZyString> extensions = {}; ///< Without dots, matched like names; none accept every file.
    std::function<bool(const ZyString& folder)> acceptFolder = {}; ///< Folders that it turns down are not listed.
};
/// What lies in a folder, as paths relative to it: each folder before what it holds, otherwise as IsListedBefore says.
/// A path that is no folder has no entries.
std::vector<ZyString> FindFiles(const ZyString& folder, const FindOptions& options = {});

/// How many files DeleteTree would delete, links aside. It stops counting at the most.
std::size_t CountFiles(const ZyString& folder, std::size_t most);

/// The order of a folder's entries: that of names, but hidden ones, which begin with a dot, come last.
bool IsListedBefore(const ZyString& first, const ZyString& second);

/// Visits a file, or everything in a folder and then the folder itself: each after what it holds, so the visitor may
/// delete it. A link counts as a file. What the visitor throws ends the walk.
using Visitor = std::function<void(const ZyString& path, bool isFolder)>;
void ForEachFileRecursive(const ZyString& path, const Visitor& visit, bool skipsRoot = false);

void CreateFolder(const ZyString& path);               ///< In a folder that exists.
void CreatePath(const ZyString& path);                 ///< With all folders that lead there.
void Rename(const ZyString& from, const ZyString& to); ///< Also moves. Never replaces what exists.
void Delete(const ZyString& path);                     ///< A file.
void RemoveDirectory(const ZyString& path);            ///< An empty folder.
void DeleteTree(const ZyString& path); ///< A folder with everything in it. Links go, what they lead to stays.
} // namespace ZyFile
