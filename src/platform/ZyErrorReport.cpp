#include "platform/ZyErrorReport.h"

#include <atomic>

namespace
{
std::atomic<ZyErrorSink> currentSink = nullptr;
} // namespace

void ZyReportError(const char* utf8) noexcept
{
    if (ZyErrorSink sink = currentSink)
        sink(utf8);
}

void ZySetErrorSink(ZyErrorSink sink) noexcept { currentSink = sink; }
