#pragma once

#include "core/ZyObject.h"
#include "core/text/ZyString.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>

enum class ZySeekOrigin
{
    Start,
    Current,
    End
};

/// Bytes that are read or written in order: a file, memory, a connection, or a filter on top of another stream.
///
/// A stream offers what it overrides; everything else throws "Service "..." is not implemented.". A filter refers to
/// its substream and never owns it. One thread at a time uses a stream.
class ZyStream : public ZyObject
{
public:
    virtual ZyStream& GetSubstream();

    /// Writes everything or throws.
    virtual void Write(std::span<const std::byte> data);
    /// Returns how many bytes it read: fewer than asked only at the end of the data. A failure throws.
    virtual std::size_t Read(std::span<std::byte> buffer);

    /// Streams that only read forward can seek forward.
    virtual void Seek(std::int64_t offset, ZySeekOrigin origin = ZySeekOrigin::Start);
    virtual std::int64_t GetPosition() const;
    virtual std::int64_t GetSize() const;
    virtual bool IsEnd() const;
    virtual bool IsOpen() const { return true; }
    virtual void Flush();
    virtual void Truncate(); ///< Cuts the stream off at the current position.

    /// Fills the whole buffer or throws "Could not read required data from stream.".
    void ReadRequired(std::span<std::byte> buffer);

    void WriteFiller(std::size_t count);    ///< Writes zero bytes.
    void WriteString(const ZyString& text); ///< As UTF-8, without a length or an end mark.
    void WriteLine(const ZyString& text);   ///< The same and a line feed.

    /// One line of UTF-8 text without its line end; nothing when the stream is at its end.
    std::optional<ZyString> ReadTextLine();
    ZyString ReadRequiredLine();
    ZyString ReadAllText();             ///< The rest as text, without control characters but tabs and line feeds.
    ZyString ReadAllHex();              ///< The rest as upper-case hexadecimal digits.
    void CopyTo(ZyStream& destination); ///< Copies the rest.

protected:
    [[noreturn]] static void ThrowNotImplemented(const ZyString& service);
};
