/*
 * Joins two packs of pictures: one from a file beside the library and one compiled into it. The
 * shared pack starts from the path of the running library and is built on the first request.
 */
#include "io/ZyLibraryResources.h"

#include "core/ZyGuard.h"
#include "core/files/ZyFile.h"
#include "core/threads/ZyLazy.h"
#include "io/ZyStdFileStream.h"
#include "platform/ZySystem.h"

constexpr unsigned char builtInPack[] = {
#include "ZyLibraryPack.inc"
};

namespace
{
ZyLazy<ZyResourcePack> sharedResources;
} // namespace

const ZyResourcePack& ZyGetLibraryResources()
{
    return sharedResources.Get([] { return ZyLoadLibraryResources(ZyFile::FromNative(ZyGetOwnFile())); });
}

ZyResourcePack ZyLoadLibraryResources(const ZyString& library)
{
    ZyResourcePack resources;
    // A failure to open or load the file must not keep the built-in pack from being loaded.
    ZyGuard("ZyModule::Initialize", [&] {
        ZyStdFileStream file(ZyFile::ReplaceExtension(library, "zyrf"), ZyStdFileStream::Mode::Read);
        resources.Load(file);
    });
    ZyResourcePack builtIn;
    auto stream = ZyMemoryStream::ReadFrom(std::as_bytes(std::span(builtInPack)));
    builtIn.Load(stream);
    // Adds only what the file didn't bring, so the file's pictures win.
    resources.AddMissing(builtIn);
    return resources;
}
