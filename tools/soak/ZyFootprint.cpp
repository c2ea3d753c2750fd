#include "soak/ZyFootprint.h"

#include "soak/ZyScreen.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include <dlfcn.h>
#include <malloc.h>
#include <unistd.h>

namespace
{
constexpr const char* units[]{" KiB heap", " KiB resident", " threads", " descriptors", " X resources"};

long CountEntries(const char* folder)
{
    const std::filesystem::directory_iterator entries(folder);
    return std::distance(begin(entries), end(entries));
}

/// Once anything has asked for GLib's main loop, as VST 2 plug-ins do, that keeps a descriptor for good. GLib itself
/// may come with FreeType, at the first letter.
long CountDescriptorsOfGLib()
{
    void* const library = dlopen("libglib-2.0.so.0", RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return 0;
    reinterpret_cast<void* (*)()>(dlsym(library, "g_main_context_default"))(); // From now on it is surely there.
    dlclose(library);
    return 1;
}
} // namespace

ZyFootprint ZyFootprint::Measure(const ZyScreen& screen)
{
    long heap = 0, residentPages = 0;
#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)
    malloc_trim(0);
    const struct mallinfo2 allocator = mallinfo2();
    heap = static_cast<long>(allocator.uordblks + allocator.hblkhd);
    long allPages = 0;
    std::ifstream("/proc/self/statm") >> allPages >> residentPages;
#endif
    const long lasting = CountDescriptorsOfGLib();
    return {{heap / 1024, residentPages * getpagesize() / 1024, CountEntries("/proc/self/task"),
             CountEntries("/proc/self/fd") - lasting, screen.CountResources()}};
}

ZyFootprint ZyFootprint::GetFloor(std::span<const ZyFootprint> footprints)
{
    ZyFootprint floor = footprints.front();
    for (const ZyFootprint& footprint : footprints)
        for (std::size_t kind = 0; kind < KindCount; ++kind)
            floor.amounts[kind] = std::min(floor.amounts[kind], footprint.amounts[kind]);
    return floor;
}

std::string ZyFootprint::Describe() const
{
    std::string text;
    for (std::size_t kind = 0; kind < KindCount; ++kind)
        text += (text.empty() ? "" : ", ") + std::to_string(amounts[kind]) + units[kind];
    return text;
}

std::string ZyFootprint::DescribeGrowth(const ZyFootprint& earlier, const ZyFootprint& allowed) const
{
    std::string text;
    for (std::size_t kind = 0; kind < KindCount; ++kind)
        if (const long growth = amounts[kind] - earlier.amounts[kind]; growth > allowed.amounts[kind])
            text += (text.empty() ? "" : ", ") + std::to_string(growth) + units[kind];
    return text;
}
