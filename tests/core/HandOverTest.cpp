#include "core/threads/ZyHandOver.h"
#include "core/threads/ZyNewestPair.h"
#include "core/threads/ZySingleQueue.h"

#include <gtest/gtest.h>

#include <thread>

namespace
{
constexpr int rounds = 20'000;

/// Two halves that only match when nobody wrote while it was read.
struct Twin
{
    int first = 0;
    int second = 0;
};

struct Counted
{
    explicit Counted(int number) : value(number) { ++alive; }
    ~Counted()
    {
        --alive;
        ++deletedHere;
    }
    int value;
    static inline std::atomic<int> alive = 0;
    static inline thread_local int deletedHere = 0;
};
} // namespace

TEST(NewestPair, ReaderSeesWholeValuesInOrderAndTheLastOne)
{
    ZyNewestPair<Twin> pair;
    std::thread writer([&] {
        for (int i = 1; i <= rounds; ++i)
        {
            pair.GetNext() = {i, i};
            pair.Publish();
        }
    });
    int last = 0;
    while (last < rounds)
    {
        pair.Update();
        const Twin& value = pair.GetNewest();
        ASSERT_EQ(value.first, value.second);
        ASSERT_GE(value.first, last);
        last = value.first;
        const Twin& previous = pair.GetPrevious();
        ASSERT_EQ(previous.first, previous.second);
        ASSERT_EQ(previous.first, std::max(last - 1, 0));
    }
    writer.join();
}

TEST(SingleQueue, DeliversEverythingInOrderAndRefusesWhenFull)
{
    ZySingleQueue<int> queue(3);
    EXPECT_TRUE(queue.Push(1) && queue.Push(2) && queue.Push(3));
    EXPECT_FALSE(queue.Push(4));
    for (int expected = 1; expected <= 3; ++expected, queue.Pop())
        EXPECT_EQ(*queue.GetFirst(), expected);
    EXPECT_EQ(queue.GetFirst(), nullptr);

    std::thread writer([&] {
        for (int i = 0; i < rounds;)
            if (queue.Push(i))
                ++i;
    });
    for (int expected = 0; expected < rounds;)
        if (const int* value = queue.GetFirst())
        {
            ASSERT_EQ(*value, expected++);
            queue.Pop();
        }
    writer.join();
}

TEST(HandOver, AudioThreadEndsWithTheLastObjectAndFreesNone)
{
    {
        ZyHandOver<Counted> handOver;
        std::atomic<bool> isDone = false;
        std::thread audio([&] {
            const int before = Counted::deletedHere;
            int last = 0;
            while (!isDone || last < rounds)
                if (const Counted* current = handOver.Get([](Counted&, Counted*) {}))
                {
                    ASSERT_GE(current->value, last);
                    last = current->value;
                }
            EXPECT_EQ(Counted::deletedHere, before);
        });
        for (int i = 1; i <= rounds; ++i)
            handOver.Publish(std::make_unique<Counted>(i));
        isDone = true;
        audio.join();
    }
    EXPECT_EQ(Counted::alive, 0);
}
