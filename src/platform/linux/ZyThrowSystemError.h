#pragma once

#include <system_error>

/// For a value of errno.
[[noreturn]] inline void ZyThrowSystemError(int error) { throw std::system_error(error, std::generic_category()); }
