#include "dialogs/ZyFileIcon.h"

#include "core/files/ZyFile.h"
#include "drawing/ZyFileIcons.h"
#include "gui/base/ZyStyle.h"

ZyImageSource ZyLoadFileIcon(const ZyString& path)
{
    auto picture = std::make_shared<ZyBitmap>();
    ZyFileIcons::Load(path, *picture, ZyStyle::GetDefault().ScaleY(16));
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
