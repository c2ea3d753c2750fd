#pragma once

#include <filesystem>

/// Keeps all other processes and threads that lock the same path waiting while it lives.
///
/// The file is created when it is missing and stays: it means nothing but its lock, and belongs to the folder's owner
/// alone. Throws std::system_error when it cannot be opened. When somebody else still holds it after five seconds, or
/// after one on the GUI thread, which has windows to paint, the code is std::errc::operation_would_block.
class ZyFileLock
{
public:
    explicit ZyFileLock(const std::filesystem::path& path);
    ~ZyFileLock();

    ZyFileLock(const ZyFileLock&) = delete;
    ZyFileLock& operator=(const ZyFileLock&) = delete;

private:
    int m_descriptor;
};
