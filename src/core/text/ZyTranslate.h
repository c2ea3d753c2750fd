#pragma once

#include "core/text/ZyString.h"

/// Every text that a user sees passes through here. There are no translations, so it comes out as it went in.
inline ZyString ZyTranslate(ZyString text) { return text; }
