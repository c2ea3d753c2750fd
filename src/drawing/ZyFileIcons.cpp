#include "drawing/ZyFileIcons.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/threads/ZyLazy.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyDesktopIcons.h"

/// False when the file can't be read; the picture then stays as it was.
static bool LoadPicture(const ZyString& path, ZyBitmap& picture)
{
    if (!ZyFile::Exists(path))
        return false;
    try
    {
        ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
        ZyBitmap loaded;
        loaded.LoadPNG(file);
        picture = std::move(loaded);
        return true;
    }
    catch (const ZyException&)
    {
        return false;
    }
}

static bool LoadFolderPicture(ZyString folder, ZyBitmap& picture)
{
    while (!LoadPicture(ZyFile::CombinePath(folder, ".directoryicon"), picture))
    {
        ZyString parent = ZyFile::GetDirectory(folder);
        if (parent.IsEmpty() || parent == folder)
            return false;
        folder = std::move(parent);
    }
    return true;
}

static ZyLazy<ZyDesktopIcons> desktopIcons;

void ZyFileIcons::Load(const ZyString& path, ZyBitmap& picture, int size)
{
    if (ZyFile::IsDirectory(path) && LoadFolderPicture(ZyFile::GetAbsolutePath(path), picture))
        return;
    const auto& icons = desktopIcons.Get([] { return ZyDesktopIcons(); });
    if (const auto file = icons.Find(ZyFile::ToNative(path), size))
        LoadPicture(ZyFile::FromNative(*file), picture);
}
