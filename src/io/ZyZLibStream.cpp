/*
 * Runs zlib between the caller and a substream, deflating on Write and inflating on Read. The
 * state exists from construction until the compressed data ends; once it is gone, Write refuses
 * and Read returns nothing more. One buffer serves both directions, and when reading, unused input
 * stays in it from call to call. Advance counts the uncompressed bytes of both directions against
 * the limit.
 */
#include "io/ZyZLibStream.h"

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <zlib.h>

#include <algorithm>
#include <limits>

struct ZyZLibStream::State : z_stream
{
    // Clearing z_stream matters: null allocators make zlib use its own, and inflateInit looks at
    // the input fields.
    State(Mode startedMode, int quality) : z_stream(), mode(startedMode)
    {
        // Quality 1 gives level 0, 50 gives 4 and 100 gives 9; values outside the range are
        // clamped.
        const int level = (std::clamp(quality, 1, 100) - 1) / 10;
        if (mode == Mode::Compress && deflateInit(this, level) != Z_OK)
            throw ZyException(ZyTranslate("Could not initialize deflating."), ZyErrorCode::Open);
        if (mode == Mode::Decompress && inflateInit(this) != Z_OK)
            throw ZyException(ZyTranslate("Could not initialize inflating."), ZyErrorCode::Open);
    }
    ~State() { mode == Mode::Compress ? deflateEnd(this) : inflateEnd(this); }

    // A copy would end the same zlib state a second time.
    State(const State&) = delete;
    State& operator=(const State&) = delete;

    void SetInput(std::span<const std::byte> data)
    {
        next_in = reinterpret_cast<Bytef*>(const_cast<std::byte*>(data.data()));
        avail_in = static_cast<uInt>(data.size());
    }
    void SetOutput(std::span<std::byte> buffer)
    {
        next_out = reinterpret_cast<Bytef*>(buffer.data());
        avail_out = static_cast<uInt>(buffer.size());
    }

    const Mode mode;
};

namespace
{
/// The beginning of the data, as much as zlib takes at once.
template <typename Byte>
std::span<Byte> GetPiece(std::span<Byte> data)
{
    // Where size_t has 64 bits, 5,000,000,000 bytes are split into 4,294,967,295 and 705,032,705;
    // the callers loop over the pieces.
    return data.first(std::min<std::size_t>(data.size(), std::numeric_limits<uInt>::max()));
}

[[noreturn]] void ThrowInvalidContent(ZyErrorCode code)
{
    throw ZyException(ZyTranslate("Source compressed stream has invalid content."), code);
}
} // namespace

ZyZLibStream::ZyZLibStream(ZyStream& substream, Mode mode, std::int64_t limit, int quality)
    : m_substream(substream), m_mode(mode), m_limit(limit), m_state(std::make_unique<State>(mode, quality))
{}

ZyZLibStream::~ZyZLibStream() = default;

void ZyZLibStream::Write(std::span<const std::byte> data)
{
    if (m_mode != Mode::Compress || !m_state)
        ThrowNotImplemented("write to stream");
    while (!data.empty())
    {
        const auto piece = GetPiece(data);
        // Counted first, so that data beyond the limit never reaches the compressor. Reaching the
        // limit exactly is allowed.
        Advance(piece.size());
        Deflate(piece, Z_NO_FLUSH);
        data = data.subspan(piece.size());
    }
}

void ZyZLibStream::FinishCompression()
{
    if (m_mode != Mode::Compress || !m_state)
        return;
    // Z_FINISH without input brings out all that is pending, and the checksum.
    Deflate({}, Z_FINISH);
    m_state.reset();
}

void ZyZLibStream::Deflate(std::span<const std::byte> data, int flush)
{
    m_state->SetInput(data);
    // A full buffer means that more may wait: 10000 bytes leave as 4096, 4096 and 1808. If the
    // output just filled the buffer, the next turn yields nothing and ends the loop. Space left
    // over also means that the input is used up.
    do
    {
        m_state->SetOutput(m_buffer);
        deflate(m_state.get(), flush);
        const std::size_t count = m_buffer.size() - m_state->avail_out;
        if (count > 0)
            m_substream.Write(std::span(m_buffer).first(count));
    } while (m_state->avail_out == 0);
}

std::size_t ZyZLibStream::Read(std::span<std::byte> buffer)
{
    if (m_mode != Mode::Decompress)
        ThrowNotImplemented("read from stream");
    std::size_t count = 0;
    // One call may yield no bytes when it merely takes in input, so only a full buffer or the end
    // of the data stops the loop.
    while (m_state && count < buffer.size())
        count += Inflate(GetPiece(buffer.subspan(count)));
    return count;
}

std::size_t ZyZLibStream::Inflate(std::span<std::byte> buffer)
{
    // Input is replaced only when used up, or compressed bytes would be lost.
    if (m_state->avail_in == 0)
        m_state->SetInput(std::span(m_buffer).first(m_substream.Read(m_buffer)));
    if (m_state->avail_in == 0)
        ThrowInvalidContent(ZyErrorCode::General);

    m_state->SetOutput(buffer);
    const int result = inflate(m_state.get(), Z_SYNC_FLUSH);
    // Z_BUF_ERROR only means that no progress was possible with this input and space; the next
    // turn supplies more.
    if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR)
        ThrowInvalidContent(ZyErrorCode::Data);

    const std::size_t count = buffer.size() - m_state->avail_out;
    Advance(count);
    // The substream may now stand behind the compressed data, since it is read in blocks of up to
    // 4096 bytes.
    if (result == Z_STREAM_END)
        m_state.reset();
    return count;
}

void ZyZLibStream::Advance(std::size_t count)
{
    m_position += static_cast<std::int64_t>(count);
    if (m_position > m_limit)
        throw ZyException(ZyTranslate("A compressed stream holds too much data."), ZyErrorCode::Data);
}
