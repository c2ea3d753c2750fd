#include "core/threads/ZyErrand.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

namespace
{
void WaitUntil(const std::atomic<bool>& isTrue)
{
    while (!isTrue)
        std::this_thread::yield();
}
} // namespace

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
    WaitUntil(isOtherDone);
    EXPECT_EQ(doneBy.load(), std::thread::id());
    errand.Finish();
    EXPECT_EQ(doneBy.load(), std::this_thread::get_id());

    errand.Request();
    errand.SetResting(false);
    while (doneBy.load() == std::this_thread::get_id())
        std::this_thread::yield();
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
    WaitUntil(isBusy);
    other.Request();
    WaitUntil(isOtherDone);
}

TEST(Errand, OneWithItsOwnWorkerWaitsForNoOther)
{
    std::atomic<bool> isBusy = false, isDone = false;
    ZyErrand slow("", [&] {
        isBusy = true;
        WaitUntil(isDone);
    });
    ZyErrand quick(
        "", [&] { isDone = true; }, ZyErrand::Workers::OneForThis);
    slow.Start();
    quick.Start();
    slow.Request();
    WaitUntil(isBusy);
    quick.Request();
    WaitUntil(isDone);
}
