#include "io/desktop/ZyLoadDocumentation.h"

#include "core/ZyEntryPoint.h"
#include "core/files/ZyFile.h"
#include "io/ZyStdFileStream.h"

ZyString ZyLoadDocumentation(const ZyString& name) noexcept
{
    return ZyGuard("ZyModule::LoadDocumentation", [&] {
        const ZyString folder = ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/Data/Doc/";
        return ZyStdFileStream(folder + name + ".txt", ZyStdFileStream::Mode::Read).ReadAllText();
    });
}
