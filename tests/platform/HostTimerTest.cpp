#include "platform/ZyHostTimer.h"
#include "support/ComesTrue.h"
#include "support/MainLoop.h"

#include <gtest/gtest.h>

#include <atomic>
#include <latch>
#include <optional>
#include <thread>

using namespace std::chrono_literals;

namespace
{
void RunUntil(MainLoop& loop, const std::function<bool()>& isDone)
{
    EXPECT_TRUE(ComesTrue([&] {
        loop.Run();
        return isDone();
    }));
}

/// Without giving way to others: on a busy machine that takes a thousand times as long.
void Pass(std::chrono::microseconds time)
{
    for (const auto end = std::chrono::steady_clock::now() + time; std::chrono::steady_clock::now() < end;)
        ;
}
} // namespace

TEST(HostTimer, WorksInTheMainLoopWhoeverStartsItAndStartsAgain)
{
    MainLoop loop;
    int rounds = 0;
    std::optional<ZyHostTimer> timer;
    timer.emplace(1ms, [&, mainThread = std::this_thread::get_id()] {
        EXPECT_EQ(std::this_thread::get_id(), mainThread);
        if (++rounds < 3)
            timer->Start();
        else
            timer.reset();
    });
    EXPECT_FALSE(timer->IsElsewhere());
    std::thread([&] {
        EXPECT_TRUE(timer->IsElsewhere());
        timer->Start();
        timer->Start(); // It is under way.
    }).join();
    RunUntil(loop, [&] { return !timer; });
    EXPECT_EQ(rounds, 3);
}

TEST(HostTimer, EndsOnAnotherThreadOnlyAfterItsWork)
{
    MainLoop loop;
    for (int round = 0; round < 200; ++round)
    {
        std::atomic<bool> isWorking = false, hasEnded = false;
        const std::jthread other([&] {
            {
                ZyHostTimer timer(0ms, [&] {
                    isWorking = true;
                    std::this_thread::yield();
                    isWorking = false;
                });
                timer.Start();
                Pass(round % 50 * 1us);
            }
            EXPECT_FALSE(isWorking);
            hasEnded = true;
        });
        RunUntil(loop, [&] { return hasEnded.load(); });
    }
}

TEST(HostTimer, DoesNotStartAgainOnceItEnds)
{
    MainLoop loop;
    for (int round = 0; round < 200; ++round)
    {
        std::latch isWorking(1);
        std::atomic<bool> isEnding = false, hasEnded = false;
        ZyHostTimer* started = nullptr;
        auto timer = std::make_unique<ZyHostTimer>(0ms, [&] {
            ASSERT_FALSE(hasEnded);
            isWorking.count_down();
            while (!isEnding)
                std::this_thread::yield();
            Pass(round % 50 * 1us);
            started->Start();
        });
        started = timer.get();
        timer->Start();
        const std::jthread other([&] {
            isWorking.wait();
            isEnding = true;
            timer.reset();
            hasEnded = true;
        });
        RunUntil(loop, [&] { return hasEnded.load(); });
        loop.Run();
    }
}

TEST(HostTimer, LeavesALoopAloneThatIsNotTheHosts)
{
    std::latch isRunning(1);
    const std::jthread plugin([&](const std::stop_token& stop) {
        MainLoop loop;
        isRunning.count_down();
        while (!stop.stop_requested())
            loop.Run();
    });
    isRunning.wait();
    std::atomic<bool> hasWorked = false;
    ZyHostTimer timer(0ms, [&] { hasWorked = true; });
    timer.Start();
    std::thread([&] {
        while (timer.IsElsewhere())
            std::this_thread::yield();
    }).join();
    EXPECT_FALSE(hasWorked);
}
