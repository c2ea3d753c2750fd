#include "dialogs/ZyFileIcon.h"

#include "core/files/ZyFile.h"
#include "drawing/ZyFileIcons.h"
#include "gui/base/ZyStyle.h"

#include <algorithm>

namespace
{
std::weak_ptr<const ZyBitmap> lastPicture;

/// A folder's own picture is also that of all below it, and a list may show thousands of these.
std::shared_ptr<const ZyBitmap> ShareWithLast(ZyBitmap picture)
{
    auto shared = lastPicture.lock();
    if (!shared || *shared != picture)
        lastPicture = shared = std::make_shared<const ZyBitmap>(std::move(picture));
    return shared;
}
} // namespace

int ZyGetFileIconSize() { return ZyStyle::GetDefault().ScaleY(16); }

int ZyGetFileIconRowHeight(const ZyStyle& style)
{
    constexpr int leastHeight = 18; // No icon is smaller than 16 pixels.
    return std::max(leastHeight, style.ScaleY(leastHeight));
}

ZyImageSource ZyLoadFileIcon(const ZyString& path)
{
    ZyBitmap picture;
    ZyFileIcons::Load(path, picture, ZyGetFileIconSize());
    if (!picture.IsEmpty())
        return ShareWithLast(std::move(picture));
    return ZyFile::IsDirectory(path) ? ZyImageSource(ZyStdIcon::Directory) : ZyImageSource();
}

ZyImageSource ZyLoadFileIconForMenu(const ZyString& path, const ZyDrawStyle& style)
{
    constexpr int largestIcon = 32;
    ZyImageSource icon = ZyLoadFileIcon(path);
    const ZyBitmap& picture = icon.Get(style);
    const int longest = std::max(picture.GetWidth(), picture.GetHeight());
    if (longest <= largestIcon)
        return icon;
    const auto shrink = [longest](int side) { return std::max(1, side * ZyGetFileIconSize() / longest); };
    return std::make_shared<const ZyBitmap>(picture.Resized({shrink(picture.GetWidth()), shrink(picture.GetHeight())}));
}

ZyContentData ZyAddFileIcon(ZyContentData content, const ZyString& path)
{
    if (ZyImageSource icon = ZyLoadFileIcon(path); !icon.IsEmpty())
        content.SetImage(std::move(icon)).SetAlignment(ZyAlignment::LeftCenter);
    return content;
}
