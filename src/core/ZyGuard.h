#pragma once

#include "core/ZyException.h"
#include "platform/ZyErrorReport.h"

#include <type_traits>
#include <utility>

/// Reports a failure that is not a ZyException as "SYSTEM EXCEPTION! " and the name. Call it while handling one.
void ZyReportSystemException(const char* entryPoint) noexcept;

/// Runs what was called from outside (by the host, another module, a thread's start), so that no exception gets there.
///
/// Returns what the body returns, or `otherwise` after a failure: a ZyException is dropped, anything else is reported
/// under the entry point's name, such as "ZyThread::Run".
template <typename Body, typename Result = std::invoke_result_t<Body>>
Result ZyGuard(const char* entryPoint, Body&& body, std::type_identity_t<Result> otherwise) noexcept
{
    try
    {
        return std::forward<Body>(body)();
    }
    catch (const ZyException&)
    {}
    catch (...)
    {
        ZyReportSystemException(entryPoint);
    }
    return otherwise;
}

/// The same for a body whose result's default tells of a failure. Of one that returns nothing, it tells whether it has
/// come to its end.
template <typename Body>
auto ZyGuard(const char* entryPoint, Body&& body) noexcept
{
    using Result = std::invoke_result_t<Body>;
    if constexpr (std::is_void_v<Result>)
        return ZyGuard(entryPoint, [&] {
            std::forward<Body>(body)();
            return true;
        });
    else
        return ZyGuard(entryPoint, std::forward<Body>(body), Result());
}

/// Runs the body, and reports what it throws before that goes on to the caller: developers learn more than users do.
template <typename Body>
decltype(auto) ZyReportThrown(Body&& body)
{
    try
    {
        return std::forward<Body>(body)();
    }
    catch (const std::exception& failure)
    {
        ZyReportError(failure.what());
        throw;
    }
}
