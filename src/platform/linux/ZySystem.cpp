/*
 * Asks the C library about the process, its binary and its machine.
 */
#include "platform/ZySystem.h"

#include <cerrno>
#include <cstring>

#include <dlfcn.h>
#include <langinfo.h>
#include <unistd.h>

std::string ZyGetSystemErrorText()
{
    const char* text = strerrordesc_np(errno);
    return text ? text : "";
}

std::string ZyGetOwnFile()
{
    // dladdr names the binary that contains this address.
    static const char here = 0;
    Dl_info info;
    return dladdr(&here, &info) && info.dli_fname ? info.dli_fname : "";
}

int ZyGetProcessId() noexcept { return getpid(); }

std::string ZyGetMachineName()
{
    char name[256]{};
    // The last zero stays, even when a long name is cut.
    gethostname(name, sizeof name - 1);
    return name;
}

bool ZyHasUTF8Locale() noexcept { return std::strcmp(nl_langinfo(CODESET), "UTF-8") == 0; }
