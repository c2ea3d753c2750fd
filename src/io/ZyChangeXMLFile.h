#pragma once

#include "io/ZyXMLItem.h"

#include <functional>

/// Lets the function change the document in a file, and saves it; nobody else can do so meanwhile. For files that many
/// instances and processes share, such as settings and preset lists.
///
/// The root of a new file has no name yet. Throws when the file cannot be read or written, and leaves it as it was. One
/// that holds no XML is kept under another name, which `onDamaged` hears before the change. Returns what was saved.
ZyXMLItem ZyChangeXMLFile(const ZyString& path, const std::function<void(ZyXMLItem&)>& change,
                          const std::function<void(const ZyString& keptPath)>& onDamaged = {});

/// Only what surely isn't there: not what merely can't be reached now, as on a network.
bool ZyIsFileMissing(const ZyString& path);

/// Moves a file out of the way without replacing anything: its name gets the suffix, and a number if that is taken.
/// Returns the new path.
ZyString ZySetFileAside(const ZyString& path, const ZyString& suffix);
