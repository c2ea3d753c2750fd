#include "host/ZyPluginLibrary.h"

#include <cstdio>
#include <dlfcn.h>
#include <mutex>
#include <set>
#include <stdexcept>
#include <string>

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

#ifdef __SANITIZE_ADDRESS__
// GCC 12 guesses where the thread-local data of a loaded library lies. Where that data begins 16 bytes into a page it
// guesses wrong, and its leak checker crashes at the end. It finds the same leaks without.
extern "C" [[gnu::visibility("default")]] const char* __asan_default_options();
const char* __asan_default_options() { return "intercept_tls_get_addr=0"; }
#endif

ZyPluginLibrary::ZyPluginLibrary(const std::filesystem::path& path)
    : m_handle(dlopen(FindLibraryFile(path).c_str(), RTLD_NOW | RTLD_LOCAL))
{
    if (!m_handle)
    {
        throw std::runtime_error(dlerror());
    }
}

ZyPluginLibrary::~ZyPluginLibrary() { dlclose(m_handle); }

bool ZyPluginLibrary::ListenToErrors(void (*listener)(const char* report)) const
{
    auto* const listen = Find<void(void (*)(const char*))>("ZyListenToErrors");
    if (listen)
        listen(listener);
    return listen != nullptr;
}

void ZyPluginLibrary::PrintErrors() const
{
    ListenToErrors([](const char* report) {
        static std::mutex mutex;
        static std::set<std::string> known; // A broken control fails whenever it is painted.
        const std::lock_guard guard(mutex);
        if (known.emplace(report).second)
            std::fprintf(stderr, "The plug-in reports: %s\n", report);
    });
}

void* ZyPluginLibrary::FindAddress(const char* name) const { return dlsym(m_handle, name); }
