#include "core/ZyException.h"
#include "core/ZyLibrary.h"
#include "core/ZyRandom.h"
#include "core/threads/ZyGlobalLock.h"
#include "core/threads/ZyLock.h"
#include "core/threads/ZyThread.h"
#include "platform/ZyGuiThread.h"
#include "support/ComesTrue.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <set>
#include <thread>

using namespace std::chrono_literals;

namespace
{

TEST(Lock, OwnerMayReenterAndOthersMayNot)
{
    ZyLock lock;
    const auto isFree = [&] {
        int result = -1;
        std::thread([&] {
            result = lock.Acquire(0);
            if (result == 0)
                lock.Release();
        }).join();
        return result == 0;
    };
    {
        const ZyLocker outer(lock);
        const ZyLocker inner(lock, 0);
        EXPECT_FALSE(isFree());
        std::thread([&] { EXPECT_THROW(ZyLocker(lock, 0), ZyException); }).join();
    }
    EXPECT_TRUE(isFree());
    const ZyLocker nothing(nullptr);
}

TEST(GlobalLock, RefusesAnotherModulesLockOnceUsed)
{
    {
        const ZyGlobalLock lock;
    }
    ZyLock foreign;
    EXPECT_FALSE(ZyGlobalLock::Share(foreign));
}

TEST(Thread, RunsUntilItIsAskedToStopAndCanStartAgain)
{
    std::atomic<int> rounds = 0;
    ZyThread thread([&](ZyThread& self) {
        while (!self.IsStopRequested())
        {
            ++rounds;
            EXPECT_TRUE(self.Wait(std::chrono::milliseconds::max()));
        }
    });
    EXPECT_TRUE(thread.WaitForEnd(0ms));
    for (int start = 0; start < 2; ++start)
    {
        rounds = 0;
        thread.Start();
        thread.Start();
        EXPECT_TRUE(ComesTrue([&] { return rounds == 1; }));
        thread.WakeUp();
        EXPECT_TRUE(ComesTrue([&] { return rounds == 2; }));
        EXPECT_FALSE(thread.WaitForEnd(1ms));
        thread.RequestStop();
        thread.WaitForEnd();
        EXPECT_EQ(rounds, 2);
    }
}

TEST(Thread, TellsTheGuiThreadThatItHasFinishedEvenAfterAFailure)
{
    struct Target final : ZyEventTarget
    {
    } target;
    const ZyObject* finished = nullptr;
    ZyThread thread([](ZyThread&) { throw ZyException("failed"); }, ZyThread::Priority::Low);
    thread.OnFinished.Connect(target, [&](const ZyEventParams& params) {
        EXPECT_TRUE(ZyGuiThread::IsCurrent());
        finished = params.sender;
    });
    thread.Start();
    thread.WaitForEnd();
    ZyGuiThread::Join();
    EXPECT_EQ(finished, &thread);
}

TEST(Thread, StartsAgainWhenItTellsThatItHasFinished)
{
    constexpr int jobCount = 500;
    struct Target final : ZyEventTarget
    {
    } target;
    std::atomic<int> done = 0;
    ZyThread thread([&](ZyThread&) { ++done; });
    thread.OnFinished.Connect(target, [&] {
        if (done < jobCount)
            thread.Start();
    });
    thread.Start();
    EXPECT_TRUE(ComesTrue([&] { return done == jobCount; }));
    ZyGuiThread::Join();
}

TEST(Thread, TheLibrarysEndStopsThreadsThatStillRun)
{
    ZyThread thread([](ZyThread& self) {
        while (!self.IsStopRequested())
            self.Wait(10min);
    });
    {
        const ZyInstanceHold hold;
        thread.Start();
    }
    EXPECT_TRUE(thread.WaitForEnd(0ms));
}

TEST(Thread, TheLibrarysEndStopsThreadsThatStartAndEndOthers)
{
    struct Target final : ZyEventTarget
    {
    } target;
    const auto waitForStop = [](ZyThread& self) {
        while (!self.IsStopRequested())
            self.Wait(10min);
    };
    std::atomic<bool> isInside = false;
    ZyThread next(waitForStop);
    ZyThread thread([&](ZyThread& self) {
        ZyThread helper(waitForStop);
        helper.Start();
        isInside = true;
        waitForStop(self);
        std::this_thread::sleep_for(5ms); // The library's end is waiting for both by now.
    });
    thread.OnFinished.Connect(target, [&] { next.Start(); });
    {
        const ZyInstanceHold hold;
        thread.Start();
        while (!isInside)
            std::this_thread::yield();
    }
    EXPECT_TRUE(thread.WaitForEnd(0ms));
    EXPECT_TRUE(next.WaitForEnd(0ms));
}

TEST(Random, RepeatsFromASeedAndGivesEachThreadItsOwnDraws)
{
    ZyRandomSeed::GetGenerator().Seed(1);
    EXPECT_EQ(ZyRandomSeed::Draw(), (214013u + 2531011u) >> 16);
    ZyRandomState::GetGenerator().Seed(~0ull);
    EXPECT_EQ(ZyRandomState::Draw(), 2531011u - 214013u);

    std::vector<std::vector<std::uint64_t>> draws(4, std::vector<std::uint64_t>(10'000));
    std::vector<std::thread> threads;
    for (auto& own : draws)
        threads.emplace_back([&own] { std::ranges::generate(own, ZyRandomState::Draw); });
    for (auto& thread : threads)
        thread.join();
    std::set<std::uint64_t> different;
    for (const auto& own : draws)
        different.insert(own.begin(), own.end());
    EXPECT_EQ(different.size(), 40'000u);
}

} // namespace
