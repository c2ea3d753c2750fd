#pragma once

#include "gui/base/ZyContentData.h"

class ZyStyle;

/// What ZyLoadFileIcon asks for just now. Icons follow the style's size when they are loaded again.
int ZyGetFileIconSize();
/// The least height of a row that shows such an icon.
int ZyGetFileIconRowHeight(const ZyStyle& style);

/// The small picture of a file, a folder or a volume. Where the desktop has none, a folder gets the style's, and a
/// file no picture.
ZyImageSource ZyLoadFileIcon(const ZyString& path);
/// The same for a menu, whose rows are as high as their pictures. A folder's own may be larger than any icon.
ZyImageSource ZyLoadFileIconForMenu(const ZyString& path, const ZyDrawStyle& style);
/// A row's content with that picture in front.
ZyContentData ZyAddFileIcon(ZyContentData content, const ZyString& path);
