#pragma once

#include "io/ZyXMLItem.h"

#include <functional>

/// Lets the function change the document in a file, and saves it; nobody else can do so meanwhile. For files that many
/// instances and processes share, such as settings and preset lists.
///
/// The root of a new file has no name yet. Throws when the file cannot be read or written, and leaves it as it was. One
/// that holds no XML is kept under another name.
void ZyChangeXMLFile(const ZyString& path, const std::function<void(ZyXMLItem&)>& change);
