#include "core/files/ZyFile.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyNameComparison.h"
#include "core/text/ZyTranslate.h"
#include "platform/ZyCreateFolders.h"
#include "platform/ZyMoveFile.h"

#include <algorithm>
#include <iterator>

namespace fs = std::filesystem;

namespace
{
template <typename... Paths>
void Check(const std::error_code& error, const char* message, const Paths&... paths)
{
    if (error)
        throw ZyException(ZyFormat(ZyTranslate(message), paths...) + " " + error.message());
}

/// Both paths are canonical. A folder contains itself.
bool Contains(const fs::path& folder, const fs::path& path)
{
    return std::ranges::mismatch(folder, path).in1 == folder.end();
}

/// With a separator at its end, a link would be the folder that it leads to.
fs::path GetEntryPath(const ZyString& path) { return (ZyFile::ToNative(path) / "").parent_path(); }

/// Only what has a name in its folder can be deleted: not the whole computer, nor "." and the like.
bool IsDeletable(const fs::path& path)
{
    std::error_code error;
    const fs::path name = path.filename();
    return !name.empty() && name != "." && name != ".." &&
           (fs::is_symlink(path, error) || !fs::equivalent(path, "/", error));
}

/// Such a folder can never be removed, and the attempt would empty the disk that is mounted there.
bool HoldsVolume(const fs::path& folder)
{
    std::error_code error;
    const fs::path place = fs::canonical(folder, error);
    return !error && !fs::is_symlink(folder, error) &&
           std::ranges::any_of(ZyGetVolumes(), [&](const fs::path& volume) { return Contains(place, volume); });
}

class Finder
{
public:
    explicit Finder(const ZyFile::FindOptions& options) : m_options(options) {}

    std::vector<ZyString> Find(const ZyString& folder)
    {
        if (folder.IsEmpty())
            ListVolumes();
        else
            List(folder, {});
        return std::move(m_found);
    }

private:
    void ListVolumes()
    {
        if (m_options.folders)
            std::ranges::transform(ZyGetVolumes(), std::back_inserter(m_found), ZyFile::FromNative);
    }

    void List(const ZyString& folder, const ZyString& prefix)
    {
        std::error_code error;
        const fs::path place = fs::canonical(ZyFile::ToNative(folder), error);
        if (error || (m_options.acceptFolder && !m_options.acceptFolder(folder)) || LeadsBack(place))
            return;
        m_open.push_back(place);
        for (const auto& [name, isFolder] : GetEntries(folder))
        {
            const ZyString path = ZyFile::CombinePath(prefix, name);
            if (isFolder ? m_options.folders : m_options.files && IsAccepted(name))
                m_found.push_back(path);
            if (isFolder && m_options.recursive)
                List(ZyFile::CombinePath(folder, name), path);
        }
        m_open.pop_back();
    }

    /// Links can lead to a folder that holds the listed one, such as the root.
    bool LeadsBack(const fs::path& place) const
    {
        return std::ranges::any_of(m_open, [&](const fs::path& open) { return Contains(place, open); });
    }

    bool IsAccepted(const ZyString& name) const
    {
        const auto& extensions = m_options.extensions;
        const ZyString extension = ZyFile::GetExtension(name);
        return extensions.empty() ||
               std::ranges::any_of(extensions, [&](const ZyString& e) { return ZyAreNamesEqual(e, extension); });
    }

    /// Names in order, and whether each is a folder. A folder that the user may not read has none.
    static std::vector<std::pair<ZyString, bool>> GetEntries(const ZyString& folder)
    {
        std::vector<std::pair<ZyString, bool>> entries;
        std::error_code error;
        fs::directory_iterator entry(ZyFile::ToNative(folder), fs::directory_options::skip_permission_denied, error);
        for (; !error && entry != fs::directory_iterator(); entry.increment(error))
        {
            std::error_code unknown; // A link that leads nowhere counts as a file.
            entries.emplace_back(ZyFile::FromNative(entry->path().filename()), entry->is_directory(unknown));
        }
        Check(error, "Could not access path \"{0}\" to get file list.", folder);
        std::ranges::sort(entries, ZyFile::IsListedBefore, &std::pair<ZyString, bool>::first);
        return entries;
    }

    const ZyFile::FindOptions& m_options;
    std::vector<fs::path> m_open; ///< The folders on the way to the listed one.
    std::vector<ZyString> m_found;
};
} // namespace

bool ZyFile::IsListedBefore(const ZyString& first, const ZyString& second)
{
    const auto isHidden = [](std::u16string_view name) { return name.starts_with(u'.'); };
    if (isHidden(first) != isHidden(second))
        return isHidden(second);
    const auto order = ZyCompareNames(first, second);
    return order != 0 ? order < 0 : first < second;
}

bool ZyFile::Exists(const ZyString& path)
{
    std::error_code error;
    return path.IsEmpty() || fs::exists(ToNative(path), error);
}

