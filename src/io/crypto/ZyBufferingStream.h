#pragma once

#include "core/files/ZyStream.h"
#include "io/ZyReadAhead.h"

/// Codes what is written to it, block by block, into its substream, and decodes what is read through it.
///
/// One object only writes or only reads.
class ZyBufferingStream : public ZyStream
{
public:
    ZyStream& GetSubstream() override { return m_substream; }
    void Write(std::span<const std::byte> data) override;
    /// Must end the writing: it codes a last block that is not full.
    void FlushBlock();
    std::size_t Read(std::span<std::byte> buffer) override
    {
        return m_readAhead.Read(buffer, [this] { return ReadBlock(); });
    }

protected:
    ZyBufferingStream(ZyStream& substream, std::size_t plainSize, std::size_t codedSize);

    // The blocks have the sizes given to the constructor.
    virtual void EncodeBlock(std::span<const std::byte> plain, std::span<std::byte> coded) = 0;
    virtual void DecodeBlock(std::span<const std::byte> coded, std::span<std::byte> plain) = 0;

    /// Codes or decodes a last block that is not full, in place. Without an answer it is filled up with zeros and coded
    /// like any other.
    virtual bool ConvertShortBlock(std::span<std::byte>) { return false; }

private:
    void WriteBlock();
    std::vector<std::byte> ReadBlock();

    ZyStream& m_substream;
    const std::size_t m_plainSize;
    const std::size_t m_codedSize;
    std::vector<std::byte> m_plain; ///< Waits for a full block.
    ZyReadAhead m_readAhead;
};
