#include "core/files/ZyStream.h"

#include "core/ZyException.h"
#include "core/files/ZyTextReader.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <array>
#include <iterator>

ZyStream& ZyStream::GetSubstream() { ThrowNotImplemented("return substream"); }
void ZyStream::Write(std::span<const std::byte>) { ThrowNotImplemented("write to stream"); }
std::size_t ZyStream::Read(std::span<std::byte>) { ThrowNotImplemented("read from stream"); }
std::int64_t ZyStream::GetPosition() const { ThrowNotImplemented("get stream position"); }
std::int64_t ZyStream::GetSize() const { ThrowNotImplemented("stream size detection"); }
bool ZyStream::IsEnd() const { ThrowNotImplemented("end of stream test"); }
void ZyStream::Flush() { ThrowNotImplemented("flush stream"); }
void ZyStream::Truncate() { ThrowNotImplemented("truncate stream"); }

void ZyStream::ThrowNotImplemented(const ZyString& service)
{
    throw ZyException(ZyFormat(ZyTranslate("Service \"{0}\" is not implemented."), service),
                      ZyErrorCode::NotImplemented);
}

void ZyStream::Seek(std::int64_t offset, ZySeekOrigin origin)
{
    std::int64_t distance = offset;
    if (origin != ZySeekOrigin::Current)
        distance -= GetPosition();
    if (origin == ZySeekOrigin::End)
        distance += GetSize();
    if (distance < 0)
        ThrowNotImplemented("backward seek in a stream");

    std::array<std::byte, 1024> skipped;
    while (distance > 0)
    {
        const auto count = std::min<std::int64_t>(distance, skipped.size());
        if (Read(std::span(skipped).first(static_cast<std::size_t>(count))) < static_cast<std::size_t>(count))
            return;
        distance -= count;
    }
}

void ZyStream::ReadRequired(std::span<std::byte> buffer)
{
    if (Read(buffer) < buffer.size())
        throw ZyException(ZyTranslate("Could not read required data from stream."), ZyErrorCode::Data);
}

void ZyStream::WriteFiller(std::size_t count)
{
    constexpr std::array<std::byte, 1024> zeros{};
    for (; count > zeros.size(); count -= zeros.size())
        Write(zeros);
    if (count > 0)
        Write(std::span(zeros).first(count));
}

void ZyStream::WriteString(const ZyString& text)
{
    const std::string utf8 = text.ToUTF8();
    Write(std::as_bytes(std::span(utf8)));
}

void ZyStream::WriteLine(const ZyString& text) { WriteString(text + "\n"); }

std::optional<ZyString> ZyStream::ReadTextLine() { return ZyTextReader(*this, ZyEncoding::GetUTF8(), 1).ReadLine(); }

ZyString ZyStream::ReadRequiredLine()
{
    if (auto line = ReadTextLine())
        return *std::move(line);
    throw ZyException(ZyTranslate("Could not load a line from stream."), ZyErrorCode::Data);
}

namespace
{
/// Hands the rest of a stream to a function, piece by piece.
template <typename Function>
void ReadPieces(ZyStream& stream, Function function)
{
    std::array<std::byte, 4096> buffer;
    for (std::size_t count = buffer.size(); count == buffer.size();)
    {
        count = stream.Read(buffer);
        if (count > 0)
            function(std::span<const std::byte>(buffer).first(count));
    }
}

/// What a text file may hold besides its text: a byte-order mark, carriage returns and other control characters.
bool IsNoText(char16_t character)
{
    return (character < u' ' && character != u'\t' && character != u'\n') || character == 0xFEFF;
}
} // namespace

ZyString ZyStream::ReadAllText()
{
    std::string bytes;
    ReadPieces(*this, [&](auto piece) { bytes.append(reinterpret_cast<const char*>(piece.data()), piece.size()); });
    std::ranges::replace(bytes, '\0', '\n');
    const ZyString all(bytes);
    std::u16string text;
    std::ranges::remove_copy_if(all, std::back_inserter(text), IsNoText);
    return text;
}

ZyString ZyStream::ReadAllHex()
{
    std::u16string text;
    ReadPieces(*this, [&](auto piece) {
        for (const std::byte byte : piece)
            for (const int shift : {4, 0})
                text += u"0123456789ABCDEF"[std::to_integer<unsigned>(byte) >> shift & 15];
    });
    return text;
}

void ZyStream::CopyTo(ZyStream& destination)
{
    ReadPieces(*this, [&](auto piece) { destination.Write(piece); });
}