bool ZyFile::IsDirectory(const ZyString& path)
{
    std::error_code error;
    return path.IsEmpty() || fs::is_directory(ToNative(path), error);
}

bool ZyFile::IsAccessibleFolder(const ZyString& path)
{
    std::error_code error;
    const fs::directory_iterator entries(ToNative(path), error);
    return path.IsEmpty() || !error;
}

bool ZyFile::HasSubfolder(const ZyString& folder)
{
    std::error_code error, unknown;
    fs::directory_iterator entry(ToNative(folder), error);
    for (; !error && entry != fs::directory_iterator(); entry.increment(error))
        if (entry->is_directory(unknown))
            return true;
    return false;
}

std::optional<std::uintmax_t> ZyFile::GetFileSize(const ZyString& path)
{
    std::error_code error;
    const std::uintmax_t size = fs::file_size(ToNative(path), error);
    return error ? std::nullopt : std::optional(size);
}

ZyString ZyFile::GetSystemPath(ZySystemFolder folder)
{
    const fs::path path = ZyGetSystemFolder(folder);
    if (path.empty())
        throw ZyException(ZyTranslate("Could not retrieve system path."));
    const bool isData = folder == ZySystemFolder::SharedData || folder == ZySystemFolder::UserData;
    return GetAbsolutePath(FromNative(isData ? path / "Tarvelon" : path));
}

std::vector<ZyString> ZyFile::FindFiles(const ZyString& folder, const FindOptions& options)
{
    return IsDirectory(folder) ? Finder(options).Find(folder) : std::vector<ZyString>();
}

std::size_t ZyFile::CountFiles(const ZyString& folder, std::size_t most)
{
    const fs::path root = GetEntryPath(folder);
    std::error_code error;
    if (fs::is_symlink(root, error))
        return 0;
    std::size_t count = 0;
    fs::recursive_directory_iterator entry(root, fs::directory_options::skip_permission_denied, error);
    for (; !error && count < most && entry != fs::recursive_directory_iterator(); entry.increment(error))
    {
        std::error_code unknown;
        const fs::file_type type = entry->symlink_status(unknown).type();
        count += type != fs::file_type::directory && type != fs::file_type::symlink;
    }
    return count;
}

void ZyFile::ForEachFileRecursive(const ZyString& path, const Visitor& visit, bool skipsRoot)
{
    const fs::path entry = GetEntryPath(path);
    std::error_code error;
    if (!fs::is_directory(fs::symlink_status(entry, error)))
        return visit(path, false);
    for (const ZyString& name : FindFiles(path, {.folders = true}))
        ForEachFileRecursive(FromNative(entry / ToNative(name)), visit);
    if (!skipsRoot)
        visit(path, true);
}

void ZyFile::CreateFolder(const ZyString& path)
{
    std::error_code error;
    if (!IsDirectory(path))
        fs::create_directory(ToNative(path), error);
    Check(error, "Could not create path \"{0}\".", path);
}

void ZyFile::CreatePath(const ZyString& path)
{
    const std::error_code error = ZyCreateFolders(ToNative(path));
    if (!IsDirectory(path))
        Check(error ? error : std::make_error_code(std::errc::not_a_directory), "Could not create path \"{0}\".", path);
}

void ZyFile::Rename(const ZyString& from, const ZyString& to)
{
    if (from != to)
        Check(ZyMoveFile(ToNative(from), ToNative(to)), "Could not rename file \"{0}\" to \"{1}\".", from, to);
}

void ZyFile::Delete(const ZyString& path)
{
    const fs::path file = ToNative(path);
    std::error_code error;
    if (fs::is_directory(fs::symlink_status(file, error)))
        error = std::make_error_code(std::errc::is_a_directory);
    else if (!fs::remove(file, error) && !error)
        error = std::make_error_code(std::errc::no_such_file_or_directory);
    Check(error, "Could not delete file \"{0}\".", path);
}

void ZyFile::RemoveDirectory(const ZyString& path)
{
    const fs::path folder = ToNative(path);
    std::error_code error;
    if (!fs::is_directory(fs::symlink_status(folder, error)))
        error = error ? error : std::make_error_code(std::errc::not_a_directory);
    else
        fs::remove(folder, error);
    Check(error, "Could not remove directory \"{0}\".", path);
}

void ZyFile::DeleteTree(const ZyString& path)
{
    const fs::path folder = GetEntryPath(path);
    std::error_code error;
    if (!IsDeletable(folder))
        error = std::make_error_code(std::errc::operation_not_permitted);
    else if (HoldsVolume(folder))
        error = std::make_error_code(std::errc::device_or_resource_busy);
    else if (fs::remove_all(folder, error) == 0 && !error)
        error = std::make_error_code(std::errc::no_such_file_or_directory);
    Check(error, "Could not remove directory \"{0}\".", path);
}
