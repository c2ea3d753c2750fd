#pragma once

#include <algorithm>
#include <cstddef>
#include <span>
#include <vector>

/// What a stream gets in pieces of its own size and hands out in those of its reader.
class ZyReadAhead
{
public:
    /// Fills the buffer. `getPiece` returns the next bytes, none at the end of the data.
    template <typename GetPiece>
    std::size_t Read(std::span<std::byte> buffer, GetPiece getPiece)
    {
        std::size_t read = 0;
        while (read < buffer.size())
        {
            if (m_position == m_piece.size())
            {
                m_position = 0;
                m_piece = getPiece();
                if (m_piece.empty())
                    break;
            }
            const auto next = std::span(m_piece)
                                  .subspan(m_position)
                                  .first(std::min(buffer.size() - read, m_piece.size() - m_position));
            std::ranges::copy(next, buffer.subspan(read).begin());
            m_position += next.size();
            read += next.size();
        }
        return read;
    }

private:
    std::vector<std::byte> m_piece;
    std::size_t m_position = 0;
};
