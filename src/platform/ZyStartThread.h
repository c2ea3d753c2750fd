#pragma once

#include <functional>
#include <string>
#include <thread>

/// Starts a thread that receives none of the process's signals: they belong to the host. Only its own faults reach the
/// host's handlers.
///
/// Debuggers show the product's name, as much of it as fits, and the thread's role, which is a short word. The body
/// must not throw. Throws std::system_error when the system refuses a thread.
std::thread ZyStartThread(const std::string& role, std::function<void()> body);

/// Sets how willingly the calling thread gives way: 19 runs only when nothing else does, 0 is normal, down to -20.
/// False when the system refuses, as it mostly does below 0.
bool ZySetOwnNiceness(int niceness) noexcept;
