#include "core/threads/ZyEvent.h"
#include "platform/ZyGuiThread.h"
#include "platform/ZyNestedLoop.h"

#include <gtest/gtest.h>

#include <atomic>
#include <map>
#include <string>
#include <thread>

namespace
{

struct NumberParams : ZyEventParams
{
    int number = 0;
};

class Recorder final : public ZyEventTarget
{
public:
    Recorder(std::string& log, char name) : m_log(log), m_name(name) {}
    void Record() { m_log += m_name; }
    void RecordNumber(const NumberParams& params) { m_log += m_name + std::to_string(params.number) + ' '; }

private:
    std::string& m_log;
    char m_name;
};

class Event : public testing::Test
{
protected:
    ~Event() override { ZyGuiThread::Join(); }

    /// Keeps the GUI thread busy with the function; what it posts waits until it drains the queue or returns.
    static void RunOnGuiThread(const std::function<void()>& function) { ZyGuiThread::Call(function); }
    static void Drain() { ZyEventProcessor::Get().ProcessEvents(); }

    std::string m_log;
    ZyEvent<ZyEventParams> m_event;
};

TEST_F(Event, CallsEachConnectionInOrderUntilItsTargetEnds)
{
    Recorder a(m_log, 'a');
    {
        Recorder b(m_log, 'b');
        m_event.Connect(b, &Recorder::Record);
        m_event.Connect(a, &Recorder::Record);
        m_event.Connect(b, &Recorder::Record);
        m_event.Fire({});
        EXPECT_EQ(m_log, "bab");
    }
    m_event.Fire({});
    EXPECT_EQ(m_log, "baba");
    m_event.Disconnect(a);
    m_event.Fire({});
    EXPECT_EQ(m_log, "baba");
    EXPECT_FALSE(m_event.HasHandlers());
}

TEST_F(Event, LetsGoOfWhatHandlersHoldWithoutALock)
{
    /// Like a worker that posts its last event while it is waited for.
    struct Worker
    {
        ~Worker()
        {
            std::thread([this] { hadHandlers = event.HasHandlers(); }).join();
        }
        ZyEvent<ZyEventParams>& event;
        bool& hadHandlers;
    };
    bool hadHandlers = true;
    const auto connect = [&](ZyEvent<ZyEventParams>& event, ZyEventTarget& target) {
        event.Connect(target, [worker = std::make_shared<Worker>(m_event, hadHandlers)] {});
    };
    Recorder recorder(m_log, 'a');
    connect(m_event, recorder);
    m_event.Disconnect(recorder);
    {
        Recorder shortLived(m_log, 'b');
        connect(m_event, shortLived);
    }
    {
        ZyEvent<ZyEventParams> shortLived;
        connect(shortLived, recorder);
    }
    EXPECT_FALSE(hadHandlers);
}

TEST_F(Event, HandlersMayDestroyTheirNeighboursThemselvesAndTheEvent)
{
    auto event = std::make_unique<ZyEvent<ZyEventParams>>();
    std::map<char, std::unique_ptr<Recorder>> targets;
    for (char name : {'a', 'b', 'c', 'd', 'e'})
        targets[name] = std::make_unique<Recorder>(m_log, name);

    event->Connect(*targets['a'], &Recorder::Record);
    event->Connect(*targets['b'], [&, text = std::string("itself ")] {
        targets.erase('a');
        targets.erase('c');
        targets.erase('b');
        m_log += text;
    });
    event->Connect(*targets['c'], &Recorder::Record);
    event->Connect(*targets['d'], [&] {
        m_log += 'd';
        event.reset();
    });
    event->Connect(*targets['e'], &Recorder::Record);
    event->Fire({});
    EXPECT_EQ(m_log, "aitself d");
}

TEST_F(Event, OnlyADirectFiringReachesWhatIsConnectedMeanwhile)
{
    Recorder late(m_log, 'l'), first(m_log, 'f');
    m_event.Connect(first, [&] {
        m_event.Disconnect(late);
        m_event.Connect(late, &Recorder::Record);
    });
    m_event.Fire({});
    EXPECT_EQ(m_log, "l");
    m_event.Disconnect(late);
    RunOnGuiThread([&] {
        m_event.Post({});
        Drain();
        EXPECT_EQ(m_log, "l");
        m_event.Post({});
        Drain();
        EXPECT_EQ(m_log, "l");
    });
}

TEST_F(Event, AHandlerMayConnectItselfAnew)
{
    Recorder target(m_log, 't');
    const std::function<void()> handler = [&] {
        m_event.Disconnect(target);
        if ((m_log += 'h').size() < 9)
            m_event.Connect(target, handler);
    };
    m_event.Connect(target, handler);
    m_event.Fire({});
    EXPECT_EQ(m_log, "h");
    m_event.Fire({});
    EXPECT_EQ(m_log, "hh");
}

TEST_F(Event, PostedParametersArriveInTheOrderOfPostingAcrossEvents)
{
    ZyEvent<NumberParams> a, b;
    Recorder target(m_log, 't'), other(m_log, 'o');
    RunOnGuiThread([&] {
        EXPECT_FALSE(a.Post({{}, 0}));
        a.Connect(target, &Recorder::RecordNumber);
        b.Connect(target, &Recorder::RecordNumber);
        EXPECT_TRUE(a.Post({{}, 1}));
        EXPECT_TRUE(b.Post({{}, 2}));
        EXPECT_TRUE(a.Post({{}, 3}));
        b.Disconnect(target);
        b.Connect(other, &Recorder::RecordNumber);
        EXPECT_EQ(m_log, "");
        Drain();
    });
    EXPECT_EQ(m_log, "t1 o2 t3 ");
}

TEST_F(Event, CancelledAndDestroyedEventsNeverArrive)
{
    Recorder target(m_log, 't');
    m_event.Connect(target, &Recorder::Record);
    RunOnGuiThread([&] {
        ZyEvent<ZyEventParams> shortLived;
        shortLived.Connect(target, &Recorder::Record);
        shortLived.Post({});
        m_event.Post({});
        m_event.Post({});
        m_event.CancelPosted();
        m_event.Post({});
    });
    RunOnGuiThread([] {});
    EXPECT_EQ(m_log, "t");
}

TEST_F(Event, ForwardsPostedEventsPostedAndDirectOnesAtOnce)
{
    ZyEvent<ZyEventParams> outer;
    Recorder target(m_log, 'f');
    outer.Connect(target, &Recorder::Record);
    m_event.Connect(outer, [&](const ZyEventParams& params) {
        outer.Forward(params);
        m_log += '.';
    });
    m_event.Fire({});
    EXPECT_EQ(m_log, "f.");
    m_event.Post({});
    RunOnGuiThread([] { Drain(); });
    EXPECT_EQ(m_log, "f..f");
}

TEST_F(Event, AHandlersNestedLoopDoesNotHoldUpTheRest)
{
    ZyNestedLoop dialog;
    Recorder target(m_log, 't');
    m_event.Connect(target, [&](const ZyEventParams& params) {
        if (params.sender)
            dialog.End(1);
        else
            m_log += std::to_string(dialog.Run());
    });
    m_event.Post({});
    m_event.Post({.sender = &target});
    for (bool isOver = false; !isOver;)
        RunOnGuiThread([&] { isOver = !m_log.empty(); });
    EXPECT_EQ(m_log, "1");
}

TEST_F(Event, AMillionFromEightThreadsArriveInEachThreadsOrder)
{
    constexpr int threadCount = 8, eventCount = 125'000;
    struct Counter final : ZyEventTarget
    {
        std::vector<int> next = std::vector<int>(threadCount);
        int misplacedCount = 0;
    } counter;
    std::vector<ZyEvent<NumberParams>> events(threadCount);
    std::vector<std::thread> threads;
    for (int i = 0; i < threadCount; ++i)
    {
        events[i].Connect(counter, [&counter, i](const NumberParams& params) {
            counter.misplacedCount += counter.next[i]++ != params.number;
        });
        threads.emplace_back([&event = events[i]] {
            for (int number = 0; number < eventCount; ++number)
                event.Post({{}, number});
        });
    }
    for (auto& thread : threads)
        thread.join();
    ZyGuiThread::Join();
    EXPECT_EQ(counter.misplacedCount, 0);
    EXPECT_EQ(counter.next, std::vector<int>(threadCount, eventCount));
}

TEST_F(Event, TargetsComeAndGoOnOtherThreadsWhileItIsPosted)
{
    std::atomic<bool> isDone = false;
    std::thread poster([&] {
        while (!isDone)
            m_event.Post({});
    });
    for (int i = 0; i < 2000; ++i)
        RunOnGuiThread([&] {
            Recorder target(m_log, 't');
            m_event.Connect(target, &Recorder::Record);
            m_event.Fire({});
        });
    isDone = true;
    poster.join();
    EXPECT_GE(m_log.size(), 2000u);
}

} // namespace
