#pragma once

#include "core/text/ZyString.h"

// For texts from outside, which may be of any length.

/// The beginning, at most that long. No character is cut in two.
ZyString ZyCut(const ZyString& text, std::size_t length);
/// What is longer than that ends with "...".
ZyString ZyShorten(const ZyString& text, std::size_t length);
