/*
 * Applies a change to an XML file as one step under a lock, which is taken before the file is read
 * and held until the new contents are saved. With a later lock, two processes could start from the
 * same old contents and one change would be lost. The data goes from the file through memory into
 * an item tree, through the caller's function, and back through memory to the save.
 */
#include "io/ZyChangeXMLFile.h"

#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "core/text/ZyFormatter.h"
#include "core/text/ZyTranslate.h"
#include "io/ZyMemoryStream.h"
#include "io/ZySaveFile.h"
#include "io/ZyStdFileStream.h"
#include "io/ZyXML.h"
#include "platform/ZyFileLock.h"

#include <system_error>

namespace
{
constexpr const char* lockSuffix = ".lock"; // The file itself is replaced, and its lock would go with it.

std::unique_ptr<ZyFileLock> Lock(const ZyString& path)
try
{
    return std::make_unique<ZyFileLock>(ZyFile::ToNative(path + lockSuffix));
}
catch (const std::system_error& error)
{
    const bool isLink = error.code() == std::errc::too_many_symbolic_link_levels;
    // Permission denied while no lock file is there falls through to the create error below, as
    // nobody's lock is in the way then.
    if (isLink || (error.code() == std::errc::permission_denied && !ZyIsFileMissing(path + lockSuffix)))
        throw ZyException(
            ZyFormat(ZyTranslate("Nothing can be saved here: \"{0}\" belongs to another user or is a link."),
                     path + lockSuffix),
            ZyErrorCode::Open);
    if (error.code() != std::errc::operation_would_block)
        throw ZyStdFileStream::GetCreateError(path);
    throw ZyException(ZyFormat(ZyTranslate("File \"{0}\" is locked by another process. Please try again later."), path),
                      ZyErrorCode::Open);
}

ZyXMLItem Load(const ZyString& path, const std::function<void(const ZyString&)>& onDamaged)
{
    if (ZyIsFileMissing(path))
        return ZyXMLItem();
    // Read in full outside the try block, so that a read error reaches the caller and only
    // contents that fail to parse set the file aside.
    ZyMemoryStream document;
    ZyStdFileStream(path, ZyStdFileStream::Mode::Read).CopyTo(document);
    document.Seek(0);
    try
    {
        return ZyXML::Read(document);
    }
    catch (const ZyException& failure)
    {
        if (failure.GetCode() == ZyErrorCode::NotImplemented) // It is XML, in an encoding that we don't know.
            throw ZyException(ZyFormat(ZyTranslate("Error reading from file \"{0}\"."), path) + " " +
                                  failure.GetMessage(),
                              failure.GetCode());
        const ZyString kept = ZySetFileAside(path, ".damaged");
        if (onDamaged)
            onDamaged(kept);
        return ZyXMLItem();
    }
}
} // namespace

ZyXMLItem ZyChangeXMLFile(const ZyString& path, const std::function<void(ZyXMLItem&)>& change,
                          const std::function<void(const ZyString&)>& onDamaged)
{
    ZyFile::CreatePath(ZyFile::GetDirectory(path));
    const auto lock = Lock(path);
    ZyXMLItem root = Load(path, onDamaged);
    change(root);
    ZyMemoryStream document;
    // Writing to memory first means that a failure here comes before the file is touched.
    ZyXML::Write(root, document);
    ZySaveFile(path, document.GetData(), ZyDurability::Precious);
    return root;
}

bool ZyIsFileMissing(const ZyString& path)
{
    // With an error code, status doesn't throw. A path that can't be examined gets another type
    // than not_found, and so doesn't count as missing.
    std::error_code error;
    return std::filesystem::status(ZyFile::ToNative(path), error).type() == std::filesystem::file_type::not_found;
}

ZyString ZySetFileAside(const ZyString& path, const ZyString& suffix)
{
    ZyString kept = path + suffix;
    // A second damaged "a.xml" becomes "a.xml.damaged2", a third "a.xml.damaged3".
    for (int number = 2; ZyFile::Exists(kept); ++number)
        kept = path + suffix + ZyString::FromInteger(number);
    ZyFile::Rename(path, kept);
    return kept;
}
