#pragma once

#include "io/crypto/ZyHashStream.h"

/// RIPEMD-160.
class ZyRIPEMDStream final : public ZyHashStream
{
public:
    ZyRIPEMDStream() : ZyHashStream(5) {}

private:
    void Compress(State& state, const Words& words) const override;
};

/// Writes the digest of a text's length, in two bytes, and its UTF-8 form, of which 65535 bytes count.
void ZyWriteRIPEMD160(const ZyString& text, ZyStream& destination);
