#include "platform/ZyReplacementFile.h"

#include "platform/linux/ZyGiveToFolderOwner.h"
#include "platform/linux/ZyThrowSystemError.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <optional>
#include <random>
#include <string_view>
#include <utility>

namespace
{
constexpr std::string_view temporaryStart = ".zy", temporaryEnd = ".tmp";

/// Follows links, also to a file that does not exist yet.
std::filesystem::path FindTarget(std::filesystem::path path)
{
    constexpr int maximalLinks = 40;
    for (int links = 0; std::filesystem::is_symlink(path); ++links)
    {
        if (links == maximalLinks)
            ZyThrowSystemError(ELOOP);
        path = path.parent_path() / std::filesystem::read_symlink(path);
    }
    return path;
}

/// Whose owner and permissions the replacement inherits; nothing when there is no file yet.
std::optional<struct stat> GetStatus(const std::filesystem::path& path)
{
    struct stat status
    {};
    if (stat(path.c_str(), &status) != 0)
    {
        if (errno != ENOENT)
            ZyThrowSystemError(errno);
        return std::nullopt;
    }
    if (!S_ISREG(status.st_mode)) // A folder or a device must never be replaced by a file.
        ZyThrowSystemError(EINVAL);
    return status;
}

/// Root gives the file back to its user. Others can only keep its group, and only when they are in it; the rights of a
/// group that is lost are not for the one that takes its place.
void InheritRights(int descriptor, const struct stat& old)
{
    constexpr mode_t ofGroup = S_IRWXG | S_ISGID;
    const bool keepsGroup =
        fchown(descriptor, old.st_uid, old.st_gid) == 0 || fchown(descriptor, static_cast<uid_t>(-1), old.st_gid) == 0;
    fchmod(descriptor, old.st_mode & 07777 & ~(keepsGroup ? 0 : ofGroup)); // Last, since a new owner may cost rights.
}

/// Whether the name is ".zy", a number and ".tmp".
bool IsTemporary(std::string_view name)
{
    const std::size_t end = name.find_first_not_of("0123456789", temporaryStart.size());
    return name.starts_with(temporaryStart) && end > temporaryStart.size() && end < name.size() &&
           name.substr(end) == temporaryEnd;
}

/// Deletes the temporary files of processes that were killed while they saved. Only those older than a day go: a
/// younger one may belong to a save that another process is still making.
void RemoveLeftovers(const std::filesystem::path& folder)
{
    using namespace std::chrono_literals;
    const auto yesterday = std::filesystem::file_time_type::clock::now() - 24h;
    std::error_code error;
    std::filesystem::directory_iterator file(folder.empty() ? "." : folder, error);
    for (; !error && file != std::filesystem::directory_iterator(); file.increment(error))
    {
        std::error_code unknown;
        if (IsTemporary(file->path().filename().native()) && file->last_write_time(unknown) < yesterday && !unknown)
            unlink(file->path().c_str());
    }
}

/// Writes the folder's entries to the disk, so that the renaming survives a loss of power. Failures are ignored,
/// because not every file system can do it.
void SyncFolder(const std::filesystem::path& folder)
{
    const int descriptor = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0)
        return;
    fsync(descriptor);
    close(descriptor);
}
} // namespace

ZyReplacementFile::ZyReplacementFile(const std::filesystem::path& path)
{
    const auto old = GetStatus(path); // Fails where the system doesn't trust a link, before we follow it ourselves.
    m_target = FindTarget(path);
    if (!m_target.has_filename())
        ZyThrowSystemError(EINVAL);
    int descriptor = -1;
    do
    {
        const std::string number = std::to_string(std::random_device()());
        m_temporary = m_target.parent_path() / std::string(temporaryStart).append(number).append(temporaryEnd);
        descriptor = open(m_temporary.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, old ? 0600 : 0666);
    } while (descriptor < 0 && errno == EEXIST);
    if (descriptor < 0)
        ZyThrowSystemError(errno);
    if (old)
        InheritRights(descriptor, *old);
    else
        ZyGiveToFolderOwner(descriptor, m_target);
    m_file = fdopen(descriptor, "w+b");
    if (m_file)
        return;
    close(descriptor);
    unlink(m_temporary.c_str());
    ZyThrowSystemError(ENOMEM);
}

ZyReplacementFile::~ZyReplacementFile()
{
    if (m_file)
        std::fclose(m_file);
    if (!m_temporary.empty())
        unlink(m_temporary.c_str());
}

void ZyReplacementFile::Truncate()
{
    if (std::fflush(m_file) != 0 || ftruncate(fileno(m_file), std::ftell(m_file)) != 0)
        ZyThrowSystemError(errno);
}

void ZyReplacementFile::Commit(ZyDurability durability)
{
    const bool isPrecious = durability == ZyDurability::Precious;
    const bool isWritten =
        std::fflush(m_file) == 0 && !std::ferror(m_file) && (!isPrecious || fsync(fileno(m_file)) == 0);
    const bool isClosed = std::fclose(std::exchange(m_file, nullptr)) == 0;
    if (!isWritten || !isClosed)
        ZyThrowSystemError(EIO);
    std::filesystem::rename(m_temporary, m_target);
    m_temporary.clear();
    if (isPrecious)
        SyncFolder(m_target.parent_path());
    RemoveLeftovers(m_target.parent_path());
}
