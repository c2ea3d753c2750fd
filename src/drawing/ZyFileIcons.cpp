#include "drawing/ZyFileIcons.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "core/threads/ZyLazy.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyDesktopIcons.h"

#include <array>

namespace
{
/// A few compressed bytes can ask for hundreds of megabytes, so the header is asked first.
bool HasSizeOfIcon(ZyStream& png)
{
    constexpr std::uint32_t longestSide = 256;
    std::array<std::byte, 24> header{}; // It ends with width and height, their high bytes first.
    png.Read(header);
    png.Seek(0);
    const auto readSide = [&header](std::size_t start) {
        std::uint32_t side = 0;
        for (const std::byte byte : std::span(header).subspan(start, 4))
            side = side << 8 | std::to_integer<std::uint32_t>(byte);
        return side;
    };
    return readSide(16) <= longestSide && readSide(20) <= longestSide;
}

/// False when the file is no icon, which in anybody's folder it need not be; the picture then stays as it was.
bool LoadPicture(const ZyString& path, ZyBitmap& picture)
{
    constexpr std::uintmax_t largestFile = 1024 * 1024;
    const auto size = ZyFile::GetFileSize(path);
    return size && *size <= largestFile && ZyGuard("ZyFileIcons::Load", [&] {
               ZyStdFileStream file(path, ZyStdFileStream::Mode::Read);
               if (!HasSizeOfIcon(file))
                   return false;
               ZyBitmap loaded;
               loaded.LoadPNG(file);
               picture = std::move(loaded);
               return true;
           });
}

bool LoadFolderPicture(ZyString folder, ZyBitmap& picture)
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

ZyLazy<ZyDesktopIcons> desktopIcons;
} // namespace

void ZyFileIcons::Load(const ZyString& path, ZyBitmap& picture, int size)
{
    if (ZyFile::IsDirectory(path) && LoadFolderPicture(ZyFile::GetAbsolutePath(path), picture))
        return;
    const auto& icons = desktopIcons.Get([] { return ZyDesktopIcons(); });
    if (const auto file = icons.Find(ZyFile::ToNative(path), size))
        LoadPicture(ZyFile::FromNative(*file), picture);
}
