#pragma once

#include <string>

/// The text of the calling thread's last failed system call, in English; empty when the system has none.
std::string ZyGetSystemErrorText();

/// The file that holds this code: the plug-in library, or the program when it is linked in. Empty when unknown.
std::string ZyGetOwnFile();

int ZyGetProcessId() noexcept;

/// As other programs of the display and its user know this computer.
std::string ZyGetMachineName();

/// Whether the program's present locale has UTF-8. One that never chose a locale has ASCII.
bool ZyHasUTF8Locale() noexcept;
