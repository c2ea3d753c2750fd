#include "core/ZyGuard.h"
#include "core/ZyLibrary.h"
#include "core/ZyMemoryFunctions.h"
#include "core/ZyModule.h"
#include "core/threads/ZyGlobalLock.h"
#include "core/threads/ZyLazy.h"
#include "core/threads/ZyLock.h"
#include "core/threads/ZyThread.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyNestedLoop.h"

#include <gtest/gtest.h>

#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <thread>
#include <vector>

namespace
{

TEST(Library, LivesFromTheFirstInstanceToTheLast)
{
    bool hasRunTask = false;
    {
        const ZyInstanceHold first;
        ZyModule& module = ZyLibrary::InitializeOnce();
        EXPECT_EQ(ZyLibrary::GetModule(), &module);
        {
            const ZyInstanceHold second;
            EXPECT_EQ(ZyLibrary::GetModule(), &module);
        }
        ZyGuiThread::Post([&] { hasRunTask = true; });
    }
    EXPECT_EQ(ZyLibrary::GetModule(), nullptr);
    EXPECT_TRUE(hasRunTask);
}

TEST(Library, SurvivesInstancesComingAndGoingOnManyThreads)
{
    std::atomic<int> posted = 0, run = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i)
        threads.emplace_back([&] {
            for (int round = 0; round < 200; ++round)
            {
                const ZyInstanceHold hold;
                EXPECT_NE(ZyLibrary::GetModule(), nullptr);
                posted += ZyGuiThread::Post([&] { ++run; });
            }
        });
    for (auto& thread : threads)
        thread.join();
    EXPECT_EQ(posted, 8 * 200);
    EXPECT_EQ(run, posted);
    EXPECT_EQ(ZyLibrary::GetModule(), nullptr);
}

TEST(Library, HandsItsObjectToAnotherModuleAndKeepsItsOwnLockOnceInUse)
{
    ZyLock foreignLock;
    const ZyMemoryFunctions own = zyMemoryFunctions;
    const ZyMemoryFunctions foreign{[](std::size_t) -> void* { throw ZyException("foreign"); }, own.release,
                                    own.reallocate, own.firstHook, own.secondHook};
    const ZyInstanceHold hold;
    ZyModule* module = ZyLibrary::ShakeHands({&foreign, &foreignLock});
    EXPECT_EQ(module, ZyLibrary::GetModule());
    EXPECT_EQ(zyMemoryFunctions.allocate, own.allocate);
    EXPECT_EQ(module->Command("zyregisterallplugins", nullptr), 0);
    EXPECT_EQ(module->Command("ZyUnknown", nullptr), -1);
    EXPECT_TRUE(std::filesystem::exists(module->GetPath().ToUTF8()));
}

/// Ends the process with 0 when the library allocates through the other module's functions and takes its lock.
[[noreturn]] void ShakeHandsAndExit()
{
    static int allocatedCount = 0;
    const auto allocate = [](std::size_t size) {
        ++allocatedCount;
        return std::malloc(size);
    };
    ZyLock lock;
    const ZyMemoryFunctions foreign{allocate, std::free, ZyReallocate, [] {}, [] {}};
    const bool isShared = ZyLibrary::ShakeHands({&foreign, &lock}) != nullptr;
    ZyReallocate(ZyReallocate(nullptr, 8), 0);
    const ZyGlobalLock held;
    int result = 0;
    std::thread([&] { result = lock.Acquire(0); }).join();
    std::_Exit(isShared && allocatedCount == 1 && result == 1 ? 0 : 1);
}

TEST(Library, SharesAnotherModulesLockAndHeapBeforeFirstUse)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // A fresh process.
    EXPECT_EXIT(ShakeHandsAndExit(), testing::ExitedWithCode(0), "");
}

bool leavesThingsOpen = false;

struct Shared
{
    Shared() = default;
    Shared(Shared&&) noexcept {}
    ~Shared() { isThere = false; }
    bool isThere = true;
};
ZyLazy<Shared> madeByTheGuiThread;

} // namespace

/// The leak checker asks this at the process's end.
extern "C" __attribute__((visibility("default"))) int __lsan_is_turned_off() { return leavesThingsOpen; }

namespace
{

/// Like a host that never closes anything: an instance, a dialog and a worker are still there.
[[noreturn]] void ExitWithEverythingOpen()
{
    leavesThingsOpen = true;
    new ZyInstanceHold;
    auto* worker = new ZyThread([](ZyThread& self) {
        while (!self.IsStopRequested())
            self.Wait(std::chrono::minutes(10));
    });
    worker->Start();
    std::atomic<bool> isOpen = false;
    ZyGuiThread::Post([&] {
        ZyNestedLoop dialog;
        const Shared& shared = madeByTheGuiThread.Get([] { return Shared(); });
        isOpen = true;
        if (dialog.Run() != 0 || !shared.isThere)
            std::abort();
    });
    while (!isOpen)
        std::this_thread::yield();
    if (const pid_t child = fork(); child != 0)
    {
        int status = -1;
        waitpid(child, &status, 0);
        std::exit(WIFEXITED(status) ? WEXITSTATUS(status) : 1);
    }
    delete worker; // As an interpreter does, which takes all apart.
    std::exit(0);
}

TEST(Library, AProcessAndItsForksMayEndWithEverythingOpen)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT(ExitWithEverythingOpen(), testing::ExitedWithCode(0), "");
}

TEST(EntryPoint, DescribesTheLastSystemError)
{
    errno = ENOENT;
    EXPECT_EQ(ZyGetLastErrorText(), "No such file or directory");
    errno = 123456;
    EXPECT_EQ(ZyGetLastErrorText(), "No error description available.");
}

TEST(EntryPoint, LetsNothingOut)
{
    static std::vector<std::string> reports;
    ZySetErrorSink([](const char* text) { reports.push_back(text); });
    EXPECT_EQ(ZyGuard("Host::Call", [] { return 5; }), 5);
    EXPECT_EQ(ZyGuard("Host::Call", []() -> int { throw ZyException("expected"); }), 0);
    EXPECT_EQ(ZyGuard(
                  "Host::Call", []() -> int { throw ZyException("expected"); }, -1),
              -1);
    EXPECT_TRUE(reports.empty());
    ZyGuard("Host::Call", [] { throw std::runtime_error("unexpected"); });
    ZySetErrorSink(nullptr);
    EXPECT_EQ(reports, std::vector<std::string>{"SYSTEM EXCEPTION! Host::Call"});
}

} // namespace
