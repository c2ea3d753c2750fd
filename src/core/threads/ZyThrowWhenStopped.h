#pragma once

#include "core/ZyException.h"
#include "core/text/ZyTranslate.h"

#include <stop_token>

/// For long work, again and again: throws "Processing has been cancelled." once somebody has asked it to stop.
inline void ZyThrowWhenStopped(const std::stop_token& stop)
{
    if (stop.stop_requested())
        throw ZyException(ZyTranslate("Processing has been cancelled."));
}
