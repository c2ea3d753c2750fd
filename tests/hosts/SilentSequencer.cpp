// Stands in for the kernel's MIDI sequencer, without which Qtractor neither loads tracks nor plays. To be preloaded.

#include <array>
#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstring>

#include <dlfcn.h>
#include <linux/ioctl.h>
#include <sound/asequencer.h>
#include <unistd.h>

namespace
{
// Indexed by file descriptor. Being static, all start as false, and they are atomic because the
// host may open and close files in several threads.
std::array<std::atomic<bool>, 1024> areSequencers; ///< The host opens several.

// The range check comes first, so negative descriptors and those from 1024 on go to the real
// functions without touching the array.
bool IsSequencer(int file) { return file >= 0 && file < static_cast<int>(areSequencers.size()) && areSequencers[file]; }

template <typename Function>
Function* GetOriginal(const char* name)
{
    // RTLD_NEXT looks past this library. An ordinary lookup could find the replacement itself,
    // which would then call itself without end.
    return reinterpret_cast<Function*>(dlsym(RTLD_NEXT, name));
}

/// It is empty but for the one who asks.
int Answer(unsigned long request, void* argument)
{
    switch (request)
    {
    case SNDRV_SEQ_IOCTL_PVERSION:
        *static_cast<int*>(argument) = SNDRV_SEQ_VERSION;
        return 0;
    case SNDRV_SEQ_IOCTL_CLIENT_ID:
        *static_cast<int*>(argument) = 128;
        return 0;
    // These requests walk through clients, ports and subscriptions. ENOENT ends the walk, so the
    // caller finds none.
    case SNDRV_SEQ_IOCTL_QUERY_NEXT_CLIENT:
    case SNDRV_SEQ_IOCTL_QUERY_NEXT_PORT:
    case SNDRV_SEQ_IOCTL_QUERY_SUBS:
        errno = ENOENT;
        return -1;
    // Other requests count as successful, and their argument stays as the caller filled it.
    default:
        return 0;
    }
}
} // namespace

/// What the ALSA library opens devices with.
extern "C" __attribute__((visibility("default"))) int __open_2(const char* path, int flags)
{
    int ends[2];
    // The path is compared first, so a pipe is made for the sequencer only. Its reading end is a
    // genuine descriptor, which the host can poll and close like a device.
    if (std::strcmp(path, "/dev/snd/seq") != 0 || pipe(ends) != 0)
        return GetOriginal<int(const char*, int)>("__open_2")(path, flags);
    areSequencers.at(ends[0]) = true;
    return ends[0];
}

extern "C" __attribute__((visibility("default"))) int close(int file)
{
    // The mark goes before the file is closed: afterwards another thread could be given the same
    // number, and its file would be taken for a sequencer.
    if (IsSequencer(file))
        areSequencers[file] = false;
    return GetOriginal<int(int)>("close")(file);
}

extern "C" __attribute__((visibility("default"))) ssize_t write(int file, const void* data, size_t size)
{
    // Claims that all bytes were written. Passing them on would fail, since the descriptor is the
    // reading end of a pipe.
    return IsSequencer(file) ? static_cast<ssize_t>(size)
                             : GetOriginal<ssize_t(int, const void*, size_t)>("write")(file, data, size);
}

extern "C" __attribute__((visibility("default"))) int ioctl(int file, unsigned long request, ...)
{
    std::va_list arguments;
    va_start(arguments, request);
    // The variable argument is read as one pointer and handed on unchanged.
    void* const argument = va_arg(arguments, void*);
    va_end(arguments);
    return IsSequencer(file) ? Answer(request, argument)
                             : GetOriginal<int(int, unsigned long, ...)>("ioctl")(file, request, argument);
}
