#include "io/ZyChangeXMLFile.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyMemoryStream.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZyFileLock.h"

#include <system_error>

namespace
{
std::unique_ptr<ZyFileLock> Lock(const ZyString& path)
try
{
    return std::make_unique<ZyFileLock>(ZyFile::ToNative(path));
}
catch (const std::system_error&)
{
    throw ZyStdFileStream::GetCreateError(path);
}

/// Moves a file out of the way without replacing anything.
void KeepDamagedFile(const ZyString& path)
{
    ZyString kept = path + ".damaged";
    for (int number = 2; ZyFile::Exists(kept); ++number)
        kept = path + ".damaged" + ZyString::FromInteger(number);
    ZyFile::Rename(path, kept);
}

ZyXMLItem Load(const ZyString& path)
{
    ZyXMLItem root;
    std::error_code error; // What merely can't be reached now, as on a network, must not count as missing.
    if (std::filesystem::status(ZyFile::ToNative(path), error).type() == std::filesystem::file_type::not_found)
        return root;
    ZyMemoryStream document;
    ZyStdFileStream(path, ZyStdFileStream::Mode::Read).CopyTo(document);
    document.Seek(0);
    try
    {
        root.Read(document);
    }
    catch (const ZyException&)
    {
        KeepDamagedFile(path);
    }
    return root;
}
} // namespace

void ZyChangeXMLFile(const ZyString& path, const std::function<void(ZyXMLItem&)>& change)
{
    ZyFile::CreatePath(ZyFile::GetDirectory(path));
    const auto lock = Lock(path + ".lock"); // The file itself is replaced, and its lock would go with it.
    ZyXMLItem root = Load(path);
    change(root);
    root.WriteFile(path);
}
