#pragma once

#include <functional>
#include <thread>

/// Starts a thread that receives none of the process's signals: they belong to the host.
///
/// Debuggers show the name, of which 15 bytes count. The body must not throw. Throws std::system_error when the
/// system refuses a thread.
std::thread ZyStartThread(const char* name, std::function<void()> body);
