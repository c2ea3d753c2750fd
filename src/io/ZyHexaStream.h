#pragma once

#include "core/files/ZyStream.h"

/// Bytes on this side, two hexadecimal digits for each of them in the substream. Writes upper case, reads both.
class ZyHexaStream final : public ZyStream
{
public:
    explicit ZyHexaStream(ZyStream& substream) : m_substream(substream) {}

    ZyStream& GetSubstream() override { return m_substream; }
    void Write(std::span<const std::byte> data) override;
    /// Leaves out a last single digit; anything but a digit throws.
    std::size_t Read(std::span<std::byte> buffer) override;
    void Seek(std::int64_t offset, ZySeekOrigin origin = ZySeekOrigin::Start) override
    {
        m_substream.Seek(2 * offset, origin);
    }
    std::int64_t GetPosition() const override { return m_substream.GetPosition() / 2; }
    std::int64_t GetSize() const override { return m_substream.GetSize() / 2; }
    bool IsEnd() const override { return m_substream.IsEnd(); }
    bool IsOpen() const override { return m_substream.IsOpen(); }
    void Flush() override { m_substream.Flush(); }

private:
    ZyStream& m_substream;
};
