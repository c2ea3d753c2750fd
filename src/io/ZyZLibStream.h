#pragma once

#include "core/files/ZyStream.h"

#include <array>
#include <memory>

/// Compresses what is written to it into its substream, or decompresses what is read through it, in the zlib format.
///
/// Positions count uncompressed bytes. Compressed output is complete only after FinishCompression; a stream that is
/// destroyed before abandons it.
class ZyZLibStream final : public ZyStream
{
public:
    enum class Mode
    {
        Compress,
        Decompress
    };

    /// More than this many uncompressed bytes are neither read nor written, unless the caller expects more.
    static constexpr std::int64_t defaultLimit = 64 << 20;

    /// The quality goes from 1, which only wraps the data, to 100, which makes it smallest.
    ZyZLibStream(ZyStream& substream, Mode mode, std::int64_t limit = defaultLimit, int quality = 100);
    ~ZyZLibStream() override;

    ZyStream& GetSubstream() override { return m_substream; }
    void Write(std::span<const std::byte> data) override;
    void FinishCompression();
    std::size_t Read(std::span<std::byte> buffer) override;
    std::int64_t GetPosition() const override { return m_position; }
    bool IsEnd() const override { return m_substream.IsEnd(); } ///< Decompressed bytes may still be waiting.
    void Flush() override { m_substream.Flush(); }              ///< Leaves what the compressor still holds.

private:
    struct State;

    void Deflate(std::span<const std::byte> data, int flush);
    std::size_t Inflate(std::span<std::byte> buffer);
    void Advance(std::size_t count);

    ZyStream& m_substream;
    const Mode m_mode;
    const std::int64_t m_limit;
    std::int64_t m_position = 0;
    std::unique_ptr<State> m_state;       ///< Null once the compressed data has ended.
    std::array<std::byte, 4096> m_buffer; ///< Compressed bytes on their way to or from the substream.
};
