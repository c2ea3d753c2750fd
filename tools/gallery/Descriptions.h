#pragma once

#include "gallery/Pages.h"

/// Builds what a file describes. Logs "<name> clicked", "<name> chose <id>" and "<name> is <the values that it
/// stores>".
void FillFromDescription(ZyControl& page, const ZyString& path, const ZyGalleryLog& log);

/// The page of a file in the folder "descriptions".
ZyGalleryPage MakeDescribedPage(const char* name);
