#include "core/ZyGuard.h"

void ZyReportSystemException(const char* entryPoint) noexcept
{
    try
    {
        ZyReportError((std::string("SYSTEM EXCEPTION! ") + entryPoint).c_str());
    }
    catch (...)
    {
        ZyReportError("SYSTEM EXCEPTION!");
    }
}
