#pragma once

#include "core/ZyGuard.h"

#include <pluginterfaces/base/funknown.h>

/// ZyGuard for a call that answers with a result code: after a failure that is kResultFalse. (0 would say "fine".)
template <typename Body>
Steinberg::tresult ZyVst3Guard(const char* entryPoint, Body&& body) noexcept
{
    return ZyGuard<Body, Steinberg::tresult>(entryPoint, std::forward<Body>(body), Steinberg::kResultFalse);
}
