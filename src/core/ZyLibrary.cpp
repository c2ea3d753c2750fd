#include "core/ZyLibrary.h"

#include "core/ZyModule.h"
#include "core/ZyThread.h"
#include "platform/ZyGuiThread.h"

#include <atomic>

// Counting, creating and deleting happen under one lock. What the GUI thread does at its end must not take it.
static std::mutex lifeMutex;
static int instanceCount = 0;
static std::atomic<ZyModule*> currentModule{nullptr};

static void DestroyModule()
{
    ZyThread::StopAll();
    ZyGuiThread::Join();
    delete currentModule.load();
    currentModule = nullptr;
}

static ZyModule& CreateModuleOnce()
{
    /// For hosts that end with instances open.
    static const struct DestroyAtExit
    {
        ~DestroyAtExit()
        {
            std::lock_guard lock(lifeMutex);
            DestroyModule();
        }
    } destroyAtExit;

    if (!currentModule)
        currentModule = new ZyModule;
    return *currentModule;
}

ZyModule& ZyLibrary::InitializeOnce()
{
    std::lock_guard lock(lifeMutex);
    return CreateModuleOnce();
}

ZyModule* ZyLibrary::GetModule() noexcept { return currentModule; }

ZyInstanceHold::ZyInstanceHold()
{
    std::lock_guard lock(lifeMutex);
    CreateModuleOnce();
    ++instanceCount;
}

ZyInstanceHold::~ZyInstanceHold()
{
    std::lock_guard lock(lifeMutex);
    if (--instanceCount == 0)
        DestroyModule();
}
