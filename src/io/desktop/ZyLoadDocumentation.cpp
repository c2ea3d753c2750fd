#include "io/desktop/ZyLoadDocumentation.h"

#include "core/ZyEntryPoint.h"
#include "core/ZyException.h"
#include "core/files/ZyFile.h"
#include "io/ZyStdFileStream.h"

namespace
{
constexpr std::pair<const char*, const char*> embeddedDocuments[] = {
#include "ZyDocuments.inc"
};

ZyString FindEmbedded(const ZyString& wanted)
{
    for (const auto& [name, text] : embeddedDocuments)
        if (wanted == name)
            return text;
    return {};
}

std::optional<ZyString> ReadInstalled(const ZyString& name)
try
{
    const ZyString folder = ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/Data/Doc/";
    return ZyStdFileStream(folder + name + ".txt", ZyStdFileStream::Mode::Read).ReadAllText();
}
catch (const ZyException&)
{
    return std::nullopt;
}
} // namespace

ZyString ZyLoadDocumentation(const ZyString& name) noexcept
{
    return ZyGuard("ZyModule::LoadDocumentation", [&] { return ReadInstalled(name).value_or(FindEmbedded(name)); });
}
