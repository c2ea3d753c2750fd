#include "platform/ZyErrorReport.h"
#include "platform/ZyEventSource.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyNestedLoop.h"
#include "platform/ZyTimer.h"
#include "support/ComesTrue.h"

#include <gtest/gtest.h>

#include <fcntl.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <optional>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

using namespace std::chrono_literals;

namespace
{

class GuiThread : public testing::Test
{
protected:
    ~GuiThread() override { ZyGuiThread::Join(); }
};

TEST_F(GuiThread, RunsEachThreadsTasksInTheirOrder)
{
    constexpr int threadCount = 8, taskCount = 20'000;
    std::vector<int> next(threadCount);
    int misplaced = 0;
    std::vector<std::thread> threads;
    for (int thread = 0; thread < threadCount; ++thread)
        threads.emplace_back([&, thread] {
            for (int task = 0; task < taskCount; ++task)
                ZyGuiThread::Post([&, thread, task] { misplaced += next[thread]++ != task; });
        });
    for (auto& thread : threads)
        thread.join();

    ZyGuiThread::Call([] {});
    EXPECT_EQ(misplaced, 0);
    EXPECT_EQ(next, std::vector<int>(threadCount, taskCount));
}

TEST_F(GuiThread, CallReturnsAfterTheTaskAndHandsOverItsException)
{
    std::thread::id there, nested;
    ZyGuiThread::Call([&] {
        there = std::this_thread::get_id();
        EXPECT_TRUE(ZyGuiThread::IsCurrent());
        EXPECT_TRUE(ZyGuiThread::Call([&] { nested = std::this_thread::get_id(); }));
    });
    EXPECT_NE(there, std::this_thread::get_id());
    EXPECT_EQ(there, nested);
    EXPECT_FALSE(ZyGuiThread::IsCurrent());
    EXPECT_THROW(ZyGuiThread::Call([] { throw std::runtime_error("no"); }), std::runtime_error);
}

TEST_F(GuiThread, ReportsWhatAPostedTaskThrowsAndGoesOn)
{
    static std::string report;
    ZySetErrorSink([](const char* text) { report = text; });
    ZyGuiThread::Post([] { throw std::runtime_error("lost"); });
    bool wentOn = false;
    ZyGuiThread::Call([&] { wentOn = true; });
    ZySetErrorSink(nullptr);
    EXPECT_TRUE(wentOn);
    EXPECT_EQ(report, "lost");
}

TEST_F(GuiThread, JoinRunsWhatWasPostedThenTheEndTasksNewestFirst)
{
    std::vector<int> order;
    ZyGuiThread::Call([&] {
        ZyGuiThread::AtEnd([&] { order.push_back(3); });
        ZyGuiThread::AtEnd([&] { order.push_back(2); });
        ZyGuiThread::Post([&] { order.push_back(1); });
    });
    ZyGuiThread::Join();
    EXPECT_EQ(order, (std::vector{1, 2, 3}));

    bool startedAgain = false;
    EXPECT_TRUE(ZyGuiThread::Call([&] { startedAgain = true; }));
    EXPECT_TRUE(startedAgain);
}

TEST_F(GuiThread, RefusesTasksWhileItEnds)
{
    bool posted = true, called = true;
    ZyGuiThread::Call([&] {
        ZyGuiThread::AtEnd([&] {
            posted = ZyGuiThread::Post([] {});
            std::thread([&] { called = ZyGuiThread::Call([] {}); }).join();
        });
    });
    ZyGuiThread::Join();
    EXPECT_FALSE(posted);
    EXPECT_FALSE(called);
}

TEST_F(GuiThread, TakesNoSignalsButThoseOfItsOwnFaults)
{
    sigset_t mask;
    sigemptyset(&mask);
    ZyGuiThread::Call([&] { pthread_sigmask(SIG_SETMASK, nullptr, &mask); });
    EXPECT_TRUE(sigismember(&mask, SIGTERM));
    EXPECT_FALSE(sigismember(&mask, SIGSEGV));
    pthread_sigmask(SIG_SETMASK, nullptr, &mask);
    EXPECT_FALSE(sigismember(&mask, SIGTERM));
}

TEST_F(GuiThread, TimersRestartStopAndMayDestroyThemselves)
{
    std::atomic<int> restarted = 0, ticks = 0;
    std::atomic<bool> destroyed = false;
    std::unique_ptr<ZyTimer> postponed, ticking, shortLived;
    ZyGuiThread::Call([&] {
        postponed = std::make_unique<ZyTimer>([&] { ++restarted; });
        postponed->Start(30s);
        ticking = std::make_unique<ZyTimer>([&] {
            postponed->Start(30s);
            if (++ticks == 5)
                ticking->Stop();
        });
        ticking->Start(1ms);
        shortLived = std::make_unique<ZyTimer>([&, text = std::string("still readable")] {
            shortLived.reset();
            destroyed = text == "still readable";
        });
        shortLived->Start(1ms);
    });
    EXPECT_TRUE(ComesTrue([&] { return ticks >= 5 && destroyed; }));
    ZyGuiThread::Call([&] {
        EXPECT_FALSE(ticking->IsRunning());
        EXPECT_TRUE(postponed->IsRunning());
        EXPECT_EQ(restarted, 0);
        postponed.reset();
        ticking.reset();
    });
}

TEST_F(GuiThread, TimerThatDestroyedItselfIsSilentInNestedLoops)
{
    int calls = 0;
    ZyGuiThread::Call([&] {
        ZyNestedLoop outer;
        std::unique_ptr<ZyTimer> timer;
        timer = std::make_unique<ZyTimer>([&] {
            timer.reset();
            if (++calls > 1)
                return;
            ZyNestedLoop inner;
            ZyTimer end([&] { inner.End(0); });
            end.Start(20ms);
            inner.Run();
            outer.End(0);
        });
        timer->Start(1ms);
        outer.Run();
    });
    EXPECT_EQ(calls, 1);
}

TEST_F(GuiThread, NestedLoopsKeepEverythingRunningAndEndInnermostFirst)
{
    int pipe[2];
    ASSERT_EQ(pipe2(pipe, O_NONBLOCK), 0);
    std::vector<std::string> order;
    ZyNestedLoop outer, inner;
    std::optional<ZyEventSource> source;
    std::optional<ZyTimer> timer;

    ZyGuiThread::Post([&] {
        source.emplace(pipe[0], [&] {
            char byte;
            if (read(pipe[0], &byte, 1) != 1)
                return false;
            order.push_back("source");
            source.reset();
            inner.End(7);
            inner.End(8);
            return true;
        });
        timer.emplace([&] {
            timer->Stop();
            order.push_back("timer");
            outer.End(5);
            EXPECT_EQ(write(pipe[1], "x", 1), 1);
        });
        ZyGuiThread::Post([&] {
            timer->Start(1ms);
            order.push_back("inner " + std::to_string(inner.Run()));
        });
        order.push_back("outer " + std::to_string(outer.Run()));
        timer.reset();
    });
    EXPECT_TRUE(ComesTrue([&] {
        bool done = false;
        ZyGuiThread::Call([&] { done = order.size() == 4; });
        return done;
    }));
    EXPECT_EQ(order, (std::vector<std::string>{"timer", "source", "inner 7", "outer 5"}));
    close(pipe[0]);
    close(pipe[1]);
}

TEST_F(GuiThread, GoesOnWithWhatASourceHasReadAheadAfterAFailure)
{
    int pipe[2];
    ASSERT_EQ(pipe2(pipe, O_NONBLOCK), 0);
    std::string readAhead;
    std::atomic<int> handled = 0;
    std::optional<ZyEventSource> source;
    ZyGuiThread::Call([&] {
        source.emplace(pipe[0], [&] {
            char bytes[2];
            if (read(pipe[0], bytes, 2) == 2)
                readAhead.assign(bytes, 2);
            if (readAhead.empty())
                return false;
            readAhead.pop_back();
            if (++handled == 1)
                throw std::runtime_error("The first event is a bad one.");
            return true;
        });
    });
    EXPECT_EQ(write(pipe[1], "xx", 2), 2);
    EXPECT_TRUE(ComesTrue([&] { return handled == 2; }));
    ZyGuiThread::Call([&] { source.reset(); });
    close(pipe[0]);
    close(pipe[1]);
}

TEST_F(GuiThread, LongWorkLetsTheUsersEventsThroughAndGoesOnWhateverComes)
{
    int pipe[2];
    ASSERT_EQ(pipe2(pipe, O_NONBLOCK), 0);
    bool isCancelled = false;
    std::function<void()> postAgain = [&] {
        if (!isCancelled)
            ZyGuiThread::Post(postAgain);
    };
    std::thread ending;
    ZyGuiThread::Call([&] {
        ZyEventSource source(pipe[0], [&] {
            char byte;
            const bool isThere = read(pipe[0], &byte, 1) == 1;
            isCancelled = isCancelled || isThere;
            return isThere;
        });
        ZyTimer late([] { std::this_thread::sleep_for(2ms); });
        late.Start(1ms);
        postAgain();
        std::this_thread::sleep_for(2ms);

        EXPECT_TRUE(ZyGuiThread::ProcessPendingMessages());
        EXPECT_FALSE(isCancelled);
        EXPECT_EQ(write(pipe[1], "x", 1), 1);
        EXPECT_TRUE(ZyGuiThread::ProcessPendingMessages());
        EXPECT_TRUE(isCancelled);
        ending = std::thread(ZyGuiThread::Join);
        while (ZyGuiThread::ProcessPendingMessages())
            ;
    });
    ending.join();
    close(pipe[0]);
    close(pipe[1]);
}

TEST_F(GuiThread, JoinEndsOpenNestedLoops)
{
    std::atomic<bool> isOpen = false;
    int result = -1;
    ZyGuiThread::Post([&] {
        ZyNestedLoop loop;
        isOpen = true;
        result = loop.Run();
    });
    while (!isOpen)
        std::this_thread::yield();
    ZyGuiThread::Join();
    EXPECT_EQ(result, 0);
}

} // namespace
