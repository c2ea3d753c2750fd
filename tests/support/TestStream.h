#pragma once

#include "core/files/ZyStream.h"

/// Reads forward from one text and collects what is written.
class TestStream final : public ZyStream
{
public:
    explicit TestStream(std::string data = {}) : m_data(std::move(data)) {}

    void Write(std::span<const std::byte> data) override
    {
        written.append(reinterpret_cast<const char*>(data.data()), data.size());
    }
    std::size_t Read(std::span<std::byte> buffer) override
    {
        const std::size_t count = m_data.copy(reinterpret_cast<char*>(buffer.data()), buffer.size(), m_position);
        m_position += count;
        return count;
    }
    std::int64_t GetPosition() const override { return static_cast<std::int64_t>(m_position); }
    std::int64_t GetSize() const override { return static_cast<std::int64_t>(m_data.size()); }

    std::string written;

private:
    std::string m_data;
    std::size_t m_position = 0;
};
