#include "core/ZyModule.h"

#include "core/files/ZyFile.h"
#include "core/text/ZyNameComparison.h"
#include "platform/ZySystem.h"

#include <algorithm>

ZyModule::ZyModule() : m_path(ZyFile::GetAbsolutePath(ZyFile::FromNative(ZyGetOwnFile()))) {}

int ZyModule::Command(const char* name, const void*)
{
    static constexpr std::u16string_view services[]{u"ZyRegisterAllPlugins", u"ZyWindowsConfiguration",
                                                    u"ZyWindowsCreateStyle", u"ZyWindowsRegisterStyle"};
    const ZyString wanted(name);
    return std::ranges::any_of(services, [&](auto service) { return ZyAreNamesEqual(service, wanted); }) ? 0 : -1;
}
