#pragma once

#include "core/text/ZyString.h"

/// For texts from outside, which may be of any length: what is longer than that ends with "...".
ZyString ZyShorten(const ZyString& text, std::size_t length);
