#include "core/ZyLibrary.h"
#include "core/ZyMemoryFunctions.h"
#include "core/ZyModule.h"
#include "core/threads/ZyLock.h"
#include "gui/style/ZyGetEmbeddedStyle.h"
#include "host/ZyHostedPlugin.h"
#include "support/ComesTrue.h"
#include "support/ReadFile.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cmath>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <malloc.h>
#include <stdexcept>
#include <sys/mman.h>
#include <sys/resource.h>
#include <thread>
#include <unistd.h>

namespace
{
/// Makes, plays and destroys one instance of either format.
void UseBothFormats(const ZyPluginLibrary& library)
{
    for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
    {
        const auto plugin = make(library);
        std::array<float, 64> left{}, right{};
        const std::array channels{left.data(), right.data()};
        plugin->Start(48000, 64);
        plugin->Process(channels, channels, 64);
        plugin->Stop();
        plugin->SetState(plugin->GetState());
    }
}

void LoadUseAndUnload()
{
    const ZyPluginLibrary library(ZY_BUNDLE);
    std::vector<std::jthread> threads;
    for (int i = 0; i < 3; ++i)
        threads.emplace_back([&] { UseBothFormats(library); });
}

/// On a thread of their own: until a thread ends, the allocator counts what it keeps ready for it as used.
void RunRounds(int count)
{
    std::jthread([count] {
        for (int round = 0; round < count; ++round)
            LoadUseAndUnload();
    }).join();
}

int CountThreads()
{
    const std::filesystem::directory_iterator tasks("/proc/self/task");
    return static_cast<int>(std::distance(begin(tasks), end(tasks)));
}

/// Where the loaded library has its copy of the embedded style, found by the place in its file.
std::uintptr_t FindStyleInLibrary()
{
    const std::string_view style(reinterpret_cast<const char*>(ZyGetEmbeddedStyle().data()),
                                 ZyGetEmbeddedStyle().size());
    std::ifstream maps("/proc/self/maps");
    for (std::string line; std::getline(maps, line);)
    {
        std::uintptr_t start = 0, end = 0, offset = 0;
        if (!line.ends_with("ZyQuorlith.so") ||
            std::sscanf(line.c_str(), "%lx-%lx %*s %lx", &start, &end, &offset) != 3)
            continue;
        std::string bytes(end - start, '\0');
        std::ifstream file(line.substr(line.find('/')), std::ios::binary);
        file.seekg(static_cast<std::streamoff>(offset)).read(bytes.data(), std::ssize(bytes));
        // Not string::find: under the address sanitizer each of its comparisons checks the whole style.
        if (const auto found = std::ranges::search(bytes, style))
            return start + static_cast<std::uintptr_t>(found.begin() - bytes.begin());
    }
    throw std::runtime_error("The library has no embedded style.");
}

/// From now on, reading that style ends the process with an exit code.
void ExitWhenStyleIsRead(int code)
{
    static int exitCode;
    exitCode = code;
    std::signal(SIGSEGV, [](int) { std::_Exit(exitCode); });
    const auto page = static_cast<std::uintptr_t>(getpagesize());
    const std::uintptr_t style = FindStyleInLibrary();
    const std::uintptr_t first = (style / page + 1) * page, end = (style + ZyGetEmbeddedStyle().size()) / page * page;
    mprotect(reinterpret_cast<void*>(first), end - first, PROT_NONE);
}

/// The system still lists a thread for a moment after it has been joined.
bool AwaitThreadCount(int most)
{
    return ComesTrue([=] { return CountThreads() <= most; });
}

bool leavesLeaksAlone = false;
} // namespace

/// The leak checker asks this at the process's end.
extern "C" __attribute__((visibility("default"))) int __lsan_is_turned_off() { return leavesLeaksAlone; }

TEST(Loading, AThousandRoundsLeaveNoTrace)
{
    // The allocator makes an arena for each thread that runs at the same time as others, counts it as used memory and
    // keeps it for good. How many that are is up to the scheduler.
    mallopt(M_ARENA_MAX, 1);
    constexpr int firstRounds = 100, rounds = 1000;
    RunRounds(firstRounds);
    const std::size_t memory = mallinfo2().uordblks;
    const int threads = CountThreads();
    RunRounds(rounds - firstRounds);
    EXPECT_LT(mallinfo2().uordblks, memory + 10 * (rounds - firstRounds)); // Less than one object a round.
    EXPECT_TRUE(AwaitThreadCount(threads));
    EXPECT_FALSE(IsLibraryMapped("ZyQuorlith.so"));
}

