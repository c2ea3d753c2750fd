#include "core/ZyModule.h"

#include "core/ZyEntryPoint.h"
#include "core/ZyNameComparison.h"
#include "platform/ZySystem.h"

#include <algorithm>
#include <filesystem>

ZyModule::ZyModule() : m_path(std::filesystem::absolute(ZyGetOwnFile()).string()) {}

ZyModule::~ZyModule()
{
    while (!m_releases.empty())
    {
        const auto release = std::move(m_releases.back());
        m_releases.pop_back();
        ZyGuard("ZyModule::ZyModule", release);
    }
}

void ZyModule::AtRelease(std::function<void()> function)
{
    std::lock_guard lock(m_mutex);
    m_releases.push_back(std::move(function));
}

int ZyModule::Command(const char* name, const void*)
{
    static constexpr std::u16string_view services[]{u"ZyRegisterAllPlugins", u"ZyWindowsConfiguration",
                                                    u"ZyWindowsCreateStyle", u"ZyWindowsRegisterStyle"};
    const ZyString wanted(name);
    return std::ranges::any_of(services, [&](auto service) { return AreNamesEqual(service, wanted); }) ? 0 : -1;
}
