#include "samples/ZySampleFiles.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "core/threads/ZyThrowWhenStopped.h"
#include "io/ZyStdFileStream.h"

#include <filesystem>

namespace
{
using Reader = ZySampleBuffer (*)(ZyByteReader, std::size_t maxSamples);

/// In the order in which they are tried. MPEG audio is the last, since it has no mark to know it by.
constexpr struct
{
    const char* extension;
    Reader read;
} formats[] = {
    {"wav", [](ZyByteReader reader, std::size_t) { return ZyLoadWAV(std::move(reader)); }},
    {"aif", [](ZyByteReader reader, std::size_t) { return ZyLoadAIFF(std::move(reader)); }},
    {"kvt", [](ZyByteReader reader, std::size_t) { return ZyLoadKVT(std::move(reader)); }},
    {"flac", ZyLoadFLAC},
    {"mp3", ZyLoadMPEG},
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

std::vector<std::byte> ReadFile(const ZyString& path, const std::stop_token& stop, std::size_t maxSamples)
{
    std::error_code ignored;
    const auto status = std::filesystem::status(ZyFile::ToNative(path), ignored);
    if (exists(status) && !is_regular_file(status))
        throw ZyException(ZyFormat(ZyTranslate("{0} is not a regular file."), path));
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
    // No further than its size: some of the system's own files claim to be empty, and never end.
    const auto size = static_cast<std::size_t>(std::max<std::int64_t>(file.GetSize(), 0));
    if (size > maxSamples * sizeof(float))
        throw ZyException("The audio file is too long.");
    constexpr std::size_t pieceSize = 1 << 20;
    std::vector<std::byte> bytes;
    bytes.reserve(size);
    while (bytes.size() < size)
    {
        ZyThrowWhenStopped(stop);
        const std::size_t start = bytes.size();
        bytes.resize(std::min(size, start + pieceSize));
        file.ReadRequired(std::span(bytes).subspan(start));
    }
    return bytes;
}

ZySampleBuffer TryAllReaders(const ZyString& path, const std::stop_token& stop, std::size_t maxSamples)
{
    std::vector<std::byte> file;
    for (const auto& format : formats)
        try
        {
            if (file.empty())
                file = ReadFile(path, stop, maxSamples);
            return format.read({file, stop}, maxSamples);
        }
        catch (const ZyException&)
        {
            ZyThrowWhenStopped(stop);
        }
    throw ZyException(ZyFormat(ZyTranslate("Unknown audio format {0}."), path));
}
} // namespace

ZySampleBuffer ZyLoadAudioFile(const ZyString& path, const std::stop_token& stop, std::size_t maxSamples)
{
    const Reader read = FindReader(path);
    ZySampleBuffer buffer =
        read ? read({ReadFile(path, stop, maxSamples), stop}, maxSamples) : TryAllReaders(path, stop, maxSamples);
    if (buffer.IsEmpty())
        throw ZyException("Empty audio file.");
    return buffer;
}
