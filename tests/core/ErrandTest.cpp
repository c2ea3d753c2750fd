#include "core/ZyException.h"
#include "core/threads/ZyErrand.h"
#include "support/ComesTrue.h"
#include "support/ErrorReports.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

TEST(Errand, WaitsForFinishWhileItRests)
{
    std::atomic<std::thread::id> doneBy{};
    std::atomic<bool> isOtherDone = false;
    ZyErrand errand("", [&] { doneBy = std::this_thread::get_id(); });
    ZyErrand other("", [&] { isOtherDone = true; });
    errand.Start();
    other.Start();

    errand.SetResting(true);
    errand.Request();
    other.Request();
    EXPECT_TRUE(ComesTrue([&] { return isOtherDone.load(); }));
    EXPECT_EQ(doneBy.load(), std::thread::id());
    errand.Finish();
    EXPECT_EQ(doneBy.load(), std::this_thread::get_id());

    errand.Request();
    errand.SetResting(false);
    EXPECT_TRUE(ComesTrue([&] { return doneBy.load() != std::this_thread::get_id(); }));
}

TEST(Errand, WhatItsWorkThrowsIsReported)
{
    const FailOnErrorReports reports;
    const ExpectedError expected("Not now.");
    ZyErrand errand("", [] { throw ZyException("Not now."); });
    errand.Request();
    errand.Finish();
}

TEST(Errand, WaitsUntilNobodyHasAskedForItForSoLong)
{
    std::atomic<bool> isDone = false, isOtherDone = false;
    ZyErrand errand("", [&] { isDone = true; });
    ZyErrand other("", [&] { isOtherDone = true; });
    errand.Start();
    other.Start();
    errand.RequestAfter(std::chrono::milliseconds(1));
    errand.RequestAfter(std::chrono::hours(1));
    other.Request();
    EXPECT_TRUE(ComesTrue([&] { return isOtherDone.load(); }));
    EXPECT_FALSE(isDone);
    errand.RequestAfter(std::chrono::milliseconds(1));
    EXPECT_TRUE(ComesTrue([&] { return isDone.load(); }));
}

/// Its time comes just while the worker looks for what is due. The rounds draw near to that moment: if it is missed on
/// one side, the worker sleeps, and on the other it doesn't.
TEST(Errand, IsDoneWheneverItFallsDue)
{
    using Clock = std::chrono::steady_clock;
    using namespace std::chrono_literals;
    std::atomic<bool> isDone = false;
    std::atomic<std::chrono::nanoseconds> rest = 0ns; ///< When the worker begins to look.
    std::atomic<Clock::time_point> start = Clock::time_point();
    ZyErrand errand("", [&] { isDone = true; });
    ZyErrand before("", [&] {
        start = Clock::now();
        errand.RequestAfter(1ms);
        for (const auto end = Clock::now() + 1ms - rest.load(); Clock::now() < end;)
            ;
    });
    errand.Start();
    before.Start();
    for (int round = 0; round < 100; ++round)
    {
        isDone = false;
        errand.RequestAfter(1h); // So that nothing wakes the worker when it is asked for again.
        before.Request();
        ASSERT_TRUE(ComesTrue([&] { return isDone.load(); })) << round;
        const bool hasSlept = Clock::now() - start.load() > 10ms;
        rest = rest.load() + (hasSlept ? -20ns : 20ns);
    }
}

TEST(Errand, OneThatIsRequestedAgainAndAgainKeepsNoOtherWaiting)
{
    std::atomic<bool> isBusy = false, isOtherDone = false;
    ZyErrand* requested = nullptr;
    ZyErrand busy("", [&] {
        isBusy = true;
        requested->Request();
    });
    requested = &busy;
    ZyErrand other("", [&] { isOtherDone = true; });
    busy.Start();
    other.Start();
    busy.Request();
    EXPECT_TRUE(ComesTrue([&] { return isBusy.load(); }));
    other.Request();
    EXPECT_TRUE(ComesTrue([&] { return isOtherDone.load(); }));
}

TEST(Errand, OneWithItsOwnWorkerWaitsForNoOther)
{
    std::atomic<bool> isBusy = false, isDone = false;
    ZyErrand slow("", [&] {
        isBusy = true;
        EXPECT_TRUE(ComesTrue([&] { return isDone.load(); }));
    });
    ZyErrand quick(
        "", [&] { isDone = true; }, ZyErrand::Workers::OneForThis);
    slow.Start();
    quick.Start();
    slow.Request();
    EXPECT_TRUE(ComesTrue([&] { return isBusy.load(); }));
    quick.Request();
    EXPECT_TRUE(ComesTrue([&] { return isDone.load(); }));
}

TEST(Errand, IsAskedToEndWhereSomebodyWaitsForThat)
{
    std::atomic<bool> hasBegun = false;
    bool wasAsked = false;
    ZyErrand errand("", [&] {
        hasBegun = true;
        wasAsked = ComesTrue([&] { return errand.GetStopToken().stop_requested(); });
    });
    for (int round = 0; round < 2; ++round)
    {
        hasBegun = wasAsked = false;
        errand.Start();
        errand.Request();
        ASSERT_TRUE(ComesTrue([&] { return hasBegun.load(); }));
        errand.Stop();
        EXPECT_TRUE(wasAsked) << round;
    }
}
