#pragma once

#include "core/text/ZyString.h"

/// A date of the Gregorian calendar and a time of day. Nothing checks the ranges of the fields.
struct ZyDateTime
{
    std::uint8_t hour = 0;
    std::uint8_t minute = 0;
    std::uint8_t second = 0;
    std::uint32_t microsecond = 0;
    std::int16_t year = 1980;
    std::uint8_t month = 1;
    std::uint8_t day = 1;

    static ZyDateTime Now(); ///< Local time.
    static ZyDateTime NowUTC();
    /// Reads what ToString writes, also with a fraction of a second. What is missing keeps its default. A text without
    /// a blank throws "Invalid datetime format.". Other notations, such as "17.5.2011 13:45", are misread, not refused.
    static ZyDateTime Parse(ZyString text);

    /// Days since 0001-01-01. A month outside the year counts as its first or last one.
    std::int32_t GetDayNumber() const;
    /// Seconds since 0001-01-01 00:00:00.
    std::int64_t ToSeconds() const;
    ZyString ToString() const; ///< "2011-05-17 13:45:09"

    friend bool operator==(const ZyDateTime&, const ZyDateTime&) = default;
};
