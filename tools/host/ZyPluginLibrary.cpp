#include "host/ZyPluginLibrary.h"

#include <dlfcn.h>
#include <stdexcept>

namespace
{
std::filesystem::path FindLibraryFile(const std::filesystem::path& path)
{
    if (!std::filesystem::is_directory(path))
    {
        return std::filesystem::absolute(path);
    }
    const auto bundle = std::filesystem::canonical(path);
    return bundle / "Contents/x86_64-linux" / bundle.stem().concat(".so");
}
} // namespace

ZyPluginLibrary::ZyPluginLibrary(const std::filesystem::path& path)
    : m_handle(dlopen(FindLibraryFile(path).c_str(), RTLD_NOW | RTLD_LOCAL))
{
    if (!m_handle)
    {
        throw std::runtime_error(dlerror());
    }
}

ZyPluginLibrary::~ZyPluginLibrary() { dlclose(m_handle); }

void* ZyPluginLibrary::FindAddress(const char* name) const { return dlsym(m_handle, name); }
