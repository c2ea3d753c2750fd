#pragma once

#include "core/text/ZyStringList.h"

#include <stop_token>

// Other programs. They get their arguments one by one: nothing in them is ever read as a command.
namespace ZyFile
{
/// Runs a program, or lets the desktop open a document. A relative path begins in the working folder.
///
/// Returns the program's exit code when it should wait for it, else 0. Failures throw and name the file.
int Execute(const ZyString& file, const ZyStringList& arguments = {}, const ZyString& workingFolder = {},
            bool wait = false);

/// Shows a web page, or an existing file whose absolute path is given. Waits for nobody, and does nothing when it
/// cannot.
void ExecuteWWW(const ZyString& address) noexcept;

/// Shows a web page, and waits a second, or until a stop, to learn whether the desktop can. Throws when it cannot.
void OpenAddress(const ZyString& address, const std::stop_token& stop = {});

/// Begins a mail in the user's mail program, and waits likewise. Throws when that fails.
void ExecuteMail(const ZyString& address, const ZyString& subject = {}, const std::stop_token& stop = {});
} // namespace ZyFile
