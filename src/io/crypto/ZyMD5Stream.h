#pragma once

#include "io/crypto/ZyHashStream.h"

/// MD5 (RFC 1321). Tells accidental changes; it protects nothing against people.
class ZyMD5Stream final : public ZyHashStream
{
public:
    ZyMD5Stream() : ZyHashStream(4) {}

private:
    void Compress(State& state, const Words& words) const override;
};

/// The digest of a text in the ASCII of ZyEncoding, which has one byte for each character.
ZyString ZyComputeMD5Text(const ZyString& text);
