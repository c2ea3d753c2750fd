#pragma once

#include "core/ZyGuard.h"

/// ZyGuard where nobody waits for a result, as in painting and input: whatever is thrown is reported.
template <typename Body>
auto ZyGuardAndReport(const char* entryPoint, Body&& body) noexcept
{
    return ZyGuard(entryPoint, [&] { return ZyReportThrown(body); });
}
