#include "samples/ZySampleFiles.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyStdFileStream.h"

#include <filesystem>

namespace
{
using Reader = ZySampleBuffer (*)(std::span<const std::byte>);

/// In the order in which they are tried. MPEG audio is the last, since it has no mark to know it by.
constexpr struct
{
    const char* extension;
    Reader read;
} formats[] = {
    {"wav", ZyLoadWAV},
    {"aif", ZyLoadAIFF},
    {"kvt", ZyLoadKVT},
    {"flac", [](std::span<const std::byte> file) { return ZyLoadFLAC(file); }},
    {"mp3", [](std::span<const std::byte> file) { return ZyLoadMPEG(file); }},
};

Reader FindReader(const ZyString& path)
{
    ZyString extension = ZyFile::GetExtension(path).ToLower();
    if (extension.Mid(0, 3) == "aif")
        extension = "aif";
    for (const auto& format : formats)
        if (extension == format.extension)
            return format.read;
    return nullptr;
}

std::vector<std::byte> ReadFile(const ZyString& path)
{
    std::error_code ignored;
    const auto status = std::filesystem::status(ZyFile::ToNative(path), ignored);
    if (exists(status) && !is_regular_file(status))
        throw ZyException(ZyFormat(ZyTranslate("{0} is not a regular file."), path));
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    // No further than its size: some of the system's own files claim to be empty, and never end.
    const std::int64_t size = std::max<std::int64_t>(file.GetSize(), 0);
    if (static_cast<std::size_t>(size) > zyMaxDecodedSamples * sizeof(float))
        throw ZyException("The audio file is too long.");
    std::vector<std::byte> bytes(static_cast<std::size_t>(size));
    file.ReadRequired(bytes);
    return bytes;
}

ZySampleBuffer TryAllReaders(const ZyString& path)
{
    std::vector<std::byte> file;
    for (const auto& format : formats)
        try
        {
            if (file.empty())
                file = ReadFile(path);
            return format.read(file);
        }
        catch (const ZyException&)
        {}
    throw ZyException(ZyFormat(ZyTranslate("Unknown audio format {0}."), path));
}
} // namespace

ZySampleBuffer ZyLoadAudioFile(const ZyString& path)
{
    const Reader read = FindReader(path);
    ZySampleBuffer buffer = read ? read(ReadFile(path)) : TryAllReaders(path);
    if (buffer.IsEmpty())
        throw ZyException("Empty audio file.");
    return buffer;
}
