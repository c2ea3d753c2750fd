#include "io/ZyStdFileStream.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

#include <system_error>
#include <utility>

namespace
{
ZyException MakeException(const char* message, const ZyString& path, ZyErrorCode code)
{
    return ZyException(ZyFormat(ZyTranslate(message), path), code);
}

std::FILE* OpenToRead(const ZyString& path)
{
    std::FILE* file = ZyFile::GetFileSize(path) ? std::fopen(ZyFile::ToNative(path).c_str(), "rbe") : nullptr;
    if (!file)
        throw MakeException("File \"{0}\" could not be open. Make sure it exists.", path, ZyErrorCode::Open);
    return file;
}

std::unique_ptr<ZyReplacementFile> Create(const ZyString& path)
try
{
    return std::make_unique<ZyReplacementFile>(ZyFile::ToNative(path));
}
catch (const std::system_error&)
{
    throw ZyStdFileStream::GetCreateError(path);
}
} // namespace

ZyStdFileStream::ZyStdFileStream(const ZyString& path, Mode mode)
    : m_path(path),
      m_replacement(mode == Mode::Read ? nullptr : Create(path)),
      m_file(m_replacement ? m_replacement->GetFile() : OpenToRead(path))
{
    if (mode != Mode::Update)
        return;
    ZyStdFileStream(path, Mode::Read).CopyTo(*this);
    Seek(0);
}

ZyException ZyStdFileStream::GetCreateError(const ZyString& path)
{
    constexpr auto message = "File \"{0}\" could not be created. Make sure there is no write-protected file already "
                             "existing.";
    return MakeException(message, path, ZyErrorCode::Open);
}

ZyStdFileStream::~ZyStdFileStream()
{
    if (m_file && !m_replacement)
        std::fclose(m_file);
}

void ZyStdFileStream::Close(ZyDurability durability)
try
{
    std::FILE* file = std::exchange(m_file, nullptr);
    if (const auto replacement = std::exchange(m_replacement, nullptr))
        replacement->Commit(durability);
    else if (file)
        std::fclose(file);
}
catch (const std::system_error&)
{
    ThrowWriteError();
}

std::FILE* ZyStdFileStream::GetFile() const
{
    if (!m_file)
        throw ZyException(ZyTranslate("File stream is not initialized."), ZyErrorCode::NotInitialized);
    return m_file;
}

void ZyStdFileStream::ThrowWriteError() const
{
    throw MakeException("Error writing to file \"{0}\". Probably disk full.", m_path, ZyErrorCode::Data);
}

void ZyStdFileStream::Write(std::span<const std::byte> data)
{
    std::FILE* const file = GetFile();
    m_hasWritten = true;
    // Nothing may be at no address, which the library doesn't take.
    if (!data.empty() && std::fwrite(data.data(), 1, data.size(), file) < data.size())
        ThrowWriteError();
}

std::size_t ZyStdFileStream::Read(std::span<std::byte> buffer)
{
    std::FILE* const file = GetFile();
    if (std::exchange(m_hasWritten, false)) // The library would read in a wrong place and lose what was written.
        Seek(0, ZySeekOrigin::Current);
    const std::size_t count = buffer.empty() ? 0 : std::fread(buffer.data(), 1, buffer.size(), file);
    if (count < buffer.size() && std::ferror(m_file))
        throw MakeException("Error reading from file \"{0}\".", m_path, ZyErrorCode::Data);
    return count;
}

void ZyStdFileStream::Seek(std::int64_t offset, ZySeekOrigin origin)
{
    const int from = origin == ZySeekOrigin::Start ? SEEK_SET : origin == ZySeekOrigin::End ? SEEK_END : SEEK_CUR;
    if (std::fseek(GetFile(), offset, from) != 0)
        throw ZyException(ZyTranslate("Could not perform file seek."), ZyErrorCode::Data);
}

std::int64_t ZyStdFileStream::GetPosition() const { return std::ftell(GetFile()); }

std::int64_t ZyStdFileStream::GetSize() const
{
    const std::int64_t position = GetPosition();
    std::fseek(m_file, 0, SEEK_END);
    const std::int64_t size = std::ftell(m_file);
    std::fseek(m_file, position, SEEK_SET);
    return size;
}

void ZyStdFileStream::Flush()
{
    if (std::fflush(GetFile()) != 0)
        ThrowWriteError();
}

void ZyStdFileStream::Truncate()
try
{
    if (!m_replacement)
        ThrowNotImplemented("truncate stream");
    m_replacement->Truncate();
}
catch (const std::system_error&)
{
    ThrowWriteError();
}
