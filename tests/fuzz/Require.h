#pragma once

#include <cstdlib>

/// Ends the program in the way that makes a fuzzer keep the input.
inline void Require(bool condition)
{
    if (!condition)
        std::abort();
}
