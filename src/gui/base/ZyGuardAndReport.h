#pragma once

#include "core/ZyGuard.h"
#include "platform/ZyErrorReport.h"

/// ZyGuard for painting and input, where nobody waits for a result: a ZyException is reported, too.
template <typename Body>
auto ZyGuardAndReport(const char* entryPoint, Body&& body) noexcept
{
    return ZyGuard(entryPoint, [&] {
        try
        {
            return body();
        }
        catch (const ZyException& failure)
        {
            ZyReportError(failure.what());
            throw;
        }
    });
}
