#pragma once

#include "drawing/ZyBitmap.h"

/// The small pictures beside files and folders in lists.
class ZyFileIcons
{
public:
    /// Replaces the picture, unless there is none for the path: a folder may hold its own, as a PNG file named
    /// ".directoryicon", which also counts for the folders below it. Everything else looks as on the user's desktop.
    /// Up to a size of 24 that picture has 16 pixels, else 32. Pictures beyond 256 pixels a side count as absent.
    /// For the GUI thread.
    static void Load(const ZyString& path, ZyBitmap& picture, int size);
};
