#pragma once

#include "gallery/Pages.h"

/// Fills an empty window, or an editor, with controls that try out every layout, keys and shortcuts, mouse, timers,
/// pointers, a dialog, a menu, dropped files, copy and paste.
void FillGallery(ZyControl& root, const ZyGalleryLog& log);
