#include "core/ZyEntryPoint.h"
#include "core/ZyLibrary.h"
#include "core/ZyModule.h"
#include "platform/ZyErrorReport.h"
#include "platform/ZyGuiThread.h"

#include <gtest/gtest.h>

#include <atomic>
#include <stdexcept>
#include <thread>
#include <vector>

namespace
{

TEST(Library, LivesFromTheFirstInstanceToTheLast)
{
    std::vector<int> released;
    {
        const ZyInstanceHold first;
        ZyModule& module = ZyLibrary::InitializeOnce();
        EXPECT_EQ(ZyLibrary::GetModule(), &module);
        {
            const ZyInstanceHold second;
            EXPECT_EQ(ZyLibrary::GetModule(), &module);
        }
        module.AtRelease([&] { released.push_back(2); });
        module.AtRelease([&] { released.push_back(1); });
        ZyGuiThread::Post([&] { released.push_back(0); });
    }
    EXPECT_EQ(ZyLibrary::GetModule(), nullptr);
    EXPECT_EQ(released, (std::vector{0, 1, 2}));
}

TEST(Library, SurvivesInstancesComingAndGoingOnManyThreads)
{
    std::atomic<int> created = 0, released = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 8; ++i)
        threads.emplace_back([&] {
            for (int round = 0; round < 200; ++round)
            {
                const ZyInstanceHold hold;
                ZyLibrary::GetModule()->AtRelease([&] { ++released; });
                ++created;
                ZyGuiThread::Post([] {});
            }
        });
    for (auto& thread : threads)
        thread.join();
    EXPECT_EQ(released, created);
    EXPECT_EQ(ZyLibrary::GetModule(), nullptr);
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
