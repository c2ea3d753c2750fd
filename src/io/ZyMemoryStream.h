#pragma once

#include "core/files/ZyStream.h"

#include <vector>

/// A growing stream of bytes in memory. Seeking stops at both ends of the data.
class ZyMemoryStream final : public ZyStream
{
public:
    ZyMemoryStream() = default;
    explicit ZyMemoryStream(std::vector<std::byte> data) : m_own(std::move(data)) {}

    /// Reads the caller's bytes where they are; they must outlive the stream. The first change copies them.
    static ZyMemoryStream ReadFrom(std::span<const std::byte> data) { return ZyMemoryStream(data); }

    void Write(std::span<const std::byte> data) override;
    std::size_t Read(std::span<std::byte> buffer) override;
    void Seek(std::int64_t offset, ZySeekOrigin origin = ZySeekOrigin::Start) override;
    std::int64_t GetPosition() const override { return static_cast<std::int64_t>(m_position); }
    std::int64_t GetSize() const override { return static_cast<std::int64_t>(GetData().size()); }
    bool IsEnd() const override { return m_position == GetData().size(); }
    void Flush() override {}

    /// All bytes, wherever the position is. Valid until the next change.
    std::span<const std::byte> GetData() const { return m_attached.data() ? m_attached : m_own; }
    /// Hands over all bytes and leaves the stream empty.
    std::vector<std::byte> TakeData();
    void Clear() { TakeData(); }

private:
    explicit ZyMemoryStream(std::span<const std::byte> data) : m_attached(data) {}
    void DetachData();

    std::vector<std::byte> m_own;
    std::span<const std::byte> m_attached; ///< The caller's bytes, or null.
    std::size_t m_position = 0;
};