TEST(LoadingDeathTest, HostsMayLeaveInstancesOpen)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto leaveOpen = [](bool unload) {
        auto* const library = new ZyPluginLibrary(ZY_BUNDLE);
        static std::array<ZyHostedPlugin*, 2> instances; // Never closed, but no leak.
        instances = {MakeVst2Plugin(*library).release(), MakeVst3Plugin(*library).release()};
        leavesLeaksAlone = unload;
        if (unload)
            delete library;
        std::exit(0);
    };
    EXPECT_EXIT(leaveOpen(false), testing::ExitedWithCode(0), "^$");
    EXPECT_EXIT(leaveOpen(true), testing::ExitedWithCode(0), "^$");
}

/// Without waiting for their audio threads. While one renders offline, it does what workers do otherwise.
TEST(LoadingDeathTest, HostsMayExitWhileTheyPlay)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto exitWhilePlaying = [](const char* bundle, auto* make) {
        static std::atomic<int> blocks = 0;
        static const struct Exit
        {
            ~Exit()
            {
                for (const int end = blocks + 200; blocks < end;)
                    std::this_thread::yield();
            }
        } afterTheLibrarysOwnObjects;
        leavesLeaksAlone = true; // The checker itself may crash when it stops a thread that plays.
        static const auto* const library = new ZyPluginLibrary(bundle);
        static ZyHostedPlugin* const plugin = make(*library).release();
        plugin->Start(48000, 512);
        std::thread([] {
            std::array<float, 512> left{}, right{};
            for (const std::array channels{left.data(), right.data()}; true; ++blocks)
            {
                left[static_cast<std::size_t>(blocks) % 512] = 0.5f;
                plugin->SetParameter(blocks / 2 % plugin->GetParameterCount(), blocks % 2);
                plugin->Process(channels, channels, 512);
            }
        }).detach();
        while (blocks < 200)
            std::this_thread::yield();
        std::exit(0);
    };
    EXPECT_EXIT(exitWhilePlaying(ZY_BUNDLE, MakeVst3Plugin), testing::ExitedWithCode(0), "^$");
    EXPECT_EXIT(exitWhilePlaying(ZY_TEST_EFFECT, MakeVst2Plugin), testing::ExitedWithCode(0), "^$");
}

TEST(LoadingDeathTest, HostsMayCloseInstancesWhenTheLibrarysOwnObjectsAreGone)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto closeLate = [] {
        static std::vector<std::unique_ptr<ZyHostedPlugin>> plugins; // Older than the library, so it goes later.
        auto* const library = new ZyPluginLibrary(ZY_BUNDLE);
        for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
            plugins.push_back(make(*library));
        std::exit(0);
    };
    EXPECT_EXIT(closeLate(), testing::ExitedWithCode(0), "^$");
}

TEST(LoadingDeathTest, HostsMayCloseInstancesWhenTheyGetNoMoreThreads)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto closeWithoutThreads = [] {
        leavesLeaksAlone = true; // The checker needs a thread itself.
        {
            const ZyPluginLibrary library(ZY_BUNDLE);
            const auto vst2 = MakeVst2Plugin(library), vst3 = MakeVst3Plugin(library);
            constexpr rlimit none{0, 0}; // But root has no limits.
            if ((geteuid() == 0 && setresuid(65534, 65534, 65534) != 0) || setrlimit(RLIMIT_NPROC, &none) != 0)
                std::exit(1);
            vst3->GetEditorSize(); // In vain.
        }
        std::exit(0);
    };
    EXPECT_EXIT(closeWithoutThreads(), testing::ExitedWithCode(0), "^$");
}

