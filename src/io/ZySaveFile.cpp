#include "io/ZySaveFile.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"

#include <algorithm>

namespace
{
bool HasContent(const ZyString& path, std::span<const std::byte> content)
try
{
    if (ZyFile::GetFileSize(path) != content.size())
        return false;
    ZyMemoryStream present;
    ZyStdFileStream(path, ZyStdFileStream::Mode::Read).CopyTo(present);
    return std::ranges::equal(present.GetData(), content);
}
catch (const ZyException&)
{
    return false; // A file that can't be read can still be replaced.
}
} // namespace

void ZySaveFile(const ZyString& path, std::span<const std::byte> content, ZyDurability durability)
{
    if (HasContent(path, content))
        return;
    ZyStdFileStream file(path, ZyStdFileStream::Mode::Create);
    file.Write(content);
    file.Close(durability);
}
