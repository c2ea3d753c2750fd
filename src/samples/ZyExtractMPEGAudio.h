#pragma once

#include "samples/ZyByteReader.h"

#include <vector>

/// The frames of MPEG audio in a file, without what is wrapped around them. Throws for a damaged wrapping; whether the
/// result is audio at all is for the decoder to tell.
std::vector<std::byte> ZyExtractMPEGAudio(ZyByteReader reader);
