#include "platform/ZyFileLock.h"
#include "support/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <thread>

using namespace std::chrono_literals;

TEST(FileLock, WhoTakesItAgainAndAgainKeepsNobodyOut)
{
    const TemporaryFolder folder;
    const auto path = folder.GetPath() / "lock";
    std::atomic<int> count = 0;
    std::jthread busy([&](const std::stop_token& stop) {
        while (!stop.stop_requested())
        {
            const ZyFileLock lock(path);
            ++count;
            count.notify_one();
            std::this_thread::sleep_for(1ms);
        }
    });
    constexpr int turns = 10;
    for (int turn = 0; turn < turns; ++turn)
    {
        count.wait(count); // Until it is taken.
        const ZyFileLock lock(path);
    }
    EXPECT_LT(count, 20 * turns);
}
