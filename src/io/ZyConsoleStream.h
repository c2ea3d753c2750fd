#pragma once

#include "core/files/ZyStream.h"

/// The process's standard input and output. Failures go unreported.
class ZyConsoleStream final : public ZyStream
{
public:
    void Write(std::span<const std::byte> data) override;
    std::size_t Read(std::span<std::byte> buffer) override;
    void Flush() override;
};
