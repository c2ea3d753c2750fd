#pragma once

#include <sys/fsuid.h>
#include <unistd.h>

/// No folder is closed to root, so a thread of root's meets the disk as nobody. So do the threads that it starts.
struct OrdinaryUser
{
    OrdinaryUser() { setfsuid(65534); }
    ~OrdinaryUser() { setfsuid(geteuid()); }
};
