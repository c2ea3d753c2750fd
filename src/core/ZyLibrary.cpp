#include "core/ZyLibrary.h"

#include "core/ZyGuard.h"
#include "core/ZyMemoryFunctions.h"
#include "core/ZyModule.h"
#include "core/threads/ZyGlobalLock.h"
#include "core/threads/ZyThread.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZySystem.h"

#include <atomic>
#include <mutex>

namespace
{
// Counting, creating and deleting happen under one lock. What the GUI thread does at its end must not take it.
std::mutex lifeMutex;
int instanceCount = 0;
std::atomic<ZyModule*> currentModule = nullptr;
bool isHandedOut = false; ///< Another module keeps the library object, which then stays until the library's end.

void EndThreads()
{
    ZyThread::StopAll();
    ZyGuiThread::Join();
    ZyThread::StopAll(); // What the last events have started.
}

/// For hosts that end with instances open. A forked child has no copy of the threads to wait for.
struct DestroyAtExit
{
    ~DestroyAtExit()
    {
        if (process != ZyGetProcessId())
            return;
        const std::lock_guard guard(lifeMutex);
        EndThreads();
        delete currentModule.exchange(nullptr);
    }

    const int process = ZyGetProcessId();
};

ZyModule& CreateModuleOnce()
{
    static const DestroyAtExit destroyAtExit;

    if (!currentModule)
        currentModule = new ZyModule;
    return *currentModule;
}
} // namespace

ZyModule& ZyLibrary::InitializeOnce()
{
    const std::lock_guard guard(lifeMutex);
    return CreateModuleOnce();
}

ZyModule* ZyLibrary::ShakeHands(const ZyLibraryArguments& arguments) noexcept
{
    return ZyGuard("ZyLibraryDLLInitialize", [&] {
        const std::lock_guard guard(lifeMutex);
        if (!currentModule && ZyGlobalLock::Share(*arguments.lock))
            zyMemoryFunctions = *arguments.memoryFunctions;
        isHandedOut = true;
        return &CreateModuleOnce();
    });
}

ZyModule* ZyLibrary::GetModule() noexcept { return currentModule; }

ZyInstanceHold::ZyInstanceHold()
{
    const std::lock_guard guard(lifeMutex);
    CreateModuleOnce();
    ++instanceCount;
}

ZyInstanceHold::~ZyInstanceHold()
{
    const std::lock_guard guard(lifeMutex);
    if (--instanceCount != 0 || !currentModule) // Hosts may close instances when they have ended the library.
        return;
    EndThreads();
    if (!isHandedOut)
        delete currentModule.exchange(nullptr);
}
