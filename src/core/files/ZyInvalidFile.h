#pragma once

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

/// What a reader throws when a file doesn't hold what it should; the detail may be empty.
inline ZyException ZyInvalidFile(const ZyString& detail)
{
    return ZyException(ZyTranslate("Invalid file contents. ") + ZyTranslate(detail), ZyErrorCode::Data);
}
