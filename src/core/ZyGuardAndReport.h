#pragma once

#include "core/ZyGuard.h"

/// ZyGuard for painting and input, where nobody waits for a result: whatever is thrown is reported.
template <typename Body>
auto ZyGuardAndReport(const char* entryPoint, Body&& body) noexcept
{
    return ZyGuard(entryPoint, [&] { return ZyReportThrown(body); });
}