TEST(LoadingDeathTest, OnlyAnEditorReadsTheStyle)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    constexpr int styleWasRead = 7;
    const auto askForEditor = [] {
        const ZyPluginLibrary library(ZY_BUNDLE);
        ExitWhenStyleIsRead(styleWasRead);
        UseBothFormats(library);
        const auto vst2 = MakeVst2Plugin(library), vst3 = MakeVst3Plugin(library);
        if (vst2->HasEditor() && vst3->HasEditor())
            std::fputs("untouched so far", stderr);
        vst3->GetEditorSize();
    };
    EXPECT_EXIT(askForEditor(), testing::ExitedWithCode(styleWasRead), "untouched so far");
}

TEST(Loading, OtherModulesGetTheLibraryObjectToo)
{
    ZyLock lock;
    const ZyPluginLibrary library(ZY_BUNDLE);
    auto* const initialize = library.Find<ZyModule*(const ZyLibraryArguments&)>("ZyLibraryDLLInitialize");
    const ZyLibraryArguments arguments{&zyMemoryFunctions, &lock};
    ZyModule* const module = initialize(arguments);
    EXPECT_NE(module, nullptr);
    UseBothFormats(library);
    EXPECT_EQ(initialize(arguments), module);
    EXPECT_EQ(module->Command("ZyUnknown", nullptr), -1);
}

TEST(Loading, StateMovesBetweenTheFormatsUnchanged)
{
    const ZyPluginLibrary library(ZY_BUNDLE);
    const auto vst2 = MakeVst2Plugin(library), vst3 = MakeVst3Plugin(library);
    vst2->SetParameter(0, 1); // The first MIDI controller, and how far it reaches.
    vst2->SetParameter(3, 0.625);
    const auto state = vst2->GetState();
    EXPECT_NE(vst3->GetState(), state);
    vst3->SetState(state);
    EXPECT_EQ(vst3->GetState(), state);
    EXPECT_EQ(vst3->GetParameter(3), 0.625);
    const auto fresh = MakeVst2Plugin(library);
    fresh->SetState(vst3->GetState());
    EXPECT_EQ(fresh->GetState(), state);
}

TEST(Loading, StateBringsEveryParameterBack)
{
    const ZyPluginLibrary library(ZY_BUNDLE);
    for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
    {
        const auto plugin = make(library);
        std::array<float, 64> left{}, right{};
        plugin->Start(44100, 64);
        const auto moveAll = [&](int by) {
            std::vector<double> values;
            for (int index = 0; index < plugin->GetParameterCount(); ++index)
                plugin->SetParameter(index, (index * 3 + by) % 8 / 7.0);
            plugin->Process(std::array{left.data(), right.data()}, std::array{left.data(), right.data()}, 64);
            for (int index = 0; index < plugin->GetParameterCount(); ++index)
                values.push_back(plugin->GetParameter(index));
            return values;
        };
        const auto values = moveAll(1);
        const auto state = plugin->GetState();
        moveAll(4);
        plugin->SetState(state);
        for (int index = 0; index < plugin->GetParameterCount(); ++index)
            EXPECT_NEAR(plugin->GetParameter(index), values[static_cast<std::size_t>(index)], 1e-6)
                << plugin->GetParameterName(index);
        EXPECT_EQ(plugin->GetState(), state);
    }
}

TEST(Loading, AudioPassesUntouchedInBlocksOfAnySize)
{
    const ZyPluginLibrary library(ZY_BUNDLE);
    std::vector<float> left(20000), right(20000);
    for (std::size_t i = 0; i < left.size(); ++i)
    {
        left[i] = static_cast<float>(std::sin(i * 0.01));
        right[i] = static_cast<float>(i % 17) / 17;
    }
    for (const auto make : {MakeVst2Plugin, MakeVst3Plugin})
    {
        const auto plugin = make(library);
        plugin->Start(44100, 20000);
        std::vector<float> leftOut(left.size()), rightOut(right.size());
        for (std::size_t start = 0, size = 1; start < left.size(); start += size, size = size * 3 + 1)
        {
            const auto count = static_cast<int>(std::min(size, left.size() - start));
            plugin->Process(std::array{&left[start], &right[start]}, std::array{&leftOut[start], &rightOut[start]},
                            count);
        }
        plugin->Stop();
        EXPECT_EQ(leftOut, left);
        EXPECT_EQ(rightOut, right);
    }
}
