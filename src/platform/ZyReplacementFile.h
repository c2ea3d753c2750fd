#pragma once

#include <cstdio>
#include <filesystem>

/// What a loss of power may do to a file that has just been written.
enum class ZyDurability
{
    Precious,   ///< Nothing: whoever writes it waits until the disk has it, which can take seconds.
    Replaceable ///< It may be the old file or an empty one. For what can be made again, such as pictures of the manual.
};

/// A new file that takes the place of an old one in one step, once it is complete.
///
/// Whatever happens before, even the end of the process, leaves the old file as it was. The new one gets its
/// permissions, its group as far as the user may give it, and from root its owner: that of the folder where there was
/// none. A symbolic link stays and leads to the new file. Failures throw std::system_error.
class ZyReplacementFile
{
public:
    explicit ZyReplacementFile(const std::filesystem::path& path);
    ~ZyReplacementFile(); ///< Discards the new file unless it was committed.

    ZyReplacementFile(const ZyReplacementFile&) = delete;
    ZyReplacementFile& operator=(const ZyReplacementFile&) = delete;

    /// For writing and reading.
    std::FILE* GetFile() const { return m_file; }

    void Truncate(); ///< At the current position.

    /// Puts the new file in place; nothing can be written afterwards.
    void Commit(ZyDurability durability);

private:
    std::filesystem::path m_target;
    std::filesystem::path m_temporary; ///< Empty once it is in place.
    std::FILE* m_file = nullptr;
};
