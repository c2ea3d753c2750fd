#include "io/desktop/ZyLoadDocumentation.h"

#include "core/ZyException.h"
#include "core/ZyGuard.h"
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

std::optional<ZyString> ReadInstalled(const ZyString& folder, const ZyString& name)
try
{
    const ZyString path = ZyFile::GetSystemPath(ZySystemFolder::UserData) + "/Data/" + folder + "/" + name;
    return ZyStdFileStream(ZyFile::AppendExtension(path, "txt"), ZyStdFileStream::Mode::Read).ReadAllText();
}
catch (const ZyException&)
{
    return std::nullopt;
}

/// Of names in order of preference. Whatever the user has installed comes before all that is embedded.
ZyString FindText(std::initializer_list<ZyString> names)
{
    return ZyGuard("ZyModule::LoadDocumentation", [&] {
        for (const ZyString& name : names)
            for (const char* folder : {"DocEffects", "Doc"})
                if (const std::optional<ZyString> text = ReadInstalled(folder, name))
                    return *text;
        for (const ZyString& name : names)
            if (const ZyString text = FindEmbedded(name); !text.IsEmpty())
                return text;
        return ZyString();
    });
}
} // namespace

ZyString ZyLoadDocumentation(const ZyString& name) noexcept { return FindText({name}); }

ZyString ZyLoadDocumentation(const ZyString& feature, const ZyString& plugin) noexcept
{
    return FindText({plugin + "-" + feature, feature});
}
