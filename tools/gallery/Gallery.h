#pragma once

#include "gallery/ZyGalleryControls.h"

/// Fills an empty window, or an editor, with test controls: every layout, keys and shortcuts, mouse, timers, pointers,
/// a dialog, a menu, dropped files, copy and paste.
void FillGallery(ZyControl& root, const ZyGalleryLog& log);
