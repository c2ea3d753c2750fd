// Stands in for the kernel's MIDI sequencer, without which Qtractor loads no tracks. To be preloaded.

#include <cerrno>
#include <cstdarg>
#include <cstring>

#include <dlfcn.h>
#include <linux/ioctl.h>
#include <sound/asequencer.h>
#include <unistd.h>

namespace
{
int sequencer = -1;

template <typename Function>
Function* GetOriginal(const char* name)
{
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
    case SNDRV_SEQ_IOCTL_QUERY_NEXT_CLIENT:
    case SNDRV_SEQ_IOCTL_QUERY_NEXT_PORT:
        errno = ENOENT;
        return -1;
    default:
        return 0;
    }
}
} // namespace

/// What the ALSA library opens devices with.
extern "C" __attribute__((visibility("default"))) int __open_2(const char* path, int flags)
{
    int ends[2];
    if (std::strcmp(path, "/dev/snd/seq") != 0 || pipe(ends) != 0)
        return GetOriginal<int(const char*, int)>("__open_2")(path, flags);
    return sequencer = ends[0];
}

extern "C" __attribute__((visibility("default"))) int ioctl(int file, unsigned long request, ...)
{
    std::va_list arguments;
    va_start(arguments, request);
    void* const argument = va_arg(arguments, void*);
    va_end(arguments);
    return file == sequencer ? Answer(request, argument)
                             : GetOriginal<int(int, unsigned long, ...)>("ioctl")(file, request, argument);
}
