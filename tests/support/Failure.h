#pragma once

#include "core/ZyException.h"

#include <gtest/gtest.h>

#include <optional>
#include <string>

/// The message of the ZyException that the function throws, or "no failure". A code, if given, must be the exception's.
template <typename Function>
std::string GetFailure(Function function, std::optional<ZyErrorCode> code = {})
try
{
    function();
    return "no failure";
}
catch (const ZyException& exception)
{
    EXPECT_EQ(exception.GetCode(), code.value_or(exception.GetCode()));
    return exception.what();
}
