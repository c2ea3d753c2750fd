#include "dialogs/ZyFileIcon.h"

#include "core/files/ZyFile.h"
#include "drawing/ZyFileIcons.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

int ZyGetFileIconSize() { return ZyStyle::GetDefault().ScaleY(16); }

int ZyGetFileIconRowHeight(const ZyStyle& style)
{
    constexpr int leastHeight = 18; // No icon is smaller than 16 pixels.
    return std::max(leastHeight, style.ScaleY(leastHeight));
}

ZyImageSource ZyLoadFileIcon(const ZyString& path)
{
    auto picture = std::make_shared<ZyBitmap>();
    ZyFileIcons::Load(path, *picture, ZyGetFileIconSize());
    if (!picture->IsEmpty())
        return ZyImageSource(std::move(picture));
    return ZyFile::IsDirectory(path) ? ZyImageSource(ZyStdIcon::Directory) : ZyImageSource();
}

ZyContentData ZyAddFileIcon(ZyContentData content, const ZyString& path)
{
    if (ZyImageSource icon = ZyLoadFileIcon(path); !icon.IsEmpty())
        content.SetImage(std::move(icon)).SetAlignment(ZyAlignment::LeftCenter);
    return content;
}
