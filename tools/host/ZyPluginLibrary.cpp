#include "host/ZyPluginLibrary.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <mutex>
#include <set>
#include <stdexcept>
#include <string>
#include <vector>

#include <dlfcn.h>
#include <link.h>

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

/// Where a function lies in a library that doesn't export it; 0 without symbols.
std::uintptr_t FindHidden(const char* library, std::string_view name)
{
    std::ifstream file(library, std::ios::binary);
    const auto read = [&file]<typename Item>(Item, std::uint64_t offset, std::uint64_t size) {
        std::vector<Item> items(size / sizeof(Item));
        file.seekg(static_cast<std::streamoff>(offset));
        file.read(reinterpret_cast<char*>(items.data()), static_cast<std::streamsize>(size));
        return items;
    };
    const Elf64_Ehdr header = read(Elf64_Ehdr(), 0, sizeof(Elf64_Ehdr)).front();
    const auto sections = read(Elf64_Shdr(), header.e_shoff, header.e_shnum * sizeof(Elf64_Shdr));
    const auto symbols = std::ranges::find(sections, Elf64_Word{SHT_SYMTAB}, &Elf64_Shdr::sh_type);
    if (symbols == sections.end())
        return 0;
    const Elf64_Shdr& texts = sections[symbols->sh_link];
    const auto names = read(char(), texts.sh_offset, texts.sh_size);
    for (const Elf64_Sym& symbol : read(Elf64_Sym(), symbols->sh_offset, symbols->sh_size))
        if (name == &names[symbol.st_name])
            return symbol.st_value;
    return 0;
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

bool ZyPluginLibrary::ListenToErrors(void (*listener)(const char* report)) const
{
    link_map* loaded = nullptr;
    dlinfo(m_handle, RTLD_DI_LINKMAP, &loaded);
    const std::uintptr_t setter = FindHidden(loaded->l_name, "_Z14ZySetErrorSinkPFvPKcE");
    if (setter)
        reinterpret_cast<void (*)(void (*)(const char*))>(loaded->l_addr + setter)(listener);
    return setter != 0;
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
