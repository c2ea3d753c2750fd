#pragma once

#include "core/text/ZyString.h"

#include <functional>
#include <optional>

class ZyControl;

/// What the folder tree, the file list and the file dialog ask and tell. Each blocks the owner's window.
namespace ZyFilePrompts
{
/// With a mark for each control character: a row ends at a line break, and would show the name of another file.
ZyString MakeShowable(const ZyString& name);

// Names come back without blanks and control characters at their ends; nothing after Cancel.
std::optional<ZyString> AskForFolderName(ZyControl& owner);
std::optional<ZyString> AskForNewName(const ZyString& name, bool isFolder, ZyControl& owner);
bool ConfirmRewrite(const ZyString& path, ZyControl& owner);
/// Also tells how many files a folder holds: a list with a filter may show none of them.
bool ConfirmDeletion(const ZyString& path, const ZyString& name, bool isFolder, ZyControl& owner);

void TellToSelectFile(ZyControl& owner);
void TellFolderIsInaccessible(ZyControl& owner);
/// False, after telling the user why, when the change has thrown.
bool TryChange(ZyControl& owner, const std::function<void()>& change);
} // namespace ZyFilePrompts
