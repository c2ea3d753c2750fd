#include "io/ZyMemoryStream.h"

#include <algorithm>
#include <utility>

void ZyMemoryStream::DetachData()
{
    if (m_attached.data())
        m_own.assign(m_attached.begin(), m_attached.end());
    m_attached = {};
}

void ZyMemoryStream::Write(std::span<const std::byte> data)
{
    DetachData();
    const std::size_t overwritten = std::min(data.size(), m_own.size() - m_position);
    std::ranges::copy(data.first(overwritten), m_own.begin() + static_cast<std::ptrdiff_t>(m_position));
    m_own.insert(m_own.end(), data.begin() + static_cast<std::ptrdiff_t>(overwritten), data.end());
    m_position += data.size();
}

std::size_t ZyMemoryStream::Read(std::span<std::byte> buffer)
{
    const auto rest = GetData().subspan(m_position);
    const std::size_t count = std::min(buffer.size(), rest.size());
    std::ranges::copy(rest.first(count), buffer.begin());
    m_position += count;
    return count;
}

void ZyMemoryStream::Seek(std::int64_t offset, ZySeekOrigin origin)
{
    const std::int64_t from = origin == ZySeekOrigin::Start ? 0
                              : origin == ZySeekOrigin::End ? GetSize()
                                                            : GetPosition();
    m_position = static_cast<std::size_t>(from + std::clamp(offset, -from, GetSize() - from));
}

std::vector<std::byte> ZyMemoryStream::TakeData()
{
    DetachData();
    m_position = 0;
    return std::exchange(m_own, {});
}
