#include "core/ZyDateTime.h"

#include "core/ZyException.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyScanner.h"
#include "core/text/ZyTranslate.h"

#include <algorithm>
#include <chrono>
#include <ctime>

namespace
{
ZyDateTime GetNow(std::tm* (*convert)(const std::time_t*, std::tm*))
{
    using namespace std::chrono;
    const auto now = system_clock::now();
    const std::time_t seconds = system_clock::to_time_t(floor<std::chrono::seconds>(now));
    std::tm fields{};
    convert(&seconds, &fields);
    return {.hour = static_cast<std::uint8_t>(fields.tm_hour),
            .minute = static_cast<std::uint8_t>(fields.tm_min),
            .second = static_cast<std::uint8_t>(fields.tm_sec),
            .microsecond = static_cast<std::uint32_t>((now - floor<std::chrono::seconds>(now)) / 1us),
            .year = static_cast<std::int16_t>(fields.tm_year + 1900),
            .month = static_cast<std::uint8_t>(fields.tm_mon + 1),
            .day = static_cast<std::uint8_t>(fields.tm_mday)};
}
} // namespace

ZyDateTime ZyDateTime::Now() { return GetNow(localtime_r); }
ZyDateTime ZyDateTime::NowUTC() { return GetNow(gmtime_r); }

ZyDateTime ZyDateTime::Parse(ZyString text)
{
    const auto blank = text.Trim().Find(u" ");
    if (!blank)
        throw ZyException(ZyTranslate("Invalid datetime format."));
    ZyDateTime result;
    ZyScanner("{0:04}-{1:02}-{2:02}", text.Mid(0, *blank))
        .ReadInt16(result.year)
        .ReadUInt8(result.month)
        .ReadUInt8(result.day);
    std::int32_t fraction = 0;
    ZyScanner("{0:02}:{1:02}:{2:02}.{3}", text.Mid(*blank + 1))
        .ReadUInt8(result.hour)
        .ReadUInt8(result.minute)
        .ReadUInt8(result.second)
        .ReadInt32(fraction);
    result.microsecond = static_cast<std::uint32_t>(fraction);
    return result;
}

std::int32_t ZyDateTime::GetDayNumber() const
{
    using namespace std::chrono;
    constexpr sys_days first = 1y / January / 1;
    const auto limitedMonth = std::clamp<unsigned>(month, 1, 12);
    const sys_days monthStart = std::chrono::year(year) / std::chrono::month(limitedMonth) / 1;
    return static_cast<std::int32_t>((monthStart - first).count()) + day - 1;
}

std::int64_t ZyDateTime::ToSeconds() const
{
    return GetDayNumber() * std::int64_t{86400} + (hour * 60 + minute) * 60 + second;
}

ZyString ZyDateTime::ToString() const
{
    return ZyFormat("{0:04}-{1:02}-{2:02} {3:02}:{4:02}:{5:02}", year, month, day, hour, minute, second);
}
