#pragma once

#include "core/files/ZyStream.h"
#include "platform/ZyReplacementFile.h"

#include <cstdio>
#include <memory>

class ZyException;

/// A file to read, or a new one that takes the place of the old one when Close succeeds.
///
/// Until then the old file stays as it is, and a stream that is destroyed without Close discards what was written: so
/// neither a failure nor the end of the process can damage a file.
class ZyStdFileStream final : public ZyStream
{
public:
    enum class Mode
    {
        Read,
        Create,
        Update ///< The new file begins as a copy of the old one, which must exist. For reading and writing.
    };

    ZyStdFileStream(const ZyString& path, Mode mode);
    ~ZyStdFileStream() override;

    void Write(std::span<const std::byte> data) override;
    std::size_t Read(std::span<std::byte> buffer) override;
    void Seek(std::int64_t offset, ZySeekOrigin origin = ZySeekOrigin::Start) override;
    std::int64_t GetPosition() const override;
    std::int64_t GetSize() const override;
    bool IsEnd() const override { return GetPosition() >= GetSize(); }
    bool IsOpen() const override { return m_file != nullptr; }
    void Flush() override;
    void Truncate() override;

    /// For whoever makes a file in another way.
    static ZyException GetCreateError(const ZyString& path);

    /// Ends the use of the file. After a failure to write it the old file is still there.
    void Close(ZyDurability durability = ZyDurability::Precious);

private:
    std::FILE* GetFile() const;
    [[noreturn]] void ThrowWriteError() const;

    const ZyString m_path;
    std::unique_ptr<ZyReplacementFile> m_replacement; ///< Owns the file while it is written.
    std::FILE* m_file = nullptr;
    bool m_hasWritten = false; ///< Since the last reading.
};
